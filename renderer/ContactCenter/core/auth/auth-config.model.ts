import type { WindowConfig } from '@bridge/window-config.model';

export type AuthConfig = {
  AccessTokenUrl: string;
  AccessTokenName: string;
  RefreshTokenName: string;
  /** The storage key of the web token. By default, it is derived from the tenant. */
  WebTokenName?: string;
  RefreshTokenExpirationDays: number;
  /** The fields of the tenant and the user are only set when the configuration is loaded. */
  TenantIdx?: number;
  TenantId?: string;
  UserId?: string;
  UserGuid?: string;
  /** Where to request web tokens. Not set in this page, which gets its web token in the address. */
  WebTokenUrl?: string;
  /**
   * Whether a manager works in another user's name. Then the tokens stay in memory, so that they don't
   * replace the manager's own tokens.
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
