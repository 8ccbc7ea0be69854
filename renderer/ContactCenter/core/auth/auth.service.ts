import { HttpHeaders } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { AUTH_CONFIG } from './auth-config';
import { Subject } from 'rxjs';
import type { AuthConfig } from './auth-config.model';
import { TokensService } from './tokens.service';

/** What the rest of the page may do with the tokens. */
@Service()
export class AuthService {
  private readonly config = inject(AUTH_CONFIG);
  private readonly tokensService = inject(TokensService);
  private readonly addressRead = Promise.withResolvers<void>();
  private readonly _sessionEnded$ = new Subject<void>();

  /** Resolves when the root guard has looked for a web token in the page's address: requests may ask for tokens. */
  readonly loaded = this.addressRead.promise;
  /** No token is left: nothing can be loaded before another login. */
  readonly sessionEnded$ = this._sessionEnded$.asObservable();

  setLoaded(): void {
    this.addressRead.resolve();
  }

  /** False when only a login can help. */
  hasTokens(): boolean {
    return this.tokensService.hasTokens();
  }

  /** Fields without a value leave the setting as it is. */
  updateConfig(part: Partial<AuthConfig>): void {
    const given = Object.entries(part).filter(([, value]) => value !== undefined);
    Object.assign(this.config, Object.fromEntries(given));
  }

  /** A new login: tokens of the last one are worth nothing any more. */
  updateWebToken(token: string): void {
    this.tokensService.flushAccessToken();
    this.tokensService.flushRefreshToken();
    this.tokensService.updateWebToken(token);
  }

  async getAccessToken(): Promise<string> {
    try {
      return await this.tokensService.getAccessToken();
    } catch (error) {
      if (!this.hasTokens()) this._sessionEnded$.next();
      throw error;
    }
  }

  getWebToken(): Promise<string> {
    return this.tokensService.getWebToken();
  }

  /** For requests that don't go through the page's HTTP client. */
  async getHeaders(
    headers = new HttpHeaders({ 'Content-Type': 'application/json' }),
  ): Promise<HttpHeaders> {
    return headers.set('Authorization', `Bearer ${await this.getAccessToken()}`);
  }

  flushAccessToken(token?: string): void {
    this.tokensService.flushAccessToken(token);
  }
}
