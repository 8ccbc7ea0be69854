import { HttpHeaders } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { AUTH_CONFIG } from './auth-config';
import type { AuthConfig } from './auth-config.model';
import { TokensService } from './tokens.service';

/** What the rest of the page may do with the tokens. */
@Service()
export class AuthService {
  private readonly config = inject(AUTH_CONFIG);
  private readonly tokensService = inject(TokensService);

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

  getAccessToken(): Promise<string> {
    return this.tokensService.getAccessToken();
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
