import { inject, InjectionToken } from '@angular/core';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';

/** Where events about the catalog come from, unless a mock takes its place. */
export const CATALOG_EVENTS = new InjectionToken<
  Pick<RealtimeEventsService, 'subscribeForMainStatuses'>
>('statuses.catalog_events', { factory: () => inject(RealtimeEventsService) });

/** Where events about the users' statuses come from, unless a mock takes its place. */
export const ACTIVE_STATUSES_EVENTS = new InjectionToken<
  Pick<RealtimeEventsService, 'subscribeForActiveStatuses'>
>('statuses.active_statuses_events', { factory: () => inject(RealtimeEventsService) });
