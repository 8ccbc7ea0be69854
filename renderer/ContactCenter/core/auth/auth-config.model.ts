import type { WindowConfig } from '@bridge/window-config.model';

export type AuthConfig = {
  AccessTokenUrl: string;
  AccessTokenName: string;
  RefreshTokenName: string;
  /** If it is absent, the storage key of the web token is derived from the tenant. */
  WebTokenName?: string;
  RefreshTokenExpirationDays: number;
  /** The tenant and the user are set once the configuration is loaded. */
  TenantIdx?: number;
  TenantId?: string;
  UserId?: string;
  UserGuid?: string;
  /**
   * The endpoint for web tokens. The page itself has none, because its token comes with its
   * address.
   */
  WebTokenUrl?: string;
  /** Keeps the tokens in memory, apart from those of the user's own session. */
  IsManageMode?: boolean;
};

export const toAuthConfig = (config: WindowConfig): AuthConfig => ({
  AccessTokenUrl: config.endpoints.tokenAuthUrl,
  AccessTokenName: config.accessTokenName,
  RefreshTokenName: config.refreshTokenName,
  WebTokenName: config.webTokenName,
  RefreshTokenExpirationDays: config.refreshTokenExpirationDays,
});
