import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ContactOperationEvent } from '@core/realtime/contact-operation-event.model';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { transaction } from '@core/store/transaction';
import { filterDefined } from '@core/utils/stream-operators.model';
import { map, type Subscription } from 'rxjs';
import { mapCreatedUser, mapUpdatedUser } from './user-rules.model';
import { UsersStore } from './users.store';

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

  private apply({
    createdUsers = [],
    updatedUsers = [],
    deletedUserGuids = [],
  }: ContactOperationEvent): void {
    transaction(() => {
      this.usersStore.add(createdUsers.map(mapCreatedUser));
      if (updatedUsers.some((user) => this.usersStore.getEntity(user.UserGuid)?.is_legacy)) {
        this.usersStore.update({ isLegacyOutdated: true });
      }
      for (const user of updatedUsers) {
        this.usersStore.update(user.UserGuid, mapUpdatedUser(user));
      }
      this.usersStore.markDeleted(deletedUserGuids);
    });
  }
}
