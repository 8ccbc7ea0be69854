import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import {
  AuthBackendService,
  type AccessTokenResponse,
  type WebTokenResponse,
} from './auth-backend.service';
import { AUTH_CONFIG } from './auth-config';
import { MemoryTokenStorage, TokenStorage, type TokenKind, type TokenStore } from './token-storage';

const tokenKinds: readonly TokenKind[] = ['access', 'refresh', 'web'];
const lastAttempt = 3;
/** The assumed lifetime of a web token from the page's URL. The URL contains no expiration time. */
const webTokenLifetimeInMin = 60;

const inSeconds = (seconds: number): Date => new Date(Date.now() + seconds * 1000);

function inDays(days: number): Date {
  const date = new Date();
  date.setDate(date.getDate() + days); // Keeps the time of day when the clocks change.
  return date;
}

const isTokenRefused = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && [400, 401, 403].includes(error.status);

/** Provides the access token. If it has expired, gets a new one with the refresh or web token. */
@Service()
export class TokensService {
  private readonly config = inject(AUTH_CONFIG);
  private readonly backendService = inject(AuthBackendService);
  private readonly tokenStore: TokenStore = this.config.IsManageMode
    ? inject(MemoryTokenStorage)
    : inject(TokenStorage);

  canGetAccessToken(): boolean {
    const canLoadWebToken = Boolean(this.config.WebTokenUrl);
    return canLoadWebToken || tokenKinds.some((kind) => this.tokenStore.has(kind));
  }

  readLogin(): string | null {
    return this.tokenStore.readLogin();
  }

  async getAccessToken(attempt = 0): Promise<string> {
    const storedToken = this.tokenStore.get('access');
    if (storedToken) return storedToken;
    const { refreshToken, accessToken: alreadyReceivedToken } = await this.getRefreshToken();
    if (alreadyReceivedToken) return alreadyReceivedToken;
    const loginBeforeRequest = this.readLogin();
    try {
      const response = await this.backendService.refreshAccessToken(refreshToken);
      return this.updateAuthTokens(response, loginBeforeRequest);
    } catch (error) {
      if (attempt === lastAttempt || !isTokenRefused(error)) throw error;
      this.deleteToken('refresh', refreshToken);
      return this.getAccessToken(attempt + 1);
    }
  }

  /** Returns the stored refresh token, or exchanges the web token for new tokens. */
  async getRefreshToken(attempt = 0): Promise<{ refreshToken: string; accessToken?: string }> {
    const storedToken = this.tokenStore.get('refresh');
    if (storedToken) return { refreshToken: storedToken };
    const webToken = await this.getWebToken();
    const loginBeforeRequest = this.readLogin();
    try {
      const response = await this.backendService.loadAccessToken(webToken);
      return {
        refreshToken: response.refresh_token,
        accessToken: this.updateAuthTokens(response, loginBeforeRequest),
      };
    } catch (error) {
      if (attempt === lastAttempt || !isTokenRefused(error)) throw error;
      this.deleteToken('web', webToken);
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
    const isFromPageUrl = typeof token === 'string';
    const value = isFromPageUrl ? token : token.webtoken;
    const lifetimeInMin = isFromPageUrl ? webTokenLifetimeInMin : Number(token.expirationInMinutes);
    this.tokenStore.set('web', { value, expDate: inSeconds(lifetimeInMin * 60) });
  }

  /**
   * Stores the new tokens and returns the access token. If a new login has taken place in another
   * window, only returns the token, because the stored tokens now belong to that login.
   */
  updateAuthTokens(response: AccessTokenResponse, loginBeforeRequest: string | null): string {
    const { access_token, refresh_token, expires_in } = response;
    const hasNewLogin = this.readLogin() !== loginBeforeRequest;
    if (hasNewLogin) return access_token;
    const refreshTokenExpDate = inDays(this.config.RefreshTokenExpirationDays);
    this.tokenStore.set('access', { value: access_token, expDate: inSeconds(expires_in) });
    this.tokenStore.set('refresh', { value: refresh_token, expDate: refreshTokenExpDate });
    return access_token;
  }

  forgetTokens(): void {
    this.tokenStore.deleteAll();
  }

  /** Deletes the stored access token. If `token` is passed, keeps any newer token. */
  flushAccessToken(token?: string): void {
    this.deleteToken('access', token);
  }

  flushRefreshToken(): void {
    this.deleteToken('refresh');
  }

  /** If `token` is passed, deletes only this token and not a newer one. */
  private deleteToken(kind: TokenKind, token?: string): void {
    const isOtherTokenStored = token !== undefined && this.tokenStore.get(kind) !== token;
    if (!isOtherTokenStored) this.tokenStore.delete(kind);
  }
}
