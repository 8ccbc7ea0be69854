import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { StorageService } from '@core/platform/storage.service';
import { WINDOW } from '@core/platform/window';
import { ReadAgainService } from '@core/realtime/read-again.service';
import { randomGuid } from '@core/utils/guid-utils.model';
import { MS_IN_MINUTE, MS_IN_SECOND } from '@core/utils/time-units.model';
import { defer, filter, firstValueFrom, map, type Observable, retry, Subject, take } from 'rxjs';
import { CommunicationsApiService } from '../communications/communications-api.service';
import type { Interaction } from '../interactions/interaction.model';
import type { CommunicationMessageInterface } from './message.model';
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
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly storageService = inject(StorageService);
  private readonly window = inject(WINDOW);
  /** They have the order in which they were sent. */
  private readonly messages = new Map<string, OutgoingMessage>();
  /** The requests that are known to be other messages. */
  private readonly knownGuids = new Set<string>();
  private readonly found = new Subject<string>();

  constructor() {
    inject(MessagesRealtimeController)
      .selectOwnMessages()
      .pipe(takeUntilDestroyed())
      .subscribe(({ requestGuid, interaction = {} }) => {
        if (this.knownGuids.has(requestGuid)) return;
        const message = [...this.messages.values()].find((sent) => isToldBy(sent, interaction));
        if (!message) return;
        this.end(message, requestGuid);
        this.found.next(message.guid);
      });
    inject(ReadAgainService)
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
    sending: Promise<unknown>,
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
    // Whoever sends it again has taken the former one for lost.
    for (const former of this.messages.values()) {
      if (former.text === sent.text && former.phone === sent.phone) this.end(former);
    }
    this.keep(sent);
    void this.window.navigator.locks.request(sent.guid, () => sending.catch(() => undefined));
    return sent;
  }

  /** The message is in the composer again, and may have gone out all the same. */
  markOffered(message: OutgoingMessage): void {
    this.keep({ ...message, isOffered: true });
  }

  /** Forgets a message whose fate is known. `requestGuid` is its request, if it has gone out. */
  end({ guid }: OutgoingMessage, requestGuid?: string): void {
    if (requestGuid) this.knownGuids.add(requestGuid);
    this.messages.delete(guid);
    this.storageService.deleteItem(this.keyPrefix + guid);
  }

  /** Emits once if an event or the history shows that the message has gone out. */
  selectFound({ guid }: OutgoingMessage): Observable<void> {
    return this.found.pipe(
      filter((found) => found === guid),
      take(1),
      map(() => undefined),
    );
  }

  /** Hands over the messages of windows that have ended, and whether they have gone out. */
  async recover(resolve: (message: OutgoingMessage, hasGoneOut: boolean) => void): Promise<void> {
    await firstValueFrom(this.configStateQuery.$userGuid);
    const keys = Object.keys(this.storageService.getStorage()).filter((key) =>
      key.startsWith(this.keyPrefix),
    );
    const recoverOne = async (key: string) => {
      const message = this.storageService.getItem<OutgoingMessage>(key);
      if (!message || this.messages.has(message.guid)) return;
      const hasGoneOut = await this.isInHistory(message);
      // Another window may have found out meanwhile.
      if (this.storageService.getItem(key)) resolve(message, hasGoneOut);
    };
    for (const key of keys) {
      const guid = key.slice(this.keyPrefix.length);
      // Another window is still sending it as long as it holds the lock.
      void this.window.navigator.locks.request(guid, { ifAvailable: true }, (lock) =>
        lock ? recoverOne(key) : undefined,
      );
    }
  }

  private async search(message: OutgoingMessage): Promise<void> {
    const hasGoneOut = await this.isInHistory(message);
    if (!hasGoneOut || !this.messages.has(message.guid)) return;
    this.end(message);
    this.found.next(message.guid);
  }

  private isInHistory(message: OutgoingMessage): Promise<boolean> {
    const { phone, after: earliest } = message;
    const { profile } = this.configStateQuery.getValue();
    const requests$ = defer(() =>
      this.communicationsApiService.getClientCommunications({ numbers: [phone], earliest }),
    );
    return firstValueFrom(
      requests$.pipe(
        retry({ delay: RETRY_MS }),
        map((requests) =>
          requests.some(
            (request) =>
              !this.knownGuids.has(request.requestGuid) &&
              isRequestOf(message, request, profile?.userGuid),
          ),
        ),
      ),
    );
  }

  private keep(message: OutgoingMessage): void {
    this.messages.set(message.guid, message);
    this.storageService.setItem(this.keyPrefix + message.guid, message);
  }

  private get keyPrefix(): string {
    return `${this.configStateQuery.getValue().profile?.userGuid}-outgoing-message-`;
  }
}
