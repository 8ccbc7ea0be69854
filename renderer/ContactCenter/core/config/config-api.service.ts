import { HttpClient, HttpContext, HttpHeaders } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { firstValueFrom, timeout } from 'rxjs';
import { REQUIRES_AUTH } from '../auth/requires-auth.model';
import { WINDOW_CONFIG } from '../platform/window';
import { isConfigDocument, type ConfigDocument } from './config-document.model';

/** Without a timeout, a lost response would leave the page in its loading state forever. */
const responseTimeoutMs = 30_000;

@Service()
export class ConfigApiService {
  private readonly httpClient = inject(HttpClient);
  private readonly config = inject(WINDOW_CONFIG);

  getConfig(): Promise<Partial<ConfigDocument> | null> {
    return this.loadDocument({ context: new HttpContext().set(REQUIRES_AUTH, true) });
  }

  /** Returns the guid of the user to whom the access token was issued. */
  async getTokenOwner(accessToken: string): Promise<string> {
    const headers = new HttpHeaders({ Authorization: `Bearer ${accessToken}` });
    const document = await this.loadDocument({ headers });
    if (!isConfigDocument(document)) throw new Error('The configuration document is incomplete');
    return document.profile.userGuid;
  }

  private loadDocument(
    options: { context: HttpContext } | { headers: HttpHeaders },
  ): Promise<Partial<ConfigDocument> | null> {
    return firstValueFrom(
      this.httpClient
        .get<Partial<ConfigDocument> | null>(this.config.configUrl, options)
        .pipe(timeout(responseTimeoutMs)),
    );
  }
}
