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
import { matchesRequest, matchesEvent } from './outgoing-message.model';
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
  /** Emits the guid of each delivered message. May emit the same guid several times. */
  readonly delivered$ = this.delivered.asObservable();

  constructor() {
    inject(MessagesRealtimeController)
      .selectUserMessages()
      .pipe(takeUntilDestroyed())
      .subscribe(({ requestGuid, interaction = {} }) => {
        if (this.listKnownRequestGuids().includes(requestGuid)) return;
        // If several messages match, the event is most likely about the one that was sent last.
        const message = this.outgoingMessages
          .listOwn()
          .findLast((sent) => sent.state !== 'checking' && matchesEvent(sent, interaction));
        if (message) this.confirmDelivery(message.guid, requestGuid);
      });
    inject(ReloadTriggerService)
      .on('break')
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        for (const { guid } of this.outgoingMessages.listOwn())
          void this.searchHistoryUntilLoaded(guid);
      });
  }

  /**
   * Confirms that the message `guid` was delivered as the request `requestGuid`. Each request can
   * confirm only one message, even if several messages have the same text.
   */
  confirmDelivery(guid: string, requestGuid: string): void {
    const knownGuids = new Set([requestGuid, ...this.listKnownRequestGuids()]);
    const latestKnownGuids = [...knownGuids].slice(0, KNOWN_REQUESTS_LIMIT);
    this.storageService.setItem(KNOWN_REQUESTS_KEY, latestKnownGuids);
    this.delivered.next(guid);
  }

  /**
   * Searches the history for the message. If the message is there, confirms the delivery. Throws if
   * the history can't be loaded.
   */
  async searchHistory(guid: string): Promise<void> {
    const message = this.outgoingMessages.get(guid);
    if (!message || message.state === 'checking') return;
    const requests = await this.communicationsApiService.getClientCommunications({
      numbers: [message.phone],
      earliest: message.after,
    });
    // If a realtime event has confirmed the message in the meantime, any match in the history is a
    // different message with the same text.
    const wasConfirmedDuringLoad = !this.outgoingMessages.get(guid);
    if (wasConfirmedDuringLoad) return;
    const currentUserGuid = this.configStateQuery.getValue().profile?.userGuid;
    const knownGuids = this.listKnownRequestGuids();
    // Takes the oldest match, because newer ones may belong to later messages with the same text.
    // The backend returns the newest request first.
    const matchingRequest = requests.findLast(
      (request) =>
        !knownGuids.includes(request.requestGuid) &&
        matchesRequest(message, request, currentUserGuid),
    );
    if (!matchingRequest) return;
    this.communicationsService.upsertRequest(matchingRequest);
    this.confirmDelivery(guid, matchingRequest.requestGuid);
  }

  /** Like `searchHistory`, but retries until the history has been loaded. */
  searchHistoryUntilLoaded(guid: string): Promise<void> {
    return firstValueFrom(defer(() => this.searchHistory(guid)).pipe(retry({ delay: RETRY_MS })));
  }

  private listKnownRequestGuids(): readonly string[] {
    return this.storageService.getItem<string[]>(KNOWN_REQUESTS_KEY) ?? [];
  }
}
