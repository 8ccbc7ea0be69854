import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { WINDOW_CONFIG } from '@core/platform/window';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { isSameList } from '@core/store/select-value';
import { partition } from '@core/utils/array-utils.model';
import { debounceAfterFirst, filterFalsy } from '@core/utils/stream-operators.model';
import { MS_IN_MINUTE } from '@core/utils/time-units.model';
import {
  combineLatest,
  distinctUntilChanged,
  firstValueFrom,
  map,
  type Observable,
  of,
  shareReplay,
  switchMap,
  tap,
  timer,
} from 'rxjs';
import { CampaignsQuery } from '../campaigns/campaigns.query';
import type { Campaign } from '../campaigns/campaign.model';
import { SoftphoneCalls } from '../live-calls/softphone-calls';
import { matchesUserName } from '../users/user-rules.model';
import { UsersQuery } from '../users/users.query';
import { type ContactField, hasContactMark } from './contact-marks.model';
import type { ContactsSearch } from './contacts-api.service';
import { ContactsService } from './contacts.service';
import {
  isColleagueInteraction,
  matchesConnectedNumbers,
  mergeUserIntoInteraction,
} from './interaction-rules.model';
import type { Interaction } from './interaction.model';
import { InteractionsInitializer } from './interactions-initializer';
import { InteractionsLoader } from './interactions-loader';
import {
  compareInteractionsByTab,
  filterHiddenUntilRefresh,
  type InteractionsTab,
  isRecentTab,
} from './interactions-tab.model';
import { type InteractionsState, InteractionsStore } from './interactions.store';
import { NEW_MESSAGE_ID } from './placeholder-interaction.model';
import { TabList } from './tab-list';

/** Changes within this time are emitted together. */
const CHANGES_PERIOD_MS = 300;
/** How often the tabs are filtered again to remove interactions that have become too old. */
const RENEWAL_PERIOD_MS = 60 * MS_IN_MINUTE;

export type TabInteractions = {
  tab: InteractionsTab;
  /** In the tab's sort order. On the recent tabs, people on a call with the user come first. */
  interactions: readonly Interaction[];
  /** The numbers of everyone who is on a call with the user. */
  numbers: readonly string[];
  /** Whether the tab hides new unanswered interactions until it is refreshed. */
  hasNewInteractions: boolean;
};

type ManualUpdate = { enabled: boolean; lastUpdate: string | null };
type PhoneOptions = { includeSynthetic?: boolean };
type SearchOptions = PhoneOptions &
  Omit<ContactsSearch, 'phone'> & { phone: string | readonly string[] };

const putConnectedFirst = (
  interactions: readonly Interaction[],
  numbers: readonly string[],
): readonly Interaction[] =>
  numbers.length > 0
    ? partition(interactions, matchesConnectedNumbers(numbers)).flat()
    : interactions;

/**
 * Reads interactions from the store. To reset a component when another interaction is opened, use
 * `selectActiveId`. To show the open interaction, use `selectActiveInteractionWithInfo`.
 */
@Service()
export class InteractionsQuery extends BaseQueryEntity<Interaction, InteractionsState> {
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly interactionsLoader = inject(InteractionsLoader);
  private readonly contactsService = inject(ContactsService);
  private readonly usersQuery = inject(UsersQuery);
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly config = inject(WINDOW_CONFIG);

  readonly selectedTab$ = this.select('selectedTab');
  readonly unansweredTabUpdateMode$ = this.select('unansweredTabUpdateMode');
  readonly unansweredLastTimeUpdate$ = this.select('unansweredLastTimeUpdate');
  /**
   * Emits the time of the selected tab's oldest loaded request. Older requests are loaded from
   * there.
   */
  readonly lastLoadedTimestampSubject$ = combineLatest([
    this.selectedTab$,
    this.interactionsLoader.lastLoadedTimes$,
  ]).pipe(
    map(([tab, times]) => times[tab]),
    distinctUntilChanged(),
  );
  /** The list entry of a new message to a number that the user is typing. */
  readonly smsDraft$ = this.selectEntity(NEW_MESSAGE_ID);
  readonly smsDraftExist$ = this.smsDraft$.pipe(
    map((interaction) => !!interaction?.draft),
    distinctUntilChanged(),
  );

  private readonly connectedNumbers$ = inject(SoftphoneCalls).connectedPhoneNumbers$.pipe(
    // Updates the list a moment later, so that it doesn't delay the call or its ringtone.
    debounceAfterFirst(CHANGES_PERIOD_MS),
    shareReplay({ bufferSize: 1, refCount: true }),
  );

  /** The latest stream of each tab. Reusing it opens the tab faster. */
  private readonly lastTabs = new Map<
    InteractionsTab,
    { settings: readonly unknown[]; tab$: Observable<TabInteractions> }
  >();
  /**
   * The last list of each tab. New streams start with this list, so that they only sort what is
   * new.
   */
  private readonly lastLists = new Map<InteractionsTab, readonly Interaction[]>();

  readonly tabInteractions$: Observable<TabInteractions> = combineLatest([
    this.selectedTab$,
    inject(ConfigStateQuery).$userGuid,
    this.select(({ unansweredTabUpdateMode: mode }) => mode === 'manual'),
    this.select(({ unansweredTabUpdateMode: mode, unansweredLastTimeUpdate }) =>
      mode === 'manual' ? unansweredLastTimeUpdate : null,
    ),
    timer(0, RENEWAL_PERIOD_MS),
  ]).pipe(
    switchMap(([tab, currentUserGuid, enabled, lastUpdate, renewal]) => {
      const settings = [currentUserGuid, enabled, lastUpdate, renewal];
      const lastTab = this.lastTabs.get(tab);
      if (lastTab && isSameList(lastTab.settings, settings)) return lastTab.tab$;
      const tab$ = this.selectTab(tab, { currentUserGuid, enabled, lastUpdate });
      this.lastTabs.set(tab, { settings, tab$ });
      return tab$;
    }),
    shareReplay({ bufferSize: 1, refCount: true }),
  );
  readonly hasNewUnanswered$ = this.tabInteractions$.pipe(
    map(({ hasNewInteractions }) => hasNewInteractions),
    distinctUntilChanged(),
  );

  constructor() {
    const initializer = inject(InteractionsInitializer);
    super(inject(InteractionsStore), () => initializer.init());
  }

  /** Emits whether the tab is loading. Without a tab, emits whether any tab is loading. */
  override selectLoading(tab?: InteractionsTab): Observable<boolean> {
    return this.select(({ loadingState }) =>
      tab ? loadingState[tab] : Object.values(loadingState).some(Boolean),
    );
  }

  selectLoadFailed(tab: InteractionsTab): Observable<boolean> {
    return this.select(({ failedTabs }) => failedTabs.includes(tab));
  }

  /**
   * Emits true while the interaction is missing but a tab that may contain it is loading. Defaults
   * to the open interaction.
   */
  selectInteractionLoading(id?: string): Observable<boolean> {
    return this.select(({ active, loadingState }) => {
      const wantedId = id ?? active;
      if (!wantedId || this.hasEntity(wantedId)) return false;
      return Object.values(loadingState).some(Boolean);
    });
  }

  /** Emits the campaign of the last call. */
  selectCampaign(id: string): Observable<Campaign | undefined> {
    return this.selectEntity(id, ({ campaign }) => campaign?.id ?? null).pipe(
      switchMap((campaignId) => {
        if (campaignId === undefined) return of(undefined);
        if (campaignId)
          return this.campaignsQuery.selectEntity(campaignId, { preventReload: false });
        throw new Error(
          `[InteractionsQuery.SelectCampaign]: Interaction ${id} is not for a campaign call`,
        );
      }),
    );
  }

  /**
   * Emits whether all clients are loaded. Loads them if they aren't, for example after a refresh.
   */
  selectClientsLoaded(): Observable<boolean> {
    return this.select('clientsLoaded').pipe(
      tap((areLoaded) => areLoaded || this.interactionsLoader.loadClients()),
    );
  }

  /** Finds a saved client by number. Asks the backend if the clients are not loaded yet. */
  async findClientWithLoading(phone: string): Promise<Interaction | undefined> {
    const isSaved = ({ isAutomatic }: Interaction) => !isAutomatic;
    const areLoaded = await firstValueFrom(this.select('clientsLoaded'));
    const client = this.interactionsStore.findByPhone(phone, isSaved);
    if (client || areLoaded) return client;
    const foundInteractions = await this.contactsService.searchContact({
      phone,
      includeApiSearch: true,
    });
    return foundInteractions.find(isSaved);
  }

  /**
   * Searches the loaded interactions first. With `includeApiSearch`, a single backend request then
   * searches for all numbers that weren't found.
   */
  async searchContact({
    phone,
    includeSynthetic,
    ...search
  }: SearchOptions): Promise<Interaction[]> {
    const phones = [phone].flat().filter(Boolean);
    if (!phones.length) throw new Error('[InteractionsQuery.searchContact]: Phone is not provided');
    await firstValueFrom(this.contactsService.searchInProgress$.pipe(filterFalsy()));
    const foundInteractions: Interaction[] = [];
    const unknownNumbers: string[] = [];
    for (const number of phones) {
      const interaction = await this.findByPhone(number, { includeSynthetic });
      if (interaction) foundInteractions.push(interaction);
      else unknownNumbers.push(number);
    }
    if (!unknownNumbers.length || !search.includeApiSearch) return foundInteractions;
    const answer = await this.contactsService.searchContact({
      ...search,
      phone: unknownNumbers.join(),
    });
    return [...foundInteractions, ...answer];
  }

  findByPhone(phone: string, options?: PhoneOptions): Promise<Interaction | undefined> {
    return firstValueFrom(this.selectByPhone(phone, options));
  }

  /** Returns all interactions with the number. If there are none, returns the synthetic one. */
  getAllByPhone(phone: string): readonly Interaction[] {
    const saved = this.interactionsStore.findAllByPhone(phone);
    const synthetic = this.interactionsStore.findSynthetic(phone);
    return saved.length > 0 || !synthetic ? saved : [synthetic];
  }

  selectByPhone(
    phone: string,
    { includeSynthetic = false }: PhoneOptions = {},
  ): Observable<Interaction | undefined> {
    const findSynthetic = () =>
      includeSynthetic ? this.interactionsStore.findSynthetic(phone) : undefined;
    return this.select(() => this.interactionsStore.findByPhone(phone) ?? findSynthetic());
  }

  /** Emits clients and colleagues whose name contains the text. */
  selectByName(name: string): Observable<readonly Interaction[]> {
    if (!name) throw new Error('name cannot be empty');
    const hasMatchingName = (interaction: Interaction) =>
      !interaction.isAutomatic && matchesUserName(interaction, name);
    return this.selectView(
      { filterBy: hasMatchingName, sortBy: compareInteractionsByTab('Clients') },
      CHANGES_PERIOD_MS,
    );
  }

  /**
   * Emits the open interaction whenever it changes. A colleague has the fields of the user record.
   */
  selectActiveInteractionWithInfo(): Observable<Interaction | undefined> {
    return this.selectActiveId().pipe(
      switchMap((id) => (id === null ? of(undefined) : this.selectInteractionWithInfo(id))),
    );
  }

  selectInteractionWithInfo(id: string): Observable<Interaction | undefined> {
    return this.selectEntity(id).pipe(
      switchMap((interaction) =>
        interaction && isColleagueInteraction(interaction)
          ? this.selectUserInteractionWithInfo(interaction)
          : of(interaction),
      ),
    );
  }

  /** Emits nothing for a deleted colleague. */
  selectUserInteractionWithInfo(interaction: Interaction): Observable<Interaction> {
    const { userGuid = '' } = interaction;
    return this.usersQuery.selectExistingUserByGuid(userGuid).pipe(
      map((user) => {
        if (user) return mergeUserIntoInteraction(interaction, user);
        console.error(`user ${userGuid} has not been found`);
        return interaction;
      }),
    );
  }

  /** Emits whether a change to the field is being saved. Pass `channelId` for a phone number. */
  selectProcessingState(id: string, field: ContactField, channelId?: string): Observable<boolean> {
    return this.select(({ processingByContacts }) =>
      hasContactMark(processingByContacts, id, field, channelId),
    );
  }

  /** Emits whether the last change to the field failed. */
  selectErrorState(id: string, field: ContactField, channelId?: string): Observable<boolean> {
    return this.select(({ errorsByContact }) =>
      hasContactMark(errorsByContact, id, field, channelId),
    );
  }

  selectActiveTab(): Observable<InteractionsTab> {
    return this.selectedTab$;
  }

  /**
   * Returns the id of the interaction that has replaced this one, or `id` if it was not replaced.
   */
  getCurrentId(id: string): string {
    return this.interactionsStore.getCurrentId(id);
  }

  getActiveTab(): InteractionsTab {
    return this.getValue().selectedTab;
  }

  getActivePage(): number {
    return this.getValue().pageNumber;
  }

  /** Emits the first list once the tab has loaded. Later loads don't delay changes. */
  private selectTab(
    tab: InteractionsTab,
    { currentUserGuid, ...manualUpdate }: ManualUpdate & { currentUserGuid: string },
  ): Observable<TabInteractions> {
    const context = {
      currentUserGuid,
      periodInDays:
        tab === 'Unanswered'
          ? this.config.unansweredInteractionsPeriodSizeInDays
          : this.config.interactionsPeriodSizeInDays,
      manualUpdate,
    };
    const list = new TabList(this.interactionsStore, tab, context);
    const sortBy = compareInteractionsByTab(tab);
    const interactions$ = this.selectView(
      {
        filterBy: (interaction, isShown) => list.includes(interaction, isShown),
        sortBy,
        previousList: this.lastLists.get(tab),
      },
      CHANGES_PERIOD_MS,
      list.selectAffected(this.connectedNumbers$),
    ).pipe(tap(() => list.markSeen()));
    const hiddenInteractions$ = manualUpdate.enabled
      ? this.selectView({ filterBy: filterHiddenUntilRefresh(context), sortBy }, CHANGES_PERIOD_MS)
      : of([]);
    return this.selectLoading(tab).pipe(
      filterFalsy(),
      switchMap(() => combineLatest([interactions$, hiddenInteractions$, this.connectedNumbers$])),
      tap(([interactions]) => this.lastLists.set(tab, interactions)),
      map(([interactions, { length }, numbers]) => ({
        tab,
        interactions: isRecentTab(tab) ? putConnectedFirst(interactions, numbers) : interactions,
        numbers,
        hasNewInteractions: length > 0,
      })),
    );
  }
}
