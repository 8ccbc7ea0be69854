import { HttpHeaders } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Subject } from 'rxjs';
import { ConfigApiService } from '../config/config-api.service';
import { singleFlight } from '../utils/async-utils.model';
import { AUTH_CONFIG } from './auth-config';
import type { AuthConfig } from './auth-config.model';
import { SessionEndedError } from './session-ended.model';
import { TokensService } from './tokens.service';
import { isUnauthorized } from './unauthorized.model';

/** Gives the page access to the tokens of the signed-in user. */
@Service()
export class AuthService {
  private readonly config = inject(AUTH_CONFIG);
  private readonly configApiService = inject(ConfigApiService);
  private readonly tokensService = inject(TokensService);
  private readonly addressRead = Promise.withResolvers<void>();
  private readonly _sessionEnded$ = new Subject<void>();
  private readonly _sessionGoesOn$ = new Subject<void>();
  /** Whether a login is the page user's own, by what `readLogin` returns for it. */
  private readonly loginOwners = new Map<string | null, 'own' | 'other'>();

  /**
   * Resolves when the web token has been read from the page's address and somebody is logged in.
   * Requests for tokens wait for it.
   */
  readonly loaded = this.addressRead.promise;
  /**
   * Emits for each request that only another login can help, because no token is left or because
   * somebody else has logged in.
   */
  readonly sessionEnded$ = this._sessionEnded$.asObservable();
  /** Emits for each request that gets a token. */
  readonly sessionGoesOn$ = this._sessionGoesOn$.asObservable();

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
      const token = await this.getOwnToken();
      this._sessionGoesOn$.next();
      return token;
    } catch (error) {
      if (error instanceof SessionEndedError) this._sessionEnded$.next();
      throw error;
    }
  }

  /** Returns headers for requests that don't use the page's HTTP client. */
  async getHeaders(
    headers = new HttpHeaders({ 'Content-Type': 'application/json' }),
  ): Promise<HttpHeaders> {
    return headers.set('Authorization', `Bearer ${await this.getAccessToken()}`);
  }

  /** Finds out whose the stored tokens are if they have changed since the last request. */
  async recognizeLogin(): Promise<void> {
    if (this.getLoginOwner() === 'own') return;
    // `isTakenOver` tells the result. Without one, the tokens count as those of the page's user.
    await this.getOwnToken().catch(() => undefined);
  }

  /** Returns true if the stored tokens are known to be those of somebody else. */
  isTakenOver(): boolean {
    return this.getLoginOwner() === 'other';
  }

  /** Deletes all tokens of the session. */
  forgetTokens(): void {
    this.tokensService.forgetTokens();
  }

  flushAccessToken(token?: string): void {
    this.tokensService.flushAccessToken(token);
  }

  /** Returns undefined if the present login has not been identified yet. */
  private getLoginOwner(): 'own' | 'other' | undefined {
    return this.loginOwners.get(this.tokensService.readLogin());
  }

  /**
   * All windows of a browser share the stored tokens. After a login in another one, they may be
   * those of somebody else.
   */
  private async getOwnToken(): Promise<string> {
    const login = this.tokensService.readLogin();
    if (this.loginOwners.get(login) === 'other')
      throw new SessionEndedError('Somebody else has logged in');
    const token = await this.tokensService.getAccessToken();
    const present = this.tokensService.readLogin();
    // What was sent just before a log-out, like the last work of the closing page, still goes out.
    if (present !== login && present !== null) return this.getOwnToken();
    if (this.loginOwners.get(login) === 'own') return token;
    await this.identify(login, token);
    return this.getOwnToken();
  }

  @singleFlight()
  private async identify(login: string | null, token: string): Promise<void> {
    const { UserGuid } = this.config;
    try {
      // The first login is the one with which the page loads its user.
      const isOwn = !UserGuid || (await this.configApiService.getTokenOwner(token)) === UserGuid;
      this.loginOwners.set(login, isOwn ? 'own' : 'other');
    } catch (error) {
      if (isUnauthorized(error)) this.flushAccessToken(token);
      throw error;
    }
  }
}
