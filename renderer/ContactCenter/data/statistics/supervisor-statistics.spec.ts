/*
 * Checks when the statistics are loaded, with which settings, and which answer ends up in the
 * store. `start` builds the real query, store and settings service around a fake clock, a fake
 * `localStorage` and a fake API. Tests then complete calls or save settings, advance the clock and
 * count the requests.
 */
import { TestBed } from '@angular/core/testing';
import { WINDOW } from '@core/platform/window';
import { ReloadTriggerService } from '@core/realtime/reload-trigger.service';
import { fake } from '@core/testing/fake';
import { NEVER, Subject } from 'rxjs';
import { RealtimeInteractionsStore } from '../live-calls/realtime-interactions.store';
import { SupervisorStatisticsApiService } from './supervisor-statistics-api.service';
import type { StatisticsAnswer } from './supervisor-statistics.model';
import { SupervisorStatisticsQuery } from './supervisor-statistics.query';
import { SupervisorStatisticsService } from './supervisor-statistics.service';

const toAnswer = (ServiceLevel: number | 'NaN'): StatisticsAnswer => ({
  Statistics: { ServiceLevel, AverageWaitingTime: 12.5, MisedCallsOnHour: 3 },
});

/**
 * The fake clock must be installed before the query is created, so that its timers run on it.
 * Subscribing starts the first load, and advancing by 0 ms lets its promises settle. Every test
 * therefore begins after the first request.
 */
async function start(
  stored: Record<string, string> = {},
  loadStatistics = vi.fn(async (_threshold: number, _period: number) => toAnswer(90)),
) {
  vi.useFakeTimers();
  const completeCall$ = new Subject<{ requestGuid: string }>();
  const localStorage = {
    getItem: (key: string) => stored[key] ?? null,
    // Writes go to the object that the caller passed in, so a test can read what was saved.
    setItem: (key: string, value: string) => (stored[key] = value),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: WINDOW, useValue: { localStorage } },
      fake(ReloadTriggerService, { on: () => NEVER }),
      fake(RealtimeInteractionsStore, { completeCall$ }),
      fake(SupervisorStatisticsApiService, { loadStatistics }),
    ],
  });
  const query = TestBed.inject(SupervisorStatisticsQuery);
  query.select().subscribe();
  await vi.advanceTimersByTimeAsync(0);
  return {
    query,
    loadStatistics,
    stored,
    service: TestBed.inject(SupervisorStatisticsService),
    complete: (requestGuid: string) => completeCall$.next({ requestGuid }),
  };
}
afterEach(() => vi.useRealTimers());

const keys = {
  period: 'sw_statistics_service_level_period',
  threshold: 'sw_statistics_service_level_threshold',
};

// The defaults are 20 seconds and 15 minutes. Leading digits are enough, so "12 seconds" gives 12,
// while zero, empty text and text without a number fall back to the default.
it.each([
  [undefined, undefined, 20, 15],
  ['45', '30', 45, 30],
  ['12 seconds', '0', 12, 15],
  ['', 'an hour', 20, 15],
])('starts with the stored settings %s and %s', async (threshold, period, ...expected) => {
  const stored = {
    ...(threshold !== undefined && { [keys.threshold]: threshold }),
    ...(period !== undefined && { [keys.period]: period }),
  };
  const { loadStatistics } = await start(stored);
  expect(loadStatistics.mock.calls).toEqual([expected]);
});

it('reloads once after a burst of completed calls, but waits at most a minute', async () => {
  const { query, loadStatistics, complete } = await start();
  // The calls end at 0, 2, 4 and 6 seconds, and the repeated "a" is ignored. The wait restarts at
  // 6 seconds with "c", so the reload is due at 16 seconds. The loop ends at 8 seconds, and 7.9
  // more are just too few.
  for (const guid of ['a', 'b', 'a', 'c']) {
    complete(guid);
    await vi.advanceTimersByTimeAsync(2000);
  }
  await vi.advanceTimersByTimeAsync(7900);
  expect(loadStatistics).toHaveBeenCalledTimes(1);
  await vi.advanceTimersByTimeAsync(100);
  expect(loadStatistics).toHaveBeenCalledTimes(2);
  // This call was already counted, so even a full minute brings no reload.
  complete('a');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(loadStatistics).toHaveBeenCalledTimes(2);

  // A call each second keeps restarting the 10-second wait. Only the limit of 60 seconds, measured
  // from the first call, ends it.
  for (let second = 0; second < 59; second++) {
    complete(`busy ${second}`);
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(loadStatistics).toHaveBeenCalledTimes(2);
  await vi.advanceTimersByTimeAsync(1000);
  expect(loadStatistics).toHaveBeenCalledTimes(3);
  expect(query.getValue().loading).toBe(false);
});

it('shows the figures for the latest settings, and stores the settings', async () => {
  const answers = [20, 30, 40].map(() => Promise.withResolvers<StatisticsAnswer>());
  let request = 0;
  const loadStatistics = vi.fn((_threshold: number, _period: number) => {
    const answer = answers[request++];
    return answer ? answer.promise : Promise.reject(new Error('Unexpected'));
  });
  const { query, service, stored } = await start({}, loadStatistics);
  answers[0]?.resolve(toAnswer('NaN'));
  await vi.advanceTimersByTimeAsync(0);
  expect(query.getValue()).toMatchObject({ serviceLevel: 0, missedCalls: 3, loading: false });

  service.saveThresholdInSeconds(30);
  // Saving the same value again must not send a request.
  service.saveThresholdInSeconds(30);
  service.saveStatisticsPeriod(60);
  // The answers arrive in reverse order. The late answer for the older settings, with 30, must not
  // overwrite the 40.
  answers[2]?.resolve(toAnswer(40));
  await vi.advanceTimersByTimeAsync(0);
  answers[1]?.resolve(toAnswer(30));
  await vi.advanceTimersByTimeAsync(0);
  expect(query.getValue()).toMatchObject({ serviceLevel: 40, loading: false });
  expect(loadStatistics.mock.calls.slice(1)).toEqual([
    [30, 15],
    [30, 60],
  ]);
  expect(stored).toEqual({ [keys.threshold]: '30', [keys.period]: '60' });
});

it('retries after the first load has failed', async () => {
  const loadStatistics = vi.fn(async () => toAnswer(90));
  loadStatistics.mockRejectedValueOnce(new Error('offline'));
  const { query } = await start({}, loadStatistics);
  // After the failure, loading stays on until a retry succeeds. The reload triggers are silent, so
  // the retry comes from the load itself.
  expect(query.getValue().loading).toBe(true);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(query.getValue()).toMatchObject({ serviceLevel: 90, loading: false });
});
