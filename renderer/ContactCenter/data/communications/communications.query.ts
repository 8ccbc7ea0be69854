import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { rendererEnvironment } from '@core/environment/environment';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { isSameList } from '@core/store/read-on-change';
import { filterDefined, filterFalsy } from '@core/utils/stream-operators.model';
import {
  combineLatest,
  distinctUntilChanged,
  map,
  merge,
  type Observable,
  of,
  startWith,
  switchMap,
  take,
  throttle,
  timer,
} from 'rxjs';
import { InteractionsQuery } from '../interactions/interactions.query';
import { UsersQuery } from '../users/users.query';
import type { CommunicationItem } from './communication-item.model';
import { isSameParty, mapFromRequestModels } from './communication-request-mapper.model';
import { type CommunicationRequest, compareByCreated } from './communication-request.model';
import { CommunicationsInternalService } from './communications-internal.service';
import { CommunicationsRealtimeService } from './communications-realtime.service';
import { type CommunicationsState, CommunicationsStore } from './communications.store';

/** Provides the calls and messages with the open client or colleague, oldest first. */
@Service()
export class CommunicationsQuery extends BaseQueryEntity<
  CommunicationRequest,
  CommunicationsState
> {
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly usersQuery = inject(UsersQuery);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly internal = inject(CommunicationsInternalService);
  readonly clientMessages$ = inject(CommunicationsRealtimeService).clientMessages$;

  constructor() {
    const store = inject(CommunicationsStore);
    const realtimeService = inject(CommunicationsRealtimeService);
    super(
      store,
      () => {
        realtimeService.init();
        return true;
      },
      { sortBy: compareByCreated },
    );
  }

  /**
   * Emits the calls and messages with the open client or colleague, or null if there are none. With
   * `auditing`, which is meant for large tenants, most changes are only emitted every few seconds.
   */
  selectCommunication$({ auditing = false } = {}): Observable<readonly CommunicationItem[] | null> {
    return this.select('activeContact').pipe(
      // Starts a new throttle for each client or colleague, so that their calls and messages appear
      // without a delay when the user opens them.
      switchMap((activeContact) => {
        if (!activeContact) return of([]);
        const items$ = this.selectItems();
        return auditing ? this.throttleForHugeTenant(items$) : items$;
      }),
      distinctUntilChanged(isSameList),
      map((items) => (items.length > 0 ? items : null)),
    );
  }

  selectLastCommunication$(): Observable<CommunicationItem | null> {
    return this.selectCommunication$().pipe(
      map((items) => items?.at(-1) ?? null),
      distinctUntilChanged(),
    );
  }

  /** Emits whether the note on the call or message is being saved or deleted. */
  selectNoteLoading(requestGuid: string): Observable<boolean> {
    return this.select(({ loadingByRequests }) => !!loadingByRequests[requestGuid]?.note);
  }

  selectAccessLoading(requestGuid: string): Observable<boolean> {
    return this.select(({ loadingByRequests }) => !!loadingByRequests[requestGuid]?.access);
  }

  /**
   * Emits whether the backend has refused access to the content of the call or message. Emits false
   * if access was never checked.
   */
  selectRequestBlocked(requestGuid: string, { waitForLoading = false } = {}): Observable<boolean> {
    const isBlocked$ = this.select(({ blockedRequests }) => !!blockedRequests[requestGuid]);
    if (!waitForLoading) return isBlocked$;
    const loadingEnd$ = this.selectAccessLoading(requestGuid).pipe(filterFalsy(), take(1));
    return loadingEnd$.pipe(switchMap(() => isBlocked$));
  }

  /**
   * Emits a new list only every few seconds, except after changes that the user expects to see
   * immediately.
   */
  private throttleForHugeTenant(
    items$: Observable<readonly CommunicationItem[]>,
  ): Observable<readonly CommunicationItem[]> {
    const selectDelayEnd = (items: readonly CommunicationItem[]) => {
      const isWaitingForFirstItems = items.length === 0;
      const delayMs = isWaitingForFirstItems ? 0 : rendererEnvironment.hugeTenant.updateDelayMs;
      return merge(timer(delayMs), this.internal.immediateChanges$);
    };
    return items$.pipe(throttle(selectDelayEnd, { leading: true, trailing: true }));
  }

  private selectItems(): Observable<readonly CommunicationItem[]> {
    const interaction$ = this.interactionsQuery
      .selectActive()
      .pipe(filterDefined(), distinctUntilChanged(isSameParty));
    const userChanges$ = this.usersQuery.selectEntityAction().pipe(startWith(null));
    return combineLatest([
      interaction$,
      this.configStateQuery.$userGuid,
      this.selectAll(),
      this.usersQuery.withLoading(userChanges$),
    ]).pipe(
      map(([interaction, currentUserGuid, requests]) => {
        const findUser = (guid: string) => this.usersQuery.getExistingUser(guid);
        return mapFromRequestModels(requests, { interaction, currentUserGuid, findUser });
      }),
    );
  }
}
