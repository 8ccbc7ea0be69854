/*
 * Turns the active report's preferences, profile and page into requests, and writes the results to
 * the view and paging services. Nested switchMap calls form the path: the active ID selects the
 * settings, a change of settings builds a request, and each page of that request is loaded. A
 * change at one level cancels everything below it, so outdated answers never arrive. Rows and
 * entry count are loaded side by side and may finish in either order. A second stream watches the
 * loading state and warns when it lasts too long.
 */
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { transaction } from '@core/store/transaction';
import { toLoggedError } from '@core/http/logged-error.model';
import { filterDefined } from '@core/utils/stream-operators.model';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import { mapReportNode } from '@data/reports/group-rows.model';
import { ReportsViewQuery } from '@data/reports/preferences/reports-view.query';
import { ReportsViewService } from '@data/reports/preferences/reports-view.service';
import { ReportProfilesQuery } from '@data/reports/profiles/report-profiles.query';
import {
  isCallLogReportProfileId,
  isFirstPage,
  isLogReportProfileId,
  isMessageLogReportProfileId,
  type ReportData,
} from '@data/reports/report.model';
import type { ReportAnswer } from '@data/reports/report-results.model';
import { AnalyticsReportsService } from '@data/reports/requests/analytics-reports-api.service';
import { LogReportsService } from '@data/reports/requests/log-reports-api.service';
import {
  type ReportQueryParams,
  type ReportRequest,
  toReportRequest,
} from '@data/reports/requests/report-query-params.model';
import {
  BehaviorSubject,
  combineLatest,
  defer,
  EMPTY,
  map,
  merge,
  type Observable,
  switchMap,
  tap,
  timer,
} from 'rxjs';
import { ReportPagingQuery } from '../paging/report-paging.query';
import { ReportPagingService } from '../paging/report-paging.service';
import { repeatWithoutConnection } from './repeat-without-connection';
import { ReportNoticesService } from './report-notices.service';

/**
 * Changes in quick succession lead to one request: with changes at 0 and 150 ms, it is sent at 350
 * ms.
 */
const DEBOUNCE_MS = 200;
const SLOW_LOADING_MS = 5000;

/**
 * Loads the active report, and reloads it when the page or the settings change. A new load cancels
 * the previous one.
 */
@Service({ autoProvided: false })
export class ReportLoader {
  private readonly analyticsReportsService = inject(AnalyticsReportsService);
  private readonly campaignsService = inject(CampaignsService);
  private readonly logReportsService = inject(LogReportsService);
  private readonly reportNoticesService = inject(ReportNoticesService);
  private readonly reportPagingQuery = inject(ReportPagingQuery);
  private readonly reportPagingService = inject(ReportPagingService);
  private readonly reportProfilesQuery = inject(ReportProfilesQuery);
  private readonly reportsViewQuery = inject(ReportsViewQuery);
  private readonly reportsViewService = inject(ReportsViewService);
  /**
   * combineLatest needs a first value from every source, so with a plain Subject nothing would
   * load until refresh() is called.
   */
  private readonly refreshes$ = new BehaviorSubject<void>(undefined);

  constructor() {
    const load$ = this.reportsViewQuery
      .selectActiveId()
      .pipe(switchMap((id) => (id === null ? EMPTY : this.loadOnChanges(id))));
    const warning$ = this.reportsViewQuery
      .select(({ results }) => results.state)
      .pipe(switchMap((state) => (state === 'loading' ? this.warnIfLoadingIsSlow() : EMPTY)));
    // takeUntilDestroyed() without an argument needs an injection context, so this has to stay in
    // the constructor.
    merge(load$, warning$).pipe(takeUntilDestroyed()).subscribe();
  }

  /** Reloads the current page of the report. */
  refresh(): void {
    // Emits into loadOnChanges, which goes through the debounce again and also repeats the entry
    // count of a log.
    this.refreshes$.next();
  }

  /**
   * The warning stays open until the switchMap in the constructor unsubscribes, which happens when
   * the state changes.
   */
  private warnIfLoadingIsSlow(): Observable<never> {
    return timer(SLOW_LOADING_MS).pipe(
      switchMap(() => this.reportNoticesService.showSlowLoadingWarning()),
    );
  }

  private loadOnChanges(id: string): Observable<unknown> {
    return combineLatest([
      this.reportsViewQuery.selectPreferences(id),
      this.reportProfilesQuery.selectEntity(id).pipe(filterDefined()),
      this.refreshes$,
    ]).pipe(
      map(([preferences, profile]) => toReportRequest(preferences, profile)),
      switchMap((request) => {
        // Shows the loading state before the debounce ends, because the visible rows and any
        // pending response are already outdated.
        this.reportsViewService.startLoading();
        // Must run before loadPages subscribes, so that the first load already uses the right
        // page. The load of the previous request is cancelled by then, so a page reset can't
        // trigger it again.
        this.reportPagingService.adaptToRequest(request);
        return timer(DEBOUNCE_MS).pipe(
          switchMap(() => merge(this.loadPages(request), this.loadEntryCount(request))),
        );
      }),
    );
  }

  /**
   * Emits the current page first and then each change, without a debounce. A failed load completes
   * only the inner stream, so the next page change still works.
   */
  private loadPages(request: ReportRequest): Observable<unknown> {
    return this.reportPagingQuery
      .select('params')
      .pipe(switchMap((pageParams) => this.load({ ...request, pageParams })));
  }

  private load(request: ReportQueryParams): Observable<unknown> {
    // Needed in addition to the call in loadOnChanges, because a page change doesn't pass through
    // there.
    this.reportsViewService.startLoading();
    // Reloads the campaigns too, because the rows show the campaigns' state, and the backend
    // doesn't report changes by colleagues.
    if (request.profile.id === 'campaigns') void this.campaignsService.refreshQuietly();
    // defer sends a new request on every retry, whereas a promise created once would only repeat
    // its rejection. Mapping and display come before the error handling, so their errors are
    // reported too.
    return defer(() => this.requestReport(request)).pipe(
      map(mapReportNode),
      tap((data) => this.showAnswer({ request, data })),
      repeatWithoutConnection((error) => {
        this.reportNoticesService.reportFailure(error);
        this.reportsViewService.setFailed(request);
      }),
    );
  }

  private showAnswer(answer: ReportAnswer): void {
    const { request, data } = answer;
    // The report has become shorter, so this page no longer exists.
    if (data.nodes.length === 0 && !isFirstPage(request.pageParams)) {
      // The new page makes loadPages cancel this load and start another. The check for the first
      // page prevents an endless loop when the report is really empty.
      return this.reportPagingService.goToInitialPage();
    }
    transaction(() => {
      this.reportsViewService.setAnswer(answer);
      // An entry count of 0 in the response is kept, and only a missing one is derived.
      this.reportPagingService.setAmount(data.entries ?? this.deriveEntryCount(answer));
    });
  }

  /**
   * Returns the total number of entries, or null if it is unknown. On the last page, the total can
   * be calculated even if the request for it has failed.
   */
  private deriveEntryCount({ request, data }: ReportAnswer): number | null {
    const { pageNumber, size } = request.pageParams;
    const { amount: knownCount } = this.reportPagingQuery.getValue();
    // Pages start at 1: page 3 with size 30 and one row gives 2 * 30 + 1 = 61.
    const countUpToThisPage = (pageNumber - 1) * size + data.nodes.length;
    const hasEntries = countUpToThisPage > 0;
    const isKnownCountPossible =
      hasEntries && knownCount !== null && knownCount >= countUpToThisPage;
    // A known count of 61 is kept if the rows reach up to 30, but a known count of 20 is dropped.
    // Without any entries, the known count is ignored and the result is 0.
    if (isKnownCountPossible) return knownCount;
    const isLastPage = data.nodes.length < size;
    return isLastPage ? countUpToThisPage : null;
  }

  private requestReport(params: ReportQueryParams): Promise<ReportData> {
    const { id } = params.profile;
    if (isCallLogReportProfileId(id)) return this.logReportsService.getCallLogReport(params);
    if (isMessageLogReportProfileId(id)) return this.logReportsService.getMessageLogReport(params);
    return this.analyticsReportsService.getReport(params);
  }

  /**
   * Requests the number of entries in a call or message log. The responses for other reports
   * already contain this number.
   */
  private loadEntryCount(request: ReportRequest): Observable<unknown> {
    const { id } = request.profile;
    if (!isLogReportProfileId(id)) return EMPTY;
    // Whichever answer arrives first, a successful count wins: it overwrites a derived number, and
    // deriveEntryCount keeps it as long as the rows allow. A failure is only logged, since the
    // number may still follow from the rows.
    return defer(() =>
      isCallLogReportProfileId(id)
        ? this.logReportsService.getCallLogTotalAmount(request)
        : this.logReportsService.getMessageLogTotalAmount(request),
    ).pipe(
      tap((entryCount) => this.reportPagingService.setAmount(entryCount)),
      repeatWithoutConnection((error) =>
        console.error('[ReportLoader.loadEntryCount]:', toLoggedError(error)),
      ),
    );
  }
}
