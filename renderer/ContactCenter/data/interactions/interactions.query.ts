import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { WINDOW_CONFIG } from '@core/platform/window';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { isSameList } from '@core/store/read-on-change';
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
  type InteractionsFilterContext,
  type InteractionsTab,
  isRecentTab,
} from './interactions-tab.model';
import { type InteractionsState, InteractionsStore } from './interactions.store';
import { NEW_MESSAGE_ID } from './placeholder-interaction.model';
import { TabList } from './tab-list';

/** The minimum time between two updates of a list. */
const CHANGES_PERIOD_MS = 300;
/** How often the tabs are filtered again, to remove entries that no longer count as recent. */
const RENEWAL_PERIOD_MS = 60 * MS_IN_MINUTE;

export type TabInteractions = {
  tab: InteractionsTab;
  /** In the tab's sort order. On the recent tabs, people on a call with the user come first. */
  interactions: readonly Interaction[];
  /** The phone numbers of the people who are on a call with the user. */
  numbers: readonly string[];
  /** Whether there are new unanswered calls or messages that only a refresh will show. */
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
 * Reads clients and colleagues from the store. `selectActiveInteractionWithInfo` emits after every
 * update of the open client or colleague. `selectActiveId` only emits when the user opens a
 * different one.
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
   * Emits the time of the oldest loaded call or message on the selected tab. To load the next page,
   * pass this time to `InteractionsService.load` as `earliest`.
   */
  readonly lastLoadedTimestampSubject$ = combineLatest([
    this.selectedTab$,
    this.interactionsLoader.oldestLoadedTimes$,
  ]).pipe(
    map(([tab, times]) => times[tab]),
    distinctUntilChanged(),
  );
  /** Emits the list entry of the new message that the user is writing. */
  readonly smsDraft$ = this.selectEntity(NEW_MESSAGE_ID);
  readonly smsDraftExist$ = this.smsDraft$.pipe(
    map((interaction) => !!interaction?.draft),
    distinctUntilChanged(),
  );

  private readonly connectedNumbers$ = inject(SoftphoneCalls).connectedPhoneNumbers$.pipe(
    // Updates the list a moment later, so that the update doesn't delay the ringtone of a new call.
    debounceAfterFirst(CHANGES_PERIOD_MS),
    shareReplay({ bufferSize: 1, refCount: true }),
  );

  /** The most recent observable of each tab. Reusing it makes the tab open faster. */
  private readonly lastTabs = new Map<
    InteractionsTab,
    { settings: readonly unknown[]; tab$: Observable<TabInteractions> }
  >();
  /**
   * The list that each tab showed last. When the settings of a tab change, updating this list is
   * faster than sorting all entries again.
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
      const tab$ = this.selectTab(tab, currentUserGuid, { enabled, lastUpdate });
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
   * Emits true while the interaction may still be loading: it isn't in the store, but a tab is
   * loading. Without an id, checks the open interaction.
   */
  selectInteractionLoading(id?: string): Observable<boolean> {
    return this.select(({ active, loadingState }) => {
      const interactionId = id ?? active;
      if (!interactionId || this.hasEntity(interactionId)) return false;
      const isAnyTabLoading = Object.values(loadingState).some(Boolean);
      return isAnyTabLoading;
    });
  }

  /** Emits the campaign of the client's last call. Throws if that wasn't a campaign call. */
  selectCampaign(id: string): Observable<Campaign | undefined> {
    const campaignId$ = this.selectEntity(id, ({ campaign }) => campaign?.id ?? null);
    return campaignId$.pipe(
      switchMap((campaignId) => {
        const isInteractionMissing = campaignId === undefined;
        if (isInteractionMissing) return of(undefined);
        if (!campaignId) {
          throw new Error(
            `[InteractionsQuery.SelectCampaign]: Interaction ${id} is not for a campaign call`,
          );
        }
        return this.campaignsQuery.selectEntity(campaignId, { preventReload: false });
      }),
    );
  }

  /**
   * Emits whether all clients are loaded. If they aren't, for example after a refresh, loads them.
   */
  selectClientsLoaded(): Observable<boolean> {
    return this.select('clientsLoaded').pipe(
      tap((areLoaded) => areLoaded || this.interactionsLoader.loadClients()),
    );
  }

  /**
   * Finds a saved client by phone number. Searches the backend if the store doesn't contain the
   * client because the clients are still loading.
   */
  async findClientWithLoading(phone: string): Promise<Interaction | undefined> {
    const isSaved = ({ isAutomatic }: Interaction) => !isAutomatic;
    const areClientsLoaded = await firstValueFrom(this.select('clientsLoaded'));
    const client = this.interactionsStore.findByPhone(phone, isSaved);
    if (client || areClientsLoaded) return client;
    const foundInteractions = await this.contactsService.searchContact({
      phone,
      includeApiSearch: true,
    });
    return foundInteractions.find(isSaved);
  }

  /**
   * Finds clients and colleagues in the store by phone number. With `includeApiSearch`, also
   * searches the backend for the numbers that aren't in the store.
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
    const contactsFromBackend = await this.contactsService.searchContact({
      ...search,
      phone: unknownNumbers.join(),
    });
    return [...foundInteractions, ...contactsFromBackend];
  }

  findByPhone(phone: string, options?: PhoneOptions): Promise<Interaction | undefined> {
    return firstValueFrom(this.selectByPhone(phone, options));
  }

  /**
   * Returns the contacts with this number. If there are none, returns the synthetic interaction for
   * the number.
   */
  getAllByPhone(phone: string): readonly Interaction[] {
    const contacts = this.interactionsStore.findAllByPhone(phone);
    if (contacts.length > 0) return contacts;
    const syntheticInteraction = this.interactionsStore.findSynthetic(phone);
    return syntheticInteraction ? [syntheticInteraction] : [];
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

  /** Emits the open client or colleague after each change. A colleague has the fields of `User`. */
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

  /** Adds the fields of `User` to the interaction. Emits nothing if the colleague was deleted. */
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

  /**
   * Emits whether `field` is being saved for this client. For a phone number, also pass
   * `channelId`.
   */
  selectProcessingState(id: string, field: ContactField, channelId?: string): Observable<boolean> {
    return this.select(({ processingByContacts }) =>
      hasContactMark(processingByContacts, id, field, channelId),
    );
  }

  /** Emits whether the last attempt to save `field` failed. */
  selectErrorState(id: string, field: ContactField, channelId?: string): Observable<boolean> {
    return this.select(({ errorsByContact }) =>
      hasContactMark(errorsByContact, id, field, channelId),
    );
  }

  selectActiveTab(): Observable<InteractionsTab> {
    return this.selectedTab$;
  }

  /**
   * If the interaction with this id was replaced, returns its successor's id. Otherwise returns
   * `id`.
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

  /**
   * Waits until the tab has loaded. Then emits the tab's entries after each change, even during a
   * reload.
   */
  private selectTab(
    tab: InteractionsTab,
    currentUserGuid: string,
    manualUpdate: ManualUpdate,
  ): Observable<TabInteractions> {
    const periodInDays =
      tab === 'Unanswered'
        ? this.config.unansweredInteractionsPeriodSizeInDays
        : this.config.interactionsPeriodSizeInDays;
    const context = { currentUserGuid, periodInDays, manualUpdate };
    const interactions$ = this.selectVisibleInteractions(tab, context);
    const hiddenInteractions$ = manualUpdate.enabled
      ? this.selectHiddenInteractions(tab, context)
      : of([]);
    const loadingEnd$ = this.selectLoading(tab).pipe(filterFalsy());
    return loadingEnd$.pipe(
      switchMap(() => combineLatest([interactions$, hiddenInteractions$, this.connectedNumbers$])),
      tap(([interactions]) => this.lastLists.set(tab, interactions)),
      map(([interactions, hiddenInteractions, numbers]) => ({
        tab,
        interactions: isRecentTab(tab) ? putConnectedFirst(interactions, numbers) : interactions,
        numbers,
        hasNewInteractions: hiddenInteractions.length > 0,
      })),
    );
  }

  private selectVisibleInteractions(
    tab: InteractionsTab,
    context: InteractionsFilterContext,
  ): Observable<readonly Interaction[]> {
    const tabList = new TabList(this.interactionsStore, tab, context);
    const view = {
      filterBy: (interaction: Interaction, isShown: boolean) =>
        tabList.shouldShow(interaction, isShown),
      sortBy: compareInteractionsByTab(tab),
      previousList: this.lastLists.get(tab),
    };
    const affectedIds$ = tabList.selectAffectedIds(this.connectedNumbers$);
    return this.selectView(view, CHANGES_PERIOD_MS, affectedIds$).pipe(
      tap(() => tabList.markVisible()),
    );
  }

  private selectHiddenInteractions(
    tab: InteractionsTab,
    context: InteractionsFilterContext,
  ): Observable<readonly Interaction[]> {
    return this.selectView(
      { filterBy: filterHiddenUntilRefresh(context), sortBy: compareInteractionsByTab(tab) },
      CHANGES_PERIOD_MS,
    );
  }
}
