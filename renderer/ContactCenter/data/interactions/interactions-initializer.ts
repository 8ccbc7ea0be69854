/*
 * Starts the interactions data: entries for drafts come first, then the stored tab mode, the
 * realtime services and the subscriptions. From then on, a tab selection, a draft change in
 * another window or a reload trigger leads to a call on the loader or the interactions service,
 * and results reach the UI through the shared store. The subscriptions end when the service is
 * destroyed.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ReloadTriggerService } from '@core/realtime/reload-trigger.service';
import { readOnChange } from '@core/store/read-on-change';
import { ContactsRealtimeService } from './contacts-realtime.service';
import { InteractionDraftStorage } from './interaction-draft.storage';
import { InteractionsLoader } from './interactions-loader';
import { InteractionsRealtimeService } from './interactions-realtime.service';
import { InteractionsTabModeStorage } from './interactions-tab-mode.storage';
import { InteractionsService } from './interactions.service';
import { InteractionsStore } from './interactions.store';

/** Loads the selected tab and all clients, and keeps them up to date. */
@Service()
export class InteractionsInitializer {
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly interactionsLoader = inject(InteractionsLoader);
  private readonly interactionsService = inject(InteractionsService);
  private readonly interactionDraftStorage = inject(InteractionDraftStorage);
  private readonly interactionsTabModeStorage = inject(InteractionsTabModeStorage);
  private readonly interactionsRealtimeService = inject(InteractionsRealtimeService);
  private readonly contactsRealtimeService = inject(ContactsRealtimeService);
  private readonly reloadTriggerService = inject(ReloadTriggerService);
  /**
   * Passed to `takeUntilDestroyed` explicitly, because the subscriptions are created after an
   * `await`, outside the injection context.
   */
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Resolves to true without waiting for the tab or the clients to load. Rejects if adding the
   * draft entries fails, before anything is subscribed.
   */
  async init(): Promise<boolean> {
    // If this step fails, `init` runs again. Subscribing before this step would then create
    // duplicate subscriptions.
    await this.interactionsStore.addEntriesForDrafts();
    this.restoreTabUpdateMode();
    this.interactionsRealtimeService.init();
    this.contactsRealtimeService.init();
    this.loadTabWhenSelected();
    this.interactionDraftStorage.changesInOtherWindows$
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((change) => this.interactionsService.applyDraftOfOtherWindow(change));
    // Comes after `loadTabWhenSelected`, because `loadClients` only waits for loads that are
    // already running when it is called.
    this.interactionsLoader.loadClients();
    this.reloadWhenOutdated();
    return true;
  }

  private restoreTabUpdateMode(): void {
    const unansweredTabUpdateMode = this.interactionsTabModeStorage.getTabUpdateMode('Unanswered');
    // Without a stored mode, the store keeps its current one.
    if (unansweredTabUpdateMode) this.interactionsStore.update({ unansweredTabUpdateMode });
  }

  private loadTabWhenSelected(): void {
    const selectedTab$ = readOnChange(
      this.interactionsStore.stateChanges$,
      () => this.interactionsStore.getValue().selectedTab,
    );
    selectedTab$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((tab) => {
      // A tab that was loaded before keeps showing its previous list during the reload.
      const keepsPreviousList = this.interactionsLoader.hasLoaded(tab);
      // The promise can be dropped, because `load` catches failed requests, writes the error to
      // the store and schedules a retry.
      void this.interactionsLoader.load({ tab, disableLoading: keepsPreviousList });
    });
  }

  private reloadWhenOutdated(): void {
    const missedEvents$ = this.reloadTriggerService.on('start', 'break');
    // The clients' part usually requests only changes, counted from one day before the last load:
    // after a load on Tuesday at noon, changes since Monday at noon.
    missedEvents$
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.interactionsLoader.loadMissedChanges());
    const rightsChanges$ = this.reloadTriggerService.on('rights');
    rightsChanges$
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.interactionsService.reload());
  }
}
