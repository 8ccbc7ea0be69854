import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { StorageService } from '@core/platform/storage.service';
import { WINDOW } from '@core/platform/window';
import { ReloadTriggerService } from '@core/realtime/reload-trigger.service';
import { randomGuid } from '@core/utils/guid-utils.model';
import { isSamePhone } from '@core/utils/phone-utils.model';
import { MS_IN_MINUTE, MS_IN_SECOND } from '@core/utils/time-units.model';
import { defer, firstValueFrom, retry, Subject } from 'rxjs';
import type { CommunicationRequest } from '../communications/communication-request.model';
import { CommunicationsApiService } from '../communications/communications-api.service';
import { CommunicationsService } from '../communications/communications.service';
import type { Interaction } from '../interactions/interaction.model';
import type { CommunicationMessageInterface, MessageSendResult } from './message.model';
import { MessagesRealtimeController } from './messages-realtime.controller';
import { isRequestOf, isToldBy, type OutgoingMessage } from './outgoing-message.model';

/** How far the clocks of this computer and of the service may differ. */
const CLOCK_TOLERANCE_MS = 5 * MS_IN_MINUTE;
const RETRY_MS = 10 * MS_IN_SECOND;

/**
 * Stores the messages that are on their way, and finds out by other ways than their answers which of
 * them have gone out.
 */
@Service()
export class OutgoingMessages {
  private readonly communicationsApiService = inject(CommunicationsApiService);
  private readonly communicationsService = inject(CommunicationsService);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly storageService = inject(StorageService);
  private readonly window = inject(WINDOW);
  /** They have the order in which they were sent. */
  private readonly messages = new Map<string, OutgoingMessage>();
  /** The requests that are known to be other messages. */
  private readonly knownGuids = new Set<string>();
  private readonly found = new Subject<OutgoingMessage>();
  /** Emits a message when its answer, an event or the history shows that it has gone out. */
  readonly found$ = this.found.asObservable();

  constructor() {
    inject(MessagesRealtimeController)
      .selectOwnMessages()
      .pipe(takeUntilDestroyed())
      .subscribe(({ requestGuid, interaction = {} }) => {
        if (this.knownGuids.has(requestGuid)) return;
        const message = [...this.messages.values()].find((sent) => isToldBy(sent, interaction));
        if (message) this.confirm(message, requestGuid);
      });
    inject(ReloadTriggerService)
      .on('break')
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        for (const message of this.messages.values()) void this.search(message);
      });
  }

  /** Expects the message as it is being sent. The window keeps it for itself until `sending` ends. */
  add(
    { clientNumber, message = '', files = [] }: CommunicationMessageInterface,
    { id, draft, lastRequestTime }: Interaction,
    sending: Promise<MessageSendResult>,
  ): OutgoingMessage {
    const before = lastRequestTime ?? new Date(Date.now() - CLOCK_TOLERANCE_MS);
    const sent = {
      guid: randomGuid(),
      interactionId: id,
      phone: clientNumber.phone ?? '',
      number: draft?.number ?? '',
      text: message,
      fileCount: files.length,
      after: before.toISOString(),
      isOffered: false,
    };
    this.keep(sent);
    const answered = sending.then(
      ({ id }) => this.confirmOpen(sent, id),
      () => undefined, // the caller deals with it
    );
    void this.window.navigator.locks.request(sent.guid, () => answered);
    return sent;
  }

  /** The message is in the composer again, and may have gone out all the same. */
  markOffered(message: OutgoingMessage, files?: OutgoingMessage['files']): void {
    this.keep({ ...message, isOffered: true, files });
  }

  /** Whether a message to the number stands in the composer again, and may have gone out. */
  hasOffered(phone: string): boolean {
    return this.listOffered(phone).length > 0;
  }

  /**
   * Finds out which of the offered messages to the number have gone out, and returns these. The others
   * count as lost. Throws if the history can't be read.
   */
  async settle(phone: string): Promise<OutgoingMessage[]> {
    const goneOut: OutgoingMessage[] = [];
    for (const message of this.listOffered(phone)) {
      const request = await this.findRequest(message);
      // An event may have told of it meanwhile, here or in another window.
      const isOpen = this.listOffered(phone).some(({ guid }) => guid === message.guid);
      if (isOpen && !request) {
        this.end(message);
        continue;
      }
      if (isOpen && request) this.confirm(message, request.requestGuid);
      if (request) this.communicationsService.upsertRequest(request);
      goneOut.push(message);
    }
    return goneOut;
  }

  /** Forgets a message whose fate is known. */
  end({ guid }: OutgoingMessage): void {
    this.messages.delete(guid);
    this.storageService.deleteItem(this.keyPrefix + guid);
  }

  /** Hands over the messages of windows that have ended, and whether they have gone out. */
  async recover(resolve: (message: OutgoingMessage, hasGoneOut: boolean) => void): Promise<void> {
    await firstValueFrom(this.configStateQuery.$userGuid);
    const recoverOne = async (key: string) => {
      const message = this.storageService.getItem<OutgoingMessage>(key);
      if (!message || this.messages.has(message.guid)) return;
      const request = await this.searchRequest(message);
      // Another window may have found out meanwhile.
      if (this.storageService.getItem(key)) resolve(message, !!request);
    };
    for (const key of this.listKeys()) {
      const guid = key.slice(this.keyPrefix.length);
      // Another window is still sending it as long as it holds the lock.
      void this.window.navigator.locks.request(guid, { ifAvailable: true }, (lock) =>
        lock ? recoverOne(key) : undefined,
      );
    }
  }

  private async search(message: OutgoingMessage): Promise<void> {
    const request = await this.searchRequest(message);
    if (request) this.confirmOpen(message, request.requestGuid);
  }

  /** Tries again until the history can be read. */
  private searchRequest(message: OutgoingMessage): Promise<CommunicationRequest | undefined> {
    const request$ = defer(() => this.findRequest(message));
    return firstValueFrom(request$.pipe(retry({ delay: RETRY_MS })));
  }

  private async findRequest(message: OutgoingMessage): Promise<CommunicationRequest | undefined> {
    const { phone, after: earliest } = message;
    const options = { numbers: [phone], earliest };
    const requests = await this.communicationsApiService.getClientCommunications(options);
    const { profile } = this.configStateQuery.getValue();
    return requests.find(
      (request) =>
        !this.knownGuids.has(request.requestGuid) &&
        isRequestOf(message, request, profile?.userGuid),
    );
  }

  /** It may have been found by other ways before. */
  private confirmOpen({ guid }: OutgoingMessage, requestGuid: string): void {
    this.knownGuids.add(requestGuid);
    const message = this.messages.get(guid);
    if (message) this.confirm(message, requestGuid);
  }

  private confirm(message: OutgoingMessage, requestGuid: string): void {
    this.knownGuids.add(requestGuid);
    this.end(message);
    this.found.next(message);
  }

  private listOffered(phone: string): OutgoingMessage[] {
    // All windows show the same drafts. What this one holds knows its files.
    const stored = this.listKeys()
      .map((key) => this.storageService.getItem<OutgoingMessage>(key))
      .filter((message) => message !== null);
    const known = [...stored, ...this.messages.values()];
    return [...new Map(known.map((message) => [message.guid, message])).values()].filter(
      (message) => message.isOffered && isSamePhone(message.phone, phone, { omitPlus: true }),
    );
  }

  private listKeys(): string[] {
    const keys = Object.keys(this.storageService.getStorage());
    return keys.filter((key) => key.startsWith(this.keyPrefix));
  }

  private keep(message: OutgoingMessage): void {
    this.messages.set(message.guid, message);
    this.storageService.setItem(this.keyPrefix + message.guid, { ...message, files: undefined });
  }

  private get keyPrefix(): string {
    return `${this.configStateQuery.getValue().profile?.userGuid}-outgoing-message-`;
  }
}
