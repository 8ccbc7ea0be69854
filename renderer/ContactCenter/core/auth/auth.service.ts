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

/** Provides the access tokens for requests, and reports when the user has to log in again. */
@Service()
export class AuthService {
  private readonly config = inject(AUTH_CONFIG);
  private readonly configApiService = inject(ConfigApiService);
  private readonly tokensService = inject(TokensService);
  private readonly addressRead = Promise.withResolvers<void>();
  private readonly _sessionEnded$ = new Subject<void>();
  private readonly _sessionContinues$ = new Subject<void>();
  /** Whether each login belongs to the page's user. The keys are results of `readLogin`. */
  private readonly loginOwners = new Map<string | null, 'own' | 'other'>();

  /**
   * Resolves when the web token from the page's URL is stored and a user is logged in. Earlier
   * requests would fail, because there is no token yet.
   */
  readonly loaded = this.addressRead.promise;
  /** Emits whenever a request fails because no token is left or another user has logged in. */
  readonly sessionEnded$ = this._sessionEnded$.asObservable();
  /** Emits whenever a request gets a token, which means that the session hasn't ended. */
  readonly sessionContinues$ = this._sessionContinues$.asObservable();

  setLoaded(): void {
    this.addressRead.resolve();
  }

  /** Returns whether requests can get an access token. If not, the user has to log in. */
  canGetAccessToken(): boolean {
    return this.tokensService.canGetAccessToken();
  }

  /** Ignores undefined fields. */
  updateConfig(part: Partial<AuthConfig>): void {
    const definedFields = Object.entries(part).filter(([, value]) => value !== undefined);
    Object.assign(this.config, Object.fromEntries(definedFields));
  }

  /** Starts a new session and deletes the tokens of the previous session. */
  updateWebToken(token: string): void {
    this.tokensService.flushAccessToken();
    this.tokensService.flushRefreshToken();
    this.tokensService.updateWebToken(token);
  }

  async getAccessToken(): Promise<string> {
    try {
      const token = await this.getTokenOfPageUser();
      this._sessionContinues$.next();
      return token;
    } catch (error) {
      if (error instanceof SessionEndedError) this._sessionEnded$.next();
      throw error;
    }
  }

  /**
   * Returns headers with the access token. Requests with `REQUIRES_AUTH` don't need them, because
   * `AuthInterceptor` adds the token.
   */
  async getHeaders(
    headers = new HttpHeaders({ 'Content-Type': 'application/json' }),
  ): Promise<HttpHeaders> {
    return headers.set('Authorization', `Bearer ${await this.getAccessToken()}`);
  }

  /** Finds out who has logged in last. `hasOtherUserLoggedIn` then returns the result. */
  async identifyCurrentLogin(): Promise<void> {
    if (this.getLoginOwner() === 'own') return;
    // If this request fails, the user stays unknown and `hasOtherUserLoggedIn` returns false.
    await this.getTokenOfPageUser().catch(() => undefined);
  }

  /** Returns true if the stored tokens belong to another user. */
  hasOtherUserLoggedIn(): boolean {
    return this.getLoginOwner() === 'other';
  }

  forgetTokens(): void {
    this.tokensService.forgetTokens();
  }

  flushAccessToken(token?: string): void {
    this.tokensService.flushAccessToken(token);
  }

  /** Returns undefined until `rememberLoginOwner` has found out who has logged in. */
  private getLoginOwner(): 'own' | 'other' | undefined {
    return this.loginOwners.get(this.tokensService.readLogin());
  }

  /**
   * Returns an access token of this page's user. Throws if the stored tokens belong to another
   * user, for example after a login in another window.
   */
  private async getTokenOfPageUser(): Promise<string> {
    const loginBeforeRequest = this.tokensService.readLogin();
    const isLoginOfOtherUser = this.loginOwners.get(loginBeforeRequest) === 'other';
    if (isLoginOfOtherUser) throw new SessionEndedError('Somebody else has logged in');
    const token = await this.tokensService.getAccessToken();
    const loginAfterRequest = this.tokensService.readLogin();
    // After a log-out, `loginAfterRequest` is null. The page still uses the old token for its last
    // requests, such as saving a draft.
    const hasSomebodyLoggedIn =
      loginAfterRequest !== null && loginAfterRequest !== loginBeforeRequest;
    if (hasSomebodyLoggedIn) return this.getTokenOfPageUser();
    const isLoginOfPageUser = this.loginOwners.get(loginBeforeRequest) === 'own';
    if (isLoginOfPageUser) return token;
    await this.rememberLoginOwner(loginBeforeRequest, token);
    return this.getTokenOfPageUser(); // Throws if the login belongs to another user.
  }

  @singleFlight()
  private async rememberLoginOwner(login: string | null, token: string): Promise<void> {
    const { UserGuid: pageUserGuid } = this.config;
    try {
      // Before the configuration is loaded, the page doesn't know its user and accepts any login.
      const isPageUser =
        !pageUserGuid || (await this.configApiService.getTokenOwner(token)) === pageUserGuid;
      this.loginOwners.set(login, isPageUser ? 'own' : 'other');
    } catch (error) {
      if (isUnauthorized(error)) this.flushAccessToken(token);
      throw error;
    }
  }
}
