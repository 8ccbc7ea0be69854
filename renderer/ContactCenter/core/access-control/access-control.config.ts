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
      // An unreadable text leaves the user without any right, and only this log entry explains it.
      parsingErrorHandler: (error) => console.error('[AccessControlService.parse]:', error.message),
    }),
  },
);
