/*
 * The tests drive ReportLoader through the view and paging services and answer its requests with
 * mocks. Each test starts with openCallLog, which leaves the first page of a call log on screen.
 * Time is faked, so a test changes a setting, a page or a response, lets the clock run past the
 * debounce, and then compares state, rows, page and toasts. A response queued with a "Once" mock
 * has to be set up before the action that triggers its request, and later requests fall back to
 * the standing mock.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import { PayloadTooLargeError } from '@core/utils/api-errors.model';
import { ToastNotificationsQuery } from '@core/toasts/toast-notifications.query';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import type { ReportPreferences } from '@data/reports/preferences/report-preferences.model';
import { ReportsViewQuery } from '@data/reports/preferences/reports-view.query';
import { ReportsViewService } from '@data/reports/preferences/reports-view.service';
import type { ReportData } from '@data/reports/report.model';
import { setUpReports } from '@data/reports/testing/set-up-reports';
import { ReportPagingQuery } from '../paging/report-paging.query';
import { reportPagingProviders, ReportPagingService } from '../paging/report-paging.service';
import { ReportLoader } from './report-loader';

const requestDate = '2026-03-01T10:00:00Z';
const answer = (...totals: number[]): ReportData => ({
  nodes: totals.map((total) => ({ total })),
  requestDate,
});

/** Opens the call log with 61 entries. Each page has one row that contains the page number. */
async function openCallLog() {
  // ReportLoader sets autoProvided to false, so it has to be listed here. The fake campaigns
  // service does nothing when it is asked to refresh.
  const { log, analytics } = setUpReports({
    providers: [
      reportPagingProviders,
      ReportLoader,
      fake(CampaignsService, { refreshQuietly: async () => {} }),
    ],
  });
  // The page number becomes the row's total, so a shown total of 3 proves that page 3 was
  // requested and displayed.
  log.getCallLogReport.mockImplementation(async ({ pageParams }) => answer(pageParams.pageNumber));
  // With 30 entries per page, 61 entries make three pages, and the last one holds a single row.
  // This agrees with the one-row answers: (3 - 1) * 30 + 1 = 61.
  log.getCallLogTotalAmount.mockResolvedValue(61);
  const view = TestBed.inject(ReportsViewQuery);
  const viewService = TestBed.inject(ReportsViewService);
  const paging = TestBed.inject(ReportPagingService);
  // Injecting the loader is enough to start it, because its constructor subscribes.
  const loader = TestBed.inject(ReportLoader);
  viewService.setActiveId('callLog');
  await settle();
  // These are functions, so that each call reads the current state and not the state at opening
  // time.
  const getState = () => view.getValue().results.state;
  const getShown = () => view.getValue().results.answer?.data.nodes;
  const getPage = () => TestBed.inject(ReportPagingQuery).getValue();
  const getToasts = () =>
    TestBed.inject(ToastNotificationsQuery)
      .getAll()
      .map((toast) => toast.message);
  return { log, analytics, viewService, paging, loader, getState, getShown, getPage, getToasts };
}
/**
 * 250 ms is longer than the loader's debounce of 200 ms, and far below the 5 seconds after which
 * the slow loading warning appears. The async variant also lets promise callbacks run between
 * timers.
 */
const settle = () => vi.advanceTimersByTimeAsync(250);
const rows = (count: number) => answer(...Array.from({ length: count }, (_, row) => row));

// Stored values would otherwise carry over from one test to the next. The fake clock has to be
// installed before openCallLog, which already waits with it.
beforeEach(() => {
  localStorage.clear();
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

it('loads and counts a report, turns its pages, and returns to the first page when the filters change', async () => {
  const { log, viewService, paging, getState, getShown, getPage } = await openCallLog();
  expect(getShown()).toEqual([{ total: 1 }]);
  expect(getPage()).toMatchObject({ amount: 61 });

  paging.goTo(3);
  await settle();
  expect(getShown()).toEqual([{ total: 3 }]);
  // Turning the page requests new rows but doesn't count the entries again.
  expect(log.getCallLogTotalAmount).toHaveBeenCalledOnce();
  expect(() => paging.goTo(4)).toThrow('greater than last page');

  viewService.update('callLog', { filters: { media: true } });
  // There is no wait before this check: the loading state has to appear at once, not after the
  // debounce.
  expect(getState()).toBe('loading');
  viewService.update('callLog', { filters: { results: ['missed'] } });
  await settle();
  expect(getShown()).toEqual([{ total: 1 }]);
  // The three requests are page 1, page 3, and a single one for both filter changes, because the
  // second change came within the debounce of the first.
  expect(log.getCallLogReport).toHaveBeenCalledTimes(3);
  expect(log.getCallLogTotalAmount).toHaveBeenCalledTimes(2);
});

it('shows only the answer to the latest request for the active report', async () => {
  const { log, getState, viewService, paging, getShown, getPage } = await openCallLog();
  // Promises that are resolved by hand let the test choose the moment at which an outdated answer
  // arrives.
  const slow = Promise.withResolvers<ReportData>();
  const slowCount = Promise.withResolvers<number>();
  log.getCallLogReport.mockReturnValueOnce(slow.promise);
  log.getCallLogTotalAmount.mockReturnValueOnce(slowCount.promise);
  viewService.update('callLog', { filters: { media: true } });
  await settle();
  expect(getState()).toBe('loading');
  // The page change replaces the pending request for rows, but the pending count keeps running,
  // since it doesn't depend on the page.
  paging.goTo(2);
  await settle();
  slow.resolve(answer(100));
  await settle();
  expect(getShown()).toEqual([{ total: 2 }]);

  log.getMessageLogReport.mockResolvedValue(answer(7));
  log.getMessageLogTotalAmount.mockResolvedValue(1);
  viewService.setActiveId('messageLog');
  expect(getShown()).toBeUndefined();
  await settle();
  // The late count belongs to the call log. If it were still accepted, the message log would show
  // 1000 entries instead of 1.
  slowCount.resolve(1000);
  await settle();
  expect(getShown()).toEqual([{ total: 7 }]);
  expect(getPage()).toMatchObject({ amount: 1, params: { pageNumber: 1 } });
});

it('returns to the first page when the requested page has no entries any more', async () => {
  const { log, paging, getShown, getPage } = await openCallLog();
  // Only the request for page 3 gets the empty answer. The automatic request for page 1 then uses
  // the standing mock again.
  log.getCallLogReport.mockResolvedValueOnce(answer());
  paging.goTo(3);
  await settle();
  expect(getPage().params.pageNumber).toBe(1);
  expect(getShown()).toEqual([{ total: 1 }]);
});

it('keeps the visible rows and shows the error when a reload fails', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { analytics, getState, viewService, loader, getShown, getToasts } = await openCallLog();
  const toRows = (employee: string | null) => ({
    nodes: [{ employee: [employee] }],
    breakdowns: { primary: 'employee', secondary: 'session' },
    entries: 1,
    requestDate,
  });
  // The null employee makes the first load fail although the request itself succeeds, so this also
  // covers errors that occur while an answer is processed.
  analytics.getReport.mockResolvedValueOnce(toRows(null)).mockResolvedValue(toRows('ann'));
  viewService.setActiveId('team-productivity');
  await settle();
  expect(getState()).toBe('failed');
  expect(getShown()).toBeUndefined();

  loader.refresh();
  await settle();
  const shown = [{ total: { employee: ['ann'] }, details: [] }];
  expect(getShown()).toEqual(shown);

  // This reload repeats the same request, so the rows on screen still match the settings. The
  // state therefore returns to "shown", and only a toast tells of the failure.
  analytics.getReport.mockRejectedValueOnce(new PayloadTooLargeError());
  loader.refresh();
  await settle();
  expect(getState()).toBe('shown');
  expect(getShown()).toEqual(shown);
  expect(getToasts()).toEqual([
    expect.stringContaining('Something went wrong'),
    expect.stringContaining('too much data'),
  ]);
});

// Unlike a failed reload, a failed load with changed preferences must not leave the old rows
// visible, because they would appear under settings they don't belong to.
it.each<[string, Partial<ReportPreferences>]>([
  ['period', { period: { id: '180days', timezoneId: 'America/Chicago' } }],
  ['search', { search: { type: 'note', target: 'gate' } }],
  ['columns', { shownColumns: ['callStart'] }],
])('removes the old rows when loading with another %s fails', async (_, choice) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { log, viewService, loader, getState, getShown, getPage } = await openCallLog();
  log.getCallLogReport.mockRejectedValueOnce(new PayloadTooLargeError());
  // The count has to fail as well. Otherwise its 61 would be set in spite of the failed rows, and
  // the amount wouldn't be null.
  log.getCallLogTotalAmount.mockRejectedValueOnce(new PayloadTooLargeError());
  viewService.update('callLog', choice);
  await settle();
  expect(getState()).toBe('failed');
  expect(getShown()).toBeUndefined();
  expect(getPage().amount).toBeNull();
  loader.refresh();
  await settle();
  expect(getShown()).toEqual([{ total: 1 }]);
  expect(getPage().amount).toBe(61);
});

it('ignores an answer that arrives after the user has changed the filters', async () => {
  const { log, viewService, loader, getState } = await openCallLog();
  const slow = Promise.withResolvers<ReportData>();
  log.getCallLogReport.mockReturnValueOnce(slow.promise);
  loader.refresh();
  await settle();
  viewService.update('callLog', { filters: { media: true } });
  slow.resolve(answer(100));
  // 100 ms is shorter than the debounce, so the new request hasn't been sent yet. If the old
  // answer were accepted now, the state would no longer be "loading".
  await vi.advanceTimersByTimeAsync(100);
  expect(getState()).toBe('loading');
});

it('lets the user return from a page that failed to load', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { log, paging, getState, getShown, getPage } = await openCallLog();
  log.getCallLogReport.mockRejectedValueOnce(new Error('refused'));
  paging.goTo(2);
  await settle();
  expect(getState()).toBe('failed');
  // The failure keeps both the amount and the requested page, so the user can still turn to
  // another page.
  expect(getPage()).toMatchObject({ amount: 61, params: { pageNumber: 2 } });
  paging.goTo(1);
  await settle();
  expect(getShown()).toEqual([{ total: 1 }]);
});

it('repeats a request while there is no connection, and shows one error', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { log, viewService, getState, getShown, getPage, getToasts } = await openCallLog();
  const connectionLost = new HttpErrorResponse({ status: 0 });
  log.getCallLogReport.mockRejectedValue(connectionLost);
  log.getCallLogTotalAmount.mockRejectedValue(connectionLost);
  viewService.update('callLog', { filters: { media: true } });
  // Rows and count both fail repeatedly during this time, but there is one toast: retries are
  // silent, and a failed count is only logged to the console.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(getState()).toBe('failed');
  expect(getToasts()).toHaveLength(1);
  log.getCallLogReport.mockResolvedValue(answer(5));
  log.getCallLogTotalAmount.mockResolvedValue(31);
  // Nothing triggers a reload here. The scheduled retries pick up the new answers by themselves.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(getShown()).toEqual([{ total: 5 }]);
  expect(getPage().amount).toBe(31);
});

it('calculates the number of entries from the last page when counting fails', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { log, viewService, paging, getPage } = await openCallLog();
  log.getCallLogTotalAmount.mockRejectedValueOnce(new Error('refused'));
  // The first page is full, so more entries may follow and the amount stays null. The second has 4
  // of 30 rows and must be the last, which gives 30 + 4 = 34.
  log.getCallLogReport.mockResolvedValueOnce(rows(30)).mockResolvedValueOnce(rows(4));
  viewService.update('callLog', { filters: { media: true } });
  await settle();
  expect(getPage().amount).toBeNull();
  paging.goTo(2);
  await settle();
  expect(getPage().amount).toBe(34);
});

it('drops a number of entries that the rows contradict when counting fails', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { log, loader, getPage } = await openCallLog();
  log.getCallLogTotalAmount.mockRejectedValue(new Error('refused'));
  // No rows on page 1 mean 0 entries, whatever was counted before. The 30 rows after that rule out
  // 0, but a full page doesn't reveal the total, so the amount becomes null.
  log.getCallLogReport.mockResolvedValueOnce(rows(0)).mockResolvedValueOnce(rows(30));
  loader.refresh();
  await settle();
  expect(getPage().amount).toBe(0);
  loader.refresh();
  await settle();
  expect(getPage().amount).toBeNull();
});

it('shows a warning while a load takes long', async () => {
  const { log, loader, getToasts } = await openCallLog();
  const slow = Promise.withResolvers<ReportData>();
  log.getCallLogReport.mockReturnValueOnce(slow.promise);
  loader.refresh();
  // The 5 seconds start with refresh() and include the debounce. At 4900 ms there is no toast yet,
  // and at 5100 ms there is one.
  await vi.advanceTimersByTimeAsync(4900);
  expect(getToasts()).toEqual([]);
  await vi.advanceTimersByTimeAsync(200);
  expect(getToasts()).toEqual([expect.stringContaining('Loading is taking longer')]);
  slow.resolve(answer(1));
  // Advancing by 0 ms only lets the promise callbacks run. The warning closes as soon as the state
  // is no longer "loading".
  await vi.advanceTimersByTimeAsync(0);
  expect(getToasts()).toEqual([]);
});
