import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ContactOperationEvent } from '@core/realtime/contact-operation-event.model';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { transaction } from '@core/store/transaction';
import type { Subscription } from 'rxjs';
import { mapCreatedUser, mapUpdatedUser } from './user-rules.model';
import { UsersStore } from './users.store';

/** Keeps the directory current. */
@Service()
export class UsersRealtimeService {
  private readonly realtimeEventsService = inject(RealtimeEventsService);
  private readonly usersStore = inject(UsersStore);
  private readonly destroyRef = inject(DestroyRef);
  private subscription?: Subscription;

  init(): void {
    this.subscription ??= this.realtimeEventsService
      .subscribeForContactUpdates()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(({ ContactOperationEvent: event }) => event && this.apply(event));
  }

  private apply({
    createdUsers = [],
    updatedUsers = [],
    deletedUserGuids = [],
  }: ContactOperationEvent): void {
    transaction(() => {
      this.usersStore.add(createdUsers.map(mapCreatedUser));
      for (const user of updatedUsers) {
        this.usersStore.update(user.UserGuid, mapUpdatedUser(user));
      }
      this.usersStore.markDeleted(deletedUserGuids);
    });
  }
}
