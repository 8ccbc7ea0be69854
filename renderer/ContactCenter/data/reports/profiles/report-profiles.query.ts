import { inject, Service } from '@angular/core';
import { RoutePaths } from '@core/routing/route-paths.model';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { whenLoaded } from '@core/store/when-loaded';
import { map, type Observable } from 'rxjs';
import { EMPLOYEE_QUERY_KEY } from '../preferences/employee-query-key.model';
import { TEAM_PRODUCTIVITY_ID } from '../report.model';
import type { ReportProfile } from '../report-profile.model';
import { AnalyticsReportsLoader } from './analytics-reports.loader';
import { ReportProfilesStore } from './report-profiles.store';

@Service()
export class ReportProfilesQuery extends BaseQueryEntity<ReportProfile> {
  constructor() {
    const analyticsReportsLoader = inject(AnalyticsReportsLoader);
    super(inject(ReportProfilesStore), (options) => analyticsReportsLoader.init(options));
  }

  /** Waits until the profiles are loaded, or have failed to load. */
  selectLoadedEntities(): Observable<readonly ReportProfile[]> {
    return whenLoaded(this, this.selectAll());
  }

  /** Waits until the profiles are loaded, or have failed to load. */
  selectLoadedEntity(id: string): Observable<ReportProfile | undefined> {
    return whenLoaded(this, this.selectEntity(id));
  }

  /** Emits the address of the report on one user's work. Null if there is no such report. */
  selectReportLinkByUser(userGuid: string): Observable<string | null> {
    return this.selectEntity(TEAM_PRODUCTIVITY_ID).pipe(
      map((profile) =>
        profile && !profile.disabled
          ? `/${RoutePaths.reports}/${profile.id}?${EMPLOYEE_QUERY_KEY}=${userGuid}`
          : null,
      ),
    );
  }
}
