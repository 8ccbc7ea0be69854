import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ContactOperationEvent } from '@core/realtime/contact-operation-event.model';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { transaction } from '@core/store/transaction';
import { filterDefined } from '@core/utils/stream-operators.model';
import { delay, filter, map, Subject, type Subscription } from 'rxjs';
import { mapCreatedUser, mapUpdatedUser } from './user-rules.model';
import { UsersStore } from './users.store';

/**
 * Events don't contain `is_legacy`, so the page reloads the users after an event about a legacy
 * user. Without this delay, it would also reload after the signed-in user's own changes, although
 * the response to a change contains `is_legacy`.
 */
const OWN_ANSWER_MS = 1000;

@Service()
export class UsersRealtimeService {
  private readonly usersStore = inject(UsersStore);
  private readonly events$ = inject(RealtimeEventsService)
    .subscribeForContactUpdates()
    .pipe(
      map(({ ContactOperationEvent: event }) => event),
      filterDefined(),
      takeUntilDestroyed(),
    );
  private subscription?: Subscription;
  private readonly changedLegacyGuids = new Subject<readonly string[]>();

  constructor() {
    this.changedLegacyGuids
      .pipe(
        delay(OWN_ANSWER_MS),
        filter((guids) => this.hasLegacyUser(guids)),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.usersStore.update({ areLegacyFlagsOutdated: true }));
  }

  /**
   * Loads the users, and applies events from then on. Events that arrive during the load are
   * applied after it, because the response may be older than these events.
   */
  async loadAndApplyEvents(load: () => Promise<boolean>): Promise<boolean> {
    const eventsDuringLoad: ContactOperationEvent[] = [];
    const collectingSubscription = this.events$.subscribe((event) => eventsDuringLoad.push(event));
    const isLoaded = await load();
    collectingSubscription.unsubscribe();
    if (!isLoaded) return false;
    for (const event of eventsDuringLoad) this.applyEvent(event);
    this.subscription ??= this.events$.subscribe((event) => this.applyEvent(event));
    return true;
  }

  private hasLegacyUser(guids: readonly string[]): boolean {
    return guids.some((guid) => this.usersStore.getEntity(guid)?.is_legacy);
  }

  private applyEvent({
    createdUsers = [],
    updatedUsers = [],
    deletedUserGuids = [],
  }: ContactOperationEvent): void {
    transaction(() => {
      this.usersStore.add(createdUsers.map(mapCreatedUser));
      const guids = updatedUsers.map(({ UserGuid: guid }) => guid);
      if (this.hasLegacyUser(guids)) this.changedLegacyGuids.next(guids);
      for (const user of updatedUsers) {
        this.usersStore.update(user.UserGuid, mapUpdatedUser(user));
      }
      this.usersStore.markDeleted(deletedUserGuids);
    });
  }
}
