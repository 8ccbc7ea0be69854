import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { StorageService } from '@core/platform/storage.service';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { NotImplementedError } from '@core/utils/api-errors.model';
import { transaction } from '@core/store/transaction';
import { firstValueFrom } from 'rxjs';
import { getAddressKeys, getClientKeys, toAddressKey } from './client-number.model';
import type { ContactMarks } from './contact-marks.model';
import { InteractionDraftStorage } from './interaction-draft.storage';
import { getInteractionPhones } from './interaction-rules.model';
import { applyActiveChannel } from './interaction-storage.model';
import { InteractionChanges } from './interaction-changes';
import type { Interaction, InteractionDraft } from './interaction.model';
import { getMissedCampaignId } from './last-request.model';
import { type InteractionsTab, type TabUpdateMode } from './interactions-tab.model';
import { createNewMessagePlaceholder, NEW_MESSAGE_ID } from './placeholder-interaction.model';
import {
  getSyntheticInteractionPhone,
  isSyntheticInteraction,
} from './synthetic-interaction.model';

export type InteractionsState = {
  selectedTab: InteractionsTab;
  unansweredTabUpdateMode: TabUpdateMode;
  /** ISO text; in manual mode the Unanswered tab shows what was there at that time. */
  unansweredLastTimeUpdate: string | null;
  /** All of them are in the store. */
  clientsLoaded: boolean;
  colleaguesLoaded: boolean;
  /** The last page of colleagues that was loaded. */
  pageNumber: number;
  loadingState: Record<InteractionsTab, boolean>;
  /** Whose last load did not succeed. */
  failedTabs: readonly InteractionsTab[];
  /** Whether the party's call goes on, for the one whose call was written last. */
  processingInteractions: Record<string, boolean>;
  processingByContacts: ContactMarks;
  errorsByContact: ContactMarks;
};

/** Everybody the user communicates with. The active one is the one that is open. */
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
  /** Missed calls whose campaign may turn out to be one that dials ahead. */
  readonly missedByCampaign = this.index(getMissedCampaignId);
  private readonly changes = new InteractionChanges();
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
        processingInteractions: {},
        processingByContacts: {},
        errorsByContact: {},
      },
      { name: 'interactions', idKey: 'id' },
    );
  }

  /** Brings a message back that the user began and did not send. */
  async init(): Promise<void> {
    await firstValueFrom(this.configStateQuery.$userGuid);
    const draft = this.interactionDraftStorage.getDraft(NEW_MESSAGE_ID);
    if (draft) this.addNewMessage(draft);
  }

  addNewMessage(draft?: InteractionDraft): void {
    this.add(createNewMessagePlaceholder(draft));
  }

  /** Whose number it is. One stored without its country prefix matches too, but after the whole one. */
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

  /** The entry that the page made for the number, also for an extension. */
  findSynthetic(phone: string): Interaction | undefined {
    return this.syntheticByNumber.get(toAddressKey(phone))[0];
  }

  /** As of when that is known which is being written, by `performance.now()`. */
  get knownAt(): number {
    return this.requestedAt ?? performance.now();
  }

  /** Writes an answer. It changes nothing that has changed since it was asked for. */
  writeAnswer(requestedAt: number, write: () => void): void {
    // Subscribers are woken after the transaction, when their own writes count as new again.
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
    super.add([interactions].flat().filter(isThere), options);
  }

  /** Changes a client, now or when an older answer brings them. */
  updateClient(id: string, change: Partial<Interaction>): void {
    if (this.getEntity(id)) this.update(id, change);
    else this.changes.keepEarly(id, change, this.knownAt);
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

  /** Each tab loads by itself. */
  override setLoading(): never {
    throw new NotImplementedError();
  }

  protected override prepare(interaction: Interaction, before?: Interaction): Interaction {
    const settled = this.changes.settle(interaction, before, this.knownAt);
    const hasSameChannels = before && settled.channels === before.channels;
    return hasSameChannels ? settled : applyActiveChannel(settled, this.storage);
  }
}
