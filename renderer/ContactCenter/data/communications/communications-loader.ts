import { DestroyRef, inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { NextAttempt } from '@core/store/next-attempt';
import { transaction } from '@core/store/transaction';
import { type ActiveContact, ActiveContactKind } from './active-contact.model';
import { type CommunicationRequest, compareByCreated } from './communication-request.model';
import { CommunicationsApiService } from './communications-api.service';
import { CommunicationsInternalService } from './communications-internal.service';
import { CommunicationsStore } from './communications.store';

/** After the start of a load, guids are collected for this long and then loaded together. */
const COLLECTION_MS = 2000;

/**
 * The progress of loading the history with a client or colleague. Each reload creates a new object,
 * so that responses to earlier loads are ignored.
 */
type HistoryLoad = {
  readonly contact: ActiveContact;
  /** The guids of the calls and messages that will be loaded next. */
  readonly queuedGuids: Set<string>;
  runningLoads: number;
  /**
   * The time of the oldest call or message on the loaded pages, so that the next page can continue
   * from there. Calls and messages that were loaded by guid may be older.
   */
  oldestPaged?: string;
};

/** Loads the calls and messages with the open client or colleague page by page, newest first. */
@Service()
export class CommunicationsLoader {
  private readonly communicationsApiService = inject(CommunicationsApiService);
  private readonly communicationsStore = inject(CommunicationsStore);
  private readonly internal = inject(CommunicationsInternalService);
  /** Null while no client or colleague is open. */
  private historyLoad: HistoryLoad | null = null;
  /** Only set while guids for the next load are being collected. */
  private collectionTimer?: ReturnType<typeof setTimeout>;
  private readonly nextAttempt = new NextAttempt(() => this.fetchAgain());

  constructor() {
    inject(DestroyRef).onDestroy(() => this.nextAttempt.cancel());
  }

  /** Opens and loads the history with a client or colleague. Null closes the history. */
  open(activeContact: ActiveContact | null): void {
    clearTimeout(this.collectionTimer);
    this.collectionTimer = undefined;
    this.nextAttempt.reset();
    this.historyLoad = activeContact
      ? { contact: activeContact, queuedGuids: new Set(), runningLoads: 0 }
      : null;
    transaction(() => {
      this.communicationsStore.update({
        activeContact,
        isFull: false,
        wantedGuids: [],
        loading: false,
        error: null,
      });
      if (activeContact) this.load();
    });
  }

  /**
   * Loads the calls and messages with these guids. Without guids, loads the next older page. For
   * two seconds after a load has started, only collects guids for the next load.
   */
  load(guids: readonly string[] = []): void {
    if (!this.historyLoad) throw new Error('active contact has to be selected before loading');
    const { isFull } = this.communicationsStore.getValue();
    if (guids.length > 0) this.queueGuids(this.historyLoad, guids);
    const isCollectingGuids = this.collectionTimer !== undefined;
    if (isCollectingGuids) return;
    if (this.historyLoad.queuedGuids.size > 0) this.loadQueuedGuids();
    else if (!isFull) void this.fetchPage(this.historyLoad);
  }

  /** Reloads the history, starting with the newest page. The loaded items stay visible. */
  reload(): void {
    const { activeContact, wantedGuids } = this.communicationsStore.getValue();
    if (!activeContact) return;
    transaction(() => {
      this.open(activeContact);
      this.load(wantedGuids);
    });
  }

  /** Lets the user retry a failed load without waiting for the next automatic attempt. */
  retry(): void {
    this.nextAttempt.reset();
    if (this.historyLoad) void this.fetchPage(this.historyLoad);
  }

  /** Loads and returns the latest version of a call or message, without updating the store. */
  async fetchRequest(requestGuid: string): Promise<CommunicationRequest | undefined> {
    if (!this.historyLoad) return undefined;
    const [request] = await this.requestCommunications(this.historyLoad, [requestGuid]);
    return request;
  }

  private queueGuids({ queuedGuids }: HistoryLoad, guids: readonly string[]): void {
    for (const guid of guids) queuedGuids.add(guid);
    this.communicationsStore.update(({ wantedGuids }) => ({
      wantedGuids: [...new Set([...wantedGuids, ...guids])],
    }));
  }

  private loadQueuedGuids(): void {
    if (!this.historyLoad) return;
    const guids = [...this.historyLoad.queuedGuids];
    this.historyLoad.queuedGuids.clear();
    if (guids.length > 0) void this.fetchGuids(this.historyLoad, guids);
  }

  private fetchAgain(): void {
    if (this.historyLoad) void this.fetchPage(this.historyLoad, { isAutomaticRetry: true });
  }

  /** Loads the next older page. During an automatic retry, the previous error stays visible. */
  private async fetchPage(
    historyLoad: HistoryLoad,
    { isAutomaticRetry = false } = {},
  ): Promise<void> {
    this.startLoad(historyLoad);
    if (!isAutomaticRetry) this.communicationsStore.update({ loading: true, error: null });
    const { entities: requestsBeforeLoad } = this.communicationsStore.getValue();
    let page: CommunicationRequest[];
    try {
      page = await this.requestCommunications(historyLoad);
    } catch (error) {
      if (!isAutomaticRetry) {
        console.error('[CommunicationsLoader.fetchPage]:', toLoggedError(error));
      }
      this.finishLoad(historyLoad, () => this.showErrorAndRetry(error));
      return;
    }
    this.finishLoad(historyLoad, () => {
      this.addLoadedRequests(page, requestsBeforeLoad);
      this.moveToNextPage(historyLoad, page);
    });
  }

  private async fetchGuids(historyLoad: HistoryLoad, guids: readonly string[]): Promise<void> {
    this.startLoad(historyLoad);
    // Keeps the previous error, because the page that failed to load is still missing.
    this.communicationsStore.setLoading(true);
    const { entities: requestsBeforeLoad } = this.communicationsStore.getValue();
    let loadedRequests: CommunicationRequest[];
    try {
      loadedRequests = await this.requestCommunications(historyLoad, guids);
    } catch (error) {
      console.error('[CommunicationsLoader.fetchGuids]:', toLoggedError(error));
      this.finishLoad(historyLoad, () => {
        // The missing calls and messages are probably new, so the retry loads the newest page.
        this.letRetryStartAtNewestPage(historyLoad);
        this.showErrorAndRetry(error);
        this.removeWantedGuids(guids);
      });
      return;
    }
    this.finishLoad(historyLoad, () => {
      this.addLoadedRequests(loadedRequests, requestsBeforeLoad);
      this.removeWantedGuids(guids);
    });
  }

  private startLoad(historyLoad: HistoryLoad): void {
    historyLoad.runningLoads += 1;
    this.startCollectingGuids();
  }

  private startCollectingGuids(): void {
    clearTimeout(this.collectionTimer);
    this.collectionTimer = setTimeout(() => {
      this.collectionTimer = undefined;
      this.loadQueuedGuids();
    }, COLLECTION_MS);
  }

  /**
   * Applies the result of a load. Ignores the result if the history was closed or reloaded in the
   * meantime.
   */
  private finishLoad(historyLoad: HistoryLoad, applyResult: () => void): void {
    if (historyLoad !== this.historyLoad) return;
    transaction(() => {
      applyResult();
      historyLoad.runningLoads -= 1;
      this.communicationsStore.setLoading(historyLoad.runningLoads > 0);
    });
    this.internal.showChangesImmediately();
  }

  private showErrorAndRetry(error: unknown): void {
    this.communicationsStore.setError(error);
    this.nextAttempt.schedule(error);
  }

  private addLoadedRequests(
    loadedRequests: readonly CommunicationRequest[],
    requestsBeforeLoad: Readonly<Record<string, CommunicationRequest>>,
  ): void {
    const historyRequests = loadedRequests.filter((request) =>
      this.internal.isContactActive(request),
    );
    const mergedRequests = historyRequests.map((request) =>
      this.keepNewerChanges(request, requestsBeforeLoad[request.requestGuid]),
    );
    this.internal.addOrUpdate(mergedRequests);
  }

  /**
   * Keeps changes from realtime events that arrived during the load, such as the end of a call,
   * because they are newer than the loaded data.
   */
  private keepNewerChanges(
    loadedRequest: CommunicationRequest,
    requestBeforeLoad: CommunicationRequest | undefined,
  ): CommunicationRequest {
    const currentRequest = this.communicationsStore.getEntity(loadedRequest.requestGuid);
    const hasChangedDuringLoad = currentRequest !== requestBeforeLoad;
    return hasChangedDuringLoad ? { ...loadedRequest, ...currentRequest } : loadedRequest;
  }

  private removeWantedGuids(guids: readonly string[]): void {
    this.communicationsStore.update(({ wantedGuids }) => ({
      wantedGuids: wantedGuids.filter((guid) => !guids.includes(guid)),
    }));
  }

  private requestCommunications(
    { contact, oldestPaged }: HistoryLoad,
    guids?: readonly string[],
  ): Promise<CommunicationRequest[]> {
    const options = guids ? { guids } : { latest: oldestPaged };
    if (contact.kind === ActiveContactKind.Collegue) {
      return this.communicationsApiService.getColleagueCommunications(contact.userId, options);
    }
    return this.communicationsApiService.getClientCommunications({
      ...options,
      numbers: contact.phones,
    });
  }

  private moveToNextPage(historyLoad: HistoryLoad, page: readonly CommunicationRequest[]): void {
    this.nextAttempt.reset();
    this.communicationsStore.setError(null);
    const [oldestRequest] = page.toSorted(compareByCreated);
    if (oldestRequest) historyLoad.oldestPaged = oldestRequest.created;
    else this.communicationsStore.update({ isFull: true });
  }

  private letRetryStartAtNewestPage(historyLoad: HistoryLoad): void {
    historyLoad.oldestPaged = undefined;
    this.communicationsStore.update({ isFull: false });
  }
}
