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
 * The answer to the user's own change of members comes a moment after its event. It tells who is still
 * a legacy member, so that the whole list need not be read again.
 */
const OWN_ANSWER_MS = 1000;

/** Keeps the directory current. */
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
  private readonly legacyChanges = new Subject<readonly string[]>();

  constructor() {
    this.legacyChanges
      .pipe(
        delay(OWN_ANSWER_MS),
        filter((guids) => this.hasLegacy(guids)),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.usersStore.update({ isLegacyOutdated: true }));
  }

  /**
   * Follows the events from the first successful load on. Those that come during a load are applied
   * after it too, since its answer may be older.
   */
  async applyAfter(load: () => Promise<boolean>): Promise<boolean> {
    const news: ContactOperationEvent[] = [];
    const collecting = this.events$.subscribe((event) => news.push(event));
    const isLoaded = await load();
    collecting.unsubscribe();
    if (!isLoaded) return false;
    for (const event of news) this.apply(event);
    this.subscription ??= this.events$.subscribe((event) => this.apply(event));
    return true;
  }

  private hasLegacy(guids: readonly string[]): boolean {
    return guids.some((guid) => this.usersStore.getEntity(guid)?.is_legacy);
  }

  private apply({
    createdUsers = [],
    updatedUsers = [],
    deletedUserGuids = [],
  }: ContactOperationEvent): void {
    transaction(() => {
      this.usersStore.add(createdUsers.map(mapCreatedUser));
      const guids = updatedUsers.map(({ UserGuid: guid }) => guid);
      if (this.hasLegacy(guids)) this.legacyChanges.next(guids);
      for (const user of updatedUsers) {
        this.usersStore.update(user.UserGuid, mapUpdatedUser(user));
      }
      this.usersStore.markDeleted(deletedUserGuids);
    });
  }
}
