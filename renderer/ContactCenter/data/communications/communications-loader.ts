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

/** Loads the open history page by page, from the newest request back. */
@Service()
export class CommunicationsLoader {
  private readonly communicationsApiService = inject(CommunicationsApiService);
  private readonly communicationsStore = inject(CommunicationsStore);
  private readonly internal = inject(CommunicationsInternalService);
  private spacing?: ReturnType<typeof setTimeout>;
  private readonly waitingGuids = new Set<string>();
  private runningLoads = 0;
  /** Where the next page ends. Older requests that came by their guid leave a gap before them. */
  private oldestPaged?: string;
  private readonly nextAttempt = new NextAttempt(() => this.fetchAgain());

  constructor() {
    inject(DestroyRef).onDestroy(() => this.nextAttempt.cancel());
  }

  /**
   * Loads the next page, or the requests that are named. Too soon after another load a page is left
   * out, as the user will scroll again; named requests wait and then come together.
   */
  load(guids: readonly string[] = []): void {
    const { activeContact, isFull, wantedGuids } = this.communicationsStore.getValue();
    if (!activeContact) throw new Error('active contact has to be selected before loading');
    for (const guid of guids) this.waitingGuids.add(guid);
    if (guids.length > 0) {
      this.communicationsStore.update({ wantedGuids: [...new Set([...wantedGuids, ...guids])] });
    }
    if (this.spacing) return;
    if (this.waitingGuids.size > 0) this.loadWaiting();
    else if (!isFull) void this.fetch(activeContact);
  }

  /** Reads the open history once more from its newest request back. What is there stays. */
  reload(): void {
    const { activeContact, wantedGuids } = this.communicationsStore.getValue();
    if (!activeContact) return;
    transaction(() => {
      this.reset();
      // A new object, so that running requests of the old one are dropped.
      this.communicationsStore.update({ activeContact: { ...activeContact }, isFull: false });
      this.load();
      this.load(wantedGuids);
    });
  }

  /** Loads the page that has failed at once, as the user asks for it. */
  retry(): void {
    const { activeContact } = this.communicationsStore.getValue();
    clearTimeout(this.spacing);
    this.nextAttempt.reset();
    if (activeContact) void this.fetch(activeContact);
  }

  /** Returns a request of the open history as the service has it now. The history stays as it is. */
  async read(requestGuid: string): Promise<CommunicationRequest | undefined> {
    const { activeContact } = this.communicationsStore.getValue();
    const [request] = activeContact ? await this.request(activeContact, [requestGuid]) : [];
    return request;
  }

  /** For another history, which wants nothing of what was asked for. */
  reset(): void {
    clearTimeout(this.spacing);
    this.spacing = undefined;
    this.nextAttempt.reset();
    this.waitingGuids.clear();
    this.communicationsStore.update({ wantedGuids: [] });
    this.runningLoads = 0;
    this.oldestPaged = undefined;
  }

  private loadWaiting(): void {
    const { activeContact } = this.communicationsStore.getValue();
    const guids = [...this.waitingGuids];
    this.waitingGuids.clear();
    if (activeContact && guids.length > 0) void this.fetch(activeContact, { guids });
  }

  /** The error stays until a repeated attempt has succeeded. */
  private fetchAgain(): void {
    const { activeContact } = this.communicationsStore.getValue();
    if (activeContact) void this.fetch(activeContact, { isRepeated: true });
  }

  private async fetch(
    activeContact: ActiveContact,
    { guids, isRepeated = false }: { guids?: readonly string[]; isRepeated?: boolean } = {},
  ): Promise<void> {
    clearTimeout(this.spacing);
    this.spacing = setTimeout(() => {
      this.spacing = undefined;
      this.loadWaiting();
    }, SPACING_MS);
    this.runningLoads += 1;
    // Requests that come by their guid don't make up for a page that is missing.
    if (guids) this.communicationsStore.setLoading(true);
    else if (!isRepeated) this.communicationsStore.update({ loading: true, error: null });
    const { entities: before } = this.communicationsStore.getValue();
    let apply: () => void;
    try {
      const answer = await this.request(activeContact, guids);
      apply = () => {
        const requests = answer.filter((request) => this.internal.isContactActive(request));
        this.internal.add(requests.map((request) => this.keepNews(request, before)));
        if (guids) return;
        this.nextAttempt.reset();
        this.communicationsStore.setError(null);
        this.turnPage(answer);
      };
    } catch (error) {
      if (!isRepeated) console.error('[CommunicationsLoader.fetch]:', toLoggedError(error));
      apply = () => {
        this.communicationsStore.setError(error);
        this.nextAttempt.schedule(error);
        if (!guids) return;
        // Named requests are new ones, so the newest page brings them.
        this.oldestPaged = undefined;
        this.communicationsStore.update({ isFull: false });
      };
    }
    // What comes late must not touch the history that is open by then.
    if (this.communicationsStore.getValue().activeContact !== activeContact) return;
    transaction(() => {
      apply();
      if (guids) {
        this.communicationsStore.update(({ wantedGuids }) => ({
          wantedGuids: wantedGuids.filter((guid) => !guids.includes(guid)),
        }));
      }
      this.runningLoads -= 1;
      this.communicationsStore.setLoading(this.runningLoads > 0);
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
    activeContact: ActiveContact,
    guids?: readonly string[],
  ): Promise<CommunicationRequest[]> {
    const options = guids ? { guids } : { latest: this.oldestPaged };
    return activeContact.kind === ActiveContactKind.Contact
      ? this.communicationsApiService.getClientCommunications({
          ...options,
          numbers: activeContact.phones,
        })
      : this.communicationsApiService.getColleagueCommunications(activeContact.userId, options);
  }

  private turnPage(page: readonly CommunicationRequest[]): void {
    const [oldest] = page.toSorted(compareByCreated);
    if (oldest) this.oldestPaged = oldest.created;
    else this.communicationsStore.update({ isFull: true });
  }
}
