import { inject, Service, signal } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { StorageService } from '@core/platform/storage.service';
import { WINDOW } from '@core/platform/window';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { filterAsync } from '@core/utils/array-utils.model';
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

/** The parts of a message that can't be stored in local storage. */
type OwnMessage = Pick<MessageContent, 'files'> & { releaseLock: () => void };

/**
 * Stores each outgoing message in local storage until it is delivered or discarded. The window that
 * sends a message locks it. When this window is closed, the browser releases the lock, and another
 * window can take over the message.
 */
@Service()
export class OutgoingMessagesStore {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly storageService = inject(StorageService);
  private readonly window = inject(WINDOW);
  private readonly windowUnloadController = inject(WindowUnloadController);
  /** This window's messages, by guid. The latest message comes last. */
  private readonly ownMessages = signal<ReadonlyMap<string, OwnMessage>>(new Map());

  get(guid: string): OutgoingMessage | undefined {
    const message = this.storageService.getItem<OutgoingMessage>(this.keyPrefix + guid);
    return message ? { ...message, files: this.ownMessages().get(guid)?.files } : undefined;
  }

  /**
   * Returns this window's messages. Reads a signal, so that computed signals update when the
   * messages change.
   */
  listOwn(): OutgoingMessage[] {
    return this.list([...this.ownMessages().keys()]);
  }

  /**
   * Returns the messages to this number that may not have been delivered, including those of other
   * windows.
   */
  listUnanswered(phone: string): OutgoingMessage[] {
    return this.list(this.listGuids()).filter(
      (message) => isUnanswered(message) && isSamePhone(message.phone, phone, { omitPlus: true }),
    );
  }

  /** If a message is being sent in this conversation, returns the recipient's phone number. */
  findNumberBeingMessaged(interactionId: string): string | undefined {
    return this.listOwn().find(
      (message) => isUnderway(message) && message.interactionId === interactionId,
    )?.phone;
  }

  /** Adds a message to this window's messages. */
  add(message: OutgoingMessage): void {
    const { guid, files } = message;
    const { releaseLock } = this.requestLock(guid);
    this.addOwnMessage(guid, { files, releaseLock });
    this.store(message);
  }

  /** Applies an event to a message. Returns undefined if the event has no effect. */
  applyEvent(guid: string, event: OutgoingMessageEvent): OutgoingMessageStep | undefined {
    const message = this.get(guid);
    if (!message) return undefined;
    const step = nextStep(message.state, event);
    if (step) this.store({ ...message, state: step.state });
    return step;
  }

  /** Call this when an interaction is replaced. Moves its messages to the successor. */
  moveToSuccessor(replacedId: string, { id, channels }: Interaction): void {
    // All new messages have the same interaction id, even if they go to different contacts.
    const isSharedId = isNewMessageId(replacedId);
    for (const message of this.listOwn()) {
      if (message.interactionId !== replacedId) continue;
      const isForOtherContact = isSharedId && !hasContactNumber(channels, message.phone);
      if (isForOtherContact) continue;
      this.store({ ...message, interactionId: id });
    }
  }

  /** Takes over the messages of windows that were closed, and returns these messages. */
  async takeOverMessages(): Promise<OutgoingMessage[]> {
    await firstValueFrom(this.configStateQuery.$userGuid);
    const takenGuids = await filterAsync(this.listGuids(), (guid) => this.takeOverMessage(guid));
    this.refreshOwnMessages();
    return this.list(takenGuids);
  }

  /** Tries to get the lock of the message. Returns false if another open window holds the lock. */
  private async takeOverMessage(guid: string): Promise<boolean> {
    const { isGranted, releaseLock } = this.requestLock(guid);
    if (!(await isGranted)) return false;
    this.addOwnMessage(guid, { releaseLock });
    return true;
  }

  private addOwnMessage(guid: string, ownMessage: OwnMessage): void {
    this.ownMessages.update((ownMessages) => new Map(ownMessages).set(guid, ownMessage));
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

  /** Writes the message to local storage, or deletes it there if its state is `ended`. */
  private store(message: OutgoingMessage): void {
    const key = this.keyPrefix + message.guid;
    if (message.state === 'ended') this.storageService.deleteItem(key);
    else this.storageService.setItem(key, omitFiles(message));
    this.refreshOwnMessages();
  }

  private refreshOwnMessages(): void {
    this.removeEndedMessages();
    const isAnyUnderway = this.listOwn().some(isUnderway);
    this.windowUnloadController.updateBeforeUnloadValue('outgoing-messages', isAnyUnderway);
  }

  private removeEndedMessages(): void {
    const remainingMessages = new Map<string, OwnMessage>();
    for (const [guid, ownMessage] of this.ownMessages()) {
      const hasEnded = !this.get(guid);
      if (hasEnded) ownMessage.releaseLock();
      else remainingMessages.set(guid, ownMessage);
    }
    this.ownMessages.set(remainingMessages);
  }

  /** Requests the lock of a message. `isGranted` is false if another open window holds the lock. */
  private requestLock(guid: string): { isGranted: Promise<boolean>; releaseLock: () => void } {
    const lockEnd = Promise.withResolvers<void>();
    const isGranted = new Promise<boolean>((resolve) => {
      const options = { ifAvailable: true };
      void this.window.navigator.locks.request(guid, options, (lock) => {
        resolve(lock !== null);
        // The browser holds the lock until this promise resolves.
        return lock ? lockEnd.promise : null;
      });
    });
    return { isGranted, releaseLock: lockEnd.resolve };
  }

  private get keyPrefix(): string {
    return `${this.configStateQuery.getValue().profile?.userGuid}-outgoing-message-`;
  }
}

/** Local storage can't contain files. */
function omitFiles({ files: _, ...message }: OutgoingMessage): OutgoingMessage {
  const earlier = message.earlier.map(({ guid, text }) => ({ guid, text }));
  return { ...message, earlier };
}
