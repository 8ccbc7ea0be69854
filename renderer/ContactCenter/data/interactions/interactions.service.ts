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

  /** Reloads the tab. The clients are reloaded when they are next needed. */
  async refresh(options?: InteractionsRefreshOptions): Promise<void> {
    // Waits for running loads, because they may have started before the change that this refresh
    // should show.
    await this.loader.waitForLoading();
    this.interactionsStore.update({ pageNumber: 0, clientsLoaded: false });
    await this.loader.load(options);
    await this.interactionsStore.init();
  }

  /**
   * Reloads everything after the user's rights have changed. The open interaction stays open until
   * access to it has been checked.
   */
  async reload(): Promise<void> {
    const active = this.interactionsStore.getActiveId();
    const changedAt = performance.now();
    this.removeOlderThan(changedAt, active);
    await this.loader.waitForLoading();
    // Also removes what the running loads have added with the old rights.
    this.removeOlderThan(changedAt, active);
    const requestedAt = performance.now();
    this.loader.forgetClients();
    this.loader.forgetPages();
    this.interactionsStore.update({ pageNumber: 0, colleaguesLoaded: false, clientsLoaded: false });
    await Promise.all([this.loader.load(), this.loader.load({ tab: 'Clients' })]);
    if (active) await this.removeIfInaccessible(active, requestedAt);
  }

  /**
   * Opens an interaction, or closes the open one if `target` is null. Asks the user before unsent
   * files are lost, unless `force` is set.
   */
  async setActive(target: string | Interaction | null, force = false): Promise<void> {
    if (target === null || typeof target === 'string') {
      return this.internal.setActive(target, force);
    }
    this.interactionsStore.upsert(target.id, target);
    await this.internal.setActive(target.id, force);
  }

  /** Doesn't close the open interaction. */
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
    // Reads the stored draft, because another window may have written it.
    this.interactionsStore.addNewMessage(this.interactionDraftStorage.getDraft(NEW_MESSAGE_ID));
    const { selectedTab } = this.interactionsStore.getValue();
    return this.open(NEW_MESSAGE_ID, isRecentTab(selectedTab) ? selectedTab : 'Recent');
  }

  /**
   * Replaces the placeholder of the new message with the client who received it, and keeps text
   * that the user has typed since. Does nothing if the user is already writing to another number.
   */
  finishNewMessage(clientId: string, phone: string): void {
    const client = this.interactionsStore.getEntity(clientId);
    const placeholder = this.interactionsStore.getEntity(NEW_MESSAGE_ID);
    if (!client || !placeholder) return;
    if (placeholder.draft && !isSamePhone(placeholder.draft.number, phone)) return;
    this.internal.replace(NEW_MESSAGE_ID, client);
  }

  /**
   * Replaces the placeholder of the new message with the client who has the typed number, and moves
   * the draft to the client.
   */
  continueWithClient(client: Interaction): void {
    transaction(() => {
      this.internal.upsert(client);
      this.internal.replace(NEW_MESSAGE_ID, this.interactionsStore.getEntity(client.id) ?? client);
    });
  }

  /**
   * Updates the last request of a client or colleague, during a softphone call or after sending a
   * message.
   */
  async updateInteraction(interaction: Interaction): Promise<void> {
    const informationTime = performance.now();
    const user =
      isColleagueInteraction(interaction) &&
      (await firstValueFrom(this.usersQuery.selectUserByGuid(interaction.userGuid ?? '')));
    const hasCallEnded =
      interaction.lastCallRealtimeStatus !== undefined &&
      this.requestEventsService.hasEnded(interaction.requestGuid);
    if (hasCallEnded) return;
    // The stored interaction may be newer than the parameter, or a contact may have replaced it.
    const id = this.interactionsStore.getCurrentId(interaction.id);
    const current = this.interactionsStore.getEntity(id);
    if (current && this.requestEventsService.isLater(current, interaction)) return;
    const isTimeKnown = current?.requestGuid === interaction.requestGuid && current?.hasServiceTime;
    const updatedInteraction = {
      ...interaction,
      ...current,
      ...pickLastRequest(interaction),
      ...(isTimeKnown && { lastRequestTime: current?.lastRequestTime, hasServiceTime: true }),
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
    const { phone, email, labels } = changes;
    this.interactionsStore.update(id, ({ channels }) => ({
      channels: channels?.map((channel) =>
        channel.channelId === channelId
          ? {
              ...channel,
              phone: phone ?? channel.phone,
              email: email ?? channel.email,
              labels: labels ?? channel.labels,
            }
          : channel,
      ),
    }));
  }

  /** Selects the client's number that messages are sent to. */
  updateActiveChannelId(id: string, channelId: string): void {
    this.internal.chooseChannel(id, channelId);
  }

  /** Returns the interaction's draft, even if the interaction isn't loaded yet. */
  getDraft(id: string): InteractionDraft | undefined {
    const interaction = this.interactionsStore.getEntity(id);
    return interaction ? interaction.draft : this.interactionDraftStorage.getDraft(id);
  }

  /**
   * Shows the draft that another window has stored, unless this window has changed the same draft.
   * Otherwise the user would continue with outdated text and overwrite the stored draft.
   */
  applyDraftOfOtherWindow({ id, before, after: draft }: DraftChange): void {
    const interaction = this.interactionsStore.getEntity(id);
    if (!interaction || interaction.draft?.message !== before?.message) return;
    this.interactionsStore.update(id, { draft });
    if (!draft) this.internal.checkCancel(this.interactionsStore.getActiveId() ?? '');
  }

  /**
   * Adds list entries for drafts without a contact: a new message, and messages to unsaved numbers.
   */
  restoreDrafts(): Promise<void> {
    return this.interactionsStore.init();
  }

  updateDraft(id: string, draft: InteractionDraft | null): void {
    if (draft) this.interactionDraftStorage.setDraft(id, draft);
    else this.interactionDraftStorage.removeDraft(id);
    this.interactionsStore.update(id, { draft: draft ?? undefined });
  }

  /**
   * Marks a contact's field as being saved or as failed. Pass `channelIds` to mark phone numbers.
   */
  updateContactProcessingState(
    contactId: string,
    field: ContactField,
    kind: 'processing' | 'error',
    isMarked = true,
    channelIds?: readonly string[],
  ): void {
    const key = kind === 'processing' ? 'processingByContacts' : 'errorsByContact';
    this.interactionsStore.update(({ [key]: marks }) => ({
      [key]: changeContactMark(marks, contactId, field, isMarked, channelIds),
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
   * Shows all new interactions on the Unanswered tab. Their times may be in the future, because the
   * backend's clock may be ahead of this computer's.
   */
  refreshUnansweredTab(): void {
    let latest = Date.now();
    for (const { unanswered, lastRequestTime } of this.interactionsStore.getAll()) {
      if (unanswered) latest = Math.max(latest, lastRequestTime?.getTime() ?? 0);
    }
    this.interactionsStore.update({ unansweredLastTimeUpdate: new Date(latest).toISOString() });
  }

  /** Removes interactions whose information is older than `time`. */
  private removeOlderThan(time: number, exceptId: string | null): void {
    const older = this.interactionsStore
      .getAll()
      .filter(
        ({ id, informationTime = 0 }) =>
          informationTime < time && id !== exceptId && !isPlaceholderId(id),
      );
    this.interactionsStore.remove(older.map(({ id }) => id));
  }

  /**
   * Removes an interaction that the user may no longer see. That is the case if it was missing from
   * all answers since `requestedAt` and the backend can't find it either.
   */
  private async removeIfInaccessible(id: string, requestedAt: number): Promise<void> {
    const { failedTabs } = this.interactionsStore.getValue();
    const interaction = this.interactionsStore.getEntity(id);
    const wasInAnswer = !interaction || (interaction.informationTime ?? 0) >= requestedAt;
    const isOnlyLocal = isPlaceholderId(id) || isSyntheticInteraction(id);
    if (wasInAnswer || isOnlyLocal || isColleagueInteraction(interaction)) return;
    // If a tab failed to load, that may be the only reason why the interaction is missing.
    if (failedTabs.length > 0) return;
    const [phone = ''] = getInteractionPhones(interaction);
    const foundContacts = phone ? await this.contactsService.searchContact({ phone }) : [];
    const current = foundContacts.find((contact) => contact.id === id);
    if (current) {
      this.interactionsStore.writeAnswer(requestedAt, () => this.internal.upsert(current));
    } else this.interactionsStore.remove(id);
  }

  private async open(id: string, tab: InteractionsTab): Promise<void> {
    await this.internal.setActive(id);
    // Keeps the tab if the user decided to stay because of unsent files.
    if (this.interactionsStore.getActiveId() === id) this.internal.setActiveTab(tab);
  }
}
