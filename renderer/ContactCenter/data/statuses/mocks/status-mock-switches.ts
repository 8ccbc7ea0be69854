/*
 * Injection token that hands the users section of the environment to the mocks.
 */
import { InjectionToken } from '@angular/core';
import type { RendererEnvironment } from '@core/environment/environment.model';

export const STATUS_MOCK_SWITCHES = new InjectionToken<NonNullable<RendererEnvironment['users']>>(
  'statuses.mock_switches',
);
