import { inject, Service } from '@angular/core';
import { WINDOW_CONFIG } from '../platform/window';
import { BaseStore } from '../store/base-store';
import { toAuthConfig, type AuthConfig } from './auth-config.model';

export type AuthState = {
  config: AuthConfig;
  /** The last web token that came with the page's address. */
  webToken?: string;
};

/** Loading until the root guard has looked for a web token in the page's address. */
@Service()
export class AuthStore extends BaseStore<AuthState> {
  constructor() {
    super({ config: toAuthConfig(inject(WINDOW_CONFIG)), loading: true }, { name: 'auth' });
  }
}
