import { TestBed } from '@angular/core/testing';
import { PayloadTooLargeError } from '@core/utils/api-errors.model';
import { ToastNotificationsQuery } from '@core/toasts/toast-notifications.query';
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

/** Opens the call log. Its first page holds the number 1, and it has 61 entries. */
async function openCallLog() {
  const { log, analytics } = setUpReports({ providers: [reportPagingProviders, ReportLoader] });
  log.getCallLogReport.mockImplementation(async ({ pageParams }) => answer(pageParams.pageNumber));
  log.getCallLogTotalAmount.mockResolvedValue(61);
  const view = TestBed.inject(ReportsViewQuery);
  const viewService = TestBed.inject(ReportsViewService);
  const paging = TestBed.inject(ReportPagingService);
  const loader = TestBed.inject(ReportLoader);
  viewService.setActiveId('callLog');
  await settle();
  const getShown = () => view.getValue().data?.nodes;
  const getPage = () => TestBed.inject(ReportPagingQuery).getValue();
  const getToasts = () =>
    TestBed.inject(ToastNotificationsQuery)
      .getAll()
      .map((toast) => toast.message);
  return { log, analytics, view, viewService, paging, loader, getShown, getPage, getToasts };
}
const settle = () => vi.advanceTimersByTimeAsync(250);

beforeEach(() => {
  localStorage.clear();
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

it('loads and counts a report, turns its pages, and returns to the first one for other filters', async () => {
  const { log, view, viewService, paging, getShown, getPage } = await openCallLog();
  expect(getShown()).toEqual([{ total: 1 }]);
  expect(getPage()).toMatchObject({ amount: 61 });

  paging.goTo(3);
  await settle();
  expect(getShown()).toEqual([{ total: 3 }]);
  expect(log.getCallLogTotalAmount).toHaveBeenCalledOnce();
  expect(() => paging.goTo(4)).toThrow('greater than last page');

  viewService.update('callLog', { filters: { media: true } });
  expect(view.getValue().loading).toBe(true);
  viewService.update('callLog', { filters: { results: ['missed'] } });
  await settle();
  expect(getShown()).toEqual([{ total: 1 }]);
  expect(log.getCallLogReport).toHaveBeenCalledTimes(3);
  expect(log.getCallLogTotalAmount).toHaveBeenCalledTimes(2);
});

it('shows only the answer to the latest request, and to the chosen report', async () => {
  const { log, view, viewService, paging, getShown, getPage } = await openCallLog();
  const slow = Promise.withResolvers<ReportData>();
  const slowCount = Promise.withResolvers<number>();
  log.getCallLogReport.mockReturnValueOnce(slow.promise);
  log.getCallLogTotalAmount.mockReturnValueOnce(slowCount.promise);
  viewService.update('callLog', { filters: { media: true } });
  await settle();
  expect(view.getValue().loading).toBe(true);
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
  slowCount.resolve(1000);
  await settle();
  expect(getShown()).toEqual([{ total: 7 }]);
  expect(getPage()).toMatchObject({ amount: 1, params: { pageNumber: 1 } });
});

it('returns to the first page when the chosen one has no entries any more', async () => {
  const { log, paging, getShown, getPage } = await openCallLog();
  log.getCallLogReport.mockResolvedValueOnce(answer());
  paging.goTo(3);
  await settle();
  expect(getPage().params.pageNumber).toBe(1);
  expect(getShown()).toEqual([{ total: 1 }]);
});

it('keeps the shown rows when a load fails, tells why, and loads again', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { analytics, view, viewService, loader, getShown, getToasts } = await openCallLog();
  const rows = (employee: string | null) => ({
    nodes: [{ employee: [employee] }],
    breakdowns: { primary: 'employee', secondary: 'session' },
    entries: 1,
    requestDate,
  });
  analytics.getReport.mockResolvedValueOnce(rows(null)).mockResolvedValue(rows('ann'));
  viewService.setActiveId('team-productivity');
  await settle();
  expect(view.getValue()).toMatchObject({ loading: false, data: null });
  expect(view.getValue().error).toBeTruthy();

  loader.refresh();
  await settle();
  const shown = [{ total: { employee: ['ann'] }, details: [] }];
  expect(getShown()).toEqual(shown);

  analytics.getReport.mockRejectedValueOnce(new PayloadTooLargeError());
  loader.refresh();
  await settle();
  expect(getShown()).toEqual(shown);
  expect(getToasts()).toEqual([
    expect.stringContaining('Something went wrong'),
    expect.stringContaining('too much data'),
  ]);
});

it('warns of a load that takes long, until it ends', async () => {
  const { log, loader, getToasts } = await openCallLog();
  const slow = Promise.withResolvers<ReportData>();
  log.getCallLogReport.mockReturnValueOnce(slow.promise);
  loader.refresh();
  await vi.advanceTimersByTimeAsync(4900);
  expect(getToasts()).toEqual([]);
  await vi.advanceTimersByTimeAsync(200);
  expect(getToasts()).toEqual([expect.stringContaining('Loading is taking longer')]);
  slow.resolve(answer(1));
  await vi.advanceTimersByTimeAsync(0);
  expect(getToasts()).toEqual([]);
});
