import { HttpHeaders } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { AUTH_CONFIG } from './auth-config';
import { Subject } from 'rxjs';
import type { AuthConfig } from './auth-config.model';
import { TokensService } from './tokens.service';

/** Gives the page access to the tokens of the signed-in user. */
@Service()
export class AuthService {
  private readonly config = inject(AUTH_CONFIG);
  private readonly tokensService = inject(TokensService);
  private readonly addressRead = Promise.withResolvers<void>();
  private readonly _sessionEnded$ = new Subject<void>();

  /**
   * Resolves when the web token has been read from the page's address and somebody is logged in.
   * Requests for tokens wait for it.
   */
  readonly loaded = this.addressRead.promise;
  /** Emits when no token is left, so that only another login helps. */
  readonly sessionEnded$ = this._sessionEnded$.asObservable();

  setLoaded(): void {
    this.addressRead.resolve();
  }

  /** Returns false if only a login can help. */
  hasTokens(): boolean {
    return this.tokensService.hasTokens();
  }

  /** Ignores fields without a value. */
  updateConfig(part: Partial<AuthConfig>): void {
    const given = Object.entries(part).filter(([, value]) => value !== undefined);
    Object.assign(this.config, Object.fromEntries(given));
  }

  /** Starts a new session and deletes the tokens of the last one. */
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

  /** Returns headers for requests that don't use the page's HTTP client. */
  async getHeaders(
    headers = new HttpHeaders({ 'Content-Type': 'application/json' }),
  ): Promise<HttpHeaders> {
    return headers.set('Authorization', `Bearer ${await this.getAccessToken()}`);
  }

  /** Deletes all tokens of the session. */
  forgetTokens(): void {
    this.tokensService.forgetTokens();
  }

  flushAccessToken(token?: string): void {
    this.tokensService.flushAccessToken(token);
  }
}
