import { inject, InjectionToken } from '@angular/core';
import { WINDOW_CONFIG } from '../platform/window';
import { toAuthConfig, type AuthConfig } from './auth-config.model';

/** One object for all who work with tokens; `AuthService` writes into it what the page learns. */
export const AUTH_CONFIG = new InjectionToken<AuthConfig>('auth.config', {
  factory: () => toAuthConfig(inject(WINDOW_CONFIG)),
});
