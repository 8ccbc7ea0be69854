import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AccessControlService } from '@core/access-control/access-control.service';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { follow } from '@core/store/follow';
import { ContactsRealtimeService } from './contacts-realtime.service';
import { InteractionsLoader } from './interactions-loader';
import { InteractionsRealtimeService } from './interactions-realtime.service';
import { InteractionsTabModeStorage } from './interactions-tab-mode.storage';
import { InteractionsService } from './interactions.service';
import { InteractionsStore } from './interactions.store';

/** Starts everything that fills the list and keeps it current. */
@Service()
export class InteractionsInitializer {
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly interactionsLoader = inject(InteractionsLoader);
  private readonly interactionsService = inject(InteractionsService);
  private readonly accessControlService = inject(AccessControlService);
  private readonly interactionsTabModeStorage = inject(InteractionsTabModeStorage);
  private readonly interactionsRealtimeService = inject(InteractionsRealtimeService);
  private readonly contactsRealtimeService = inject(ContactsRealtimeService);
  private readonly realtimeEventsService = inject(RealtimeEventsService);
  private readonly destroyRef = inject(DestroyRef);

  async init(): Promise<boolean> {
    // Alone it can fail, and it comes first: after a failure all of this is done again.
    await this.interactionsStore.init();
    const unansweredTabUpdateMode = this.interactionsTabModeStorage.getTabUpdateMode('Unanswered');
    if (unansweredTabUpdateMode) this.interactionsStore.update({ unansweredTabUpdateMode });
    this.interactionsRealtimeService.init();
    this.contactsRealtimeService.init();
    follow(this.interactionsStore.changes$, () => this.interactionsStore.getValue().selectedTab)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((tab) => void this.interactionsLoader.load({ tab }));
    this.interactionsLoader.loadClients();
    // Other rights show or hide what messages say.
    this.accessControlService.registerUpdateHandler(() => void this.interactionsService.refresh());
    this.realtimeEventsService.missedEvents$
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.catchUp());
    return true;
  }

  private async catchUp(): Promise<void> {
    await this.interactionsService.refresh();
    this.interactionsLoader.loadClients();
  }
}
