import { inject, Service } from '@angular/core';
import { AccessControlService } from '../access-control/access-control.service';
import { AuthService } from '../auth/auth.service';
import { toLoggedError } from '../http/logged-error.model';
import { BaseStore } from '../store/base-store';
import { transaction } from '../store/transaction';
import { ConfigApiService } from './config-api.service';
import { isConfigDocument, type ConfigDocument } from './config-document.model';

/** Holds the configuration document. It is empty before the document is loaded. */
@Service()
export class ConfigStore extends BaseStore<Partial<ConfigDocument>> {
  private readonly accessControlService = inject(AccessControlService);
  private readonly authService = inject(AuthService);
  private readonly configApiService = inject(ConfigApiService);
  private isStarted = false;
  private lastLoad = Promise.resolve();

  constructor() {
    super({}, { name: 'config' });
  }

  /** Loads the document once. After a failure, the next call tries again. */
  async init(): Promise<void> {
    if (this.isStarted) return;
    this.isStarted = true;
    this.setLoading(true);
    await this.load((document) => {
      this.update(document);
      const { authInfo, profile, accessControl } = document;
      this.authService.updateConfig({
        TenantIdx: authInfo.tenantIdx,
        UserId: String(profile.id),
        UserGuid: profile.userGuid,
      });
      this.accessControlService.updateScope(accessControl.userScopes);
    });
  }

  /** Loads the document and the user's rights again. */
  reload(): Promise<void> {
    this.isStarted = false;
    return this.init();
  }

  /**
   * Loads the document again without setting the loading flag. The user's rights stay as they are.
   */
  refresh(): Promise<void> {
    return this.load((document) => this.update(document));
  }

  /** Runs the requests one after another, so that the latest response wins. */
  private load(accept: (document: ConfigDocument) => void): Promise<void> {
    this.lastLoad = this.lastLoad.then(() => this.request(accept));
    return this.lastLoad;
  }

  private async request(accept: (document: ConfigDocument) => void): Promise<void> {
    try {
      // The request needs the token that may still be in the page's address.
      await this.authService.loaded;
      const document = await this.configApiService.getConfig();
      if (!isConfigDocument(document)) throw new Error('The configuration document is incomplete');
      transaction(() => {
        accept(document);
        this.update({ error: null, loading: false });
      });
    } catch (error) {
      this.fail(error);
    }
  }

  /** Keeps a loaded document. The error is only stored if there is none. */
  private fail(error: unknown): void {
    const isHeld = isConfigDocument(this.getValue());
    if (isHeld) console.error('[ConfigStore.request]:', toLoggedError(error));
    this.isStarted = isHeld;
    this.update(isHeld ? { loading: false } : { error, loading: false });
  }
}
