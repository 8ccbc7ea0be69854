import { inject, InjectionToken } from '@angular/core';
import { RoutePaths } from './route-paths.model';

export const PowerDialerRouteTokens = {
  /** The path parameter with the campaign's id. */
  id: 'id',
  /** The query parameter that marks a newly created campaign. */
  create: 'create',
  lists: 'lists',
  campaigns: 'campaigns',
} as const;

export const POWER_DIALER_ROOT_PATH = new InjectionToken<string>(
  '@pages/power-dialer : root path',
  { factory: () => RoutePaths.powerDialer },
);

export const CAMPAIGN_PAGE_PATH = new InjectionToken<string>(
  '@pages/power-dialer : campaign page path',
  { factory: () => `/${inject(POWER_DIALER_ROOT_PATH)}/${PowerDialerRouteTokens.campaigns}` },
);
