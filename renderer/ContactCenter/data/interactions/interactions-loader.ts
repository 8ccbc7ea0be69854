import { DestroyRef, inject, Service } from '@angular/core';
import { ACCESS_CONTROL_CONFIG } from '@core/access-control/access-control.config';
import { toLoggedError } from '@core/http/logged-error.model';
import { NextAttempt } from '@core/store/next-attempt';
import { transaction } from '@core/store/transaction';
import { keyBy, processInBatches } from '@core/utils/array-utils.model';
import { singleFlight } from '@core/utils/async-utils.model';
import { MS_IN_DAY } from '@core/utils/time-units.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { BehaviorSubject } from 'rxjs';
import type { Interaction } from './interaction.model';
import {
  CLIENTS_PAGE_SIZE,
  InteractionsApiService,
  type InteractionsPage,
} from './interactions-api.service';
import { InteractionsCache } from './interactions-cache';
import { InteractionsInternalService } from './interactions-internal.service';
import type { InteractionsTab } from './interactions-tab.model';
import { InteractionsStore } from './interactions.store';

const PAGE_SIZE = 200;
/** Many browsers ask a service for six things at once, and the user needs one of them. */
const PAGES_AT_ONCE = 5;
/** How many interactions are written at once. More would block the page. */
const BATCH_SIZE = 1400;

/** The keys are the ids of the clients. */
type Clients = Map<string, Interaction>;

type LoadedTimes = Partial<Record<InteractionsTab, Date>>;

export type InteractionsLoadOptions = {
  /** The selected tab by default. */
  tab?: InteractionsTab;
  /** Doesn't set the loading state of the tab. */
  disableLoading?: boolean;
  /** The time of the oldest request on the list. Only older ones are loaded. */
  earliest?: Date;
};

/** Loads the interactions of the tabs. */
@Service()
export class InteractionsLoader {
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly interactionsApiService = inject(InteractionsApiService);
  private readonly internal = inject(InteractionsInternalService);
  private readonly clientsCache = inject(InteractionsCache);
  private readonly accessControlConfig = inject(ACCESS_CONTROL_CONFIG);
  private readonly running = new Map<Promise<void>, InteractionsTab>();
  private readonly nextAttempts = new Map<InteractionsTab, NextAttempt>();

  /** Set when all clients are in the store: only later changes may be missing. */
  private changedSince?: IsoText;
  private readonly lastLoadedTimes = new BehaviorSubject<LoadedTimes>({});
  /** Emits the time of the oldest request that was loaded for each tab. */
  readonly lastLoadedTimes$ = this.lastLoadedTimes.asObservable();

  private readonly loadByTab: Record<InteractionsTab, ((latest?: Date) => Promise<void>) | null> = {
    Recent: (latest) =>
      this.loadRequests('Recent', this.interactionsApiService.getRecent(PAGE_SIZE, { latest })),
    RecentWithInternal: (latest) =>
      this.loadRequests(
        'RecentWithInternal',
        this.interactionsApiService.getRecentWithInternal(PAGE_SIZE, { latest }),
      ),
    Unanswered: (latest) =>
      this.loadRequests(
        'Unanswered',
        this.interactionsApiService.getUnanswered(PAGE_SIZE, { latest }),
      ),
    Clients: () => this.loadAllClients(),
    Colleagues: () => this.loadColleagues(),
    Internal: null,
  };

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      for (const nextAttempt of this.nextAttempts.values()) nextAttempt.cancel();
    });
  }

  /**
   * Never throws for a failed request: it becomes the store's error, and the list stays as it is.
   */
  async load(options: InteractionsLoadOptions = {}): Promise<void> {
    const { tab = this.interactionsStore.getValue().selectedTab, disableLoading = false } = options;
    const loadTab = this.loadByTab[tab];
    if (!loadTab) throw new Error('unknown integrations tab');
    if (tab === 'Clients' && this.interactionsStore.getValue().clientsLoaded) return;

    // A running load of the clients is shared, and may already show them from the cache.
    const isJoining = tab === 'Clients' && [...this.running.values()].includes(tab);
    const setLoading = (loading: boolean) =>
      disableLoading || isJoining || this.interactionsStore.setLoadingTab(tab, loading);
    this.getNextAttempt(tab).reset();
    transaction(() => {
      setLoading(true);
      this.interactionsStore.setFailedTab(tab, false);
      this.interactionsStore.setError(null);
    });
    try {
      await this.track(tab, loadTab(options.earliest));
    } catch (error) {
      console.error('[InteractionsLoader.load]:', tab, toLoggedError(error));
      this.interactionsStore.setFailedTab(tab, true);
      this.interactionsStore.setError({ message: 'Cannot load data.', error });
      this.getNextAttempt(tab).schedule(error);
    } finally {
      setLoading(false);
    }
  }

  /** Loads what may have changed without an event: the selected tab, and changes of the clients. */
  async catchUp(): Promise<void> {
    this.forgetPages();
    const tabs = new Set<InteractionsTab>([
      this.interactionsStore.getValue().selectedTab,
      'Clients',
    ]);
    await Promise.all([...tabs].map((tab) => this.updateTab(tab)));
  }

  /** Whether the newest requests of the tab were loaded before. */
  hasLoaded(tab: InteractionsTab): boolean {
    return tab in this.lastLoadedTimes.value;
  }

  /**
   * Starts the load without waiting for it. Reading all clients from the cache blocks the page for a
   * moment, so the shown tab comes first.
   */
  loadClients(): void {
    void this.waitForLoading().then(() => this.load({ tab: 'Clients' }));
  }

  /** Makes the next load of the clients read all of them, and not only their changes. */
  forgetClients(): void {
    this.changedSince = undefined;
  }

  /** Makes the lists load older pages from their beginning again, since some may be missing. */
  forgetPages(): void {
    this.lastLoadedTimes.next({});
  }

  /** Resolves when no list is being loaded, or not the one of the tab. */
  async waitForLoading(tab?: InteractionsTab): Promise<void> {
    const loads = [...this.running].filter(([, runningTab]) => !tab || tab === runningTab);
    await Promise.allSettled(loads.map(([loading]) => loading));
  }

  /** Loads a tab without showing it, and goes on trying until that has succeeded. */
  private async updateTab(tab: InteractionsTab): Promise<void> {
    // The answer to a running request may be too old.
    await this.waitForLoading(tab);
    if (tab === 'Colleagues') {
      this.interactionsStore.update({ pageNumber: 0, colleaguesLoaded: false });
    }
    const nextAttempt = this.getNextAttempt(tab);
    try {
      await this.track(tab, this.loadByTab[tab]?.());
      nextAttempt.reset();
      const { failedTabs } = this.interactionsStore.getValue();
      if (!failedTabs.includes(tab)) return;
      this.interactionsStore.setFailedTab(tab, false);
      this.interactionsStore.setError(null);
    } catch (error) {
      nextAttempt.schedule(error);
    }
  }

  private getNextAttempt(tab: InteractionsTab): NextAttempt {
    let nextAttempt = this.nextAttempts.get(tab);
    if (!nextAttempt) {
      nextAttempt = new NextAttempt(() => {
        // Another tab is loaded when the user selects it.
        const isNeeded = tab === 'Clients' || tab === this.interactionsStore.getValue().selectedTab;
        if (isNeeded) void this.updateTab(tab);
      });
      this.nextAttempts.set(tab, nextAttempt);
    }
    return nextAttempt;
  }

  private async track(tab: InteractionsTab, loading?: Promise<void>): Promise<void> {
    if (!loading) return;
    this.running.set(loading, tab);
    try {
      await loading;
    } finally {
      this.running.delete(loading);
    }
  }

  private async loadRequests(
    tab: InteractionsTab,
    request: Promise<InteractionsPage>,
  ): Promise<void> {
    const { interactions, requestedAt } = await request;
    const timed = interactions.filter(({ lastRequestTime }) => lastRequestTime);
    // A page is short, and the user looks at it: a timer would put it behind other answers.
    this.write(timed, requestedAt);
    const oldest = timed.at(-1)?.lastRequestTime;
    const known = this.lastLoadedTimes.value[tab];
    // The newest page loads again with each visit of the tab, and the older ones are still there.
    if (!oldest || (known && known <= oldest)) return;
    this.lastLoadedTimes.next({ ...this.lastLoadedTimes.value, [tab]: oldest });
  }

  /** Continues after the last loaded page. Only a full first page tells that there are many. */
  @singleFlight()
  private async loadColleagues(): Promise<void> {
    while (!this.interactionsStore.getValue().colleaguesLoaded) {
      const { pageNumber } = this.interactionsStore.getValue();
      const next = Array.from(
        { length: pageNumber === 0 ? 1 : PAGES_AT_ONCE },
        (_, index) => pageNumber + 1 + index,
      );
      const pages = await Promise.all(
        next.map((number) => this.interactionsApiService.getColleagues(PAGE_SIZE, number)),
      );
      for (const page of pages) await this.add(page.interactions, page.requestedAt);
      this.interactionsStore.update({
        pageNumber: pageNumber + pages.length,
        colleaguesLoaded: pages.some(({ size }) => size < PAGE_SIZE),
      });
    }
  }

  @singleFlight()
  private async loadAllClients(): Promise<void> {
    // This computer's clock may be fast, and the service's decides what has changed since.
    const changedSince = new Date(Date.now() - MS_IN_DAY).toISOString();
    const { scope } = this.accessControlConfig;
    const lastChangedSince = this.changedSince;
    this.changedSince = undefined; // after a failure all clients are loaded again
    if (lastChangedSince) {
      await this.loadChanges(new Map(), lastChangedSince);
    } else {
      const clients =
        (await this.loadClientsThroughCache()) ?? (await this.readAllClients(changedSince));
      if (clients) void this.clientsCache.set(changedSince, [...clients.values()], scope);
    }
    this.changedSince = changedSince;
    transaction(() => {
      this.interactionsStore.update({ clientsLoaded: true });
      this.internal.addEarlyClients();
    });
  }

  /** Returns null when there is no list, or when the backend cannot say what has changed since. */
  private async loadClientsThroughCache(): Promise<Clients | null> {
    try {
      const cached = await this.clientsCache.get();
      if (!cached) return null;
      await this.showCachedClients(cached.clients);
      const clients = keyBy(cached.clients, ({ id }) => id);
      await this.loadChanges(clients, cached.lastUpdateTime);
      return clients;
    } catch (error) {
      console.error('[InteractionsLoader.loadClientsThroughCache]:', toLoggedError(error));
      await this.clientsCache.clear();
      return null;
    }
  }

  private async showCachedClients(clients: readonly Interaction[]): Promise<void> {
    const addBatch = async (batch: Interaction[]) => this.interactionsStore.addCached(batch);
    await processInBatches(clients, addBatch, BATCH_SIZE);
    this.interactionsStore.setLoadingTab('Clients', false);
  }

  /**
   * A client who is deleted meanwhile moves the others to earlier pages, and one of them past the
   * reader. So the list is read again until nobody who was read has been deleted. Returns null when
   * that cannot be found out: the list must not be kept for the next start then.
   */
  private async readAllClients(changedSince: string): Promise<Clients | null> {
    const deletedIds = new Set<string>();
    for (;;) {
      const clients = await this.readClientsPages();
      try {
        const newlyDeletedIds = (await this.loadChanges(clients, changedSince)).filter(
          (id) => !deletedIds.has(id),
        );
        if (newlyDeletedIds.length === 0) return clients;
        for (const id of newlyDeletedIds) deletedIds.add(id);
      } catch (error) {
        console.error('[InteractionsLoader.readAllClients]:', toLoggedError(error));
        return null;
      }
    }
  }

  private async readClientsPages(): Promise<Clients> {
    const clients: Clients = new Map();
    for (let pageNumber = 1; ; pageNumber += 1) {
      const page = await this.interactionsApiService.getClients(pageNumber);
      await this.add(page.interactions, page.requestedAt);
      for (const client of page.interactions) clients.set(client.id, client);
      if (page.size !== CLIENTS_PAGE_SIZE) return clients;
    }
  }

  /** Brings the changes into the list and the store. Returns who was deleted from the list. */
  private async loadChanges(clients: Clients, changedSince: string): Promise<string[]> {
    const requestedAt = performance.now();
    const { updated, deleted } = await this.interactionsApiService.getClientsDiff(changedSince);
    await this.add(updated, requestedAt);
    this.internal.removeDeleted(deleted);
    for (const client of updated) clients.set(client.id, client);
    return deleted.filter((id) => clients.delete(id));
  }

  private async add(interactions: readonly Interaction[], requestedAt: number): Promise<void> {
    const addBatch = async (batch: Interaction[]) => this.write(batch, requestedAt);
    await processInBatches(interactions, addBatch, BATCH_SIZE);
  }

  private write(interactions: readonly Interaction[], requestedAt: number): void {
    this.interactionsStore.writeAnswer(requestedAt, () => {
      for (const interaction of interactions) this.internal.upsert(interaction);
    });
  }
}
