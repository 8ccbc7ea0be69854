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
  mergeIntoSuccessor,
  resolveSyntheticInteraction,
  type SyntheticReplacement,
} from './synthetic-interaction.model';
import { UnsavedTexts } from './unsaved-texts';

/** Opens, replaces and removes interactions. Only the services in this folder may use it. */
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
  private lastSelectedId: string | null = null;

  /**
   * Returns the id of the client or colleague that the user selected last. This interaction isn't
   * open yet if a dialog is still asking the user about unsent files.
   */
  getLastSelectedId(): string | null {
    return this.lastSelectedId;
  }

  /**
   * Opens a client or colleague. If the open client has unsent files, asks the user first. Opens
   * nothing if the user decides to stay, or selects someone else before answering.
   */
  async setActive(id: string | null, force = false): Promise<void> {
    this.lastSelectedId = id;
    const previousId = this.interactionsStore.getActiveId();
    const wouldLoseFiles =
      previousId !== null &&
      previousId !== id &&
      !!this.fileUploadService.getContactCache(previousId);
    // Without unsent files, there is no dialog to await, and the interaction opens synchronously.
    const canOpen =
      !wouldLoseFiles ||
      (await this.interactionsDraftController.exitFromInteraction(previousId, force));
    const hasUserSelectedOther = this.lastSelectedId !== id;
    if (hasUserSelectedOther) return;
    if (canOpen) this.interactionsStore.setActive(id);
    const activeId = this.interactionsStore.getActiveId();
    if (id !== null && activeId !== null) this.checkCancel(activeId);
  }

  /** Selects a tab without closing the open client or colleague. */
  setActiveTab(selectedTab: InteractionsTab): void {
    this.interactionsStore.update({ selectedTab, pageNumber: 0 });
  }

  /**
   * Removes the list entry of a new client or new message if the user has opened something else
   * without typing anything.
   */
  checkCancel(activeId: string | null): void {
    const isNewContactUnused = activeId !== NEW_CONTACT_ID && !this.unsavedTexts.hasNewClient();
    if (isNewContactUnused) this.cancelNewContact();
    const isNewMessageInList = !!this.interactionsStore.getEntity(NEW_MESSAGE_ID);
    const isNewMessageUnused =
      isNewMessageInList &&
      activeId !== NEW_MESSAGE_ID &&
      !this.interactionDraftStorage.getDraft(NEW_MESSAGE_ID);
    if (isNewMessageUnused) this.cancelNewMessage();
  }

  cancelNewContact(): void {
    this.unsavedTexts.forgetNewClient();
    this.interactionsStore.remove(NEW_CONTACT_ID);
  }

  cancelNewMessage(): void {
    this.interactionsStore.remove(NEW_MESSAGE_ID);
  }

  /**
   * Adds or updates an interaction. The interaction replaces the synthetic one with the same phone
   * number. A saved client also replaces automatic contacts with this number.
   */
  upsert(interaction: Interaction): void {
    transaction(() => {
      const current = this.interactionsStore.getEntity(interaction.id);
      if (current) {
        const informationTime =
          interaction.informationTime ?? this.interactionsStore.informationTime;
        // Updates `informationTime` even if nothing else has changed. Otherwise, a reload after the
        // user's rights have changed would treat the interaction as inaccessible.
        const change = { ...interaction, informationTime, draft: current.draft };
        this.interactionsStore.update(interaction.id, change);
      } else {
        this.interactionsStore.add(interaction);
      }
      this.replaceOthersWithSameNumber(interaction.id);
    });
  }

  private replaceOthersWithSameNumber(id: string): void {
    let replacement = this.findNextReplacement(id);
    while (replacement) {
      this.replace(replacement.synthetic.id, replacement.resolved);
      replacement = this.findNextReplacement(id);
    }
  }

  private findNextReplacement(id: string): SyntheticReplacement | undefined {
    const successor = this.interactionsStore.getEntity(id);
    if (!successor) return undefined;
    return resolveSyntheticInteraction(successor, (phone) =>
      this.findReplaceable(successor, phone),
    );
  }

  /**
   * Updates a client in the store, or adds a new client with a name. While the clients are loading,
   * new clients aren't added yet, because the response contains more fields than the event.
   */
  applyClientChange(client: Interaction): void {
    const isInStore = !!this.interactionsStore.getEntity(client.id);
    if (isInStore) {
      this.interactionsStore.update(client.id, client);
      return;
    }
    const { clientsLoaded } = this.interactionsStore.getValue();
    const hasName = !hasNoName(client);
    if (clientsLoaded && hasName) this.addNamedClient(client);
    else this.interactionsStore.rememberPendingChange(client);
  }

  /**
   * Call this when all clients are loaded. Adds clients who were saved during the load, because the
   * response may not contain them.
   */
  addPendingClients(): void {
    for (const { client, time } of this.interactionsStore.takePendingChanges()) {
      this.interactionsStore.writeAsOf(time, () => this.addNamedClient(client));
    }
  }

  /**
   * Replaces an interaction, and moves its draft and unsent files to the successor. An unsent
   * message still goes to the phone number that the user has chosen.
   */
  replace(replacedId: string, successor: Interaction): void {
    transaction(() => {
      const isOpen = this.interactionsStore.getActiveId() === replacedId;
      const messageNumber = this.findNumberOfUnsentMessage(replacedId);
      const draft = this.interactionDraftStorage.moveDraft(replacedId, successor.id);
      this.interactionsStore.upsert(successor.id, { ...successor, draft });
      if (messageNumber) this.chooseNumber(successor.id, messageNumber);
      if (isOpen) this.interactionsStore.setActive(successor.id);
      this.fileUploadService.moveContactCache(replacedId, successor.id);
      this.outgoingMessages.moveToSuccessor(replacedId, successor);
      this.interactionsStore.remove(replacedId);
      this.interactionsStore.setSuccessor(replacedId, successor.id);
    });
  }

  /** Returns the number that the user is writing to, or that a message is being sent to. */
  private findNumberOfUnsentMessage(id: string): string | undefined {
    const interaction = this.interactionsStore.getEntity(id);
    const isOpen = this.interactionsStore.getActiveId() === id;
    const canUserBeWriting = isOpen || !!interaction?.draft;
    if (interaction && canUserBeWriting) return getMessageNumber(interaction);
    return this.outgoingMessages.findNumberBeingMessaged(id);
  }

  /**
   * Removes deleted clients. If the user is writing to or talking with a deleted client, an entry
   * for the phone number replaces the client, so that the draft or the call isn't lost.
   */
  removeDeleted(ids: readonly string[]): void {
    transaction(() => {
      for (const id of ids) {
        const deletedClient = this.interactionsStore.getEntity(id);
        if (!deletedClient) continue;
        const numberInUse = this.findNumberInUse(deletedClient);
        if (!numberInUse) continue;
        this.replace(id, this.findOrCreateSuccessor(deletedClient, numberInUse));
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
    const channels = this.interactionsStore.getEntity(id)?.channels;
    const chosenChannel = channels?.find((channel) => hasNumber([channel]));
    if (chosenChannel?.channelId) this.chooseChannel(id, chosenChannel.channelId);
  }

  /** Returns the client's number that the user is writing to or talking with. */
  private findNumberInUse(client: Interaction): string | undefined {
    // Includes a message that is being sent, because it becomes a draft again if sending fails.
    const hasUnsentMessage =
      !!client.draft ||
      !!this.fileUploadService.getContactCache(client.id) ||
      !!this.outgoingMessages.findNumberBeingMessaged(client.id);
    return hasUnsentMessage ? getMessageNumber(client) : this.findNumberOnCall(client);
  }

  private findNumberOnCall(client: Interaction): string | undefined {
    // First looks at the current calls, because `isCallInProgress` misses a call during which a
    // message was sent.
    const hasConnectedPhone = createPhoneSearch(this.connectedNumbers());
    const connectedChannel = client.channels?.find((channel) => hasConnectedPhone([channel]));
    if (connectedChannel?.phone) return connectedChannel.phone;
    if (!isCallInProgress(client)) return undefined;
    return client.lastInteractedNumber || getMessageNumber(client);
  }

  /** Finds another interaction with the deleted client's number, or creates a synthetic one. */
  private findOrCreateSuccessor(deletedClient: Interaction, number: string): Interaction {
    const existingSuccessor =
      this.interactionsStore.findByPhone(number, ({ id }) => id !== deletedClient.id) ??
      this.interactionsStore.findSynthetic(number);
    if (existingSuccessor) return existingSuccessor;
    return mergeIntoSuccessor(deletedClient, createSyntheticInteraction(number));
  }

  private addNamedClient(client: Interaction): void {
    const draft = this.interactionDraftStorage.getDraft(client.id);
    this.upsert({ created: new Date(), ...client, draft });
  }

  /**
   * Finds an interaction with this number that `successor` should replace. Automatic contacts are
   * only replaced by saved clients.
   */
  private findReplaceable(successor: Interaction, phone: string): Interaction | undefined {
    const isSavedClient = !successor.isAutomatic && !isColleagueInteraction(successor);
    const isReplaceable = ({ id, isAutomatic }: Interaction) => {
      if (id === successor.id) return false;
      return isSyntheticInteraction(id) || (isSavedClient && !!isAutomatic);
    };
    return (
      this.interactionsStore.findSynthetic(phone) ??
      this.interactionsStore.findByPhone(phone, isReplaceable)
    );
  }
}
