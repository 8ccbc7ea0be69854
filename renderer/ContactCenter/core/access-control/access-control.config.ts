import { InjectionToken } from '@angular/core';
import type { InvalidScopeError } from './scope-map.model';

export type AccessControlConfig = {
  /** The user's rights as one text; empty until they are known. */
  scope: string;
  parsingErrorHandler?: (error: InvalidScopeError) => void;
};

export const ACCESS_CONTROL_CONFIG = new InjectionToken<AccessControlConfig>(
  'access_control.config',
  {
    factory: () => ({
      scope: '',
      // All rights are gone then, and nothing else would say why.
      parsingErrorHandler: (error) => console.error('[AccessControlService.parse]:', error.message),
    }),
  },
);
