import { inject, Service } from '@angular/core';
import { RoutePaths } from '@core/routing/route-paths.model';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { whenLoaded } from '@core/store/when-loaded';
import type { Observable } from 'rxjs';
import { ReportAccessControlService } from '../../access/report-access-control.service';
import { EMPLOYEE_QUERY_KEY } from '../preferences/employee-query-key.model';
import { TEAM_PRODUCTIVITY_ID } from '../report.model';
import { isReportProfileAvailable, type ReportProfile } from '../report-profile.model';
import { AnalyticsReportsLoader } from './analytics-reports.loader';
import { ReportProfilesStore } from './report-profiles.store';

@Service()
export class ReportProfilesQuery extends BaseQueryEntity<ReportProfile> {
  private readonly reportAccessControlService = inject(ReportAccessControlService);

  constructor() {
    const analyticsReportsLoader = inject(AnalyticsReportsLoader);
    super(inject(ReportProfilesStore), (options) => analyticsReportsLoader.init(options));
  }

  /** Waits until the profiles have been loaded or have failed to load. */
  selectLoadedEntities(): Observable<readonly ReportProfile[]> {
    return whenLoaded(this, this.selectAll());
  }

  /** Waits until the profiles have been loaded or have failed to load. */
  selectLoadedEntity(id: string): Observable<ReportProfile | undefined> {
    return whenLoaded(this, this.selectEntity(id));
  }

  /** Returns the profiles of the reports that the user may open. */
  getAvailable(): readonly ReportProfile[] {
    const rights = {
      mayViewBasicReports: this.reportAccessControlService.mayViewBasic(),
      mayViewAdvancedReports: this.reportAccessControlService.mayViewAdvanced(),
    };
    return this.getAll().filter((profile) => isReportProfileAvailable(profile, rights));
  }

  /**
   * Returns the link to the user's productivity report, or null if the signed-in user can't open
   * it.
   */
  getReportLinkByUser(userGuid: string): string | null {
    const profile = this.getAvailable().find(({ id }) => id === TEAM_PRODUCTIVITY_ID);
    if (!profile) return null;
    return `/${RoutePaths.reports}/${profile.id}?${EMPLOYEE_QUERY_KEY}=${userGuid}`;
  }
}
