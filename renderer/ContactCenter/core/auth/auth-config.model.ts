import type { WindowConfig } from '@bridge/window-config.model';

export type AuthConfig = {
  AccessTokenUrl: string;
  AccessTokenName: string;
  RefreshTokenName: string;
  /** The storage key of the web token. By default, it is derived from the tenant. */
  WebTokenName?: string;
  RefreshTokenExpirationDays: number;
  /** The tenant and user fields are missing until the configuration has loaded. */
  TenantIdx?: number;
  TenantId?: string;
  UserId?: string;
  UserGuid?: string;
  /**
   * The URL for requesting web tokens. This application never sets it, because the login adds the
   * web token to the page's URL.
   */
  WebTokenUrl?: string;
  /**
   * Whether a manager is working on behalf of another user. If so, that user's tokens are kept in
   * memory, because local storage contains the tokens from the manager's login. This application
   * never sets this option.
   */
  IsManageMode?: boolean;
};

export const toAuthConfig = (config: WindowConfig): AuthConfig => ({
  AccessTokenUrl: config.endpoints.tokenAuthUrl,
  AccessTokenName: config.accessTokenName,
  RefreshTokenName: config.refreshTokenName,
  WebTokenName: config.webTokenName,
  RefreshTokenExpirationDays: config.refreshTokenExpirationDays,
});
