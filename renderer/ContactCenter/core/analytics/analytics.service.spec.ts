/*
 * Tests the path of an event from `AnalyticsService` to a mocked Mixpanel library, and the cases
 * in which nothing may be tracked. `start` creates a new mock, provides a finished configuration
 * instead of the one that `ANALYTICS_CONFIG` would load, and returns the service. The
 * configuration is still a promise, so each test has to wait before it checks the calls.
 */
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import { of } from 'rxjs';
import type { ConfigDocument } from '../config/config-document.model';
import { ConfigStateQuery } from '../config/config-state.query';
import { ANALYTICS_CONFIG } from './analytics-config';
import { toAnalytics, type Mixpanel } from './analytics-config.model';
import { AnalyticsService } from './analytics.service';

const managerInfo = { managerUserId: '1', managerName: 'Max' };
const document = {
  analytics: { mixpanelToken: 'project' },
  profile: { login: 'ann@company.example' },
} as ConfigDocument;

let mixpanel: { [Name in keyof Mixpanel]: ReturnType<typeof vi.fn<Mixpanel[Name]>> };

const start = (changes: Partial<ConfigDocument> = {}) => {
  // `init` has to call `loaded`, because `MixpanelProvider` holds back its events until then.
  // Without this call, `track` would never run.
  mixpanel = {
    init: vi.fn((_token, { loaded }) => loaded(mixpanel)),
    identify: vi.fn(),
    track: vi.fn(),
  };
  const window = { mixpanel, navigator: { userAgent: 'Brevane' } };
  const useValue = Promise.resolve(toAnalytics({ ...document, ...changes }, window));
  TestBed.configureTestingModule({ providers: [{ provide: ANALYTICS_CONFIG, useValue }] });
  return TestBed.inject(AnalyticsService);
};

it("sends events and page views. The caller's properties override the general ones", async () => {
  const service = start();
  service.sendPageView('Reports');
  service.sendPageView('AWS', 'Recent');
  service.sendEvent('Open_Search', 'AWS', { Screen: 'Elsewhere' });
  await vi.waitFor(() => expect(mixpanel.track).toHaveBeenCalledTimes(3));
  expect(mixpanel.identify).toHaveBeenCalledWith('ann@company.example');
  expect(mixpanel.track.mock.calls).toEqual([
    ['Page_View_Reports', { Screen: 'Reports', 'User-Agent': 'Brevane' }],
    ['Page_View_AWS', { Screen: 'AWS', 'User-Agent': 'Brevane', Tab: 'Recent' }],
    ['Open_Search', { Screen: 'Elsewhere', 'User-Agent': 'Brevane' }],
  ]);
});

it.each([
  ["doesn't track a reseller who manages the tenant", 'ResellerUser', 0],
  ['tracks an administrator of the tenant', 'TenantAdmin', 1],
])('%s', async (_, managerRole, starts) => {
  // Without providers, the service writes a warning, which is expected for the reseller.
  vi.spyOn(console, 'warn').mockReturnValue();
  start({ managerInfo: { ...managerInfo, managerRole } }).sendPageView('AWS');
  // Lets the pending promise callbacks run first. Otherwise the case with zero starts would pass
  // before the service had a chance to call `init`.
  await new Promise((resolve) => setTimeout(resolve));
  expect(mixpanel.init).toHaveBeenCalledTimes(starts);
});

it("doesn't load the Mixpanel library for a tenant without analytics", async () => {
  const $config = of({ ...document, analytics: undefined });
  // Replaces only the source of the configuration, so that the real factory of `ANALYTICS_CONFIG`
  // runs.
  TestBed.configureTestingModule({ providers: [fake(ConfigStateQuery, { $config })] });
  expect(await TestBed.inject(ANALYTICS_CONFIG)).toEqual({ disabled: false, providers: [] });
  expect(window.document.querySelector('script[src*=mxpnl]')).toBeNull();
});
