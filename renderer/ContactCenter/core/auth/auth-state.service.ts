import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { AuthConfig } from './auth-config.model';
import { AuthStateQuery } from './auth-state.query';
import { AuthService } from './auth.service';
import { AuthStore } from './auth.store';

/** Takes what the page learns about its user, and hands it on to the tokens. */
@Service()
export class AuthStateService {
  private readonly authStore = inject(AuthStore);

  constructor() {
    const authService = inject(AuthService);
    const authStateQuery = inject(AuthStateQuery);
    authStateQuery
      .select('config')
      .pipe(takeUntilDestroyed())
      .subscribe((config) => authService.updateConfig(config));
    authStateQuery.webToken$
      .pipe(takeUntilDestroyed())
      .subscribe((webToken) => authService.updateWebToken(webToken));
  }

  /** The address has been dealt with: requests may ask for tokens. */
  setLoaded(): void {
    this.authStore.setLoading(false);
  }

  updateWebToken(webToken: string): void {
    this.authStore.update({ webToken });
  }

  updateAuthConfig(part: Partial<AuthConfig>): void {
    this.authStore.update(({ config }) => ({ config: { ...config, ...part } }));
  }
}
