import { DestroyRef, inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { NextAttempt } from '@core/store/next-attempt';
import { transaction } from '@core/store/transaction';
import { type ActiveContact, ActiveContactKind } from './active-contact.model';
import { type CommunicationRequest, compareByCreated } from './communication-request.model';
import { CommunicationsApiService } from './communications-api.service';
import { CommunicationsInternalService } from './communications-internal.service';
import { CommunicationsStore } from './communications.store';

const SPACING_MS = 2000;

/**
 * Tracks the loading of the open history. Each reload creates a new object, so that responses to
 * earlier loads are ignored.
 */
type HistoryLoad = {
  readonly contact: ActiveContact;
  /** The guids of the calls and messages that will be loaded next. */
  readonly nextGuids: Set<string>;
  runningLoads: number;
  /**
   * The time of the oldest call or message that was loaded as part of a page. The next page
   * contains older ones. Those loaded by guid don't count, because there may be gaps between them.
   */
  oldestPaged?: string;
};

/** Loads the open history page by page, starting with the newest calls and messages. */
@Service()
export class CommunicationsLoader {
  private readonly communicationsApiService = inject(CommunicationsApiService);
  private readonly communicationsStore = inject(CommunicationsStore);
  private readonly internal = inject(CommunicationsInternalService);
  /** Null while no history is open. */
  private historyLoad: HistoryLoad | null = null;
  private spacing?: ReturnType<typeof setTimeout>;
  private readonly nextAttempt = new NextAttempt(() => this.fetchAgain());

  constructor() {
    inject(DestroyRef).onDestroy(() => this.nextAttempt.cancel());
  }

  /** Opens a contact's history and loads its newest page. Null closes the open history. */
  open(activeContact: ActiveContact | null): void {
    clearTimeout(this.spacing);
    this.spacing = undefined;
    this.nextAttempt.reset();
    this.historyLoad = activeContact && {
      contact: activeContact,
      nextGuids: new Set(),
      runningLoads: 0,
    };
    transaction(() => {
      const state = { isFull: false, wantedGuids: [], loading: false, error: null };
      this.communicationsStore.update({ activeContact, ...state });
      if (activeContact) this.load();
    });
  }

  /**
   * Loads the calls and messages with these guids or, without guids, the next older page. For two
   * seconds after each load, further guids are collected and then loaded together. Attempts to load
   * the next page are ignored during that time, because the user will scroll again.
   */
  load(guids: readonly string[] = []): void {
    if (!this.historyLoad) throw new Error('active contact has to be selected before loading');
    const { isFull, wantedGuids } = this.communicationsStore.getValue();
    for (const guid of guids) this.historyLoad.nextGuids.add(guid);
    if (guids.length > 0) {
      this.communicationsStore.update({ wantedGuids: [...new Set([...wantedGuids, ...guids])] });
    }
    if (this.spacing) return;
    if (this.historyLoad.nextGuids.size > 0) this.loadNextGuids();
    else if (!isFull) void this.fetch(this.historyLoad);
  }

  /** Reloads the open history from its newest page. The loaded items stay visible. */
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
    if (this.historyLoad) void this.fetch(this.historyLoad);
  }

  /** Returns the backend's version of a call or message, without changing the open history. */
  async read(requestGuid: string): Promise<CommunicationRequest | undefined> {
    const [request] = this.historyLoad
      ? await this.requestCommunications(this.historyLoad, [requestGuid])
      : [];
    return request;
  }

  private loadNextGuids(): void {
    if (!this.historyLoad) return;
    const guids = [...this.historyLoad.nextGuids];
    this.historyLoad.nextGuids.clear();
    if (guids.length > 0) void this.fetch(this.historyLoad, { guids });
  }

  /** Called by `nextAttempt`. The error stays visible until a retry succeeds. */
  private fetchAgain(): void {
    if (this.historyLoad) void this.fetch(this.historyLoad, { isRepeated: true });
  }

  private async fetch(
    historyLoad: HistoryLoad,
    { guids, isRepeated = false }: { guids?: readonly string[]; isRepeated?: boolean } = {},
  ): Promise<void> {
    clearTimeout(this.spacing);
    this.spacing = setTimeout(() => {
      this.spacing = undefined;
      this.loadNextGuids();
    }, SPACING_MS);
    historyLoad.runningLoads += 1;
    // Loading by guid doesn't clear the error, because the page that failed to load is still
    // missing.
    if (guids) this.communicationsStore.setLoading(true);
    else if (!isRepeated) this.communicationsStore.update({ loading: true, error: null });
    const { entities: requestsBeforeLoad } = this.communicationsStore.getValue();
    let apply: () => void;
    try {
      const answer = await this.requestCommunications(historyLoad, guids);
      apply = () => {
        const requests = answer.filter((request) => this.internal.isContactActive(request));
        this.internal.add(
          requests.map((request) => this.keepNewerChanges(request, requestsBeforeLoad)),
        );
        if (guids) return;
        this.nextAttempt.reset();
        this.communicationsStore.setError(null);
        this.turnPage(historyLoad, answer);
      };
    } catch (error) {
      if (!isRepeated) console.error('[CommunicationsLoader.fetch]:', toLoggedError(error));
      apply = () => {
        this.communicationsStore.setError(error);
        this.nextAttempt.schedule(error);
        if (!guids) return;
        // The items that failed to load are probably new, so the next load starts at the newest
        // page.
        historyLoad.oldestPaged = undefined;
        this.communicationsStore.update({ isFull: false });
      };
    }
    // Ignores the response if another history was opened or this one was reloaded during the load.
    if (historyLoad !== this.historyLoad) return;
    transaction(() => {
      apply();
      if (guids) {
        this.communicationsStore.update(({ wantedGuids }) => ({
          wantedGuids: wantedGuids.filter((guid) => !guids.includes(guid)),
        }));
      }
      historyLoad.runningLoads -= 1;
      this.communicationsStore.setLoading(historyLoad.runningLoads > 0);
    });
    this.internal.announceOwnChange();
  }

  /**
   * Keeps changes from realtime events that arrived during the load, such as the end of a call,
   * because they are newer than the loaded data.
   */
  private keepNewerChanges(
    request: CommunicationRequest,
    { [request.requestGuid]: requestBeforeLoad }: Readonly<Record<string, CommunicationRequest>>,
  ): CommunicationRequest {
    const current = this.communicationsStore.getEntity(request.requestGuid);
    return current === requestBeforeLoad ? request : { ...request, ...current };
  }

  private requestCommunications(
    { contact, oldestPaged }: HistoryLoad,
    guids?: readonly string[],
  ): Promise<CommunicationRequest[]> {
    const options = guids ? { guids } : { latest: oldestPaged };
    return contact.kind === ActiveContactKind.Contact
      ? this.communicationsApiService.getClientCommunications({
          ...options,
          numbers: contact.phones,
        })
      : this.communicationsApiService.getColleagueCommunications(contact.userId, options);
  }

  private turnPage(historyLoad: HistoryLoad, page: readonly CommunicationRequest[]): void {
    const [oldest] = page.toSorted(compareByCreated);
    if (oldest) historyLoad.oldestPaged = oldest.created;
    else this.communicationsStore.update({ isFull: true });
  }
}
