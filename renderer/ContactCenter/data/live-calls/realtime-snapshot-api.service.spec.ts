/*
 * Tests how long a snapshot request is reused, with a fake HTTP backend and fake timers.
 * `expectOne` throws unless exactly one matching request is open, so it also proves that two
 * simultaneous loads share a request.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import { of } from 'rxjs';
import { HttpRealtimeSnapshotApiService } from './realtime-snapshot-api.service';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('shares a snapshot for a second, but requests a new one right after a failure', async () => {
  const getEndpoints = () => of({ getRtbStatisticsUrl: 'https://backend.test' });
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      fake(ConfigStateQuery, { getEndpoints }),
    ],
  });
  const api = TestBed.runInInjectionContext(() => new HttpRealtimeSnapshotApiService());
  const backend = TestBed.inject(HttpTestingController);
  const url = 'https://backend.test/api/realtime/calls';

  const failedLoads = Promise.allSettled([api.loadSnapshot(), api.loadSnapshot()]);
  backend.expectOne(url).flush(null, { status: 500, statusText: 'Down' });
  expect((await failedLoads).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  // Runs the remaining promise callbacks, so that the service has forgotten the failed request
  // before the next load.
  await vi.advanceTimersByTimeAsync(0);

  const snapshot = api.loadSnapshot();
  backend.expectOne(url).flush({ callRequests: [] });
  expect(await snapshot).toMatchObject({ callRequests: [] });
  await vi.advanceTimersByTimeAsync(900);
  // `toBe` checks that the very same promise is returned 900 ms after the answer. Another 100 ms
  // completes the second, and the next load must send a request.
  expect(api.loadSnapshot()).toBe(snapshot);
  await vi.advanceTimersByTimeAsync(100);
  void api.loadSnapshot();
  backend.expectOne(url);
});
