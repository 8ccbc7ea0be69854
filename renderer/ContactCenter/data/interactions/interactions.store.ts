import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { StorageService } from '@core/platform/storage.service';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { NotImplementedError } from '@core/utils/api-errors.model';
import { transaction } from '@core/store/transaction';
import type { IsoText } from '@core/utils/iso-text.model';
import { firstValueFrom } from 'rxjs';
import { getAddressKeys, getClientKeys, toAddressKey } from './client-number.model';
import type { ContactMarks } from './contact-marks.model';
import { InteractionDraftStorage } from './interaction-draft.storage';
import {
  getInteractionPhones,
  isCallInProgress,
  isColleagueInteraction,
} from './interaction-rules.model';
import { applyActiveChannel } from './interaction-storage.model';
import { type PendingChange, InteractionChanges } from './interaction-changes';
import type { Interaction, InteractionDraft } from './interaction.model';
import { getMissedCampaignId } from './last-request.model';
import { type InteractionsTab, type TabUpdateMode } from './interactions-tab.model';
import { createNewMessagePlaceholder, NEW_MESSAGE_ID } from './placeholder-interaction.model';
import {
  createSyntheticInteraction,
  getSyntheticInteractionPhone,
  isSyntheticInteraction,
} from './synthetic-interaction.model';

export type InteractionsState = {
  selectedTab: InteractionsTab;
  unansweredTabUpdateMode: TabUpdateMode;
  /** In manual mode, the Unanswered tab hides interactions that are newer than this time. */
  unansweredLastTimeUpdate: IsoText | null;
  /** Whether the store contains all clients. */
  clientsLoaded: boolean;
  colleaguesLoaded: boolean;
  /** The number of the last page of colleagues that was loaded. */
  pageNumber: number;
  loadingState: Record<InteractionsTab, boolean>;
  /** The tabs whose last load has failed. */
  failedTabs: readonly InteractionsTab[];
  processingByContacts: ContactMarks;
  errorsByContact: ContactMarks;
};

/**
 * Stores everyone the user communicates with. The active interaction is the client or colleague
 * whose conversation is open.
 */
@Service()
export class InteractionsStore extends BaseEntityStore<Interaction, InteractionsState> {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly interactionDraftStorage = inject(InteractionDraftStorage);
  private readonly storage = inject(StorageService).getStorage();
  private readonly interactionsByNumber = this.index((interaction) =>
    getInteractionPhones(interaction).map(toAddressKey),
  );
  private readonly syntheticInteractionsByNumber = this.index(({ id }) =>
    isSyntheticInteraction(id) ? [...getAddressKeys(getSyntheticInteractionPhone(id))] : null,
  );
  private readonly colleaguesOnCalls = this.index((interaction) =>
    isColleagueInteraction(interaction) && isCallInProgress(interaction)
      ? interaction.extension
      : null,
  );
  /**
   * The missed calls of each campaign. The campaign's mode decides whether they count as abandoned.
   */
  readonly missedByCampaign = this.index(getMissedCampaignId);
  private readonly changes = new InteractionChanges();
  private readonly successorIds = new Map<string, string>();
  /** The time of the request whose response is being written to the store. */
  private requestedAt?: number;

  constructor() {
    super(
      {
        loading: false,
        selectedTab: 'Unanswered',
        unansweredTabUpdateMode: 'auto',
        unansweredLastTimeUpdate: null,
        clientsLoaded: false,
        colleaguesLoaded: false,
        pageNumber: 0,
        loadingState: {
          Recent: false,
          Internal: false,
          RecentWithInternal: false,
          Clients: false,
          Colleagues: false,
          Unanswered: false,
        },
        failedTabs: [],
        processingByContacts: {},
        errorsByContact: {},
      },
      { name: 'interactions', idKey: 'id' },
    );
  }

  /**
   * Adds list entries for stored drafts without a contact: a new message, and messages to unsaved
   * numbers. If a contact is created for the number later, the draft moves to the contact.
   */
  async addEntriesForDrafts(): Promise<void> {
    await firstValueFrom(this.configStateQuery.$userGuid); // Each user has separate drafts
    const newMessageDraft = this.interactionDraftStorage.getDraft(NEW_MESSAGE_ID);
    if (newMessageDraft) this.addNewMessage(newMessageDraft);
    const syntheticIds = this.interactionDraftStorage.listIds().filter(isSyntheticInteraction);
    for (const id of syntheticIds) {
      const draft = this.interactionDraftStorage.getDraft(id);
      const interaction = createSyntheticInteraction(getSyntheticInteractionPhone(id));
      if (draft) this.add({ ...interaction, draft });
    }
  }

  addNewMessage(draft?: InteractionDraft): void {
    this.add(createNewMessagePlaceholder(draft));
  }

  /**
   * Finds a client or colleague by phone number. If there is no exact match, also accepts a number
   * that was stored without its country or area code.
   */
  findByPhone(phone: string, isWanted = (_: Interaction) => true): Interaction | undefined {
    for (const key of getClientKeys(phone)) {
      const interaction = this.interactionsByNumber.get(key).find(isWanted);
      if (interaction) return interaction;
    }
    return undefined;
  }

  findAllByPhone(phone: string): readonly Interaction[] {
    const foundInteractions = [...getClientKeys(phone)].flatMap((key) =>
      this.interactionsByNumber.get(key),
    );
    return [...new Set(foundInteractions)];
  }

  /**
   * Finds the people who may be on a call with these numbers. Uses indexes, because filtering the
   * whole list with `matchesConnectedNumbers` would be slow.
   */
  findConnected(numbers: readonly string[]): readonly Interaction[] {
    return numbers.flatMap((number) => [
      ...this.findAllByPhone(number),
      ...this.colleaguesOnCalls.get(number),
    ]);
  }

  /** Finds the synthetic interaction for a phone number or an extension. */
  findSynthetic(phone: string): Interaction | undefined {
    return this.syntheticInteractionsByNumber.get(toAddressKey(phone))[0];
  }

  setSuccessor(replacedId: string, id: string): void {
    this.successorIds.set(replacedId, id);
  }

  /**
   * If the interaction with this id was replaced, returns its successor's id. Otherwise returns
   * `id`.
   */
  getCurrentId(id: string): string {
    const successor = this.successorIds.get(id);
    return successor === undefined ? id : this.getCurrentId(successor);
  }

  /**
   * The value of `performance.now()` that is stored with new data, to tell which data is newer. For
   * data from a response, this is the time of the request.
   */
  get informationTime(): number {
    return this.requestedAt ?? performance.now();
  }

  /**
   * Sends a request, and writes the response to the store. Fields that have changed since the
   * request keep their new values.
   */
  async sendAndWrite<Answer>(
    send: () => Promise<Answer>,
    write: (answer: Answer) => void,
  ): Promise<Answer> {
    const requestedAt = performance.now();
    const answer = await send();
    this.writeAsOf(requestedAt, () => write(answer));
    return answer;
  }

  /**
   * Like `sendAndWrite`, but for a response that has already arrived. Use this to write the
   * response in batches, or to compare it with the store first.
   */
  writeAsOf(requestedAt: number, write: () => void): void {
    transaction(() => {
      this.requestedAt = requestedAt;
      try {
        write();
      } finally {
        // Resets the time before the transaction notifies subscribers, because changes by
        // subscribers aren't part of the response.
        this.requestedAt = undefined;
      }
    });
  }

  override add(
    interactions: Interaction | readonly Interaction[],
    options?: { atFront?: boolean },
  ): void {
    const { informationTime } = this;
    // A response may still contain interactions that were removed after it was requested.
    const remainingInteractions = [interactions]
      .flat()
      .filter(({ id }) => !this.changes.wasRemovedAfter(id, informationTime));
    // Every new message has the same id. Forget which client the last new message was for.
    // Otherwise, `getCurrentId` would return that client for the next new message.
    for (const { id } of remainingInteractions) this.successorIds.delete(id);
    super.add(remainingInteractions, options);
  }

  /**
   * Adds clients from the cache. Skips clients who are already in the store or were removed from
   * it, because the store is newer than the cache.
   */
  addCached(clients: readonly Interaction[]): void {
    const remainingClients = clients.filter(({ id }) => !this.changes.wasRemoved(id));
    this.addPrepared(remainingClients, (client) => {
      const updatedClient = this.changes.prepareCachedClient(this.withDraft(client));
      return applyActiveChannel(updatedClient, this.storage, { isCached: true });
    });
  }

  /**
   * Remembers a change to a client who isn't in the store yet. The change is applied when the
   * client is added.
   */
  rememberPendingChange(client: Interaction): void {
    this.changes.rememberPendingChange(client, this.informationTime);
  }

  takePendingChanges(): readonly PendingChange[] {
    return this.changes.takePendingChangesWithName();
  }

  override remove(ids: string | readonly string[]): void {
    for (const id of [ids].flat()) this.changes.recordRemoval(id);
    super.remove(ids);
  }

  setLoadingTab(tab: InteractionsTab, loading: boolean): void {
    this.update(({ loadingState }) => ({ loadingState: { ...loadingState, [tab]: loading } }));
  }

  setFailedTab(tab: InteractionsTab, hasFailed: boolean): void {
    this.update(({ failedTabs }) => {
      const otherFailedTabs = failedTabs.filter((failedTab) => failedTab !== tab);
      return { failedTabs: hasFailed ? [...otherFailedTabs, tab] : otherFailedTabs };
    });
  }

  /** Not supported, because each tab has its own loading state. */
  override setLoading(): never {
    throw new NotImplementedError();
  }

  protected override prepare(incoming: Interaction, stored?: Interaction): Interaction {
    const { informationTime } = this;
    if (!stored) {
      const newInteraction = this.changes.prepareNewInteraction(
        this.withDraft(incoming),
        informationTime,
      );
      return applyActiveChannel(newInteraction, this.storage);
    }
    this.changes.restoreNewerFields(incoming, stored, informationTime);
    const haveChannelsChanged = incoming.channels !== stored.channels;
    return haveChannelsChanged ? applyActiveChannel(incoming, this.storage) : incoming;
  }

  /** Adds the unsent message from the storage, because the backend doesn't know about it. */
  private withDraft(interaction: Interaction): Interaction {
    if ('draft' in interaction) return interaction;
    const draft = this.interactionDraftStorage.getDraft(interaction.id);
    return draft ? { ...interaction, draft } : interaction;
  }
}
