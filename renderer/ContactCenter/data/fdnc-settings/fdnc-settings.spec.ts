/*
 * Checks how a settings change ends when the service refuses it or its answer is lost, and how the
 * remaining waiting time is calculated. The first two tests run the real query, service and HTTP
 * class against a mocked backend, starting with the check switched on. In both, the failed update
 * reads the settings again, and the test must answer that request before the update can finish.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import { firstValueFrom, of } from 'rxjs';
import { FdncRateLimitError, secondsUntilChange } from './fdnc-settings.model';
import { FdncSettingsApiService, HttpFdncSettingsApiService } from './fdnc-settings-api.service';
import { FdncSettingsQuery } from './fdnc-settings.query';
import { FdncSettingsService } from './fdnc-settings.service';

const address = 'https://api/settings/fdnc-check';

async function setUp() {
  const getEndpoints = () => of({ instanceSettingsBaseUrl: 'https://api/settings' });
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: FdncSettingsApiService, useClass: HttpFdncSettingsApiService },
      fake(ConfigStateQuery, { getEndpoints }),
    ],
  });
  const http = TestBed.inject(HttpTestingController);
  const query = TestBed.inject(FdncSettingsQuery);
  const answerMode = (checkFdncForCampaignsMode: string) =>
    http.expectOne(address).flush({ checkFdncForCampaignsMode });
  const loading = firstValueFrom(query.selectLoading());
  // `expectOne` throws unless exactly one matching request is pending, so loading has to begin
  // before this answer.
  answerMode('Enabled');
  expect(await loading).toBe(false);
  return { http, query, answerMode };
}

it('the setting stays the same when the service refuses a change that comes too soon', async () => {
  const { http, query, answerMode } = await setUp();
  const change = TestBed.inject(FdncSettingsService).update(false);
  const request = http.expectOne(`${address}/enabled`);
  expect(request.request.body).toBe(false);
  request.flush(null, { status: 429, statusText: 'Too Many Requests' });
  // The second read is sent only after the error has passed through several promises, so the test
  // tries again until the request exists. Awaiting `change` before this answer would never finish.
  await vi.waitFor(() => answerMode('Enabled'));
  await expect(change).rejects.toBeInstanceOf(FdncRateLimitError);
  expect(query.getValue()).toMatchObject({ checkFdncForCampaignsMode: 'Enabled', loading: false });
});

it('a change counts as successful when only its answer was lost', async () => {
  const { http, query, answerMode } = await setUp();
  const change = TestBed.inject(FdncSettingsService).update(false);
  http.expectOne(`${address}/enabled`).flush(null, { status: 504, statusText: 'Gateway Timeout' });
  // The second read returns 'Disabled', which matches the requested `false`, so the service drops
  // the 504. In the test above, 'Enabled' doesn't match, so the error reaches the caller.
  await vi.waitFor(() => answerMode('Disabled'));
  await change;
  expect(query.getValue()).toMatchObject({ checkFdncForCampaignsMode: 'Disabled', loading: false });
});

// The clock stands at 12:00:00. A change at 11:59:00 plus 90 seconds allows the next one at
// 12:00:30, so 30 seconds remain. For the change at 10:00:00 the difference is negative and is
// raised to 0. A missing time can't be parsed and also gives 0.
it.each([
  ['a change a minute ago', '2026-03-01T11:59:00Z', 90, 30],
  ['an old change', '2026-03-01T10:00:00Z', 90, 0],
  ['no change', undefined, 90, 0],
])('returns the remaining waiting time after %s', (_, updatedAt, updatePeriodInSeconds, seconds) =>
  expect(
    secondsUntilChange({ updatedAt, updatePeriodInSeconds }, Date.parse('2026-03-01T12:00:00Z')),
  ).toBe(seconds),
);
