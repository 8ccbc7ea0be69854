import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { StorageService } from '@core/platform/storage.service';
import { transaction } from '@core/store/transaction';
import { SoftphoneCalls } from '../live-calls/softphone-calls';
import { OutgoingMessagesStore } from '../messages/outgoing-messages.store';
import { createPhoneSearch } from './client-number.model';
import { FileUploadService } from './file-upload.service';
import { InteractionDraftStorage } from './interaction-draft.storage';
import {
  getMessageNumber,
  hasNoName,
  isCallInProgress,
  isColleagueInteraction,
} from './interaction-rules.model';
import { activeChannelStorageKey, applyActiveChannel } from './interaction-storage.model';
import type { Interaction } from './interaction.model';
import { InteractionsDraftController } from './interactions-draft.controller';
import type { InteractionsTab } from './interactions-tab.model';
import { InteractionsStore } from './interactions.store';
import { NEW_CONTACT_ID, NEW_MESSAGE_ID } from './placeholder-interaction.model';
import {
  createSyntheticInteraction,
  isSyntheticInteraction,
  resolveSyntheticInteraction,
  succeedInteraction,
} from './synthetic-interaction.model';
import { UnsavedTexts } from './unsaved-texts';

/** Changes of the list that several services need. */
@Service()
export class InteractionsInternalService {
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly interactionDraftStorage = inject(InteractionDraftStorage);
  private readonly storage = inject(StorageService).getStorage();
  private readonly unsavedTexts = inject(UnsavedTexts);
  private readonly fileUploadService = inject(FileUploadService);
  private readonly interactionsDraftController = inject(InteractionsDraftController);
  private readonly outgoingMessages = inject(OutgoingMessagesStore);
  private readonly connectedNumbers = toSignal(inject(SoftphoneCalls).connectedPhoneNumbers$, {
    initialValue: [],
  });
  private wantedId: string | null = null;

  /** The interaction that was asked for last. It opens only once the user has agreed to leave the open one. */
  getWantedId(): string | null {
    return this.wantedId;
  }

  /**
   * Does nothing if the user decides to stay because of unsent files, or if something else is to be
   * opened meanwhile.
   */
  async setActive(id: string | null, force = false): Promise<void> {
    this.wantedId = id;
    const leftId = this.interactionsStore.getActiveId();
    const hasFiles = leftId !== null && !!this.fileUploadService.getContactCache(leftId);
    // Without a question to wait for, it opens at once.
    const isAllowed =
      !hasFiles ||
      leftId === id ||
      (await this.interactionsDraftController.exitFromInteraction(leftId, force));
    if (this.wantedId !== id) return;
    if (isAllowed) this.interactionsStore.setActive(id);
    const activeId = this.interactionsStore.getActiveId();
    if (id !== null && activeId !== null) this.checkCancel(activeId);
  }

  /** The open interaction stays open. */
  setActiveTab(selectedTab: InteractionsTab): void {
    this.interactionsStore.update({ selectedTab, pageNumber: 0 });
  }

  /** Removes the placeholders that the user has left, unless something was typed for them. */
  checkCancel(activeId: string): void {
    if (activeId !== NEW_CONTACT_ID && !this.unsavedTexts.hasNewClient()) this.cancelNewContact();
    const isLeft = activeId !== NEW_MESSAGE_ID && this.interactionsStore.getEntity(NEW_MESSAGE_ID);
    if (isLeft && !this.interactionDraftStorage.getDraft(NEW_MESSAGE_ID)) this.cancelNewMessage();
  }

  cancelNewContact(): void {
    this.unsavedTexts.forgetNewClient();
    this.interactionsStore.remove(NEW_CONTACT_ID);
  }

  cancelNewMessage(): void {
    this.interactionsStore.remove(NEW_MESSAGE_ID);
  }

  /** Adds or changes an interaction. Replaces synthetic and automatic ones with the same number. */
  upsert(interaction: Interaction): void {
    transaction(() => {
      const current = this.interactionsStore.getEntity(interaction.id);
      if (current) {
        const { toldAt = this.interactionsStore.knownAt } = interaction;
        const change = { ...interaction, toldAt, draft: current.draft };
        this.interactionsStore.update(interaction.id, change);
      } else this.interactionsStore.add(interaction);
      for (;;) {
        const known = this.interactionsStore.getEntity(interaction.id);
        const found =
          known && resolveSyntheticInteraction(known, (phone) => this.findReplaced(known, phone));
        if (!found) break;
        this.replace(found.synthetic.id, found.resolved);
      }
    });
  }

  /**
   * Changes a client, or adds one whom a colleague has named. While the clients load, the list may
   * still bring them, with more than an event tells.
   */
  updateClient(client: Interaction): void {
    const { id } = client;
    if (this.interactionsStore.getEntity(id)) this.interactionsStore.update(id, client);
    else if (this.interactionsStore.getValue().clientsLoaded && !hasNoName(client)) {
      this.addNamed(client);
    } else this.interactionsStore.keepEarlyChange(client);
  }

  /** Adds those who were named after the service had read its list of clients. */
  addEarlyClients(): void {
    for (const { client, time } of this.interactionsStore.takeEarlyChanges()) {
      this.interactionsStore.writeAnswer(time, () => this.addNamed(client));
    }
  }

  /**
   * Replaces an interaction by another one, which takes over its draft and its unsent files. Messages
   * go on to the number that the user is writing to.
   */
  replace(replacedId: string, successor: Interaction): void {
    transaction(() => {
      const isOpen = this.interactionsStore.getActiveId() === replacedId;
      const replaced = this.interactionsStore.getEntity(replacedId);
      const isWrittenTo = isOpen || replaced?.draft;
      const number =
        replaced && isWrittenTo
          ? getMessageNumber(replaced)
          : this.outgoingMessages.findNumberUnderway(replacedId);
      const draft = this.interactionDraftStorage.moveDraft(replacedId, successor.id);
      this.interactionsStore.upsert(successor.id, { ...successor, draft });
      if (number) this.chooseNumber(successor.id, number);
      if (isOpen) this.interactionsStore.setActive(successor.id);
      this.fileUploadService.moveContactCache(replacedId, successor.id);
      this.outgoingMessages.moveToSuccessor(replacedId, successor);
      this.interactionsStore.remove(replacedId);
      this.interactionsStore.setSuccessor(replacedId, successor.id);
    });
  }

  /**
   * Removes clients whom somebody has deleted. A message that was begun to them moves to the entry of
   * the number to which it was to go, and a call that goes on to that of its number.
   */
  removeDeleted(ids: readonly string[]): void {
    transaction(() => {
      for (const id of ids) {
        const deleted = this.interactionsStore.getEntity(id);
        const number = deleted && this.findRemainingNumber(deleted);
        if (number) this.replace(id, this.findRemaining(deleted, number));
      }
      this.interactionsStore.remove(ids);
    });
  }

  /** Selects the channel for messages. */
  chooseChannel(id: string, channelId: string): void {
    this.storage.setItem(activeChannelStorageKey(id), channelId);
    this.interactionsStore.update(id, (interaction) =>
      applyActiveChannel(interaction, this.storage),
    );
  }

  private chooseNumber(id: string, number: string): void {
    const hasNumber = createPhoneSearch([number]);
    const { channels = [] } = this.interactionsStore.getEntity(id) ?? {};
    const channelId = channels.find((channel) => hasNumber([channel]))?.channelId;
    if (channelId) this.chooseChannel(id, channelId);
  }

  private findRemainingNumber(deleted: Interaction): string | undefined {
    // A message that is underway counts like one that was begun, since it may come back.
    const isBegun =
      deleted.draft ??
      this.fileUploadService.getContactCache(deleted.id) ??
      this.outgoingMessages.findNumberUnderway(deleted.id);
    // Their last request may be a message that they have sent during the call.
    const isConnected = createPhoneSearch(this.connectedNumbers());
    const connected = deleted.channels?.find((channel) => isConnected([channel]))?.phone;
    if (!isBegun && !connected && !isCallInProgress(deleted)) return undefined;
    const calledNumber = connected ?? deleted.lastInteractedNumber;
    return (!isBegun && calledNumber) || getMessageNumber(deleted);
  }

  /** Returns who else has the number of a deleted client, or else an entry for it alone. */
  private findRemaining(deleted: Interaction, number: string): Interaction {
    const known =
      this.interactionsStore.findByPhone(number, ({ id }) => id !== deleted.id) ??
      this.interactionsStore.findSynthetic(number);
    return known ?? succeedInteraction(createSyntheticInteraction(number), deleted);
  }

  private addNamed(client: Interaction): void {
    const draft = this.interactionDraftStorage.getDraft(client.id);
    this.upsert({ created: new Date(), ...client, draft });
  }

  private findReplaced(successor: Interaction, phone: string): Interaction | undefined {
    const isSavedClient = !successor.isAutomatic && !isColleagueInteraction(successor);
    const isReplaced = ({ id, isAutomatic }: Interaction) =>
      id !== successor.id && (isSyntheticInteraction(id) || (isSavedClient && !!isAutomatic));
    return (
      this.interactionsStore.findSynthetic(phone) ??
      this.interactionsStore.findByPhone(phone, isReplaced)
    );
  }
}
