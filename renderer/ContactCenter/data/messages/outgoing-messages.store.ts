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

/** `release` releases the message's lock. */
type OwnMessage = Pick<MessageContent, 'files'> & { release: () => void };

/**
 * Stores the messages that may have to be sent again. Only this store writes their states. The
 * user's windows share the messages through local storage. Each message belongs to one window,
 * which has its files and handles its answer and events. That window holds a lock named after the
 * message's guid, so that other windows know that it is still open.
 */
@Service()
export class OutgoingMessagesStore {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly storageService = inject(StorageService);
  private readonly window = inject(WINDOW);
  private readonly windowUnloadController = inject(WindowUnloadController);
  /** The messages of this window by guid, the latest last. */
  private readonly own = signal<ReadonlyMap<string, OwnMessage>>(new Map());

  get(guid: string): OutgoingMessage | undefined {
    const message = this.storageService.getItem<OutgoingMessage>(this.keyPrefix + guid);
    return message ? { ...message, files: this.own().get(guid)?.files } : undefined;
  }

  /** Returns the messages of this window. Reads a signal, so computed values stay up to date. */
  listOwn(): OutgoingMessage[] {
    return this.list([...this.own().keys()]);
  }

  /** Returns the unanswered messages to the number, including those of other windows. */
  listUnanswered(phone: string): OutgoingMessage[] {
    return this.list(this.listGuids()).filter(
      (message) => isUnanswered(message) && isSamePhone(message.phone, phone, { omitPlus: true }),
    );
  }

  /** Returns the phone number of the message that is being sent or checked for this interaction. */
  findNumberUnderway(interactionId: string): string | undefined {
    return this.listOwn().find(
      (message) => isUnderway(message) && message.interactionId === interactionId,
    )?.phone;
  }

  /** Adds a message that belongs to this window. */
  add(message: OutgoingMessage): void {
    const { guid, files } = message;
    const { release } = this.requestLock(guid);
    this.own.update((own) => new Map(own).set(guid, { files, release }));
    this.write(message);
  }

  /** Returns undefined if the event has no effect. */
  change(guid: string, event: OutgoingMessageEvent): OutgoingMessageStep | undefined {
    const message = this.get(guid);
    if (!message) return undefined;
    const step = nextStep(message.state, event);
    if (step) this.write({ ...message, state: step.state });
    return step;
  }

  /** Moves the messages of a replaced interaction to its successor. */
  moveToSuccessor(replacedId: string, { id, channels }: Interaction): void {
    for (const message of this.listOwn()) {
      // New messages to different numbers share one interaction, so the number must match too.
      const isForOther = isNewMessageId(replacedId) && !hasContactNumber(channels, message.phone);
      if (message.interactionId === replacedId && !isForOther) {
        this.write({ ...message, interactionId: id });
      }
    }
  }

  /** Assigns the messages of closed windows to this window, and returns them. */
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

  /** Updates computed values, and forgets messages that have ended, even in another window. */
  private refreshOwn(): void {
    const own = [...this.own()];
    const isStored = ([guid]: [string, OwnMessage]) => this.get(guid) !== undefined;
    for (const message of own) if (!isStored(message)) message[1].release();
    this.own.set(new Map(own.filter(isStored)));
    const isAnyUnderway = this.listOwn().some(isUnderway);
    this.windowUnloadController.updateBeforeUnloadValue('outgoing-messages', isAnyUnderway);
  }

  /** The lock is only granted if no other open window holds it. */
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
