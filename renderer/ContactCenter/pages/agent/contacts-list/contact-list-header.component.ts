/*
 * Builds the tabs and the menu options as computed signals, from the mode input, the user's rights
 * and the state of interactions. A choice by the user leaves as an output, mostly with an
 * analytics event, and the parent does the actual work. The selected tab therefore moves only when
 * the parent passes a new mode. The rights are read once, when the component is created.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ContactAccessService } from '@data/access/contact-access.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { type InteractionsTab, isRecentTab } from '@data/interactions/interactions-tab.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import {
  IconAddUserComponent,
  IconBellComponent,
  IconCloudDownloadComponent,
  IconCloudUploadComponent,
  IconPencilComponent,
  IconSearchComponent,
} from '@ui-kit/icons/icons.component';
import type { OptionsMenuOption } from '@ui-kit/menus/options-menu.component';
import { TabListComponent } from '@ui-kit/tabs/tab-list.component';
import type { TabListTab } from '@ui-kit/tabs/tab-list.model';

/**
 * Narrows the id to a mode, so changeTab() can emit it without a cast.
 */
type HeaderTab = TabListTab & { id: InteractionsTab };

const createTab = (
  id: InteractionsTab,
  label: string,
  icons: TabListTab['icons'] = [],
): HeaderTab => ({ id, label, contentId: `${id}-list`, icons });

/** The tabs above the list, with a menu to search, add, import and export clients. */
@Component({
  selector: 'app-contact-list-header',
  imports: [TabListComponent],
  template: `
    <app-tab-list
      [tabs]="tabs()"
      [selected]="selectedIndex()"
      [options]="options()"
      (tabSelected)="changeTab($event)"
    />
  `,
  styles: `
    app-tab-list {
      --tab-list-x-padding: 0px;
      --tab-list-y-padding: var(--space-s);
      --tab-list-gap: 0px;
      --tab-gap: 2px;
      --tab-x-padding: 4px;
    }
  `,
})
export class ContactListHeaderComponent {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly interactionsQuery = inject(InteractionsQuery);
  /**
   * Holds a plain value rather than a signal, so a change of rights shows only after the component
   * is created again. The same goes for hasFullAccess.
   */
  private readonly mayViewTeam = inject(UserAccessControlService).mayViewUsers();
  private readonly hasFullAccess = inject(ContactAccessService).hasFullAccess();

  readonly mode = input.required<InteractionsTab>();
  readonly importDisabled = input(false, { transform: booleanAttribute });
  readonly importProgress = input(false, { transform: booleanAttribute });
  readonly exportDisabled = input(false, { transform: booleanAttribute });
  readonly exportProgress = input(false, { transform: booleanAttribute });
  readonly modeChanged = output<InteractionsTab>();
  readonly newContact = output();
  readonly importContact = output();
  readonly exportContacts = output();
  readonly searchModeChange = output();

  private readonly drawUnanswered = toSignal(this.interactionsQuery.hasNewUnanswered$);
  private readonly hasMessageDraft = toSignal(this.interactionsQuery.smsDraftExist$);
  /**
   * Combines the parent's own reason to block the import with an import that is already running.
   * Either one disables the menu option.
   */
  private readonly isImportDisabled = computed(
    () => this.importDisabled() || this.importProgress(),
  );

  /**
   * The order here sets the indexes that selectedIndex and changeTab() rely on. Both read this
   * same list, so a tab can be added or moved without changing them. Colleagues comes last and its
   * absence doesn't shift the others.
   */
  protected readonly tabs = computed((): HeaderTab[] => {
    const bell = {
      id: 'unanswered',
      icon: IconBellComponent,
      inputs: { type: 'filled' },
      variant: 'emphasized',
    } as const;
    const pencil = { id: 'message-draft', icon: IconPencilComponent, variant: 'bordered' } as const;
    // The pencil points to a draft elsewhere, so it is hidden while a recents tab is open.
    const drawPencil = this.hasMessageDraft() && !isRecentTab(this.mode());
    const tabs = [
      createTab('Unanswered', 'Unanswered', this.drawUnanswered() ? [bell] : []),
      createTab('Recent', 'My recents', drawPencil ? [pencil] : []),
      createTab('Clients', 'Clients'),
    ];
    return this.mayViewTeam ? [...tabs, createTab('Colleagues', 'Team')] : tabs;
  });
  /**
   * The modes with and without internal calls share one tab, so a recents mode is looked up as
   * 'Recent', which gives index 1. A mode without a tab, such as 'Colleagues' for a user who may
   * not view the team, gives -1.
   */
  protected readonly selectedIndex = computed(() => {
    const selected = isRecentTab(this.mode()) ? 'Recent' : this.mode();
    return this.tabs().findIndex(({ id }) => id === selected);
  });
  /**
   * Without full access to contacts, the menu contains only the search. The options call methods
   * and outputs when chosen, so building the list has no side effects.
   */
  protected readonly options = computed((): OptionsMenuOption[] => {
    const search: OptionsMenuOption = {
      label: 'Search',
      icon: IconSearchComponent,
      action: () => this.openSearch(),
      testId: 'contact-list-header__search',
    };
    if (!this.hasFullAccess) return [search];
    // Read once for both the disabled state and the tooltip, so the two agree. With importProgress
    // set, the option is disabled and the tooltip asks to complete the import; otherwise the
    // tooltip is null.
    const isImportDisabled = this.isImportDisabled();
    return [
      search,
      {
        label: 'Add client',
        icon: IconAddUserComponent,
        action: () => this.newContact.emit(),
        testId: 'contact-list-header__add-client',
      },
      {
        label: 'Import clients',
        icon: IconCloudUploadComponent,
        action: () => this.importClients(),
        disabled: isImportDisabled,
        tooltip: isImportDisabled ? 'Please complete current import' : null,
        testId: 'contact-list-header__import',
      },
      {
        label: 'Export clients',
        icon: IconCloudDownloadComponent,
        action: () => this.exportContacts.emit(),
        disabled: this.exportDisabled() || this.exportProgress(),
        testId: 'contact-list-header__export',
      },
    ];
  });

  protected changeTab(index: number): void {
    const tab = this.tabs()[index];
    // An index outside the list, such as -1, is ignored: nothing is emitted or logged.
    if (!tab) return;
    // Sends the id of the tab, so choosing the recents tab always asks for 'Recent', without
    // internal calls.
    this.modeChanged.emit(tab.id);
    this.analyticsService.sendEvent(`Tab_View_${tab.label}`, this.analyticsScreen.value, {
      Tab: tab.label,
    });
  }

  /**
   * Sends the event first, because the output runs the parent's handler synchronously and could
   * change the mode that the label comes from. The label is undefined if no tab matches the mode.
   */
  private openSearch(): void {
    this.analyticsService.sendEvent('Open_Search', this.analyticsScreen.value, {
      Tab: this.tabs()[this.selectedIndex()]?.label,
    });
    this.searchModeChange.emit();
  }

  /**
   * Reports 'Clients' whichever tab is open, because the menu is the same on each of them.
   */
  private importClients(): void {
    this.analyticsService.sendEvent('Import_Contacts', this.analyticsScreen.value, {
      Tab: 'Clients',
    });
    this.importContact.emit();
  }
}
