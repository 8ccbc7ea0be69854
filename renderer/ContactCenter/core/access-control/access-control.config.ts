import { InjectionToken } from '@angular/core';
import type { InvalidScopeError } from './scope-map.model';

export type AccessControlConfig = {
  /** The user's rights, such as "reports.view user:agent.edit". Empty until they are loaded. */
  scope: string;
  parsingErrorHandler?: (error: InvalidScopeError) => void;
};

export const ACCESS_CONTROL_CONFIG = new InjectionToken<AccessControlConfig>(
  'access_control.config',
  {
    factory: () => ({
      scope: '',
      // A user whose rights can't be parsed gets no rights. Only this log entry explains why.
      parsingErrorHandler: (error) => console.error('[AccessControlService.parse]:', error.message),
    }),
  },
);
