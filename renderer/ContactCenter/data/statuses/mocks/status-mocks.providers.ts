/*
 * Chooses, from the environment, whether the status mocks replace the real status services.
 * Without the main switch it returns an empty list and the other providers stay in force. With it,
 * the API tokens and the event tokens become aliases of the same mock instances.
 */
import type { Provider } from '@angular/core';
import type { RendererEnvironment } from '@core/environment/environment.model';
import { ActiveStatusesApiService } from '../active-statuses-api.service';
import { MainStatusesApiService } from '../main-statuses-api.service';
import { ACTIVE_STATUSES_EVENTS, CATALOG_EVENTS } from '../status-events';
import { ActiveStatusesMockService } from './active-statuses-mock.service';
import { MainMockApiService } from './main-mock-api.service';
import { STATUS_MOCK_SWITCHES } from './status-mock-switches';

/**
 * `useExisting` matters here: with `useClass`, the API and the event token would each get their
 * own object, and an update made through one would never be published by the other. The empty
 * array in the last place is harmless because Angular flattens nested provider lists.
 */
export function createStatusMocks(users: RendererEnvironment['users']): Provider[] {
  if (!users?.useMockStatuses) return [];
  return [
    { provide: STATUS_MOCK_SWITCHES, useValue: users },
    MainMockApiService,
    ActiveStatusesMockService,
    { provide: MainStatusesApiService, useExisting: MainMockApiService },
    { provide: ActiveStatusesApiService, useExisting: ActiveStatusesMockService },
    { provide: ACTIVE_STATUSES_EVENTS, useExisting: ActiveStatusesMockService },
    users.useMockRealtimeMainStatuses
      ? { provide: CATALOG_EVENTS, useExisting: MainMockApiService }
      : [],
  ];
}
