import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { assertDefined } from '@core/utils/value-utils.model';
import { DateTime } from 'luxon';
import {
  combineLatest,
  distinctUntilChanged,
  filter,
  firstValueFrom,
  map,
  type Observable,
  of,
  switchMap,
} from 'rxjs';
import { ReportProfilesQuery } from '../profiles/report-profiles.query';
import type { ReportProfile } from '../report-profile.model';
import { DefaultPreferencesFactory } from './default-preferences.model';
import type { ReportPreferences } from './report-preferences.model';
import { ReportPreferencesStorage } from './report-preferences.storage';
import { ReportQueryParamsService, withEmployee } from './report-query-params.service';
import { type ReportsViewState, ReportsViewStore } from './reports-view.store';

/** The user's settings for each report, and the results of the active report. */
@Service({ autoProvided: false })
export class ReportsViewQuery extends BaseQueryEntity<ReportPreferences, ReportsViewState> {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly reportProfilesQuery = inject(ReportProfilesQuery);
  private readonly reportQueryParamsService = inject(ReportQueryParamsService);

  constructor() {
    const reportsViewStore = inject(ReportsViewStore);
    const reportProfilesQuery = inject(ReportProfilesQuery);
    const reportPreferencesStorage = inject(ReportPreferencesStorage);
    super(reportsViewStore, async () => {
      // Waits for the report profiles, because settings for unknown reports are ignored.
      const profiles = await firstValueFrom(
        reportProfilesQuery.selectLoadedEntities().pipe(filter(({ length }) => length > 0)),
      );
      reportsViewStore.set(reportPreferencesStorage.getAll(profiles));
      return true;
    });
  }

  /** Returns the stored settings for the report, or the default ones. */
  getPreferences(profile: ReportProfile): ReportPreferences {
    return (
      this.getEntity(profile.id) ??
      DefaultPreferencesFactory({ profile, userTimeZone: this.getUserTimeZone() })
    );
  }

  /** Emits the report's settings. An employee in the URL overrides the stored employee filter. */
  selectPreferences(reportId: string): Observable<ReportPreferences> {
    // `getPreferences` reads the stored settings and the time zone, so it must be called again when
    // one of them changes.
    const profileAfterEachChange$ = combineLatest([
      this.reportProfilesQuery.selectLoadedEntity(reportId),
      this.selectEntity(reportId),
      this.configStateQuery.selectUserTimezone(),
    ]).pipe(map(([profile]) => profile));
    const preferences$ = profileAfterEachChange$.pipe(
      map((profile) => {
        const message = `[ReportsViewQuery.selectPreferences]: Unknown ${reportId} profile`;
        return this.getPreferences(assertDefined(profile, message));
      }),
      distinctUntilChanged(),
    );
    return combineLatest([preferences$, this.reportQueryParamsService.employee$]).pipe(
      map(([preferences, employee]) => withEmployee(preferences, employee)),
    );
  }

  /** Emits null while no report is active. */
  selectActivePreferences(): Observable<ReportPreferences | null> {
    return this.selectActiveId().pipe(
      switchMap((id) => (id === null ? of(null) : this.selectPreferences(id))),
    );
  }

  selectTimeZoneId(reportId: string): Observable<string> {
    return this.selectPreferences(reportId).pipe(
      map(({ period }) => period.timezoneId),
      distinctUntilChanged(),
    );
  }

  /**
   * Returns the time zone from the user's profile. If the profile contains none, returns the
   * computer's.
   */
  private getUserTimeZone(): string {
    return this.configStateQuery.getValue().profile?.timezone_id || DateTime.now().zoneName;
  }
}
