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

/** Loads and changes the list of interactions, and opens one of them. */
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

  /** Loads the tab again. The clients are loaded again when they are next needed. */
  async refresh(options?: InteractionsRefreshOptions): Promise<void> {
    // A running load may have begun before the change that is the reason for this one.
    await this.loader.waitForLoading();
    this.interactionsStore.update({ pageNumber: 0, clientsLoaded: false });
    await this.loader.load(options);
    await this.interactionsStore.init();
  }

  /** Loads everything again for new rights. Only the open interaction stays until it is checked. */
  async reload(): Promise<void> {
    const active = this.interactionsStore.getActiveId();
    const changedAt = performance.now();
    this.removeOlder(changedAt, active);
    await this.loader.waitForLoading();
    // The running loads have brought what the old rights allowed.
    this.removeOlder(changedAt, active);
    const requestedAt = performance.now();
    this.loader.forgetClients();
    this.loader.forgetPages();
    this.interactionsStore.update({ pageNumber: 0, colleaguesLoaded: false, clientsLoaded: false });
    await Promise.all([this.loader.load(), this.loader.load({ tab: 'Clients' })]);
    if (active) await this.checkAccess(active, requestedAt);
  }

  /** Asks before unsent files are lost, or drops them if `force` is set. */
  async setActive(target: string | Interaction | null, force = false): Promise<void> {
    if (target === null || typeof target === 'string') {
      return this.internal.setActive(target, force);
    }
    this.interactionsStore.upsert(target.id, target);
    await this.internal.setActive(target.id, force);
  }

  /** The open interaction stays open, so whoever leaves it with its tab asks about unsent files. */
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
    // Another window may have begun one.
    this.interactionsStore.addNewMessage(this.interactionDraftStorage.getDraft(NEW_MESSAGE_ID));
    const { selectedTab } = this.interactionsStore.getValue();
    return this.open(NEW_MESSAGE_ID, isRecentTab(selectedTab) ? selectedTab : 'Recent');
  }

  /**
   * Puts the client to whom the new message has gone in its place, with what was begun since. Does
   * nothing if that is for another number.
   */
  finishNewMessage(clientId: string, phone: string): void {
    const client = this.interactionsStore.getEntity(clientId);
    const begun = this.interactionsStore.getEntity(NEW_MESSAGE_ID);
    if (!client || !begun) return;
    if (begun.draft && !isSamePhone(begun.draft.number, phone)) return;
    this.internal.replace(NEW_MESSAGE_ID, client);
  }

  /** Goes on with the client who has the typed number, and with what was begun for it. */
  continueWithClient(client: Interaction): void {
    transaction(() => {
      this.internal.upsert(client);
      this.internal.replace(NEW_MESSAGE_ID, this.interactionsStore.getEntity(client.id) ?? client);
    });
  }

  /** Writes the last request of a party, as the softphone or a sent message makes it. */
  async updateInteraction(interaction: Interaction): Promise<void> {
    const toldAt = performance.now();
    const user =
      isColleagueInteraction(interaction) &&
      (await firstValueFrom(this.usersQuery.selectUserByGuid(interaction.userGuid ?? '')));
    const isOver =
      interaction.lastCallRealtimeStatus !== undefined &&
      this.requestEventsService.hasEnded(interaction.requestGuid);
    if (isOver) return;
    // The rest may have changed since the caller has read it, and a contact may have taken its place.
    const id = this.interactionsStore.getCurrentId(interaction.id);
    const current = this.interactionsStore.getEntity(id);
    if (current && this.requestEventsService.isLater(current, interaction)) return;
    const isTimeKnown = current?.requestGuid === interaction.requestGuid && current?.hasServiceTime;
    const known = {
      ...interaction,
      ...current,
      ...pickLastRequest(interaction),
      ...(isTimeKnown && { lastRequestTime: current?.lastRequestTime, hasServiceTime: true }),
      toldAt,
    };
    this.internal.upsert(user ? mergeUserIntoInteraction(known, user) : known);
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

  /** Selects the number for messages to this client. */
  updateActiveChannelId(id: string, channelId: string): void {
    this.internal.chooseChannel(id, channelId);
  }

  /** Returns what was begun to write, also to somebody whom no list has brought yet. */
  getDraft(id: string): InteractionDraft | undefined {
    const interaction = this.interactionsStore.getEntity(id);
    return interaction ? interaction.draft : this.interactionDraftStorage.getDraft(id);
  }

  /**
   * Follows another window in a draft that was not changed here. All windows store the same one, so
   * whoever goes on in this window has to see what it already holds.
   */
  followDraft({ id, before, after: draft }: DraftChange): void {
    const shown = this.interactionsStore.getEntity(id);
    if (!shown || shown.draft?.message !== before?.message) return;
    this.interactionsStore.update(id, { draft });
    if (!draft) this.internal.checkCancel(this.interactionsStore.getActiveId() ?? '');
  }

  /** Shows the drafts of a new message and of numbers without a contact. */
  restoreDrafts(): Promise<void> {
    return this.interactionsStore.init();
  }

  updateDraft(id: string, draft: InteractionDraft | null): void {
    if (draft) this.interactionDraftStorage.setDraft(id, draft);
    else this.interactionDraftStorage.removeDraft(id);
    this.interactionsStore.update(id, { draft: draft ?? undefined });
  }

  /**
   * Marks a field of a contact whose change runs or has failed. Of the numbers, it marks
   * `channelIds`.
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
      await this.interactionsStore.ask(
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

  /** Lets the Unanswered tab show all that has come, also by a service whose clock is ahead. */
  refreshUnansweredTab(): void {
    let latest = Date.now();
    for (const { unanswered, lastRequestTime } of this.interactionsStore.getAll()) {
      if (unanswered) latest = Math.max(latest, lastRequestTime?.getTime() ?? 0);
    }
    this.interactionsStore.update({ unansweredLastTimeUpdate: new Date(latest).toISOString() });
  }

  /** Removes all interactions that are only known from before that time. */
  private removeOlder(time: number, exceptId: string | null): void {
    const older = this.interactionsStore
      .getAll()
      .filter(({ id, toldAt = 0 }) => toldAt < time && id !== exceptId && !isPlaceholderId(id));
    this.interactionsStore.remove(older.map(({ id }) => id));
  }

  /**
   * Removes an interaction that no answer has contained since then, unless the backend finds it.
   */
  private async checkAccess(id: string, requestedAt: number): Promise<void> {
    const { failedTabs } = this.interactionsStore.getValue();
    const interaction = this.interactionsStore.getEntity(id);
    const isKnown = !interaction || (interaction.toldAt ?? 0) >= requestedAt;
    const isOwn = isPlaceholderId(id) || isSyntheticInteraction(id);
    if (failedTabs.length > 0 || isKnown || isOwn || isColleagueInteraction(interaction)) return;
    const [phone = ''] = getInteractionPhones(interaction);
    const found = phone ? await this.contactsService.searchContact({ phone }) : [];
    const current = found.find((contact) => contact.id === id);
    if (current) {
      this.interactionsStore.writeAnswer(requestedAt, () => this.internal.upsert(current));
    } else this.interactionsStore.remove(id);
  }

  private async open(id: string, tab: InteractionsTab): Promise<void> {
    await this.internal.setActive(id);
    // The user may have stayed because of unsent files.
    if (this.interactionsStore.getActiveId() === id) this.internal.setActiveTab(tab);
  }
}
