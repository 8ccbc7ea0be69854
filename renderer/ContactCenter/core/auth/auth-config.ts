import { inject, InjectionToken } from '@angular/core';
import { WINDOW_CONFIG } from '../platform/window';
import { toAuthConfig, type AuthConfig } from './auth-config.model';

/** All token services share this object. `AuthService` adds the tenant and the user later. */
export const AUTH_CONFIG = new InjectionToken<AuthConfig>('auth.config', {
  factory: () => toAuthConfig(inject(WINDOW_CONFIG)),
});
