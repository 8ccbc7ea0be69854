import { inject, InjectionToken } from '@angular/core';
import { RoutePaths } from './route-paths.model';

export const PowerDialerRouteTokens = {
  /** The campaign in the path of its editor. */
  id: 'id',
  /** A query parameter: the campaign has just been created. */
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
