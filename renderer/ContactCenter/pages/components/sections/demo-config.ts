import type { Provider } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { of } from 'rxjs';

const zones = Intl.supportedValuesOf('timeZone');

/** Replaces the configuration, because the demo pages have no backend to load it from. */
export const demoConfig: Provider = {
  provide: ConfigStateQuery,
  useValue: {
    selectTimezones: () => of(zones.map((zone) => ({ Id: zone, Name: zone.replaceAll('_', ' ') }))),
    selectUserTimezone: () => of('America/New_York'),
    selectCreatedDate: () => of('2024-02-22T15:30:00.000Z'),
  } satisfies Partial<ConfigStateQuery>,
};
