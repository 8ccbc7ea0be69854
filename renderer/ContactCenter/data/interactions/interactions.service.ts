import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { transaction } from '@core/store/transaction';
import { isSamePhone } from '@core/utils/phone-utils.model';
import { firstValueFrom } from 'rxjs';
import { UsersQuery } from '../users/users.query';
import { changeContactMark, type ContactField } from './contact-marks.model';
import { ContactsApiService } from './contacts-api.service';
import { ContactsService } from './contacts.service';
import { type DraftChange, InteractionDraftStorage } from './interaction-draft.storage';
import {
  getInteractionPhones,
  isColleagueInteraction,
  mergeUserIntoInteraction,
} from './interaction-rules.model';
import type { Interaction, InteractionChannel, InteractionDraft } from './interaction.model';
import { InteractionsInternalService } from './interactions-internal.service';
import { InteractionsLoader, type InteractionsLoadOptions } from './interactions-loader';
import { pickLastRequest } from './last-request.model';
import { InteractionsTabModeStorage } from './interactions-tab-mode.storage';
import { type InteractionsTab, isRecentTab, type TabUpdateMode } from './interactions-tab.model';
import { InteractionsStore } from './interactions.store';
import {
  createNewContactPlaceholder,
  isPlaceholderId,
  NEW_CONTACT_ID,
  NEW_MESSAGE_ID,
} from './placeholder-interaction.model';
import { RequestEventsService } from './request-events.service';
import { isSyntheticInteraction } from './synthetic-interaction.model';

export type InteractionsRefreshOptions = Pick<InteractionsLoadOptions, 'tab'>;

/** Returns a copy of `storedInteraction` with the last call or message of `interaction`. */
function mergeLastRequest(interaction: Interaction, storedInteraction?: Interaction): Interaction {
  const mergedInteraction = {
    ...interaction,
    ...storedInteraction,
    ...pickLastRequest(interaction),
  };
  const isSameRequest = storedInteraction?.requestGuid === interaction.requestGuid;
  // The time from the backend is more accurate than the time from this computer.
  if (isSameRequest && storedInteraction?.hasServiceTime) {
    mergedInteraction.lastRequestTime = storedInteraction.lastRequestTime;
    mergedInteraction.hasServiceTime = true;
  }
  return mergedInteraction;
}

@Service()
export class InteractionsService {
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly internal = inject(InteractionsInternalService);
  private readonly loader = inject(InteractionsLoader);
  private readonly contactsApiService = inject(ContactsApiService);
  private readonly contactsService = inject(ContactsService);
  private readonly usersQuery = inject(UsersQuery);
  private readonly interactionDraftStorage = inject(InteractionDraftStorage);
  private readonly requestEventsService = inject(RequestEventsService);
  private readonly interactionsTabModeStorage = inject(InteractionsTabModeStorage);

  load(options?: InteractionsLoadOptions): Promise<void> {
    return this.loader.load(options);
  }

  /** Reloads the tab. The list of all clients is updated the next time it is needed. */
  async refresh(options?: InteractionsRefreshOptions): Promise<void> {
    // Waits for running loads. Otherwise the new load would reuse their requests and get old data.
    await this.loader.waitForLoading();
    this.interactionsStore.update({ pageNumber: 0, clientsLoaded: false });
    await this.loader.load(options);
    await this.interactionsStore.addEntriesForDrafts();
  }

  /**
   * Call this after the user's rights have changed. Removes all clients and colleagues, and loads
   * the selected tab and all clients again. The open client is only closed if the user no longer
   * has access to this client.
   */
  async reload(): Promise<void> {
    const activeId = this.interactionsStore.getActiveId();
    const rightsChangedAt = performance.now();
    const removeDataOfOldRights = () => this.removeOlderThan(rightsChangedAt, activeId);
    removeDataOfOldRights();
    // Running loads may still add data that the user is no longer allowed to see.
    await this.loader.waitForLoading();
    removeDataOfOldRights();
    await this.interactionsStore.addEntriesForDrafts();
    const requestedAt = performance.now();
    this.loader.requireFullLoad();
    this.loader.forgetPages();
    this.interactionsStore.update({ pageNumber: 0, colleaguesLoaded: false, clientsLoaded: false });
    await Promise.all([this.loader.load(), this.loader.load({ tab: 'Clients' })]);
    if (activeId) await this.removeIfInaccessible(activeId, requestedAt);
  }

  /**
   * Opens a client or colleague. Null closes the open one. If unsent files would be lost, asks the
   * user first. `force` skips this question.
   */
  async setActive(target: string | Interaction | null, force = false): Promise<void> {
    if (target === null || typeof target === 'string') {
      return this.internal.setActive(target, force);
    }
    this.interactionsStore.upsert(target.id, target);
    await this.internal.setActive(target.id, force);
  }

  /** Selects a tab without closing the open client or colleague. */
  setActiveTab(tab: InteractionsTab): void {
    this.internal.setActiveTab(tab);
  }

  resetActiveTab(): void {
    this.internal.setActiveTab('Unanswered');
  }

  newContact(): Promise<void> {
    this.interactionsStore.add(createNewContactPlaceholder());
    return this.open(NEW_CONTACT_ID, 'Clients');
  }

  newMessage(): Promise<void> {
    // Uses the stored draft, because the user may have written it in another window.
    this.interactionsStore.addNewMessage(this.interactionDraftStorage.getDraft(NEW_MESSAGE_ID));
    const { selectedTab } = this.interactionsStore.getValue();
    return this.open(NEW_MESSAGE_ID, isRecentTab(selectedTab) ? selectedTab : 'Recent');
  }

  /**
   * Call this after sending a new message. Replaces the list entry of the new message with the
   * client who received it. Does nothing if the user is already writing a new message to another
   * number.
   */
  finishNewMessage(clientId: string, phone: string): void {
    const client = this.interactionsStore.getEntity(clientId);
    const placeholder = this.interactionsStore.getEntity(NEW_MESSAGE_ID);
    if (!client || !placeholder) return;
    const hasStartedNextMessage =
      placeholder.draft !== undefined && !isSamePhone(placeholder.draft.number, phone);
    if (!hasStartedNextMessage) this.internal.replace(NEW_MESSAGE_ID, client);
  }

  /**
   * Call this if the number that the user has typed for a new message belongs to a client. Replaces
   * the list entry of the new message with the client, and moves the draft to the client.
   */
  moveNewMessageToClient(client: Interaction): void {
    transaction(() => {
      this.internal.upsert(client);
      const storedClient = this.interactionsStore.getEntity(client.id) ?? client;
      this.internal.replace(NEW_MESSAGE_ID, storedClient);
    });
  }

  /**
   * Updates the last call or message of a client or colleague. Call this when the status of a
   * softphone call changes, or when a message was sent.
   */
  async updateInteraction(interaction: Interaction): Promise<void> {
    const informationTime = performance.now();
    const user = isColleagueInteraction(interaction)
      ? await firstValueFrom(this.usersQuery.selectUserByGuid(interaction.userGuid ?? ''))
      : undefined;
    const isStatusOutdated =
      interaction.lastCallRealtimeStatus !== undefined &&
      this.requestEventsService.hasEnded(interaction.requestGuid);
    if (isStatusOutdated) return;
    // `interaction` may be an outdated copy, or a new contact may have replaced it in the store.
    const currentId = this.interactionsStore.getCurrentId(interaction.id);
    const storedInteraction = this.interactionsStore.getEntity(currentId);
    const hasLaterRequest =
      storedInteraction !== undefined &&
      this.requestEventsService.isLaterRequest(storedInteraction, interaction);
    if (hasLaterRequest) return;
    const updatedInteraction = {
      ...mergeLastRequest(interaction, storedInteraction),
      informationTime,
    };
    this.internal.upsert(
      user ? mergeUserIntoInteraction(updatedInteraction, user) : updatedInteraction,
    );
  }

  addEmail(id: string, channelId: string, email: string): void {
    this.interactionsStore.update(id, ({ channels = [] }) => ({
      channels: [...channels, { channelId, email, active: false }],
    }));
  }

  removeChannel(id: string, channelId: string): void {
    this.interactionsStore.update(id, ({ channels }) => ({
      channels: channels?.filter((channel) => channel.channelId !== channelId),
    }));
  }

  updateChannel(id: string, channelId: string, changes: Partial<InteractionChannel>): void {
    const applyChanges = (channel: InteractionChannel): InteractionChannel => ({
      ...channel,
      phone: changes.phone ?? channel.phone,
      email: changes.email ?? channel.email,
      labels: changes.labels ?? channel.labels,
    });
    this.interactionsStore.update(id, ({ channels }) => ({
      channels: channels?.map((channel) =>
        channel.channelId === channelId ? applyChanges(channel) : channel,
      ),
    }));
  }

  /** Chooses the client's phone number that messages are sent to. */
  updateActiveChannelId(id: string, channelId: string): void {
    this.internal.chooseChannel(id, channelId);
  }

  /** Returns the unsent message to a client, even if the client isn't loaded yet. */
  getDraft(id: string): InteractionDraft | undefined {
    const interaction = this.interactionsStore.getEntity(id);
    return interaction ? interaction.draft : this.interactionDraftStorage.getDraft(id);
  }

  /**
   * Shows a draft that was changed in another window, so that the user doesn't continue with
   * outdated text. Does nothing if the draft was also changed in this window.
   */
  applyDraftOfOtherWindow({ id, previousDraft, newDraft }: DraftChange): void {
    const interaction = this.interactionsStore.getEntity(id);
    if (!interaction) return;
    const wasChangedInThisWindow = interaction.draft?.message !== previousDraft?.message;
    if (wasChangedInThisWindow) return;
    this.interactionsStore.update(id, { draft: newDraft });
    if (!newDraft) this.internal.checkCancel(this.interactionsStore.getActiveId());
  }

  /**
   * Adds list entries for drafts without a contact: a new message, and messages to unsaved numbers.
   */
  addEntriesForDrafts(): Promise<void> {
    return this.interactionsStore.addEntriesForDrafts();
  }

  updateDraft(id: string, draft: InteractionDraft | null): void {
    if (draft) this.interactionDraftStorage.setDraft(id, draft);
    else this.interactionDraftStorage.removeDraft(id);
    this.interactionsStore.update(id, { draft: draft ?? undefined });
  }

  /**
   * Marks a client's field that is being saved or couldn't be saved. For phone numbers, also pass
   * `channelIds`.
   */
  updateContactProcessingState(
    contactId: string,
    field: ContactField,
    kind: 'processing' | 'error',
    isMarked = true,
    channelIds?: readonly string[],
  ): void {
    const marksKey = kind === 'processing' ? 'processingByContacts' : 'errorsByContact';
    this.interactionsStore.update((state) => ({
      [marksKey]: changeContactMark(state[marksKey], contactId, field, isMarked, channelIds),
    }));
  }

  async markAsRead(id: string): Promise<void> {
    try {
      await this.interactionsStore.sendAndWrite(
        () => this.contactsApiService.markAsRead(id),
        () => this.interactionsStore.update(id, { isLastRequestRead: true }),
      );
    } catch (error) {
      console.error('[InteractionsService.markAsRead]:', id, toLoggedError(error));
      this.interactionsStore.setError(error);
    }
  }

  setTabUpdateMode(tab: InteractionsTab, mode: TabUpdateMode): void {
    this.interactionsTabModeStorage.setTabUpdateMode(tab, mode);
    this.interactionsStore.update({ unansweredTabUpdateMode: mode });
  }

  /**
   * Shows the new calls and messages on the Unanswered tab, even if their times seem to be in the
   * future because this computer's clock is slow.
   */
  refreshUnansweredTab(): void {
    let showRequestsUntil = Date.now();
    for (const { unanswered, lastRequestTime } of this.interactionsStore.getAll()) {
      if (unanswered && lastRequestTime) {
        showRequestsUntil = Math.max(showRequestsUntil, lastRequestTime.getTime());
      }
    }
    this.interactionsStore.update({
      unansweredLastTimeUpdate: new Date(showRequestsUntil).toISOString(),
    });
  }

  /** Removes all interactions that were last updated before `time`. */
  private removeOlderThan(time: number, exceptId: string | null): void {
    const olderIds: string[] = [];
    for (const { id, informationTime = 0 } of this.interactionsStore.getAll()) {
      const canBeRemoved = id !== exceptId && !isPlaceholderId(id);
      if (canBeRemoved && informationTime < time) olderIds.push(id);
    }
    this.interactionsStore.remove(olderIds);
  }

  /**
   * Call this after the reload that started at `requestedAt`. If neither the reload nor a search in
   * the backend returns the client, the user has lost access, so the client is removed.
   */
  private async removeIfInaccessible(id: string, requestedAt: number): Promise<void> {
    const interaction = this.interactionsStore.getEntity(id);
    if (!interaction || isColleagueInteraction(interaction)) return;
    const isOnlyOnThisPage = isPlaceholderId(id) || isSyntheticInteraction(id);
    if (isOnlyOnThisPage) return;
    const wasLoadedAgain = (interaction.informationTime ?? 0) >= requestedAt;
    // If a tab has failed to load, the client may be missing although the user has access.
    const hasLoadFailed = this.interactionsStore.getValue().failedTabs.length > 0;
    if (wasLoadedAgain || hasLoadFailed) return;
    const [phone = ''] = getInteractionPhones(interaction);
    const foundContacts = phone ? await this.contactsService.searchContact({ phone }) : [];
    const accessibleContact = foundContacts.find((contact) => contact.id === id);
    if (accessibleContact) {
      this.interactionsStore.writeAsOf(requestedAt, () => this.internal.upsert(accessibleContact));
    } else {
      this.interactionsStore.remove(id);
    }
  }

  private async open(id: string, tab: InteractionsTab): Promise<void> {
    await this.internal.setActive(id);
    // If the previous client has unsent files, the user may have decided not to leave this client.
    const isOpen = this.interactionsStore.getActiveId() === id;
    if (isOpen) this.internal.setActiveTab(tab);
  }
}
