import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { transaction } from '@core/store/transaction';
import { toLoggedError } from '@core/http/logged-error.model';
import { filterDefined } from '@core/utils/stream-operators.model';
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
  type ReportPageParams,
} from '@data/reports/report.model';
import { AnalyticsReportsService } from '@data/reports/requests/analytics-reports-api.service';
import { LogReportsService } from '@data/reports/requests/log-reports-api.service';
import {
  isSameList,
  type ReportQueryParams,
  type ReportRequest,
  toReportRequest,
} from '@data/reports/requests/report-query-params.model';
import {
  BehaviorSubject,
  catchError,
  combineLatest,
  debounceTime,
  defer,
  EMPTY,
  filter,
  map,
  merge,
  type Observable,
  of,
  share,
  switchMap,
  tap,
  timer,
} from 'rxjs';
import { ReportPagingQuery } from '../paging/report-paging.query';
import { ReportPagingService } from '../paging/report-paging.service';
import { ReportNoticesService } from './report-notices.service';

const DEBOUNCE_MS = 200;
const SLOW_LOADING_MS = 5000;

/**
 * Loads the active report whenever the user's view of it or the page changes. Only the latest load
 * counts, and another report ends it.
 */
@Service({ autoProvided: false })
export class ReportLoader {
  private readonly analyticsReportsService = inject(AnalyticsReportsService);
  private readonly logReportsService = inject(LogReportsService);
  private readonly reportNoticesService = inject(ReportNoticesService);
  private readonly reportPagingQuery = inject(ReportPagingQuery);
  private readonly reportPagingService = inject(ReportPagingService);
  private readonly reportProfilesQuery = inject(ReportProfilesQuery);
  private readonly reportsViewQuery = inject(ReportsViewQuery);
  private readonly reportsViewService = inject(ReportsViewService);
  private readonly refreshes$ = new BehaviorSubject<void>(undefined);

  constructor() {
    const load$ = this.reportsViewQuery
      .selectActiveId()
      .pipe(switchMap((id) => (id === null ? EMPTY : this.followReport(id))));
    const warning$ = this.reportsViewQuery
      .selectLoading()
      .pipe(
        switchMap((loading) =>
          loading
            ? timer(SLOW_LOADING_MS).pipe(
                switchMap(() => this.reportNoticesService.warnOfSlowLoading()),
              )
            : EMPTY,
        ),
      );
    merge(load$, warning$).pipe(takeUntilDestroyed()).subscribe();
  }

  /** Loads the same page again. */
  refresh(): void {
    this.refreshes$.next();
  }

  private followReport(id: string): Observable<unknown> {
    const request$ = combineLatest([
      this.reportsViewQuery.selectPreferences(id),
      this.reportProfilesQuery.selectEntity(id).pipe(filterDefined()),
      this.refreshes$,
    ]).pipe(
      map(([preferences, profile]) => toReportRequest(preferences, profile)),
      // From now on the shown rows don't fit what is chosen.
      tap(() => this.reportsViewService.startLoading()),
      debounceTime(DEBOUNCE_MS),
      share(),
    );
    return defer(() => {
      this.reportPagingService.setAmount(null);
      this.goToInitialPage();
      return merge(
        combineLatest([request$, this.reportPagingQuery.select('params')]).pipe(
          this.beginWithNewList(),
          switchMap(([request, pageParams]) => this.load({ ...request, pageParams })),
        ),
        isLogReportProfileId(id)
          ? request$.pipe(switchMap((request) => this.count(request)))
          : EMPTY,
      );
    });
  }

  /** Another list begins at its first page, whose parameters then come as a value of their own. */
  private beginWithNewList() {
    let latest: ReportRequest | undefined;
    return filter<[ReportRequest, ReportPageParams]>(([request, pageParams]) => {
      const isSame = !latest || isSameList(latest, request);
      latest = request;
      if (isSame || isFirstPage(pageParams)) return true;
      this.reportPagingService.goToInitialPage();
      return false;
    });
  }

  private load(params: ReportQueryParams): Observable<unknown> {
    const isLog = isLogReportProfileId(params.profile.id);
    return defer(() => {
      if (!isLog) this.reportPagingService.setAmount(null);
      this.reportsViewService.startLoading();
      return this.request(params);
    }).pipe(
      map(mapReportNode),
      tap((data) => {
        // The list has become shorter.
        if (data.nodes.length === 0 && !isFirstPage(params.pageParams)) {
          return this.reportPagingService.goToInitialPage();
        }
        transaction(() => {
          this.reportsViewService.setData(data);
          if (!isLog) this.reportPagingService.setAmount(data.entries ?? null);
        });
      }),
      catchError((error: unknown) => {
        this.reportNoticesService.tellFailure(error);
        this.reportsViewService.setError(error);
        const { data } = this.reportsViewQuery.getValue();
        if (!isLog) this.reportPagingService.setAmount(data?.entries ?? null);
        return EMPTY;
      }),
    );
  }

  private request(params: ReportQueryParams): Promise<ReportData> {
    const { id } = params.profile;
    if (isCallLogReportProfileId(id)) return this.logReportsService.getCallLogReport(params);
    if (isMessageLogReportProfileId(id)) return this.logReportsService.getMessageLogReport(params);
    return this.analyticsReportsService.getReport(params);
  }

  private count(request: ReportRequest): Observable<unknown> {
    return defer(() => {
      this.reportPagingService.setAmount(null);
      return isCallLogReportProfileId(request.profile.id)
        ? this.logReportsService.getCallLogTotalAmount(request)
        : this.logReportsService.getMessageLogTotalAmount(request);
    }).pipe(
      tap((amount) => this.reportPagingService.setAmount(amount)),
      catchError((error: unknown) => {
        console.error('[ReportLoader.count]:', toLoggedError(error));
        return of(null);
      }),
    );
  }

  private goToInitialPage(): void {
    if (!isFirstPage(this.reportPagingQuery.getValue().params)) {
      this.reportPagingService.goToInitialPage();
    }
  }
}
