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
  filterHeldBack,
  type InteractionsTab,
  isRecentTab,
} from './interactions-tab.model';
import { type InteractionsState, InteractionsStore } from './interactions.store';
import { NEW_MESSAGE_ID } from './placeholder-interaction.model';
import { TabList } from './tab-list';

/** Changes within this time are emitted together. */
const CHANGES_PERIOD_MS = 300;
/** Interactions become too old for their tab while the page stays open. */
const RENEWAL_PERIOD_MS = 60 * MS_IN_MINUTE;

export type TabInteractions = {
  tab: InteractionsTab;
  /** Sorted in the order of the tab. Whoever is on the phone comes first among the recents. */
  interactions: readonly Interaction[];
  /** The numbers of all parties on the softphone. */
  numbers: readonly string[];
  /** Whether unanswered interactions wait for the next refresh of the tab. */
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
 * Reads interactions. Screens that keep state for the open one reset it with `selectActiveId`, and
 * read what they show from `selectActiveInteractionWithInfo`.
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
  /** Emits the time from which the selected tab loads older requests. */
  readonly lastLoadedTimestampSubject$ = combineLatest([
    this.selectedTab$,
    this.interactionsLoader.lastLoadedTimes$,
  ]).pipe(
    map(([tab, times]) => times[tab]),
    distinctUntilChanged(),
  );
  /** The placeholder of a new message, whose number is not chosen from the list. */
  readonly smsDraft$ = this.selectEntity(NEW_MESSAGE_ID);
  readonly smsDraftExist$ = this.smsDraft$.pipe(
    map((interaction) => !!interaction?.draft),
    distinctUntilChanged(),
  );

  private readonly connectedNumbers$ = inject(SoftphoneCalls).connectedPhoneNumbers$.pipe(
    // Neither a call nor its ringing waits for the list.
    debounceAfterFirst(CHANGES_PERIOD_MS),
    shareReplay({ bufferSize: 1, refCount: true }),
  );

  /** Each tab as it was selected last. It opens faster than with a new selection. */
  private readonly lastTabs = new Map<
    InteractionsTab,
    { settings: readonly unknown[]; tab$: Observable<TabInteractions> }
  >();
  /** What each tab showed last, with which a new selection starts. */
  private readonly lastLists = new Map<InteractionsTab, readonly Interaction[]>();

  /** Emits the interactions of the selected tab. */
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
      const last = this.lastTabs.get(tab);
      if (last && isSameList(last.settings, settings)) return last.tab$;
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

  /** Emits whether the tab is loading, or any tab if none is given. */
  override selectLoading(tab?: InteractionsTab): Observable<boolean> {
    return this.select(({ loadingState }) =>
      tab ? loadingState[tab] : Object.values(loadingState).some(Boolean),
    );
  }

  selectLoadFailed(tab: InteractionsTab): Observable<boolean> {
    return this.select(({ failedTabs }) => failedTabs.includes(tab));
  }

  /** Emits whether the interaction, by default the open one, is missing but may still be loaded. */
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
   * Emits whether the clients are loaded. A subscription starts the load, also after each refresh.
   */
  selectClientsLoaded(): Observable<boolean> {
    return this.select('clientsLoaded').pipe(
      tap((areLoaded) => areLoaded || this.interactionsLoader.loadClients()),
    );
  }

  /** Finds a saved client by number, if necessary at the backend. */
  async findClientWithLoading(phone: string): Promise<Interaction | undefined> {
    const isSaved = ({ isAutomatic }: Interaction) => !isAutomatic;
    const areLoaded = await firstValueFrom(this.select('clientsLoaded'));
    const client = this.interactionsStore.findByPhone(phone, isSaved);
    if (client || areLoaded) return client;
    const found = await this.contactsService.searchContact({ phone, includeApiSearch: true });
    return found.find(isSaved);
  }

  /**
   * Returns known interactions first. With `includeApiSearch`, one request searches for the other
   * numbers.
   */
  async searchContact({
    phone,
    includeSynthetic,
    ...search
  }: SearchOptions): Promise<Interaction[]> {
    const phones = [phone].flat().filter(Boolean);
    if (!phones.length) throw new Error('[InteractionsQuery.searchContact]: Phone is not provided');
    await firstValueFrom(this.contactsService.searchInProgress$.pipe(filterFalsy()));
    const found: Interaction[] = [];
    const unknown: string[] = [];
    for (const number of phones) {
      const interaction = await this.findByPhone(number, { includeSynthetic });
      if (interaction) found.push(interaction);
      else unknown.push(number);
    }
    if (!unknown.length || !search.includeApiSearch) return found;
    const answer = await this.contactsService.searchContact({ ...search, phone: unknown.join() });
    return [...found, ...answer];
  }

  findByPhone(phone: string, options?: PhoneOptions): Promise<Interaction | undefined> {
    return firstValueFrom(this.selectByPhone(phone, options));
  }

  /** Returns all interactions with the number, or else its synthetic one. */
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
    const isNamedSo = (interaction: Interaction) =>
      !interaction.isAutomatic && matchesUserName(interaction, name);
    return this.selectView(
      { filterBy: isNamedSo, sortBy: compareInteractionsByTab('Clients') },
      CHANGES_PERIOD_MS,
    );
  }

  /** Emits each change of the open interaction. A colleague has the fields of the user record. */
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

  /** Doesn't emit a deleted colleague. */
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

  /** Emits whether a change of the field runs. A number is identified by its channel. */
  selectProcessingState(id: string, field: ContactField, channelId?: string): Observable<boolean> {
    return this.select(({ processingByContacts }) =>
      hasContactMark(processingByContacts, id, field, channelId),
    );
  }

  /** Emits whether the last change of the field has failed. */
  selectErrorState(id: string, field: ContactField, channelId?: string): Observable<boolean> {
    return this.select(({ errorsByContact }) =>
      hasContactMark(errorsByContact, id, field, channelId),
    );
  }

  selectActiveTab(): Observable<InteractionsTab> {
    return this.selectedTab$;
  }

  /** Returns the id of whatever has taken the place of the interaction, or else its own. */
  getCurrentId(id: string): string {
    return this.interactionsStore.getCurrentId(id);
  }

  getActiveTab(): InteractionsTab {
    return this.getValue().selectedTab;
  }

  getActivePage(): number {
    return this.getValue().pageNumber;
  }

  /** Emits nothing before the tab has loaded. Later loads don't delay changes. */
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
    const heldBack$ = manualUpdate.enabled
      ? this.selectView({ filterBy: filterHeldBack(context), sortBy }, CHANGES_PERIOD_MS)
      : of([]);
    return this.selectLoading(tab).pipe(
      filterFalsy(),
      switchMap(() => combineLatest([interactions$, heldBack$, this.connectedNumbers$])),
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
