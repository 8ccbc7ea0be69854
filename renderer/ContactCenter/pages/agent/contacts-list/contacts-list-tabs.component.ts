import {
  CdkFixedSizeVirtualScroll,
  CdkVirtualForOf,
  CdkVirtualScrollViewport,
} from '@angular/cdk/scrolling';
import {
  afterNextRender,
  Component,
  computed,
  inject,
  Injector,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { WINDOW_CONFIG } from '@core/platform/window';
import { filterDefined, filterFalsy } from '@core/utils/stream-operators.model';
import { partition } from '@core/utils/array-utils.model';
import { ContactAccessService } from '@data/access/contact-access.service';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { WorkplaceLinksService } from '@data/communications/workplace-links.service';
import { matchesConnectedNumbers } from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { type InteractionsTab, isRecentTab } from '@data/interactions/interactions-tab.model';
import { InteractionsQuery, type TabInteractions } from '@data/interactions/interactions.query';
import { InteractionsService } from '@data/interactions/interactions.service';
import { UsersQuery } from '@data/users/users.query';
import { ArrowKeysDirective } from '@ui-kit/directives/arrow-keys.directive';
import { BlockWrapperComponent } from '@ui-kit/files/block-wrapper.component';
import { InlineLoaderSComponent } from '@ui-kit/loaders/inline-loader.component';
import { OnboardingComponent } from '@ui-kit/onboarding/onboarding.component';
import { shouldShowOnboarding } from '@ui-kit/onboarding/feature-hints.model';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { VScrollDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { isClientConversation } from '@webphone/calls/call-rules.model';
import { firstCallChanged } from '@webphone/calls/call-stream.model';
import { WebphoneCallQuery } from '@webphone/calls/webphone-call.query';
import {
  combineLatest,
  delay,
  distinctUntilChanged,
  EMPTY,
  filter,
  map,
  of,
  shareReplay,
  skip,
  Subject,
  switchMap,
  take,
  takeUntil,
} from 'rxjs';
import { ContactUploadComponent } from '../contacts-transfer/contact-upload.component';
import {
  CONTACT_UPLOAD_ACCEPTED_FILE_EXT,
  CONTACT_UPLOAD_ACCEPTED_FILE_TYPES,
  ContactsTransferService,
} from '../contacts-transfer/contacts-transfer.service';
import { ContactListFilterComponent } from './contact-list-filter.component';
import { ContactListHeaderComponent } from './contact-list-header.component';
import { ContactsListEmptyComponent } from './contacts-list-empty.component';
import { ContactsListItemComponent } from './contacts-list-item.component';
import { ContactsListMode } from './contacts-list-mode.model';

const REFRESH_FLASH_MS = 400;
/** For so long, the list follows the place of a row that was opened by a link. */
const LIST_SETTLE_MS = 1000;

/**
 * The interactions of the selected tab. It also decides which of them opens by itself: the first one
 * of a tab that the user picks, and whoever the user begins to talk with.
 */
@Component({
  selector: 'app-contacts-list-tabs',
  imports: [
    ArrowKeysDirective,
    BlockWrapperComponent,
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollViewport,
    ContactListFilterComponent,
    ContactListHeaderComponent,
    ContactUploadComponent,
    ContactsListEmptyComponent,
    ContactsListItemComponent,
    InlineLoaderSComponent,
    OnboardingComponent,
    ScrollbarComponent,
    VScrollDirective,
  ],
  templateUrl: './contacts-list-tabs.component.html',
  styleUrl: './contacts-list-tabs.component.scss',
})
export class ContactsListTabsComponent {
  private readonly interactionsQuery = inject(InteractionsQuery);
  protected readonly interactionsService = inject(InteractionsService);
  protected readonly transfer = inject(ContactsTransferService);
  private readonly communicationsQuery = inject(CommunicationsQuery);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly links = inject(WorkplaceLinksService);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly injector = inject(Injector);

  readonly modeChanged = output<ContactsListMode>();

  private readonly viewport = viewChild(CdkVirtualScrollViewport);
  protected readonly widgetModeRef = ContactsListMode;
  protected readonly acceptedExtensions = CONTACT_UPLOAD_ACCEPTED_FILE_EXT;

  private readonly list$ = this.interactionsQuery.tabInteractions$.pipe(
    map(sortList),
    shareReplay({ bufferSize: 1, refCount: true }),
  );
  private readonly list = toSignal(this.list$);
  protected readonly interactions = computed(() => this.list()?.interactions ?? []);
  protected readonly tab = toSignal(this.interactionsQuery.selectedTab$);
  protected readonly activeId = toSignal(this.interactionsQuery.selectActiveId());
  private readonly isFlashing = signal(false);
  private readonly isTabLoading = toSignal(
    this.interactionsQuery.selectedTab$.pipe(
      switchMap((tab) =>
        // Clients from the cache show before the new ones have come.
        tab === 'Clients'
          ? this.interactionsQuery.selectClientsLoaded().pipe(map((areLoaded) => !areLoaded))
          : this.interactionsQuery.selectLoading(tab),
      ),
    ),
  );
  private readonly areUsersLoading = toSignal(inject(UsersQuery).selectLoading());
  protected readonly hasFailed = toSignal(
    this.interactionsQuery.selectedTab$.pipe(
      switchMap((tab) => this.interactionsQuery.selectLoadFailed(tab)),
    ),
  );
  protected readonly isLoading = computed(() => {
    if (this.isFlashing() || this.list()?.tab !== this.tab()) return true;
    // The rows of the team show the records of the users.
    if (this.tab() === 'Colleagues' && this.areUsersLoading()) return true;
    const isReplaced = this.transfer.isImporting() || this.transfer.isUndoing();
    if (isReplaced && this.tab() === 'Clients') return true;
    return this.interactions().length === 0 && this.isTabLoading() && !this.hasFailed();
  });
  private readonly contactAccess = inject(ContactAccessService);
  protected readonly hasNoClients = computed(
    () => this.tab() === 'Clients' && this.interactions().length === 0 && !this.hasFailed(),
  );
  /** The tab of the clients has it in place of an empty list. */
  protected readonly isZoneShown = computed(
    () =>
      this.contactAccess.hasFullAccess() &&
      !this.isLoading() &&
      (this.transfer.isZoneOpen() || this.hasNoClients()),
  );
  protected readonly draggedTypes = signal<readonly string[] | null>(null);
  protected readonly hasDragError = computed(
    () => !!this.draggedTypes()?.some((type) => !CONTACT_UPLOAD_ACCEPTED_FILE_TYPES.includes(type)),
  );
  protected readonly showFilter = computed(() => {
    const tab = this.tab();
    return !!tab && (isRecentTab(tab) || tab === 'Unanswered');
  });
  private readonly config = inject(WINDOW_CONFIG);
  protected readonly showHint = toSignal(
    inject(ConfigStateQuery).$subscriptionLimits.pipe(
      map((limits) => shouldShowOnboarding(limits, this.config, 'recents-unanswered')),
    ),
  );
  private readonly oldestLoaded = toSignal(this.interactionsQuery.lastLoadedTimestampSubject$);

  /** Places of rows to bring into view. */
  private readonly scrollRequests = new Subject<number>();
  /** The tab that the user has picked, until its first row is open. */
  private pickedTab: InteractionsTab | null = null;
  /** Who was opened as the first row, and not by the user. */
  private firstRowId: string | null = null;

  constructor() {
    this.openFirstRows();
    this.openCallers();
    this.followSentMessages();
    this.followScrollRequests();
    this.interactionsQuery.selectedTab$.pipe(takeUntilDestroyed()).subscribe(() => {
      this.viewport()?.scrollToIndex(0);
      this.transfer.closeZone();
    });
    this.links.openedId$
      .pipe(
        switchMap((id) => {
          const places$ = this.list$.pipe(
            map(({ interactions }) => findIndex(interactions, id)),
            filter((index) => index >= 0),
          );
          // Rows that load a moment later push it out of view again.
          const settled$ = places$.pipe(take(1), delay(LIST_SETTLE_MS));
          return places$.pipe(distinctUntilChanged(), takeUntil(settled$));
        }),
        takeUntilDestroyed(),
      )
      .subscribe((index) => this.scrollRequests.next(index));
  }

  /** The rows follow their entries by themselves. */
  protected readonly trackInteraction = (_: number, { id }: Interaction): string => id;

  protected async pickTab(tab: InteractionsTab): Promise<void> {
    this.pickedTab = tab;
    await this.interactionsService.setActiveTab(tab);
    // The user may have stayed because of unsent files.
    if (this.interactionsQuery.getActiveTab() !== tab) this.pickedTab = null;
  }

  protected async addClient(): Promise<void> {
    const { value: screen } = this.analyticsScreen;
    this.analyticsService.sendEvent('Add_New_Contact', screen, { Tab: 'Clients' });
    await this.interactionsService.newContact();
    this.scrollRequests.next(0);
  }

  protected importClients(file: File): void {
    this.draggedTypes.set(null);
    void this.transfer.importContacts(file);
  }

  protected closeZone(): void {
    this.analyticsService.sendEvent('Cancel_Import_Tab', this.analyticsScreen.value, {
      Tab: 'Clients',
    });
    this.transfer.closeZone();
  }

  protected flashSkeleton(): void {
    this.isFlashing.set(true);
    setTimeout(() => this.isFlashing.set(false), REFRESH_FLASH_MS);
  }

  /** The tabs that are ordered by time load as far as the user scrolls. */
  protected loadNextPage(): void {
    const tab = this.tab();
    const earliest = this.oldestLoaded();
    const isScrolled = !!this.viewport()?.getRenderedRange().start;
    if (!this.showFilter() || !earliest || !isScrolled) return;
    void this.interactionsService.load({ tab, earliest, disableLoading: true });
  }

  private openFirstRows(): void {
    let listedTab: InteractionsTab | undefined;
    combineLatest([this.list$, this.links.isOpening$])
      .pipe(
        filter(([, isOpening]) => !isOpening),
        takeUntilDestroyed(),
      )
      .subscribe(([{ tab, interactions }]) => {
        const isPicked = tab === this.pickedTab;
        const isNothingOpen = tab !== listedTab && this.interactionsQuery.getActiveId() === null;
        listedTab = tab;
        if (!isPicked && !isNothingOpen) return;
        this.pickedTab = null;
        this.firstRowId = interactions[0]?.id ?? null;
        void this.interactionsService.setActive(this.firstRowId);
      });
  }

  /** Also when the user comes back to the recents, the client of the last call opens. */
  private openCallers(): void {
    const calls$ = this.webphoneCallQuery.selectAll({ filterBy: isClientConversation });
    const userChoice$ = this.interactionsQuery.selectActiveId().pipe(
      skip(1),
      filter((id) => id !== this.firstRowId),
    );
    combineLatest([calls$.pipe(firstCallChanged()), this.interactionsQuery.selectedTab$])
      .pipe(
        switchMap(([{ startedParty }, tab]) => {
          if (!startedParty?.number || !isRecentTab(tab)) return EMPTY;
          const isCaller = matchesConnectedNumbers([startedParty.number]);
          return this.list$.pipe(
            filter((list) => list.tab === tab),
            map(({ interactions }) => interactions.find(isCaller)),
            filterDefined(),
            take(1),
            takeUntil(userChoice$),
          );
        }),
        takeUntilDestroyed(),
      )
      .subscribe(({ id }) => void this.interactionsService.setActive(id));
  }

  /** Whoever was just written to or called from the Unanswered tab is among the recents now. */
  private followSentMessages(): void {
    const isLoaded$ = this.communicationsQuery.selectLoading().pipe(filterFalsy(), take(1));
    this.communicationsQuery
      .select('activeContact')
      .pipe(
        switchMap(() => isLoaded$),
        switchMap(() =>
          this.communicationsQuery.selectLastCommunication$().pipe(
            distinctUntilChanged((before, now) => before?.requestGuid === now?.requestGuid),
            skip(1), // the last one of the loaded history is no news
          ),
        ),
        filterDefined(),
        filter(({ partyFrom, direction }) => !!partyFrom.isMe && direction === 'Outbound'),
        filter(() => this.interactionsQuery.getActiveTab() === 'Unanswered'),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.interactionsService.setActiveTab('Recent'));
  }

  private followScrollRequests(): void {
    const viewport$ = toObservable(this.viewport).pipe(filterDefined());
    this.scrollRequests
      .pipe(
        switchMap((index) =>
          viewport$.pipe(
            // A new viewport can't scroll before it has its first rows.
            switchMap((viewport) =>
              viewport.getRenderedRange().end > 0
                ? of(viewport)
                : viewport.renderedRangeStream.pipe(map(() => viewport)),
            ),
            take(1),
            map((viewport) => () => viewport.scrollToIndex(index)),
          ),
        ),
        takeUntilDestroyed(),
      )
      .subscribe((scroll) => afterNextRender(scroll, { injector: this.injector }));
  }
}

const findIndex = (interactions: readonly Interaction[], id: string): number =>
  interactions.findIndex((interaction) => interaction.id === id);

/** Whoever is on the phone comes first among the recents. */
function sortList(list: TabInteractions): TabInteractions {
  const { tab, interactions, numbers } = list;
  if (!isRecentTab(tab) || numbers.length === 0) return list;
  return {
    ...list,
    interactions: partition(interactions, matchesConnectedNumbers(numbers)).flat(),
  };
}
