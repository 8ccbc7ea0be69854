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
  type ClientsChanges,
  InteractionsApiService,
  type InteractionsPage,
} from './interactions-api.service';
import { InteractionsCache } from './interactions-cache';
import { InteractionsInternalService } from './interactions-internal.service';
import type { InteractionsTab } from './interactions-tab.model';
import { InteractionsStore } from './interactions.store';

const PAGE_SIZE = 200;
/**
 * The number of pages to load in parallel. Browsers allow about six parallel requests per server,
 * and one of them is kept free for the user's actions.
 */
const PAGES_AT_ONCE = 5;
/** How many interactions are written to the store at once. Writing more would block the page. */
const BATCH_SIZE = 1400;

/** How far this computer's clock may be ahead of the backend's. */
const CLOCK_TOLERANCE_MS = MS_IN_DAY;

/** Keyed by client id. */
type Clients = Map<string, Interaction>;

type LoadedTimes = Partial<Record<InteractionsTab, Date>>;

export type InteractionsLoadOptions = {
  /** The tab to load. By default, the selected tab. */
  tab?: InteractionsTab;
  /** Loads in the background, without showing that the tab is loading. */
  disableLoading?: boolean;
  /**
   * To load the next page, pass the time of the earliest call or message that is already in the
   * list.
   */
  earliest?: Date;
};

/** Loads the clients and colleagues for each tab into the store, and retries after a failure. */
@Service()
export class InteractionsLoader {
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly interactionsApiService = inject(InteractionsApiService);
  private readonly internal = inject(InteractionsInternalService);
  private readonly clientsCache = inject(InteractionsCache);
  private readonly accessControlConfig = inject(ACCESS_CONTROL_CONFIG);
  private readonly runningLoads = new Map<Promise<void>, InteractionsTab>();
  private readonly nextAttempts = new Map<InteractionsTab, NextAttempt>();

  /** The next load of all clients only requests the changes since this time. */
  private lastLoadTime?: IsoText;
  private readonly oldestLoadedTimes = new BehaviorSubject<LoadedTimes>({});
  /** Emits the time of the oldest loaded call or message on each tab. */
  readonly oldestLoadedTimes$ = this.oldestLoadedTimes.asObservable();

  private readonly loadByTab: Record<InteractionsTab, ((latest?: Date) => Promise<void>) | null> = {
    Recent: (latest) =>
      this.addRequestsPage('Recent', this.interactionsApiService.getRecent(PAGE_SIZE, { latest })),
    RecentWithInternal: (latest) =>
      this.addRequestsPage(
        'RecentWithInternal',
        this.interactionsApiService.getRecentWithInternal(PAGE_SIZE, { latest }),
      ),
    Unanswered: (latest) =>
      this.addRequestsPage(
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

  /** On failure, writes the error to the store instead of throwing it, and schedules a retry. */
  async load(options: InteractionsLoadOptions = {}): Promise<void> {
    const { selectedTab, clientsLoaded } = this.interactionsStore.getValue();
    const { tab = selectedTab, disableLoading: inBackground = false } = options;
    const { earliest: earliestLoadedTime } = options;
    const loadTab = this.loadByTab[tab];
    if (!loadTab) throw new Error('unknown integrations tab');
    if (tab === 'Clients' && clientsLoaded) return;

    // If the clients are already being loaded, clients from the cache may be visible. Setting the
    // loading state again would hide them.
    const areClientsAlreadyLoading = [...this.runningLoads.values()].includes('Clients');
    const mayShowCachedClients = tab === 'Clients' && areClientsAlreadyLoading;
    const showsLoading = !inBackground && !mayShowCachedClients;
    this.getNextAttempt(tab).reset();
    transaction(() => {
      if (showsLoading) this.interactionsStore.setLoadingTab(tab, true);
      this.clearError(tab);
    });
    try {
      await this.trackLoad(tab, loadTab(earliestLoadedTime));
    } catch (error) {
      console.error('[InteractionsLoader.load]:', tab, toLoggedError(error));
      this.interactionsStore.setFailedTab(tab, true);
      this.interactionsStore.setError({ message: 'Cannot load data.', error });
      this.getNextAttempt(tab).schedule(error);
    } finally {
      if (showsLoading) this.interactionsStore.setLoadingTab(tab, false);
    }
  }

  private clearError(tab: InteractionsTab): void {
    this.interactionsStore.setFailedTab(tab, false);
    this.interactionsStore.setError(null);
  }

  /**
   * Call this if realtime events may have been missed. Reloads the selected tab, and loads all
   * clients that have changed.
   */
  async loadMissedChanges(): Promise<void> {
    this.forgetPages();
    const tabs = new Set<InteractionsTab>([
      this.interactionsStore.getValue().selectedTab,
      'Clients',
    ]);
    await Promise.all([...tabs].map((tab) => this.reloadInBackground(tab)));
  }

  /** Whether the newest calls and messages of the tab have been loaded. */
  hasLoaded(tab: InteractionsTab): boolean {
    return tab in this.oldestLoadedTimes.value;
  }

  /**
   * Loads all clients in the background. Starts after the visible tab has loaded, because reading
   * the clients from the cache blocks the page for a moment.
   */
  loadClients(): void {
    void this.waitForLoading().then(() => this.load({ tab: 'Clients' }));
  }

  /** After this call, the next load gets all clients instead of only the changed ones. */
  requireFullLoad(): void {
    this.lastLoadTime = undefined;
  }

  /** Call this if the older pages may be outdated. Each tab then loads its older pages again. */
  forgetPages(): void {
    this.oldestLoadedTimes.next({});
  }

  /** Resolves when the given tab has finished loading. Without a tab, waits for all tabs. */
  async waitForLoading(tab?: InteractionsTab): Promise<void> {
    const loads = [...this.runningLoads].filter(([, runningTab]) => !tab || tab === runningTab);
    await Promise.allSettled(loads.map(([loading]) => loading));
  }

  /** Reloads a tab without showing a loading state. Retries until the load succeeds. */
  private async reloadInBackground(tab: InteractionsTab): Promise<void> {
    // Waits for running loads. Otherwise the new load would reuse their requests and get old data.
    await this.waitForLoading(tab);
    if (tab === 'Colleagues') {
      this.interactionsStore.update({ pageNumber: 0, colleaguesLoaded: false });
    }
    const nextAttempt = this.getNextAttempt(tab);
    const loadTab = this.loadByTab[tab];
    try {
      if (loadTab) await this.trackLoad(tab, loadTab());
      nextAttempt.reset();
      const hadFailed = this.interactionsStore.getValue().failedTabs.includes(tab);
      if (hadFailed) this.clearError(tab);
    } catch (error) {
      nextAttempt.schedule(error);
    }
  }

  private getNextAttempt(tab: InteractionsTab): NextAttempt {
    const existingAttempt = this.nextAttempts.get(tab);
    if (existingAttempt) return existingAttempt;
    const newAttempt = new NextAttempt(() => this.retryIfNeeded(tab));
    this.nextAttempts.set(tab, newAttempt);
    return newAttempt;
  }

  private retryIfNeeded(tab: InteractionsTab): void {
    // The other tabs are reloaded when the user selects them.
    const isNeeded = tab === 'Clients' || tab === this.interactionsStore.getValue().selectedTab;
    if (isNeeded) void this.reloadInBackground(tab);
  }

  private async trackLoad(tab: InteractionsTab, load: Promise<void>): Promise<void> {
    this.runningLoads.set(load, tab);
    try {
      await load;
    } finally {
      this.runningLoads.delete(load);
    }
  }

  private async addRequestsPage(
    tab: InteractionsTab,
    pageRequest: Promise<InteractionsPage>,
  ): Promise<void> {
    const { interactions, requestedAt } = await pageRequest;
    const interactionsWithTime = interactions.filter(({ lastRequestTime }) => lastRequestTime);
    // Writes the whole page at once instead of in batches, because it is short and the user is
    // looking at it.
    this.write(interactionsWithTime, requestedAt);
    const oldestTime = interactionsWithTime.at(-1)?.lastRequestTime;
    if (!oldestTime) return;
    // When the user returns to a tab, only the newest page is reloaded. The store still contains
    // the older pages, so the oldest loaded time stays the same.
    const previousOldestTime = this.oldestLoadedTimes.value[tab];
    const hasOlderPages = previousOldestTime !== undefined && previousOldestTime <= oldestTime;
    if (hasOlderPages) return;
    this.oldestLoadedTimes.next({ ...this.oldestLoadedTimes.value, [tab]: oldestTime });
  }

  /**
   * Loads the remaining colleagues, several pages at once. The first page is loaded alone, because
   * further pages only exist if it is full.
   */
  @singleFlight()
  private async loadColleagues(): Promise<void> {
    while (!this.interactionsStore.getValue().colleaguesLoaded) {
      const { pageNumber } = this.interactionsStore.getValue();
      const mayOnePageBeEnough = pageNumber === 0;
      const pageCount = mayOnePageBeEnough ? 1 : PAGES_AT_ONCE;
      const lastPageNumber = pageNumber + pageCount;
      const pageRequests: Promise<InteractionsPage>[] = [];
      for (let nextNumber = pageNumber + 1; nextNumber <= lastPageNumber; nextNumber += 1) {
        pageRequests.push(this.interactionsApiService.getColleagues(PAGE_SIZE, nextNumber));
      }
      const pages = await Promise.all(pageRequests);
      for (const page of pages) await this.addInBatches(page.interactions, page.requestedAt);
      const hasReachedEnd = pages.some(({ size }) => size < PAGE_SIZE);
      this.interactionsStore.update({
        pageNumber: lastPageNumber,
        colleaguesLoaded: hasReachedEnd,
      });
    }
  }

  @singleFlight()
  private async loadAllClients(): Promise<void> {
    const loadTime = new Date(Date.now() - CLOCK_TOLERANCE_MS).toISOString();
    try {
      if (this.lastLoadTime) await this.loadChanges(this.lastLoadTime);
      else await this.loadAndCacheClients(loadTime);
    } catch (error) {
      this.requireFullLoad();
      throw error;
    }
    this.lastLoadTime = loadTime;
    transaction(() => {
      this.interactionsStore.update({ clientsLoaded: true });
      this.internal.addPendingClients();
    });
  }

  /** Loads and caches all clients. The next visit only has to load the changes since `loadTime`. */
  private async loadAndCacheClients(loadTime: string): Promise<void> {
    const { scope } = this.accessControlConfig;
    const clients = await this.loadClientsThroughCache(loadTime);
    if (clients) void this.clientsCache.set(loadTime, [...clients.values()], scope);
  }

  /**
   * Reads the cached clients, and loads the changes since they were cached. If nothing is cached or
   * the changes can't be loaded, loads all clients.
   */
  private async loadClientsThroughCache(loadTime: string): Promise<Clients | null> {
    let oldestDataTime = loadTime;
    try {
      const cached = await this.clientsCache.get();
      if (cached) {
        oldestDataTime = cached.lastUpdateTime;
        await this.showCachedClients(cached.clients);
        const clients = keyBy(cached.clients, ({ id }) => id);
        updateClients(clients, await this.loadChanges(oldestDataTime));
        return clients;
      }
    } catch (error) {
      console.error('[InteractionsLoader.loadClientsThroughCache]:', toLoggedError(error));
      await this.clientsCache.clear();
    }
    // The cached clients may already be visible. Passes the time of the cache, so that the clients
    // who were deleted since then are removed too.
    return this.loadCompleteClients(oldestDataTime);
  }

  private async showCachedClients(clients: readonly Interaction[]): Promise<void> {
    const addBatch = async (batch: Interaction[]) => this.interactionsStore.addCached(batch);
    await processInBatches(clients, addBatch, BATCH_SIZE);
    this.interactionsStore.setLoadingTab('Clients', false);
  }

  /**
   * Loads all clients page by page, and then the changes since `changedSince`. If a client is
   * deleted during the load, the following clients move up, and the next page may skip one of them.
   * In this case, loads all pages again. Returns null if the changes can't be loaded.
   */
  private async loadCompleteClients(changedSince: string): Promise<Clients | null> {
    const knownDeletedIds = new Set<string>();
    for (;;) {
      const clients = await this.loadClientsPages();
      try {
        const deletedIds = updateClients(clients, await this.loadChanges(changedSince));
        const idsDeletedDuringLoad = deletedIds.filter((id) => !knownDeletedIds.has(id));
        const mayPagesHaveSkippedClients = idsDeletedDuringLoad.length > 0;
        if (!mayPagesHaveSkippedClients) return clients;
        for (const id of idsDeletedDuringLoad) knownDeletedIds.add(id);
      } catch (error) {
        console.error('[InteractionsLoader.loadCompleteClients]:', toLoggedError(error));
        return null;
      }
    }
  }

  private async loadClientsPages(): Promise<Clients> {
    const clients: Clients = new Map();
    for (let pageNumber = 1; ; pageNumber += 1) {
      const page = await this.interactionsApiService.getClients(pageNumber);
      await this.addInBatches(page.interactions, page.requestedAt);
      for (const client of page.interactions) clients.set(client.id, client);
      if (page.size !== CLIENTS_PAGE_SIZE) return clients;
    }
  }

  /** Loads the changes since `changedSince`, and applies them to the store. */
  private async loadChanges(changedSince: string): Promise<ClientsChanges> {
    const requestedAt = performance.now();
    const changes = await this.interactionsApiService.getClientsDiff(changedSince);
    await this.addInBatches(changes.updated, requestedAt);
    this.internal.removeDeleted(changes.deleted);
    return changes;
  }

  private async addInBatches(
    interactions: readonly Interaction[],
    requestedAt: number,
  ): Promise<void> {
    const addBatch = async (batch: Interaction[]) => this.write(batch, requestedAt);
    await processInBatches(interactions, addBatch, BATCH_SIZE);
  }

  private write(interactions: readonly Interaction[], requestedAt: number): void {
    this.interactionsStore.writeAsOf(requestedAt, () => {
      for (const interaction of interactions) this.internal.upsert(interaction);
    });
  }
}

/** Applies the changes to `clients`, and returns the ids of the clients that were removed. */
function updateClients(clients: Clients, { updated, deleted }: ClientsChanges): string[] {
  for (const client of updated) clients.set(client.id, client);
  const removedIds: string[] = [];
  for (const id of deleted) {
    const wasInList = clients.delete(id);
    if (wasInList) removedIds.push(id);
  }
  return removedIds;
}
