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
import { type EarlyChange, InteractionChanges } from './interaction-changes';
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
  /** In manual mode, the Unanswered tab shows nothing newer. */
  unansweredLastTimeUpdate: IsoText | null;
  /** Whether all clients are in the store. */
  clientsLoaded: boolean;
  colleaguesLoaded: boolean;
  /** The last page of colleagues that was loaded. */
  pageNumber: number;
  loadingState: Record<InteractionsTab, boolean>;
  /** Tabs whose last load has failed. */
  failedTabs: readonly InteractionsTab[];
  processingByContacts: ContactMarks;
  errorsByContact: ContactMarks;
};

/** Everybody with whom the user communicates. The active interaction is the open one. */
@Service()
export class InteractionsStore extends BaseEntityStore<Interaction, InteractionsState> {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly interactionDraftStorage = inject(InteractionDraftStorage);
  private readonly storage = inject(StorageService).getStorage();
  private readonly byNumber = this.index((interaction) =>
    getInteractionPhones(interaction).map(toAddressKey),
  );
  private readonly syntheticByNumber = this.index(({ id }) =>
    isSyntheticInteraction(id) ? [...getAddressKeys(getSyntheticInteractionPhone(id))] : null,
  );
  private readonly colleaguesOnCalls = this.index((interaction) =>
    isColleagueInteraction(interaction) && isCallInProgress(interaction)
      ? interaction.extension
      : null,
  );
  /** Finds missed calls that count as abandoned if their campaign dials ahead. */
  readonly missedByCampaign = this.index(getMissedCampaignId);
  private readonly changes = new InteractionChanges();
  private readonly successors = new Map<string, string>();
  /** Set while an answer is being written. */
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
   * Restores the unsent messages to a new number, and to callers without a contact. Whoever takes the
   * place of such a number in a list takes over its message.
   */
  async init(): Promise<void> {
    await firstValueFrom(this.configStateQuery.$userGuid);
    const newMessage = this.interactionDraftStorage.getDraft(NEW_MESSAGE_ID);
    if (newMessage) this.addNewMessage(newMessage);
    for (const id of this.interactionDraftStorage.listIds().filter(isSyntheticInteraction)) {
      const draft = this.interactionDraftStorage.getDraft(id);
      if (!draft) continue;
      this.add({ ...createSyntheticInteraction(getSyntheticInteractionPhone(id)), draft });
    }
  }

  addNewMessage(draft?: InteractionDraft): void {
    this.add(createNewMessagePlaceholder(draft));
  }

  /**
   * Finds the owner of a number. Numbers stored without their country prefix match too, but come
   * last.
   */
  findByPhone(phone: string, isWanted = (_: Interaction) => true): Interaction | undefined {
    for (const key of getClientKeys(phone)) {
      const interaction = this.byNumber.get(key).find(isWanted);
      if (interaction) return interaction;
    }
    return undefined;
  }

  findAllByPhone(phone: string): readonly Interaction[] {
    const found = [...getClientKeys(phone)].flatMap((key) => this.byNumber.get(key));
    return [...new Set(found)];
  }

  /** Finds all whom `matchesConnectedNumbers` may match. */
  findConnected(numbers: readonly string[]): readonly Interaction[] {
    return numbers.flatMap((number) => [
      ...this.findAllByPhone(number),
      ...this.colleaguesOnCalls.get(number),
    ]);
  }

  /** Finds the synthetic interaction of a number or an extension. */
  findSynthetic(phone: string): Interaction | undefined {
    return this.syntheticByNumber.get(toAddressKey(phone))[0];
  }

  setSuccessor(replacedId: string, id: string): void {
    this.successors.set(replacedId, id);
  }

  /** Returns the id of whatever has taken the place of the interaction, or else its own. */
  getCurrentId(id: string): string {
    const successor = this.successors.get(id);
    return successor === undefined ? id : this.getCurrentId(successor);
  }

  /** The time of the information that is being written, by `performance.now()`. */
  get knownAt(): number {
    return this.requestedAt ?? performance.now();
  }

  /** Sends a request, and writes its answer except for what has changed since then. */
  async ask<Answer>(send: () => Promise<Answer>, write: (answer: Answer) => void): Promise<Answer> {
    const requestedAt = performance.now();
    const answer = await send();
    this.writeAnswer(requestedAt, () => write(answer));
    return answer;
  }

  /**
   * Writes an answer, except for what has changed since its request. Only for those that `ask` can't
   * write: they come in batches, or are compared first.
   */
  writeAnswer(requestedAt: number, write: () => void): void {
    // Subscribers are notified after the transaction, so their own writes count as new.
    transaction(() => {
      this.requestedAt = requestedAt;
      try {
        write();
      } finally {
        this.requestedAt = undefined;
      }
    });
  }

  override add(
    interactions: Interaction | readonly Interaction[],
    options?: { atFront?: boolean },
  ): void {
    const time = this.knownAt;
    const isThere = ({ id }: Interaction) => !this.changes.wasRemovedAfter(id, time);
    const added = [interactions].flat().filter(isThere);
    // The next new message has the same id as the last one.
    for (const { id } of added) this.successors.delete(id);
    super.add(added, options);
  }

  /**
   * Adds clients from the cache of the last start. Everything else that is known of them is newer, so
   * those who exist or were deleted are left out.
   */
  addCached(clients: readonly Interaction[]): void {
    const present = clients.filter(({ id }) => !this.changes.wasRemoved(id));
    this.addPrepared(present, (client) => {
      const settled = this.changes.settleCached(this.withDraft(client));
      return applyActiveChannel(settled, this.storage, { isCached: true });
    });
  }

  /** Keeps the change of a client whom an older answer may still add. */
  keepEarlyChange(client: Interaction): void {
    this.changes.keepEarly(client, this.knownAt);
  }

  /** Returns the kept changes of clients who have a name, and forgets them. */
  takeEarlyChanges(): readonly EarlyChange[] {
    return this.changes.takeEarlyNamed();
  }

  override remove(ids: string | readonly string[]): void {
    for (const id of [ids].flat()) this.changes.remove(id);
    super.remove(ids);
  }

  setLoadingTab(tab: InteractionsTab, loading: boolean): void {
    this.update(({ loadingState }) => ({ loadingState: { ...loadingState, [tab]: loading } }));
  }

  setFailedTab(tab: InteractionsTab, hasFailed: boolean): void {
    this.update(({ failedTabs }) => {
      const others = failedTabs.filter((other) => other !== tab);
      return { failedTabs: hasFailed ? [...others, tab] : others };
    });
  }

  /** Not supported, since each tab has a loading state of its own. */
  override setLoading(): never {
    throw new NotImplementedError();
  }

  protected override prepare(interaction: Interaction, before?: Interaction): Interaction {
    if (!before) {
      const settled = this.changes.settleNew(this.withDraft(interaction), this.knownAt);
      return applyActiveChannel(settled, this.storage);
    }
    this.changes.settle(interaction, before, this.knownAt);
    const hasSameChannels = interaction.channels === before.channels;
    return hasSameChannels ? interaction : applyActiveChannel(interaction, this.storage);
  }

  /** Events know nothing of the message that was begun to whom they bring. */
  private withDraft(interaction: Interaction): Interaction {
    if ('draft' in interaction) return interaction;
    const draft = this.interactionDraftStorage.getDraft(interaction.id);
    return draft ? { ...interaction, draft } : interaction;
  }
}
