import { inject, Service, signal } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { StorageService } from '@core/platform/storage.service';
import { WINDOW } from '@core/platform/window';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { hasContactNumber, isSamePhone } from '@core/utils/phone-utils.model';
import { firstValueFrom } from 'rxjs';
import type { Interaction } from '../interactions/interaction.model';
import { isNewMessageId } from '../interactions/placeholder-interaction.model';
import {
  isUnanswered,
  isUnderway,
  nextStep,
  type MessageContent,
  type OutgoingMessage,
  type OutgoingMessageEvent,
  type OutgoingMessageStep,
} from './outgoing-message.model';

/** `release` ends the lock of the message. */
type OwnMessage = Pick<MessageContent, 'files'> & { release: () => void };

/**
 * Stores the messages that may still have to be sent again. Nothing else writes their states.
 *
 * The windows of a user share the messages through the local storage. Each message belongs to one
 * window, which keeps its files, and follows its answer and its events. The lock with the guid of the
 * message tells the other windows that this window is still open.
 */
@Service()
export class OutgoingMessagesStore {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly storageService = inject(StorageService);
  private readonly window = inject(WINDOW);
  private readonly windowUnloadController = inject(WindowUnloadController);
  /** The messages of this window by their guids. The latest is the last one. */
  private readonly own = signal<ReadonlyMap<string, OwnMessage>>(new Map());

  get(guid: string): OutgoingMessage | undefined {
    const message = this.storageService.getItem<OutgoingMessage>(this.keyPrefix + guid);
    return message ? { ...message, files: this.own().get(guid)?.files } : undefined;
  }

  /** Returns the messages of this window. Computed values follow them. */
  listOwn(): OutgoingMessage[] {
    return this.list([...this.own().keys()]);
  }

  /** Returns the messages to the number that had no answer, also those of other windows. */
  listUnanswered(phone: string): OutgoingMessage[] {
    return this.list(this.listGuids()).filter(
      (message) => isUnanswered(message) && isSamePhone(message.phone, phone, { omitPlus: true }),
    );
  }

  /** Returns the number to which a message from this interaction is underway. */
  findNumberUnderway(interactionId: string): string | undefined {
    return this.listOwn().find(
      (message) => isUnderway(message) && message.interactionId === interactionId,
    )?.phone;
  }

  /** The message belongs to this window from now on. */
  add(message: OutgoingMessage): void {
    const { guid, files } = message;
    const { release } = this.requestLock(guid);
    this.own.update((own) => new Map(own).set(guid, { files, release }));
    this.write(message);
  }

  /** Returns undefined if the event changes nothing. */
  change(guid: string, event: OutgoingMessageEvent): OutgoingMessageStep | undefined {
    const message = this.get(guid);
    if (!message) return undefined;
    const step = nextStep(message.state, event);
    if (step) this.write({ ...message, state: step.state });
    return step;
  }

  /** Keeps the messages with their client when another interaction replaces the one they came from. */
  moveToSuccessor(replacedId: string, { id, channels }: Interaction): void {
    for (const message of this.listOwn()) {
      // The new messages to all numbers have the same interaction.
      const isForOther = isNewMessageId(replacedId) && !hasContactNumber(channels, message.phone);
      if (message.interactionId === replacedId && !isForOther) {
        this.write({ ...message, interactionId: id });
      }
    }
  }

  /** Makes the messages of closed windows those of this window, and returns them. */
  async takeOver(): Promise<OutgoingMessage[]> {
    await firstValueFrom(this.configStateQuery.$userGuid);
    const taken = this.listGuids().map(async (guid) => {
      const { isGranted, release } = this.requestLock(guid);
      if (!(await isGranted)) return [];
      this.own.update((own) => new Map(own).set(guid, { release }));
      return guid;
    });
    const guids = (await Promise.all(taken)).flat();
    this.refreshOwn();
    return this.list(guids);
  }

  private list(guids: readonly string[]): OutgoingMessage[] {
    return guids.map((guid) => this.get(guid)).filter((message) => message !== undefined);
  }

  private listGuids(): string[] {
    const keys = this.storageService
      .getStorage()
      .listKeys()
      .filter((key) => key.startsWith(this.keyPrefix));
    return keys.map((key) => key.slice(this.keyPrefix.length));
  }

  private write({ files: _, ...message }: OutgoingMessage): void {
    const key = this.keyPrefix + message.guid;
    const earlier = message.earlier.map(({ guid, text }) => ({ guid, text }));
    if (message.state === 'ended') this.storageService.deleteItem(key);
    else this.storageService.setItem(key, { ...message, earlier });
    this.refreshOwn();
  }

  /** Lets computed values follow, and forgets messages that have ended, also in another window. */
  private refreshOwn(): void {
    const own = [...this.own()];
    const isStored = ([guid]: [string, OwnMessage]) => this.get(guid) !== undefined;
    for (const message of own) if (!isStored(message)) message[1].release();
    this.own.set(new Map(own.filter(isStored)));
    const isAnyUnderway = this.listOwn().some(isUnderway);
    this.windowUnloadController.updateBeforeUnloadValue('outgoing-messages', isAnyUnderway);
  }

  /** The lock is only granted if no open window has it. */
  private requestLock(guid: string): { isGranted: Promise<boolean>; release: () => void } {
    const released = Promise.withResolvers<void>();
    const isGranted = new Promise<boolean>((resolve) => {
      const options = { ifAvailable: true };
      void this.window.navigator.locks.request(guid, options, (lock) => {
        resolve(lock !== null);
        return lock && released.promise;
      });
    });
    return { isGranted, release: released.resolve };
  }

  private get keyPrefix(): string {
    return `${this.configStateQuery.getValue().profile?.userGuid}-outgoing-message-`;
  }
}
