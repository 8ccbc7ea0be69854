import { inject, InjectionToken } from '@angular/core';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';

/** The source of events about the catalog. Mocks can replace it. */
export const CATALOG_EVENTS = new InjectionToken<
  Pick<RealtimeEventsService, 'subscribeForMainStatuses'>
>('statuses.catalog_events', { factory: () => inject(RealtimeEventsService) });

/** The source of events about active statuses. Mocks can replace it. */
export const ACTIVE_STATUSES_EVENTS = new InjectionToken<
  Pick<RealtimeEventsService, 'subscribeForActiveStatuses'>
>('statuses.active_statuses_events', { factory: () => inject(RealtimeEventsService) });
