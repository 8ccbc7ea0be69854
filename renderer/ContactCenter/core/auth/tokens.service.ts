import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import {
  AuthBackendService,
  type AccessTokenResponse,
  type WebTokenResponse,
} from './auth-backend.service';
import { AUTH_CONFIG } from './auth-config';
import { MemoryTokenStorage, TokenStorage, type TokenKind, type TokenStore } from './token-storage';

const lastAttempt = 3;
/** Used for web tokens from the page's URL, because they come without an expiration time. */
const webTokenLifetimeInMin = 60;

const inSeconds = (seconds: number): Date => new Date(Date.now() + seconds * 1000);

function inDays(days: number): Date {
  const date = new Date();
  date.setDate(date.getDate() + days); // Keeps the time of day when daylight saving time begins or ends.
  return date;
}

const isTokenRefused = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && [400, 401, 403].includes(error.status);

/** Returns the stored access token. If it has expired, gets a new one with the refresh or web token. */
@Service()
export class TokensService {
  private readonly config = inject(AUTH_CONFIG);
  private readonly backendService = inject(AuthBackendService);
  private readonly tokenStore: TokenStore = this.config.IsManageMode
    ? inject(MemoryTokenStorage)
    : inject(TokenStorage);

  hasTokens(): boolean {
    return (
      Boolean(this.config.WebTokenUrl) ||
      (['access', 'refresh', 'web'] as const).some((kind) => this.tokenStore.has(kind))
    );
  }

  readLogin(): string | null {
    return this.tokenStore.readLogin();
  }

  async getAccessToken(attempt = 0): Promise<string> {
    const storedToken = this.tokenStore.get('access');
    if (storedToken) return storedToken;
    const { refreshToken, accessToken } = await this.getRefreshToken();
    if (accessToken) return accessToken;
    const login = this.readLogin();
    try {
      const response = await this.backendService.refreshAccessToken(refreshToken);
      return this.updateAuthTokens(response, login);
    } catch (error) {
      this.deleteRefusedToken('refresh', refreshToken, error, attempt);
      return this.getAccessToken(attempt + 1);
    }
  }

  /** Returns the stored refresh token, or exchanges the web token for new tokens. */
  async getRefreshToken(attempt = 0): Promise<{ refreshToken: string; accessToken?: string }> {
    const storedToken = this.tokenStore.get('refresh');
    if (storedToken) return { refreshToken: storedToken };
    const webToken = await this.getWebToken();
    const login = this.readLogin();
    try {
      const response = await this.backendService.loadAccessToken(webToken);
      return {
        refreshToken: response.refresh_token,
        accessToken: this.updateAuthTokens(response, login),
      };
    } catch (error) {
      this.deleteRefusedToken('web', webToken, error, attempt);
      return this.getRefreshToken(attempt + 1);
    }
  }

  async getWebToken(): Promise<string> {
    const storedToken = this.tokenStore.get('web');
    if (storedToken) return storedToken;
    const response = await this.backendService.loadWebToken();
    this.config.TenantId = response.tenantId;
    this.config.TenantIdx = response.tenantIdx;
    this.updateWebToken(response);
    return response.webtoken;
  }

  updateWebToken(token: string | WebTokenResponse): void {
    const [value, minutes] =
      typeof token === 'string'
        ? [token, webTokenLifetimeInMin]
        : [token.webtoken, Number(token.expirationInMinutes)];
    this.tokenStore.set('web', { value, expDate: inSeconds(minutes * 60) });
  }

  /**
   * Stores the tokens and returns the access token. After a new login in another window, doesn't
   * store them, because they would overwrite the tokens of that login.
   */
  updateAuthTokens(response: AccessTokenResponse, login: string | null): string {
    const { access_token, refresh_token, expires_in } = response;
    if (login !== this.readLogin()) return access_token;
    this.tokenStore.set('access', { value: access_token, expDate: inSeconds(expires_in) });
    const expDate = inDays(this.config.RefreshTokenExpirationDays);
    this.tokenStore.set('refresh', { value: refresh_token, expDate });
    return access_token;
  }

  forgetTokens(): void {
    this.tokenStore.deleteAll();
  }

  /** Deletes the access token. If `token` is passed and a newer one is stored, keeps the newer one. */
  flushAccessToken(token?: string): void {
    this.deleteToken('access', token);
  }

  flushRefreshToken(): void {
    this.deleteToken('refresh');
  }

  /**
   * If the backend has refused the token, deletes it, so that the next attempt uses another one.
   * Rethrows all other errors, and the error of the last attempt.
   */
  private deleteRefusedToken(
    kind: TokenKind,
    token: string,
    error: unknown,
    attempt: number,
  ): void {
    if (attempt === lastAttempt || !isTokenRefused(error)) throw error;
    this.deleteToken(kind, token);
  }

  private deleteToken(kind: TokenKind, token = this.tokenStore.get(kind)): void {
    if (this.tokenStore.get(kind) === token) this.tokenStore.delete(kind);
  }
}
