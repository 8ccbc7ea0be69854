import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { whenLoaded } from '@core/store/when-loaded';
import { addTimeUnits } from '@core/utils/date-utils.model';
import { defaultIfNull, filterDefined, mapDefined } from '@core/utils/stream-operators.model';
import {
  combineLatest,
  concat,
  distinctUntilChanged,
  map,
  type Observable,
  of,
  switchMap,
  timer,
} from 'rxjs';
import { SoftphoneCalls } from '../live-calls/softphone-calls';
import { ActiveStatusesRealtimeListener } from './active-statuses-realtime.listener';
import { ActiveStatusesStore, type UserStatus } from './active-statuses.store';
import type { InnerPresence, MainStatus } from './main-status.model';
import { MainStatusesQuery } from './main-statuses.query';

const DEBOUNCE_TIME_MS = 1000;

/** The active statuses of all users. No status is emitted before the first event has arrived. */
@Service()
export class ActiveStatusesQuery extends BaseQueryEntity<UserStatus> {
  private readonly mainStatusesQuery = inject(MainStatusesQuery);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly wrapUp$ = inject(SoftphoneCalls).wrapUp$;

  constructor() {
    const activeStatusesRealtimeListener = inject(ActiveStatusesRealtimeListener);
    super(inject(ActiveStatusesStore), () => activeStatusesRealtimeListener.init());
  }

  /** Emits true while the active statuses or the catalog of statuses is loading. */
  override selectLoading(): Observable<boolean> {
    return combineLatest([super.selectLoading(), this.mainStatusesQuery.selectLoading()]).pipe(
      map(([isLoading, isCatalogLoading]) => isLoading || isCatalogLoading),
      distinctUntilChanged(),
    );
  }

  /** Emits the statuses from the backend, by user guid. */
  selectAllUserStatuses(): Observable<Readonly<Record<string, UserStatus>>> {
    return this.withInitLoading(this.select(({ entities }) => entities));
  }

  selectStoredMain(userGuid: string): Observable<string> {
    return this.withInitLoading(this.selectEntity(userGuid, ({ id }) => id).pipe(filterDefined()));
  }

  isCurrentUser(userGuid: string): Observable<boolean> {
    return this.configStateQuery.$userGuid.pipe(map((current) => current === userGuid));
  }

  /**
   * Emits the id of the status "Wrap-up" while the signed-in user is wrapping up a campaign call,
   * and null at all other times.
   */
  selectStatusFromWebphone(): Observable<string | null> {
    const isWrapUp = ({ systemPresence }: MainStatus) => systemPresence === 'wrapUp';
    return combineLatest([
      this.wrapUp$,
      this.mainStatusesQuery.selectStatuses({ filterBy: isWrapUp }),
    ]).pipe(
      map(([wrapUp, [wrapUpStatus]]) => (wrapUp && wrapUpStatus ? wrapUpStatus.id : null)),
      distinctUntilChanged(),
    );
  }

  /**
   * Emits the id of the user's status. While the signed-in user wraps up a campaign call, their
   * status is "Wrap-up", whatever the backend has sent.
   */
  selectMain(userGuid: string): Observable<string> {
    return this.isCurrentUser(userGuid).pipe(
      switchMap((isCurrent) => (isCurrent ? this.selectStatusFromWebphone() : of(null))),
      defaultIfNull(() => this.selectStoredMain(userGuid)),
    );
  }

  selectMainInfo(userGuid: string): Observable<MainStatus> {
    return this.selectMain(userGuid).pipe(
      switchMap((id) =>
        this.mainStatusesQuery.selectEntity(id).pipe(
          map((status) => {
            if (status) return status;
            throw new Error(`Status ${id} for the user ${userGuid} has not been found`);
          }),
        ),
      ),
    );
  }

  /**
   * Emits the presence of the user's current status. Unlike `selectMainInfo`, doesn't fail if the
   * status is missing from the catalog.
   */
  selectMainPresence(userGuid: string): Observable<InnerPresence | undefined> {
    return this.selectMain(userGuid).pipe(
      switchMap((id) =>
        this.mainStatusesQuery.selectEntity(id, ({ systemPresence }) => systemPresence),
      ),
      distinctUntilChanged(),
    );
  }

  /** Emits the presence that an offline user has chosen. Emits undefined for all other users. */
  selectInnerPresence(userGuid: string): Observable<InnerPresence | undefined> {
    return this.withInitLoading(this.selectEntity(userGuid, ({ innerPresence }) => innerPresence));
  }

  /** Emits the start time of the user's current status. */
  selectTime(userGuid: string): Observable<string | undefined> {
    return this.withInitLoading(this.selectEntity(userGuid, ({ lastChange }) => lastChange));
  }

  /**
   * Emits the end time of the signed-in user's wrap-up, or null if there is no wrap-up or the guid
   * belongs to another user.
   */
  selectUntilTime(userGuid: string): Observable<string | null> {
    const userWrapUp$ = this.isCurrentUser(userGuid).pipe(
      switchMap((isCurrent) => (isCurrent ? this.wrapUp$ : of(null))),
    );
    return userWrapUp$.pipe(
      mapDefined(({ start, timeInSec }) => addTimeUnits(start, 'seconds', timeInSec)),
    );
  }

  /**
   * Waits until the active statuses are loaded. Then emits each value twice: immediately, and after
   * a second if there is no newer value. Use `distinctUntilChanged` if you only need changes.
   */
  private withInitLoading<Value>(selection$: Observable<Value>): Observable<Value> {
    return whenLoaded(this, selection$).pipe(
      switchMap((value) => concat(of(value), timer(DEBOUNCE_TIME_MS).pipe(map(() => value)))),
    );
  }
}
