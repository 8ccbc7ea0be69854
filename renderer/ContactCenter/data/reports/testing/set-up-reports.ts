/*
 * Prepares Angular's TestBed for tests of the reports. The API services, the router, the route and
 * the configuration are replaced by fakes, while the providers of the reports view are the real
 * ones. The fakes are returned, so that a test can set their answers, change the address and check
 * the calls. Call it before injecting anything, because TestBed can't be configured after that.
 */
import type { Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap, Router } from '@angular/router';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { fake } from '@core/testing/fake';
import { BehaviorSubject, NEVER, of } from 'rxjs';
import { ReportAccessControlService } from '../../access/report-access-control.service';
import { DispositionsApiService } from '../../dispositions/dispositions-api.service';
import { MainStatusesApiService } from '../../statuses/main-statuses-api.service';
import { reportsViewProviders } from '../preferences/reports-view.providers';
import { AnalyticsReportsService } from '../requests/analytics-reports-api.service';
import { LogReportsService } from '../requests/log-reports-api.service';
import { shippedDefinitions } from './shipped-profiles';

const userId = 7;
/**
 * Contains the id of the fake user, so it is "report-preferences_7" here. Both must come from the
 * same constant for tests to find the stored preferences.
 */
export const storageKey = `report-preferences_${userId}`;

/** Provides everything that reports need, with fake API services. */
export function setUpReports({
  providers = [],
  managerInfo,
}: { providers?: Provider[]; managerInfo?: object } = {}) {
  const address$ = new BehaviorSubject(convertToParamMap({}));
  // Ignores its arguments and always leaves an address without query parameters. A test that needs
  // parameters has to emit them through `address$`.
  const navigate = vi.fn(async () => address$.next(convertToParamMap({})));
  const analytics = {
    getReportProfiles: vi.fn(async () => shippedDefinitions),
    getReport: vi.fn(),
  };
  const log = {
    getCallLogReport: vi.fn(),
    getCallLogTotalAmount: vi.fn(),
    getMessageLogReport: vi.fn(),
    getMessageLogTotalAmount: vi.fn(),
  };
  const dispositions = { getAll: vi.fn() };
  const statuses = { getAll: vi.fn(async () => ({ updated: '2026-03-01', statuses: [] })) };
  const config = { profile: { id: userId, timezone_id: 'America/Chicago' }, managerInfo };
  // NEVER neither emits nor completes, so no realtime event disturbs a test.
  const realtime = { missedEvents$: NEVER, subscribeForMainStatuses: () => NEVER };
  dispositions.getAll.mockResolvedValue([]);
  const fakes = [
    fake(AnalyticsReportsService, analytics),
    fake(LogReportsService, log),
    fake(DispositionsApiService, dispositions),
    fake(MainStatusesApiService, statuses),
    fake(RealtimeEventsService, realtime),
    fake(ReportAccessControlService, { mayViewBasic: () => true, mayViewAdvanced: () => true }),
    { provide: Router, useValue: { navigate } },
    {
      provide: ActivatedRoute,
      useValue: {
        queryParamMap: address$,
        // A getter, so that the snapshot follows `address$`. A plain property would keep the
        // parameters from the time of the setup.
        get snapshot() {
          return { queryParamMap: address$.value };
        },
      },
    },
    {
      provide: ConfigStateQuery,
      useValue: {
        $managerInfo: of(managerInfo),
        selectUserTimezone: () => of(config.profile.timezone_id),
        getValue: () => config,
      },
    },
  ];
  // The caller's providers come last, because the last provider for a token wins and can thus
  // replace a fake.
  TestBed.configureTestingModule({ providers: [reportsViewProviders, fakes, providers] });
  return { address$, navigate, analytics, log, dispositions, statuses };
}
