import { inject, Service } from '@angular/core';
import { AccessControlService } from '../access-control/access-control.service';
import { AuthService } from '../auth/auth.service';
import { toLoggedError } from '../http/logged-error.model';
import { BaseStore } from '../store/base-store';
import { transaction } from '../store/transaction';
import { ConfigApiService } from './config-api.service';
import { isConfigDocument, type ConfigDocument } from './config-document.model';

/** Stores the configuration document. The state is empty until the document is loaded. */
@Service()
export class ConfigStore extends BaseStore<Partial<ConfigDocument>> {
  private readonly accessControlService = inject(AccessControlService);
  private readonly authService = inject(AuthService);
  private readonly configApiService = inject(ConfigApiService);
  private isLoadingOrLoaded = false;
  private lastLoad = Promise.resolve();

  constructor() {
    super({}, { name: 'config' });
  }

  /** Loads the document on the first call. After a failure, the next call tries again. */
  async init(): Promise<void> {
    if (this.isLoadingOrLoaded) return;
    this.isLoadingOrLoaded = true;
    this.setLoading(true);
    await this.load((document) => this.applyDocumentAndRights(document));
  }

  /**
   * Reloads the document and applies the user's rights from it. All requests to the backend wait
   * for the response.
   */
  reload(): Promise<void> {
    this.isLoadingOrLoaded = false;
    return this.init();
  }

  /** Like `reload`, but other requests don't wait for the response. */
  reloadInBackground(): Promise<void> {
    return this.load((document) => this.applyDocumentAndRights(document));
  }

  /** Reloads the document without setting the loading flag or changing the user's rights. */
  refresh(): Promise<void> {
    return this.load((document) => this.update(document));
  }

  private applyDocumentAndRights(document: ConfigDocument): void {
    this.update(document);
    const { authInfo, profile, accessControl } = document;
    this.authService.updateConfig({
      TenantIdx: authInfo.tenantIdx,
      UserId: String(profile.id),
      UserGuid: profile.userGuid,
    });
    this.accessControlService.updateScope(accessControl.userScopes);
  }

  /** Runs the requests one after another, so that the latest response wins. */
  private load(applyDocument: (document: ConfigDocument) => void): Promise<void> {
    this.lastLoad = this.lastLoad.then(() => this.requestDocument(applyDocument));
    return this.lastLoad;
  }

  private async requestDocument(applyDocument: (document: ConfigDocument) => void): Promise<void> {
    try {
      // The request needs a token, which may first have to be read from the page's URL.
      await this.authService.loaded;
      const document = await this.configApiService.getConfig();
      if (!isConfigDocument(document)) throw new Error('The configuration document is incomplete');
      transaction(() => {
        applyDocument(document);
        this.update({ error: null, loading: false });
      });
    } catch (error) {
      this.handleFailure(error);
    }
  }

  /** If an earlier load has succeeded, keeps that document and only logs the error. */
  private handleFailure(error: unknown): void {
    const isLoaded = isConfigDocument(this.getValue());
    this.isLoadingOrLoaded = isLoaded;
    if (!isLoaded) {
      this.update({ error, loading: false });
      return;
    }
    console.error('[ConfigStore.request]:', toLoggedError(error));
    this.update({ loading: false });
  }
}
