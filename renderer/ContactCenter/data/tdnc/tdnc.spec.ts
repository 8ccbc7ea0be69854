/*
 * Tests the do-not-call list from the query and services down to the HTTP requests, with only the
 * endpoints and the HTTP backend replaced. Each `expectOne` fails unless exactly one matching
 * request is open, so the tests also check when requests are sent and that none is doubled.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import { firstValueFrom, of } from 'rxjs';
import { HttpTdncApiService, TdncApiService } from './tdnc-api.service';
import { TdncCampaignController } from './tdnc-campaign.controller';
import { TdncQuery } from './tdnc.query';
import { TdncService } from './tdnc.service';

const base = 'https://api/dnc';

afterEach(() => void vi.useRealTimers());

function setUp() {
  const getEndpoints = () =>
    of({ tenantDncListsApiUrl: base, getCampaignsApiUrl: 'https://api/dialer' });
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: TdncApiService, useClass: HttpTdncApiService },
      fake(ConfigStateQuery, { getEndpoints }),
    ],
  });
  return TestBed.inject(HttpTestingController);
}

it('shows the old list until the new one is loaded', async () => {
  vi.spyOn(console, 'log').mockReturnValue();
  const http = setUp();
  const query = TestBed.inject(TdncQuery);
  const lines: (number | undefined)[] = [];
  query.currentList$.subscribe((list) => lines.push(list?.validLines));
  http.expectOne(base).flush({ items: [{ id: 'a', validLines: 1 }] });
  await vi.waitFor(() => expect(lines).toEqual([1]));

  const append = firstValueFrom(
    TestBed.inject(TdncService).appendTdncRecords('a', new File([], 'a.csv')),
  );
  // The answer has no id, so `createdId` must come from the list id that was passed in.
  http.expectOne(`${base}/a/data?breakOnLinesLimit=false`).flush('');
  expect(await append).toMatchObject({ success: true, createdId: 'a' });
  http.expectOne(base).flush({ items: [{ id: 'a', validLines: 2 }] });
  // Exactly two values also proves that no null was emitted between the old list and the new one.
  await vi.waitFor(() => expect(lines).toEqual([1, 2]));
});

it('when a colleague has already replaced the list, deleting it retries until the new list is loaded', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockReturnValue();
  const http = setUp();
  const query = TestBed.inject(TdncQuery);
  const lists = firstValueFrom(query.selectAll());
  http.expectOne(base).flush({ items: [{ id: 'old' }] });
  // The first load has to finish before the deletion, so that the old list is in the store.
  await lists;
  const deletion = TestBed.inject(TdncService).deleteTdnc('old');
  // A list that is already gone counts as deleted, so 404 gives true.
  http.expectOne(`${base}/old`).flush(null, { status: 404, statusText: 'Not found' });
  expect(await deletion).toBe(true);
  // Six failures at intervals of three seconds keep the reload retrying for 18 seconds, with one
  // open request each time.
  for (let attempt = 0; attempt < 6; attempt++) {
    http.expectOne(base).flush(null, { status: 503, statusText: 'Unavailable' });
    await vi.advanceTimersByTimeAsync(3000);
  }
  http.expectOne(base).flush({ items: [{ id: 'new' }] });
  await vi.advanceTimersByTimeAsync(0);
  expect(query.getAll()).toEqual([{ id: 'new' }]);
});

it('reports why the lists could not be loaded', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const http = setUp();
  const query = TestBed.inject(TdncQuery);
  const error = firstValueFrom(query.selectError());
  // The answer succeeds but has no `items`, so its `detail` becomes the message of the error.
  http.expectOne(base).flush({ detail: 'Not for you' });
  expect(await error).toEqual(new Error('Not for you'));
});

it('adds a number to the do-not-call list of a campaign', async () => {
  const http = setUp();
  const adding = TestBed.inject(TdncCampaignController).addNumberToTdnc('spring', '+15550100001');
  const request = http.expectOne('https://api/dialer/campaigns/spring/dnc/items');
  // The body is a JSON string, hence the inner quotes, and the leading plus is removed.
  expect(request.request.body).toBe('"15550100001"');
  request.flush({});
  await adding;
});
