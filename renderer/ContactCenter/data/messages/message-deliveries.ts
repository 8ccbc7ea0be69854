import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { StorageService } from '@core/platform/storage.service';
import { ReloadTriggerService } from '@core/realtime/reload-trigger.service';
import { MS_IN_SECOND } from '@core/utils/time-units.model';
import { defer, firstValueFrom, retry, Subject } from 'rxjs';
import { CommunicationsApiService } from '../communications/communications-api.service';
import { CommunicationsService } from '../communications/communications.service';
import { MessagesRealtimeController } from './messages-realtime.controller';
import { isRequestOf, isToldBy } from './outgoing-message.model';
import { OutgoingMessagesStore } from './outgoing-messages.store';

const RETRY_MS = 10 * MS_IN_SECOND;
const KNOWN_REQUESTS_KEY = 'delivered-messages';
const KNOWN_REQUESTS_LIMIT = 500;

/**
 * Finds out which of the user's messages were delivered. If the backend's response was lost,
 * realtime events or the history show whether the client has received the message.
 */
@Service()
export class MessageDeliveries {
  private readonly communicationsApiService = inject(CommunicationsApiService);
  private readonly communicationsService = inject(CommunicationsService);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly outgoingMessages = inject(OutgoingMessagesStore);
  private readonly storageService = inject(StorageService);
  private readonly delivered = new Subject<string>();
  /** Emits the guids of delivered messages, sometimes more than once. */
  readonly delivered$ = this.delivered.asObservable();

  constructor() {
    inject(MessagesRealtimeController)
      .selectOwnMessages()
      .pipe(takeUntilDestroyed())
      .subscribe(({ requestGuid, interaction = {} }) => {
        if (this.listKnownRequests().includes(requestGuid)) return;
        // If several messages match, the event is most likely about the one that was sent last.
        const message = this.outgoingMessages
          .listOwn()
          .findLast((sent) => sent.state !== 'checking' && isToldBy(sent, interaction));
        if (message) this.confirm(message.guid, requestGuid);
      });
    inject(ReloadTriggerService)
      .on('break')
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        for (const { guid } of this.outgoingMessages.listOwn()) void this.searchUntilRead(guid);
      });
  }

  /**
   * Call this when the backend has created the request `requestGuid` for the message `guid`.
   * Remembers `requestGuid`, so that it can't also confirm another message with the same text.
   */
  confirm(guid: string, requestGuid: string): void {
    const known = new Set([requestGuid, ...this.listKnownRequests()]);
    this.storageService.setItem(KNOWN_REQUESTS_KEY, [...known].slice(0, KNOWN_REQUESTS_LIMIT));
    this.delivered.next(guid);
  }

  /** Searches the history for the message, and confirms it if found. Throws if loading fails. */
  async search(guid: string): Promise<void> {
    const sent = this.outgoingMessages.get(guid);
    if (!sent || sent.state === 'checking') return;
    const options = { numbers: [sent.phone], earliest: sent.after };
    const requests = await this.communicationsApiService.getClientCommunications(options);
    // If the message was confirmed during the load, a matching request may belong to a later
    // message with the same text.
    if (!this.outgoingMessages.get(guid)) return;
    const { profile } = this.configStateQuery.getValue();
    const known = this.listKnownRequests();
    // The newest request comes first, so `findLast` returns the oldest match.
    const request = requests.findLast(
      (candidate) =>
        !known.includes(candidate.requestGuid) && isRequestOf(sent, candidate, profile?.userGuid),
    );
    if (!request) return;
    this.communicationsService.upsertRequest(request);
    this.confirm(guid, request.requestGuid);
  }

  /** Like `search`, but retries until the history has been loaded. */
  searchUntilRead(guid: string): Promise<void> {
    return firstValueFrom(defer(() => this.search(guid)).pipe(retry({ delay: RETRY_MS })));
  }

  private listKnownRequests(): readonly string[] {
    return this.storageService.getItem<string[]>(KNOWN_REQUESTS_KEY) ?? [];
  }
}
