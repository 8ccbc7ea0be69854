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

/** Changes interactions. Several services in this folder share these methods. */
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
   * Returns the id of the interaction that was requested last. It isn't open yet while the user is
   * being asked about unsent files.
   */
  getRequestedId(): string | null {
    return this.requestedId;
  }

  /**
   * Opens an interaction, unless the user decides to stay because of unsent files or another
   * interaction is requested before the user has answered.
   */
  async setActive(id: string | null, force = false): Promise<void> {
    this.requestedId = id;
    const leftId = this.interactionsStore.getActiveId();
    const hasFiles = leftId !== null && !!this.fileUploadService.getContactCache(leftId);
    // Without unsent files, the user isn't asked, so the interaction opens synchronously.
    const isAllowed =
      !hasFiles ||
      leftId === id ||
      (await this.interactionsDraftController.exitFromInteraction(leftId, force));
    if (this.requestedId !== id) return;
    if (isAllowed) this.interactionsStore.setActive(id);
    const activeId = this.interactionsStore.getActiveId();
    if (id !== null && activeId !== null) this.checkCancel(activeId);
  }

  /** Doesn't close the open interaction. */
  setActiveTab(selectedTab: InteractionsTab): void {
    this.interactionsStore.update({ selectedTab, pageNumber: 0 });
  }

  /**
   * Removes the list entry of a new client or message if the user left it without typing anything.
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
   * Adds or updates an interaction, which then replaces synthetic and automatic interactions with
   * the same number.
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
   * Updates a client, or adds one that a colleague has just named. While the clients are loading, a
   * change to an unknown client is only remembered, because the loaded list may contain more fields
   * than the event.
   */
  updateClient(client: Interaction): void {
    const { id } = client;
    if (this.interactionsStore.getEntity(id)) this.interactionsStore.update(id, client);
    else if (this.interactionsStore.getValue().clientsLoaded && !hasNoName(client)) {
      this.addNamed(client);
    } else this.interactionsStore.rememberEarlyChange(client);
  }

  /** Adds clients who were named during the load and are missing from the loaded list. */
  addEarlyClients(): void {
    for (const { client, time } of this.interactionsStore.takeEarlyChanges()) {
      this.interactionsStore.writeAnswer(time, () => this.addNamed(client));
    }
  }

  /**
   * Replaces an interaction, and moves its draft and unsent files to the successor. If the user is
   * writing to a number, messages still go to this number.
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
   * Removes deleted clients. If the user is writing to or talking with one of them, an entry for
   * the phone number replaces the client, so that the draft or the call isn't lost.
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

  /** Selects the client's number that messages are sent to, and stores the choice. */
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
    // A message that is being sent counts as a draft, because it becomes one again if sending
    // fails.
    const unsentContent =
      deleted.draft ??
      this.fileUploadService.getContactCache(deleted.id) ??
      this.outgoingMessages.findNumberUnderway(deleted.id);
    if (unsentContent) return getMessageNumber(deleted);
    // The last request may be a message sent during the call, so this checks the current calls
    // instead.
    const isConnected = createPhoneSearch(this.connectedNumbers());
    const connectedNumber = deleted.channels?.find((channel) => isConnected([channel]))?.phone;
    if (!connectedNumber && !isCallInProgress(deleted)) return undefined;
    return connectedNumber || deleted.lastInteractedNumber || getMessageNumber(deleted);
  }

  /**
   * Returns another interaction with the number of the deleted client, or creates a synthetic one.
   */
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
