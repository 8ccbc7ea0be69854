/*
 * Fetches the report definitions and keeps the report profile store filled with the profiles built
 * from them. `init` hands `runLoad` two steps: one fetches the definitions and builds a stream of
 * profiles, the other subscribes the store to that stream. Because `catalogs$` uses
 * `combineLatest`, no profiles exist until dispositions, statuses and the manager's role have each
 * emitted once. After that, a change in one of them rebuilds the whole list.
 */
import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { rendererEnvironment } from '@core/environment/environment';
import { type LoadOptions, runLoad } from '@core/store/run-load';
import { filterTruthy } from '@core/utils/stream-operators.model';
import {
  combineLatest,
  firstValueFrom,
  map,
  type Observable,
  Subscription,
  switchMap,
  take,
} from 'rxjs';
import { DispositionsQuery } from '../../dispositions/dispositions.query';
import { MainStatusesQuery } from '../../statuses/main-statuses.query';
import type { ReportProfile } from '../report-profile.model';
import { AnalyticsReportsService } from '../requests/analytics-reports-api.service';
import { callLogProfile } from './call-log-profile.model';
import { messageLogProfile } from './message-log-profile.model';
import type { ReportCatalogs } from './column-sources.model';
import { mapReportProfile } from './map-profile.model';
import type { ReportProfileDefinition } from './profile-definition.model';
import { ReportProfilesStore } from './report-profiles.store';

/** Creates the report profiles, and updates them when dispositions or statuses change. */
@Service()
export class AnalyticsReportsLoader {
  private readonly analyticsReportsService = inject(AnalyticsReportsService);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly dispositionsQuery = inject(DispositionsQuery);
  private readonly mainStatusesQuery = inject(MainStatusesQuery);
  private readonly reportProfilesStore = inject(ReportProfilesStore);
  /**
   * `Subscription.EMPTY` is already closed, so the first `unsubscribe()` has no effect and needs
   * no null check.
   */
  private profilesSubscription = Subscription.EMPTY;

  /**
   * If the dispositions can't be loaded, the reports start without disposition columns. The columns
   * are added once the dispositions are available.
   */
  private readonly catalogs$: Observable<ReportCatalogs> = combineLatest({
    dispositions: this.dispositionsQuery
      .select(({ cached, error }) => cached || !!error)
      .pipe(
        filterTruthy(),
        take(1),
        switchMap(() => this.dispositionsQuery.selectAll()),
      ),
    statuses: this.mainStatusesQuery.selectStatuses({ withDeleted: true, withLoading: true }),
    managerRole: this.configStateQuery.$managerInfo.pipe(map((manager) => manager?.managerRole)),
  });

  init(options?: LoadOptions): Promise<boolean> {
    return runLoad(
      this.reportProfilesStore,
      async () => {
        // The definitions are fetched once per load. Later catalog changes reuse this array and
        // send no new request.
        const definitions = await this.analyticsReportsService.getReportProfiles();
        const profiles$ = this.catalogs$.pipe(
          map((catalogs) => createProfiles(definitions, catalogs)),
        );
        // This is a separate, short subscription that ends after the first list. An error thrown
        // in `createProfiles` rejects here, before the store's lasting subscription is replaced.
        await throwIfInvalid(profiles$);
        return profiles$;
      },
      (profiles$) => {
        // Ends the subscription of an earlier load first, so that two streams with different
        // definitions don't both write to the store.
        this.profilesSubscription.unsubscribe();
        this.profilesSubscription = profiles$.subscribe((profiles) =>
          this.reportProfilesStore.replaceMany(profiles),
        );
      },
      options,
    );
  }
}

/** Creates the profiles once, because this throws an error if the profiles file is invalid. */
const throwIfInvalid = (profiles$: Observable<ReportProfile[]>): Promise<unknown> =>
  firstValueFrom(profiles$);

function createProfiles(
  definitions: readonly ReportProfileDefinition[],
  catalogs: ReportCatalogs,
): ReportProfile[] {
  const analysisProfiles = definitions.map((definition) => {
    const profile = mapReportProfile(definition, catalogs);
    // In development builds, disabled reports are visible too.
    return { ...profile, disabled: profile.disabled && rendererEnvironment.production };
  });
  // The two log profiles are constants that don't depend on the catalogs, so each rebuild puts the
  // same objects at the start of the list.
  return [callLogProfile, messageLogProfile, ...analysisProfiles];
}
