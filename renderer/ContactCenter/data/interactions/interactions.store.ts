import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { StorageService } from '@core/platform/storage.service';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { NotImplementedError } from '@core/utils/api-errors.model';
import { getNumbersForSearch, normalizePhone } from '@core/utils/phone-utils.model';
import { firstValueFrom } from 'rxjs';
import { getClientNumberForms } from './client-number.model';
import type { ContactMarks } from './contact-marks.model';
import { InteractionDraftStorage } from './interaction-draft.storage';
import { getInteractionPhones } from './interaction-rules.model';
import { applyActiveChannel } from './interaction-storage.model';
import type { Interaction, InteractionDraft } from './interaction.model';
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

const digitsOf = (phone: string) => normalizePhone(phone, { omitPlus: true });

/** Everybody the user communicates with. The active one is the one that is open. */
@Service()
export class InteractionsStore extends BaseEntityStore<Interaction, InteractionsState> {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly interactionDraftStorage = inject(InteractionDraftStorage);
  private readonly storage = inject(StorageService).getStorage();
  private readonly byNumber = this.index((interaction) =>
    getInteractionPhones(interaction).map(digitsOf),
  );
  private readonly syntheticByNumber = this.index(({ id }) =>
    isSyntheticInteraction(id) ? [...getNumbersForSearch(getSyntheticInteractionPhone(id))] : null,
  );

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
    for (const form of getClientNumberForms(phone)) {
      const interaction = this.byNumber.get(form).find(isWanted);
      if (interaction) return interaction;
    }
    return undefined;
  }

  findAllByPhone(phone: string): readonly Interaction[] {
    const found = [...getClientNumberForms(phone)].flatMap((form) => this.byNumber.get(form));
    return [...new Set(found)];
  }

  /** The entry that the page made for the number, also for an extension. */
  findSynthetic(phone: string): Interaction | undefined {
    return this.syntheticByNumber.get(digitsOf(phone))[0];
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
    const isSettled = before && interaction.channels === before.channels;
    return isSettled ? interaction : applyActiveChannel(interaction, this.storage);
  }
}
