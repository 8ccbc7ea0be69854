import type { WindowConfig } from '@bridge/window-config.model';

export type AuthConfig = {
  AccessTokenUrl: string;
  AccessTokenName: string;
  RefreshTokenName: string;
  /** Without it the web token is kept under a name made from the tenant. */
  WebTokenName?: string;
  RefreshTokenExpirationDays: number;
  /** The tenant and the user are known once the configuration document has loaded. */
  TenantIdx?: number;
  TenantId?: string;
  UserId?: string;
  /** Where a web token can be asked for. The page has no such place: its token comes with its address. */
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
