import { DestroyRef, inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { NextAttempt } from '@core/store/next-attempt';
import { transaction } from '@core/store/transaction';
import { type ActiveContact, ActiveContactKind } from './active-contact.model';
import { type CommunicationRequest, compareByCreated } from './communication-request.model';
import { CommunicationsApiService } from './communications-api.service';
import { CommunicationsInternalService } from './communications-internal.service';
import { CommunicationsStore } from './communications.store';

/** The least time between two loads. */
const SPACING_MS = 2000;

/** One pass through a history. A reload replaces it, so that older answers no longer count. */
type Reading = {
  readonly contact: ActiveContact;
  /** The requests that the next load asks for by their guid. */
  readonly waitingGuids: Set<string>;
  runningLoads: number;
  /** Where the next page ends. Older requests that came by their guid leave a gap before them. */
  oldestPaged?: string;
};

/** Loads the open history page by page, from the newest request back. */
@Service()
export class CommunicationsLoader {
  private readonly communicationsApiService = inject(CommunicationsApiService);
  private readonly communicationsStore = inject(CommunicationsStore);
  private readonly internal = inject(CommunicationsInternalService);
  /** Null while no history is open. */
  private reading: Reading | null = null;
  private spacing?: ReturnType<typeof setTimeout>;
  private readonly nextAttempt = new NextAttempt(() => this.fetchAgain());

  constructor() {
    inject(DestroyRef).onDestroy(() => this.nextAttempt.cancel());
  }

  /** Opens a history and loads its newest page. Null closes the open one. */
  open(activeContact: ActiveContact | null): void {
    clearTimeout(this.spacing);
    this.spacing = undefined;
    this.nextAttempt.reset();
    this.reading = activeContact && {
      contact: activeContact,
      waitingGuids: new Set(),
      runningLoads: 0,
    };
    transaction(() => {
      const state = { isFull: false, wantedGuids: [], loading: false, error: null };
      this.communicationsStore.update({ activeContact, ...state });
      if (activeContact) this.load();
    });
  }

  /**
   * Loads the next page, or the requests that are named. Too soon after another load a page is left
   * out, as the user will scroll again; named requests wait and then come together.
   */
  load(guids: readonly string[] = []): void {
    if (!this.reading) throw new Error('active contact has to be selected before loading');
    const { isFull, wantedGuids } = this.communicationsStore.getValue();
    for (const guid of guids) this.reading.waitingGuids.add(guid);
    if (guids.length > 0) {
      this.communicationsStore.update({ wantedGuids: [...new Set([...wantedGuids, ...guids])] });
    }
    if (this.spacing) return;
    if (this.reading.waitingGuids.size > 0) this.loadWaiting();
    else if (!isFull) void this.fetch(this.reading);
  }

  /** Reads the open history once more from its newest request back. What is there stays. */
  reload(): void {
    const { activeContact, wantedGuids } = this.communicationsStore.getValue();
    if (!activeContact) return;
    transaction(() => {
      this.open(activeContact);
      this.load(wantedGuids);
    });
  }

  /** Loads the page that has failed at once, as the user asks for it. */
  retry(): void {
    this.nextAttempt.reset();
    if (this.reading) void this.fetch(this.reading);
  }

  /** Returns a request of the open history as the service has it now. The history stays as it is. */
  async read(requestGuid: string): Promise<CommunicationRequest | undefined> {
    const [request] = this.reading ? await this.request(this.reading, [requestGuid]) : [];
    return request;
  }

  private loadWaiting(): void {
    if (!this.reading) return;
    const guids = [...this.reading.waitingGuids];
    this.reading.waitingGuids.clear();
    if (guids.length > 0) void this.fetch(this.reading, { guids });
  }

  /** The error stays until a repeated attempt has succeeded. */
  private fetchAgain(): void {
    if (this.reading) void this.fetch(this.reading, { isRepeated: true });
  }

  private async fetch(
    reading: Reading,
    { guids, isRepeated = false }: { guids?: readonly string[]; isRepeated?: boolean } = {},
  ): Promise<void> {
    clearTimeout(this.spacing);
    this.spacing = setTimeout(() => {
      this.spacing = undefined;
      this.loadWaiting();
    }, SPACING_MS);
    reading.runningLoads += 1;
    // Requests that come by their guid don't make up for a page that is missing.
    if (guids) this.communicationsStore.setLoading(true);
    else if (!isRepeated) this.communicationsStore.update({ loading: true, error: null });
    const { entities: before } = this.communicationsStore.getValue();
    let apply: () => void;
    try {
      const answer = await this.request(reading, guids);
      apply = () => {
        const requests = answer.filter((request) => this.internal.isContactActive(request));
        this.internal.add(requests.map((request) => this.keepNews(request, before)));
        if (guids) return;
        this.nextAttempt.reset();
        this.communicationsStore.setError(null);
        this.turnPage(reading, answer);
      };
    } catch (error) {
      if (!isRepeated) console.error('[CommunicationsLoader.fetch]:', toLoggedError(error));
      apply = () => {
        this.communicationsStore.setError(error);
        this.nextAttempt.schedule(error);
        if (!guids) return;
        // Named requests are new ones, so the newest page brings them.
        reading.oldestPaged = undefined;
        this.communicationsStore.update({ isFull: false });
      };
    }
    // Another history may be open by now, or this one may be read again.
    if (reading !== this.reading) return;
    transaction(() => {
      apply();
      if (guids) {
        this.communicationsStore.update(({ wantedGuids }) => ({
          wantedGuids: wantedGuids.filter((guid) => !guids.includes(guid)),
        }));
      }
      reading.runningLoads -= 1;
      this.communicationsStore.setLoading(reading.runningLoads > 0);
    });
    this.internal.announceOwnChange();
  }

  /** What was told of a request after it was asked for is newer: a call may have ended. */
  private keepNews(
    request: CommunicationRequest,
    { [request.requestGuid]: before }: Readonly<Record<string, CommunicationRequest>>,
  ): CommunicationRequest {
    const current = this.communicationsStore.getEntity(request.requestGuid);
    return current === before ? request : { ...request, ...current };
  }

  private request(
    { contact, oldestPaged }: Reading,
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

  private turnPage(reading: Reading, page: readonly CommunicationRequest[]): void {
    const [oldest] = page.toSorted(compareByCreated);
    if (oldest) reading.oldestPaged = oldest.created;
    else this.communicationsStore.update({ isFull: true });
  }
}
