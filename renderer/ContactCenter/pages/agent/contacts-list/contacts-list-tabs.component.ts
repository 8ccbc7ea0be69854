import { ArrayDataSource } from '@angular/cdk/collections';
import {
  CdkFixedSizeVirtualScroll,
  CdkVirtualForOf,
  CdkVirtualScrollViewport,
} from '@angular/cdk/scrolling';
import {
  afterNextRender,
  Component,
  computed,
  effect,
  inject,
  Injector,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { WINDOW_CONFIG } from '@core/platform/window';
import { filterDefined } from '@core/utils/stream-operators.model';
import { ContactAccessService } from '@data/access/contact-access.service';
import type { Interaction } from '@data/interactions/interaction.model';
import { isSortedByTime } from '@data/interactions/interactions-tab.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { InteractionsService } from '@data/interactions/interactions.service';
import { UsersQuery } from '@data/users/users.query';
import { ArrowKeysDirective } from '@ui-kit/directives/arrow-keys.directive';
import { BlockWrapperComponent } from '@ui-kit/files/block-wrapper.component';
import { InlineLoaderSComponent } from '@ui-kit/loaders/inline-loader.component';
import { OnboardingComponent } from '@ui-kit/onboarding/onboarding.component';
import { shouldShowOnboarding } from '@ui-kit/onboarding/feature-hints.model';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { SteadyRowsDirective } from '@ui-kit/scroll/steady-rows.directive';
import { VScrollDirective } from '@ui-kit/scroll/scroll-edges.directive';
import {
  distinctUntilChanged,
  EMPTY,
  filter,
  map,
  type Observable,
  of,
  Subject,
  switchMap,
  take,
} from 'rxjs';
import { ContactUploadComponent } from '../contacts-transfer/contact-upload.component';
import {
  CONTACT_UPLOAD_ACCEPTED_FILE_EXT,
  CONTACT_UPLOAD_ACCEPTED_FILE_TYPES,
  ContactsTransferService,
} from '../contacts-transfer/contacts-transfer.service';
import { OpeningService } from '../opening/opening.service';
import { ContactListFilterComponent } from './contact-list-filter.component';
import { ContactListHeaderComponent } from './contact-list-header.component';
import { ContactsListEmptyComponent } from './contacts-list-empty.component';
import { ContactsListItemComponent } from './contacts-list-item.component';
import { ContactsListMode } from './contacts-list-mode.model';

const REFRESH_FLASH_MS = 400;
/** The height of a row in px. */
const ROW_HEIGHT = 64;

/** Lists the interactions in the selected tab. */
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
    SteadyRowsDirective,
    VScrollDirective,
  ],
  templateUrl: './contacts-list-tabs.component.html',
  styleUrl: './contacts-list-tabs.component.scss',
})
export class ContactsListTabsComponent {
  private readonly interactionsQuery = inject(InteractionsQuery);
  protected readonly interactionsService = inject(InteractionsService);
  protected readonly transfer = inject(ContactsTransferService);
  protected readonly opening = inject(OpeningService);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly injector = inject(Injector);

  readonly modeChanged = output<ContactsListMode>();

  private readonly viewport = viewChild(CdkVirtualScrollViewport);
  protected readonly widgetModeRef = ContactsListMode;
  protected readonly rowHeight = ROW_HEIGHT;
  protected readonly acceptedExtensions = CONTACT_UPLOAD_ACCEPTED_FILE_EXT;

  private readonly list = toSignal(this.interactionsQuery.tabInteractions$);
  protected readonly interactions = computed(() => this.list()?.interactions ?? []);
  /** A data source, because virtual scrolling would copy a plain array on every change. */
  protected readonly rows = computed(() => new ArrayDataSource(this.interactions()));
  protected readonly tab = toSignal(this.interactionsQuery.selectedTab$);
  protected readonly activeId = toSignal(this.interactionsQuery.selectActiveId());
  private readonly isFlashing = signal(false);
  private readonly isTabLoading = toSignal(
    this.interactionsQuery.selectedTab$.pipe(
      switchMap((tab) =>
        // The Clients tab counts as loading until all clients have loaded, even if cached clients
        // are already visible.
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
    // Rows in the Colleagues tab show the users' data, so wait until the users have loaded.
    if (this.tab() === 'Colleagues' && this.areUsersLoading()) return true;
    const areClientsChanging = this.transfer.isImporting() || this.transfer.isUndoing();
    if (areClientsChanging && this.tab() === 'Clients') return true;
    return this.interactions().length === 0 && this.isTabLoading() && !this.hasFailed();
  });
  private readonly contactAccess = inject(ContactAccessService);
  protected readonly hasNoClients = computed(
    () => this.tab() === 'Clients' && this.interactions().length === 0 && !this.hasFailed(),
  );
  /**
   * The drop zone for importing clients is visible when the user opens it or if there are no
   * clients.
   */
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
  private readonly isSortedByTime = computed(() => {
    const tab = this.tab();
    return !!tab && isSortedByTime(tab);
  });
  protected readonly showFilter = this.isSortedByTime;
  private readonly config = inject(WINDOW_CONFIG);
  protected readonly showHint = toSignal(
    inject(ConfigStateQuery).$subscriptionLimits.pipe(
      map((limits) => shouldShowOnboarding(limits, this.config, 'recents-unanswered')),
    ),
  );
  private readonly oldestLoadedTime = toSignal(this.interactionsQuery.lastLoadedTimestampSubject$);
  private readonly renderedRange = toSignal(
    toObservable(this.viewport).pipe(
      switchMap((viewport) => viewport?.renderedRangeStream ?? of(undefined)),
    ),
  );
  /**
   * The next page contains the requests before this time. Null until the user scrolls past the
   * pages that have loaded.
   */
  private readonly nextPageTime = computed(() => {
    const list = this.list();
    const oldestLoadedTime = this.oldestLoadedTime();
    if (!list || list.tab !== this.tab()) return null;
    if (!oldestLoadedTime || !this.isSortedByTime()) return null;
    const lastRenderedRow = list.interactions[(this.renderedRange()?.end ?? 0) - 1];
    const lastRenderedTime = lastRenderedRow?.lastRequestTime;
    return lastRenderedTime && lastRenderedTime < oldestLoadedTime ? oldestLoadedTime : null;
  });

  /** Emits the index of a row that should be scrolled into view. */
  private readonly scrollRequests = new Subject<number>();

  constructor() {
    this.scrollToRequestedRows();
    effect(() => {
      const time = this.nextPageTime();
      if (time && !this.hasFailed()) untracked(() => this.loadBefore(time));
    });
    this.interactionsQuery.selectedTab$.pipe(takeUntilDestroyed()).subscribe(() => {
      this.viewport()?.scrollToIndex(0);
      this.transfer.closeZone();
    });
    toObservable(this.opening.idInView)
      .pipe(
        switchMap((id) =>
          id === null
            ? EMPTY
            : this.interactionsQuery.tabInteractions$.pipe(
                map(({ interactions }) => findIndex(interactions, id)),
                filter((index) => index >= 0),
                distinctUntilChanged(),
              ),
        ),
        takeUntilDestroyed(),
      )
      .subscribe((index) => this.scrollRequests.next(index));
  }

  /** Reuses a row when its interaction changes, because the row loads the new data itself. */
  protected readonly trackInteraction = (_: number, { id }: Interaction): string => id;

  protected addClient(): void {
    const { value: screen } = this.analyticsScreen;
    this.analyticsService.sendEvent('Add_New_Contact', screen, { Tab: 'Clients' });
    void this.opening.beginClient();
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

  /**
   * Loads the next page when the user has scrolled to the end of the list. Only tabs that are
   * sorted by time have pages.
   */
  protected loadNextPage(): void {
    const oldestLoadedTime = this.oldestLoadedTime();
    // Use the scroll offset, because the range of rendered rows is outdated right after a jump to
    // the end of the list.
    const isScrolled = !!this.viewport()?.measureScrollOffset();
    if (this.isSortedByTime() && oldestLoadedTime && isScrolled) this.loadBefore(oldestLoadedTime);
  }

  private loadBefore(time: Date): void {
    const tab = this.tab();
    void this.interactionsService.load({ tab, earliest: time, disableLoading: true });
  }

  private scrollToRequestedRows(): void {
    const renderedViewport$ = toObservable(this.viewport).pipe(
      filterDefined(),
      switchMap(waitForFirstRows),
      take(1),
    );
    this.scrollRequests
      .pipe(
        switchMap((index) => renderedViewport$.pipe(map((viewport) => ({ viewport, index })))),
        takeUntilDestroyed(),
      )
      .subscribe(({ viewport, index }) =>
        afterNextRender(() => scrollIntoView(viewport, index), { injector: this.injector }),
      );
  }
}

/**
 * Emits the viewport as soon as it has rendered its first rows, because it can't scroll until then.
 */
function waitForFirstRows(
  viewport: CdkVirtualScrollViewport,
): Observable<CdkVirtualScrollViewport> {
  if (viewport.getRenderedRange().end > 0) return of(viewport);
  return viewport.renderedRangeStream.pipe(map(() => viewport));
}

/**
 * Scrolls only if the row isn't fully visible, and only as far as necessary. Otherwise, the newest
 * rows at the top would often be out of sight.
 */
function scrollIntoView(viewport: CdkVirtualScrollViewport, index: number): void {
  const { top, bottom } = viewport.elementRef.nativeElement.getBoundingClientRect();
  // In a low window, the end of the list is below the edge of the window.
  const visibleHeight = Math.min(bottom, document.documentElement.clientHeight) - top;
  const offset = viewport.measureScrollOffset();
  const rowTop = index * ROW_HEIGHT;
  const offsetWithRowAtBottom = rowTop - Math.max(0, visibleHeight - ROW_HEIGHT);
  if (offset > rowTop) viewport.scrollToOffset(rowTop);
  else if (offset < offsetWithRowAtBottom) viewport.scrollToOffset(offsetWithRowAtBottom);
}

const findIndex = (interactions: readonly Interaction[], id: string): number =>
  interactions.findIndex((interaction) => interaction.id === id);
