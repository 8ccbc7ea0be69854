import {
  CdkFixedSizeVirtualScroll,
  CdkVirtualForOf,
  CdkVirtualScrollViewport,
} from '@angular/cdk/scrolling';
import { Component, computed, type ElementRef, inject, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { SEARCH_TERM_LIMITS, validateSearchTerm } from '@core/limits/search-term-limits.model';
import { partition } from '@core/utils/array-utils.model';
import { isSameList } from '@core/store/follow';
import { extensionsText } from '@core/utils/file-utils.model';
import { ContactAccessService } from '@data/access/contact-access.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { matchesConnectedNumbers } from '@data/interactions/interaction-rules.model';
import {
  compareInteractionsByTab,
  type InteractionsTab,
  isRecentTab,
} from '@data/interactions/interactions-tab.model';
import { InteractionsQuery, type TabInteractions } from '@data/interactions/interactions.query';
import { InteractionsService } from '@data/interactions/interactions.service';
import { EmptyResultsComponent } from '@ui-kit/empty-results/empty-results.component';
import {
  IconDownloadComponent,
  IconExternalLinkComponent,
  IconMessageComponent,
  IconPlusComponent,
  IconRefreshComponent,
} from '@ui-kit/icons/icons.component';
import type { OptionsMenuOption } from '@ui-kit/menus/options-menu.component';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { VScrollDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';
import { TabListComponent } from '@ui-kit/tabs/tab-list.component';
import type { TabListTab } from '@ui-kit/tabs/tab-list.model';
import {
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  map,
  type Observable,
  startWith,
  switchMap,
} from 'rxjs';
import { IconBellComponent } from '../icons/agent-icons.component';
import {
  CLIENTS_FILE_EXTENSIONS,
  ContactsTransferService,
} from '../contacts-transfer/contacts-transfer.service';
import { ContactsListItemComponent } from './contacts-list-item.component';
import { matchesSearch } from './contacts-search.model';

const MOST_FOUND = 200;
const SEARCH_PAUSE_MS = 300;

/** The interactions of the selected tab, or those that the user searches for. */
@Component({
  selector: 'app-contacts-list',
  imports: [
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollViewport,
    ContactsListItemComponent,
    EmptyResultsComponent,
    IconRefreshComponent,
    MatSlideToggle,
    ReactiveFormsModule,
    ScrollbarComponent,
    SearchInputComponent,
    TabListComponent,
    VScrollDirective,
  ],
  templateUrl: './contacts-list.component.html',
  styleUrl: './contacts-list.component.scss',
})
export class ContactsListComponent {
  protected readonly interactionsQuery = inject(InteractionsQuery);
  protected readonly interactionsService = inject(InteractionsService);
  private readonly userAccessControlService = inject(UserAccessControlService);
  private readonly contactAccessService = inject(ContactAccessService);
  private readonly contactsTransferService = inject(ContactsTransferService);
  private readonly fileInput = viewChild.required<ElementRef<HTMLInputElement>>('fileInput');
  protected readonly fileTypes = extensionsText(CLIENTS_FILE_EXTENSIONS);

  protected readonly search = new FormControl('', { nonNullable: true });
  private readonly searchText$ = this.search.valueChanges.pipe(
    debounceTime(SEARCH_PAUSE_MS),
    map((text) => text.trim()),
    startWith(''),
    distinctUntilChanged(),
  );
  private readonly searchText = toSignal(this.searchText$, { initialValue: '' });
  /** Empty as long as the tab is shown. */
  private readonly searchedText$ = this.searchText$.pipe(
    map((text) => (text.length < SEARCH_TERM_LIMITS.min ? '' : text)),
    distinctUntilChanged(),
  );
  protected readonly searchHint = computed(() =>
    this.searchText() ? validateSearchTerm(this.searchText()) : null,
  );

  protected readonly tab = toSignal(this.interactionsQuery.selectedTab$);
  protected readonly activeId = toSignal(this.interactionsQuery.selectActiveId());
  protected readonly isManual = toSignal(
    this.interactionsQuery.unansweredTabUpdateMode$.pipe(map((mode) => mode === 'manual')),
  );
  protected readonly hasNewUnanswered = toSignal(this.interactionsQuery.hasNewUnanswered$);
  private readonly hasUnfinishedMessage = toSignal(this.interactionsQuery.smsDraftExist$);
  /** The search goes through the clients, whatever the tab. */
  private readonly listedTab$ = combineLatest([
    this.searchedText$,
    this.interactionsQuery.selectedTab$,
  ]).pipe(map(([text, tab]) => (text ? 'Clients' : tab)));
  protected readonly listedTab = toSignal(this.listedTab$);
  protected readonly isLoading = toSignal(
    this.listedTab$.pipe(
      switchMap((tab) =>
        // Clients from the cache show before the new ones have come.
        tab === 'Clients'
          ? this.interactionsQuery.selectClientsLoaded().pipe(map((areLoaded) => !areLoaded))
          : this.interactionsQuery.selectLoading(tab),
      ),
    ),
  );
  protected readonly hasFailed = toSignal(
    this.listedTab$.pipe(switchMap((tab) => this.interactionsQuery.selectLoadFailed(tab))),
  );
  /** Undefined until they are known. */
  protected readonly ids = toSignal(
    this.searchedText$.pipe(
      switchMap((text) =>
        text ? this.search$(text) : this.interactionsQuery.tabInteractions$.pipe(map(listIds)),
      ),
      // The rows follow their entries by themselves.
      distinctUntilChanged(isSameList),
    ),
  );
  private readonly oldestLoaded = toSignal(this.interactionsQuery.lastLoadedTimestampSubject$);

  protected readonly tabs = computed((): TabListTab[] => {
    const toTab = (id: InteractionsTab, label: string): TabListTab => ({
      id,
      label,
      contentId: id,
    });
    const bell = { id: 'unanswered', icon: IconBellComponent, inputs: { type: 'filled' } };
    const message = { id: 'message-draft', icon: IconMessageComponent };
    const tabs: TabListTab[] = [
      { ...toTab('Unanswered', 'Unanswered'), icons: this.hasNewUnanswered() ? [bell] : [] },
      { ...toTab('Recent', 'My recents'), icons: this.hasUnfinishedMessage() ? [message] : [] },
      toTab('Clients', 'Clients'),
    ];
    if (this.userAccessControlService.mayViewUsers()) tabs.push(toTab('Colleagues', 'Team'));
    return tabs;
  });
  protected readonly selectedIndex = computed(() => {
    const tab = this.tab() === 'RecentWithInternal' ? 'Recent' : this.tab();
    return this.tabs().findIndex(({ id }) => id === tab);
  });
  protected readonly options = computed((): OptionsMenuOption[] => {
    const newMessage = {
      label: 'New message',
      icon: IconMessageComponent,
      action: () => {
        this.search.reset();
        void this.interactionsService.newMessage();
      },
    };
    if (!this.contactAccessService.hasFullAccess()) return [newMessage];
    return [
      newMessage,
      {
        label: 'Add client',
        icon: IconPlusComponent,
        action: () => {
          this.search.reset();
          void this.interactionsService.newContact();
        },
      },
      {
        label: 'Import clients',
        icon: IconExternalLinkComponent,
        action: () => this.fileInput().nativeElement.click(),
        disabled: this.contactsTransferService.isImporting(),
        tooltip: this.contactsTransferService.isImporting()
          ? 'Please complete current import'
          : null,
      },
      {
        label: 'Export clients',
        icon: IconDownloadComponent,
        action: () => void this.contactsTransferService.exportContacts(),
        disabled: this.contactsTransferService.isExporting(),
      },
    ];
  });

  protected importFile(input: HTMLInputElement): void {
    const [file] = input.files ?? [];
    if (file) void this.contactsTransferService.importContacts(file);
    input.value = ''; // or the same file could not be chosen again
  }

  protected selectTab(index: number): void {
    const tab = this.tabs()[index]?.id as InteractionsTab;
    this.search.reset();
    void this.interactionsService.setActiveTab(tab);
  }

  protected updateByHand(isManual: boolean): void {
    this.interactionsService.setTabUpdateMode('Unanswered', isManual ? 'manual' : 'auto');
    if (isManual) this.interactionsService.refreshUnansweredTab();
  }

  /** The tabs that are ordered by time load as far as the user scrolls. */
  protected loadOlder(): void {
    const tab = this.listedTab();
    const earliest = this.oldestLoaded();
    if (!tab || !earliest || !(isRecentTab(tab) || tab === 'Unanswered')) return;
    void this.interactionsService.load({ tab, earliest, disableLoading: true });
  }

  private search$(text: string): Observable<string[]> {
    const options = { filterBy: matchesSearch(text), sortBy: compareInteractionsByTab('Clients') };
    return this.interactionsQuery
      .selectView(options, SEARCH_PAUSE_MS)
      .pipe(map((found) => found.slice(0, MOST_FOUND).map(({ id }) => id)));
  }
}

/** Whoever is on the phone comes first among the recents. */
function listIds({ tab, interactions, numbers }: TabInteractions): string[] {
  const isConnected = isRecentTab(tab) ? matchesConnectedNumbers(numbers) : () => false;
  return partition(interactions, isConnected)
    .flat()
    .map(({ id }) => id);
}
