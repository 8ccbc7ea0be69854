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

/**
 * Methods for opening, replacing and removing interactions. Only used by services in this folder.
 */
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
  private requestedId: string | null = null;

  /**
   * Returns the id of the client or colleague that was last selected. While a dialog asks the user
   * about unsent files, the previous one is still open.
   */
  getRequestedId(): string | null {
    return this.requestedId;
  }

  /**
   * Opens a client or colleague. If the open client has unsent files, first asks the user. Opens
   * nothing if the user decides to stay, or selects someone else before answering.
   */
  async setActive(id: string | null, force = false): Promise<void> {
    this.requestedId = id;
    const leftId = this.interactionsStore.getActiveId();
    const hasFiles = leftId !== null && !!this.fileUploadService.getContactCache(leftId);
    // Without unsent files, there is no `await`, so the interaction opens synchronously.
    const isAllowed =
      !hasFiles ||
      leftId === id ||
      (await this.interactionsDraftController.exitFromInteraction(leftId, force));
    if (this.requestedId !== id) return;
    if (isAllowed) this.interactionsStore.setActive(id);
    const activeId = this.interactionsStore.getActiveId();
    if (id !== null && activeId !== null) this.checkCancel(activeId);
  }

  /** Selects a tab. The open client or colleague stays open. */
  setActiveTab(selectedTab: InteractionsTab): void {
    this.interactionsStore.update({ selectedTab, pageNumber: 0 });
  }

  /**
   * Removes the list entry of a new client or new message if the user has opened something else
   * without typing anything.
   */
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

  /**
   * Adds or updates an interaction. If there are synthetic or automatic interactions with the same
   * number, replaces them with this one.
   */
  upsert(interaction: Interaction): void {
    transaction(() => {
      const current = this.interactionsStore.getEntity(interaction.id);
      if (current) {
        const { informationTime = this.interactionsStore.informationTime } = interaction;
        const change = { ...interaction, informationTime, draft: current.draft };
        this.interactionsStore.update(interaction.id, change);
      } else this.interactionsStore.add(interaction);
      for (;;) {
        const stored = this.interactionsStore.getEntity(interaction.id);
        const merge =
          stored &&
          resolveSyntheticInteraction(stored, (phone) => this.findReplaced(stored, phone));
        if (!merge) break;
        this.replace(merge.synthetic.id, merge.resolved);
      }
    });
  }

  /**
   * Updates a client. If a client with a name is missing from the store, adds the client. While the
   * clients are loading, only remembers the change instead, because the backend may soon return the
   * same client with more fields than the event contains.
   */
  updateClient(client: Interaction): void {
    const { id } = client;
    if (this.interactionsStore.getEntity(id)) this.interactionsStore.update(id, client);
    else if (this.interactionsStore.getValue().clientsLoaded && !hasNoName(client)) {
      this.addNamed(client);
    } else this.interactionsStore.rememberEarlyChange(client);
  }

  /** Adds clients who got a name during the load and are missing from the loaded list. */
  addEarlyClients(): void {
    for (const { client, time } of this.interactionsStore.takeEarlyChanges()) {
      this.interactionsStore.writeAnswer(time, () => this.addNamed(client));
    }
  }

  /**
   * Replaces an interaction, and moves its draft and unsent files to the successor. If the user is
   * writing a message, the successor keeps the number that the message will be sent to.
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
   * Removes deleted clients. If the user is writing to or talking with a deleted client, replaces
   * the client with an entry for the phone number, so that the draft or the call isn't lost.
   */
  removeDeleted(ids: readonly string[]): void {
    transaction(() => {
      for (const id of ids) {
        const deleted = this.interactionsStore.getEntity(id);
        const number = deleted && this.findNumberInUse(deleted);
        if (number) this.replace(id, this.findOrCreateSuccessor(deleted, number));
      }
      this.interactionsStore.remove(ids);
    });
  }

  /** Stores which of the client's phone numbers the user has chosen for messages. */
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

  private findNumberInUse(deleted: Interaction): string | undefined {
    // Includes a message that is being sent, because it becomes a draft again if sending fails.
    const unsentContent =
      deleted.draft ??
      this.fileUploadService.getContactCache(deleted.id) ??
      this.outgoingMessages.findNumberUnderway(deleted.id);
    if (unsentContent) return getMessageNumber(deleted);
    // `isCallInProgress` only looks at the last call or message. That may be a message sent during
    // the call, so this checks the numbers of the current calls first.
    const isConnected = createPhoneSearch(this.connectedNumbers());
    const connectedNumber = deleted.channels?.find((channel) => isConnected([channel]))?.phone;
    if (!connectedNumber && !isCallInProgress(deleted)) return undefined;
    return connectedNumber || deleted.lastInteractedNumber || getMessageNumber(deleted);
  }

  /** Finds another interaction with the deleted client's number, or creates a synthetic one. */
  private findOrCreateSuccessor(deleted: Interaction, number: string): Interaction {
    const successor =
      this.interactionsStore.findByPhone(number, ({ id }) => id !== deleted.id) ??
      this.interactionsStore.findSynthetic(number);
    return successor ?? succeedInteraction(createSyntheticInteraction(number), deleted);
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
