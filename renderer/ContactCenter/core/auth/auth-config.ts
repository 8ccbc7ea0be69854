import { inject, InjectionToken } from '@angular/core';
import { WINDOW_CONFIG } from '../platform/window';
import { toAuthConfig, type AuthConfig } from './auth-config.model';

/** The settings that all token services share. `AuthService` adds the tenant and the user later. */
export const AUTH_CONFIG = new InjectionToken<AuthConfig>('auth.config', {
  factory: () => toAuthConfig(inject(WINDOW_CONFIG)),
});
