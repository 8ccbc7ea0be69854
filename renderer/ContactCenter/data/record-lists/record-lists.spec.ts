/*
 * Tests record lists from the controller and query down to the HTTP requests, with the real store,
 * service and api in between. Tests start a call, answer the pending requests by hand and then
 * check the store. Order matters: a request must have been sent before `expectOne` looks for it,
 * and a reload finishes only after `answerLists` has answered it.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import { firstValueFrom, of, type Subscription } from 'rxjs';
import type { RecordListColumnMatch } from './record-list.model';
import { HttpRecordListsApiService, RecordListsApiService } from './record-lists-api.service';
import { RecordListsController } from './record-lists.controller';
import { RecordListsQuery } from './record-lists.query';

const base = 'https://api/lists';
const file = new File(['Phone\n1'], 'people.csv');
/**
 * Column 1 is left unmatched and two columns are comments, so the expected query is
 * `dataindexes=Phone1:0,FirstName:2` with `commentindexes=3,4`.
 */
const matches: RecordListColumnMatch[] = [
  { columnIndex: 0, columnCode: 'Phone1' },
  { columnIndex: 2, columnCode: 'FirstName' },
  { columnIndex: 3, columnCode: 'Comment' },
  { columnIndex: 4, columnCode: 'Comment' },
];

// `void` matters: Vitest runs a function returned from `beforeEach` as cleanup, and the spy is
// itself a function.
beforeEach(() => void vi.spyOn(console, 'log').mockReturnValue());

function setUp() {
  // The key `recordListsApiUrl` has to equal `endpoint` in `HttpRecordListsApiService`, or the
  // requests won't go to `base`.
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: RecordListsApiService, useClass: HttpRecordListsApiService },
      fake(ConfigStateQuery, { getEndpoints: () => of({ recordListsApiUrl: base }) }),
    ],
  });
  const http = TestBed.inject(HttpTestingController);
  return {
    http,
    answerLists: (...ids: string[]) => {
      http.expectOne(base).flush({ items: ids.map((id) => ({ id })) });
      // `match` accepts zero requests, which `expectOne` doesn't. While the usage is cached, a
      // reload asks for the lists alone.
      for (const request of http.match(`${base}/usings`)) {
        request.flush({ usings: [{ recordListId: 'old', usedInCampaigns: ['spring'] }] });
      }
    },
    controller: TestBed.inject(RecordListsController),
    query: TestBed.inject(RecordListsQuery),
  };
}

it('shows a new list as soon as it is imported', async () => {
  const { http, answerLists, controller, query } = setUp();
  // The usage is cached for ten seconds, so the clock is moved past another test's cached response.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 10_000);
  // `firstValueFrom` subscribes at once, so the usage is requested while the clock is still moved
  // forward.
  const lists = firstValueFrom(query.withLoading.selectRecordLists());
  clock.mockRestore();
  answerLists('old');
  expect(await lists).toMatchObject([{ id: 'old' }]);
  expect(query.getValue().usage).toEqual({ old: ['spring'] });

  const upload = firstValueFrom(controller.uploadRecords(file, matches, true));
  const columns = 'dataindexes=Phone1:0,FirstName:2&commentindexes=3,4';
  const request = http.expectOne(`${base}/data?breakOnLinesLimit=true&${columns}`);
  expect(request.request.body.get('file')).toMatchObject({ name: 'people.csv' });
  request.flush('', { status: 201, statusText: 'Created', headers: { 'X-CREATED-ID': 'new' } });
  expect(await upload).toMatchObject({ success: true, createdId: 'new' });
  // The upload emits before the reload is answered, so the store still has just the old list here.
  expect(query.getAll()).toMatchObject([{ id: 'old' }]);
  answerLists('old', 'new');
  await vi.waitFor(() => expect(query.getActive()).toEqual({ id: 'new' }));
  expect(query.getValue().loading).toBe(false);
});

it('unsubscribing cancels the import', () => {
  const { http, controller } = setUp();
  const upload = controller.replaceRecords('old', file, matches).subscribe();
  // The predicate compares `url`, which leaves out the query parameters. A string passed to
  // `expectOne` would have to include them.
  const request = http.expectOne(
    ({ method, url }) => method === 'PUT' && url === `${base}/old/data`,
  );
  upload.unsubscribe();
  expect(request.cancelled).toBe(true);
});

it('reloads the lists when an import gets no answer or is cancelled', async () => {
  const { http, answerLists, controller, query } = setUp();
  const lists = firstValueFrom(query.selectAll());
  answerLists('old');
  await lists;
  const isUpload = ({ url }: { url: string }) => url === `${base}/data`;
  // Two ways to lose the answer: a gateway timeout and unsubscribing. The index gives each round
  // its own list, so `new 0` from the first round can't satisfy the wait for `new 1`.
  for (const [index, lose] of [
    () => http.expectOne(isUpload).flush('', { status: 504, statusText: 'Gateway Timeout' }),
    (upload: Subscription) => upload.unsubscribe(),
  ].entries()) {
    // The argument is evaluated first, so the upload has been sent when `lose` runs.
    lose(controller.uploadRecords(file, matches).subscribe());
    expect(controller.isUncertain(file)).toBe(true);
    answerLists('old', `new ${index}`);
    await vi.waitFor(() => expect(query.hasEntity(`new ${index}`)).toBe(true));
  }
});

// Both cases fail with the same network error. Whether a slice of the file can still be read is
// all that tells them apart.
it.each([
  ['a connection that fails', async () => new ArrayBuffer(), { unanswered: true }],
  [
    'a file that the browser can no longer read',
    () => Promise.reject(new DOMException('', 'NotReadableError')),
    { fileChanged: true },
  ],
])('reports %s', async (_, arrayBuffer, errors) => {
  const { http, controller } = setUp();
  // A separate file, so that mocking `slice` doesn't affect the `file` shared by the other tests.
  const chosen = new File(['Ann'], 'people.csv');
  vi.spyOn(chosen, 'slice').mockReturnValue(Object.assign(new Blob(), { arrayBuffer }));
  const upload = firstValueFrom(controller.uploadRecords(chosen, matches));
  const request = http.expectOne(({ url }) => url === `${base}/data`);
  request.error(new ProgressEvent('error'));
  expect(await upload).toMatchObject({ success: false, errors });
});

it('reloads the lists after an import was undone', async () => {
  const { http, answerLists, controller, query } = setUp();
  const lists = firstValueFrom(query.selectAll());
  answerLists('old', 'new');
  await lists;
  const undo = controller.undoImportRecords('a+b');
  // The plus sign in the tag has to be sent as `%2B`, because a bare plus in a query is commonly
  // read as a space.
  http.expectOne(`${base}/bytag?tag=a%2Bb`).flush({});
  // The reload is sent some time after the undo request is answered. Until then `expectOne`
  // throws, and `waitFor` tries again.
  await vi.waitFor(() => answerLists('old'));
  expect(await undo).toBe(true);
  expect(query.getAll()).toEqual([{ id: 'old' }]);
});

it('keeps a list that could not be deleted', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { http, answerLists, controller, query } = setUp();
  const lists = firstValueFrom(query.selectAll());
  answerLists('old');
  await lists;
  // The refused deletion comes first because it must leave the list in place for the second round.
  // Both answers are successful HTTP responses, so the result depends on `status` in the body.
  for (const [status, isDeleted] of [
    ['InUse', false],
    ['Deleted', true],
  ] as const) {
    const deletion = controller.deleteList('old');
    http.expectOne(`${base}/old`).flush({ status });
    expect(await deletion).toBe(isDeleted);
    expect(query.hasEntity('old')).toBe(!isDeleted);
  }
});
