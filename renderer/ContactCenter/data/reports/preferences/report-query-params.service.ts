/*
 * Lets an employee's guid in the page's URL override the stored employee filter until it is
 * removed. The route's parameters feed a subject, and `withEmployee` merges its current value into
 * a copy of the settings.
 */
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { isGuid } from '@core/utils/guid-utils.model';
import { BehaviorSubject, distinctUntilChanged, map } from 'rxjs';
import { EMPLOYEE_QUERY_KEY } from './employee-query-key.model';
import type { ReportPreferences } from './report-preferences.model';

@Service({ autoProvided: false })
export class ReportQueryParamsService {
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly _employee$ = new BehaviorSubject<string | null>(null);
  /**
   * Removing the employee emits null at once, and the route reports null again after the
   * navigation. The second one is dropped here.
   */
  readonly employee$ = this._employee$.pipe(distinctUntilChanged());

  constructor() {
    this.route.queryParamMap
      .pipe(
        map((params) => params.get(EMPLOYEE_QUERY_KEY)),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe((employee) => {
        // An invalid guid is never emitted. Removing it emits null, which also clears an earlier
        // employee.
        if (employee !== null && !isGuid(employee)) void this.removeEmployeeFromUrl();
        else this._employee$.next(employee);
      });
  }

  /**
   * Call this when the user changes the filters. Otherwise, the employee in the URL would override
   * the employee filter.
   */
  async removeEmployeeFromUrl(): Promise<void> {
    this._employee$.next(null); // The URL is updated later
    if (!this.route.snapshot.queryParamMap.keys.length) return;
    // The empty object drops all query parameters, not just the employee. `replaceUrl` keeps the
    // old URL out of the browser history.
    await this.router.navigate([], { relativeTo: this.route, queryParams: {}, replaceUrl: true });
  }
}

/**
 * Replaces the whole employee filter, including its flags, and keeps the other filters.
 */
export const withEmployee = (
  preferences: ReportPreferences,
  employee: string | null,
): ReportPreferences =>
  employee
    ? { ...preferences, filters: { ...preferences.filters, employee: { guids: [employee] } } }
    : preferences;
