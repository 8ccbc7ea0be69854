/*
 * Provides the data and actions of the filter menus, and passes the chosen values on to the filter
 * state. Ticked campaigns are collected in a pending set and stored only when applied, and a
 * change of the stored selection resets that set. Selected employees and workgroups are checked
 * against the existing ones, so the menus don't get entries that are gone. Creating the component
 * also refreshes the campaigns.
 */
import { SlicePipe } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import { UserFilterComponent } from '@data/people/user-filter.component';
import { UsersGroupsQuery } from '@data/users-groups/users-groups.query';
import { WorkgroupsFilterComponent } from '@data/users-groups/workgroups-filter.component';
import { UsersQuery } from '@data/users/users.query';
import { ArrowKeysDirective } from '@ui-kit/directives/arrow-keys.directive';
import { DropdownFilterComponent } from '@ui-kit/filters/dropdown-filter.component';
import { PlainFilterItemComponent } from '@ui-kit/filters/plain-filter-item.component';
import { IconTalkingSpeakerComponent } from '@ui-kit/icons/icons.component';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import type { DashboardMode } from '../dashboard-mode.model';
import { SupervisorDashboardAnalytics } from '../supervisor-dashboard-analytics';
import { RealtimeCallsUiStateQuery } from './realtime-calls-ui-state.query';
import { RealtimeCallsUiStateService } from './realtime-calls-ui-state.service';

/** The height of an option with one line of text, in px. */
const optionHeight = 40;

/** Filters campaign calls by campaign, and agents by name, campaign or workgroup. */
@Component({
  selector: 'app-realtime-dashboard-filter',
  imports: [
    ArrowKeysDirective,
    DropdownFilterComponent,
    IconTalkingSpeakerComponent,
    PlainFilterItemComponent,
    RowWindowDirective,
    ScrollableContainerComponent,
    SlicePipe,
    UserFilterComponent,
    WorkgroupsFilterComponent,
  ],
  templateUrl: './realtime-dashboard-filter.component.html',
  styleUrl: './realtime-dashboard-filter.component.scss',
})
export class RealtimeDashboardFilterComponent {
  readonly mode = input.required<DashboardMode>();
  readonly loading = input(false, { transform: booleanAttribute });
  readonly usersFilteredCount = input<number | null>(0);
  readonly usersTotalCount = input<number | null>(0);

  protected readonly analytics = inject(SupervisorDashboardAnalytics);
  protected readonly uiState = inject(RealtimeCallsUiStateService);
  private readonly realtimeCallsUiStateQuery = inject(RealtimeCallsUiStateQuery);

  /** The options are rendered only while the menu is open. */
  protected readonly isCampaignMenuOpen = signal(false);
  protected readonly searchText = signal('');
  private readonly runningCampaigns = toSignal(inject(CampaignsQuery).runningCampaigns$, {
    initialValue: [],
  });
  /**
   * Finds the search text anywhere in the name and ignores case, so 'SAL' matches 'Summer sale'.
   */
  protected readonly campaigns = computed(() => {
    const searched = this.searchText().toLowerCase();
    return this.runningCampaigns().filter(({ name }) => name.toLowerCase().includes(searched));
  });
  /**
   * Has one entry for each campaign that matches the search, so the heights stay in line with the
   * options.
   */
  protected readonly optionHeights = computed(() => this.campaigns().map(() => optionHeight));
  /**
   * A new value also resets pendingCampaigns and drops ticks that weren't applied. This can happen
   * while the menu is open, for example when a selected campaign stops and its id is removed from
   * the stored selection.
   */
  private readonly selectedCampaigns = toSignal(this.realtimeCallsUiStateQuery.selectedCampaigns$, {
    initialValue: [],
  });
  /** The ticked campaigns, including changes that the user hasn't applied yet. */
  protected readonly pendingCampaigns = linkedSignal(
    (): ReadonlySet<string> => new Set(this.selectedCampaigns()),
  );

  private readonly employees = this.realtimeCallsUiStateQuery.selectSignal(
    (state) => state.getValue().SelectedEmployees,
  );
  /**
   * Leaves out missing users but keeps their guids in the store, unlike the ids of stopped
   * campaigns, which are removed there. If such a user exists again, the selection counts again.
   */
  protected readonly existingEmployees = inject(UsersQuery).selectSignal((users) => ({
    guids: this.employees().guids.filter((guid) => users.getExistingUser(guid)),
  }));
  private readonly workgroups = this.realtimeCallsUiStateQuery.selectSignal(
    (state) => state.getValue().SelectedWorkgroups,
  );
  protected readonly existingWorkgroups = inject(UsersGroupsQuery).selectSignal((groups) => {
    // Built once per run, so that checking a selected guid doesn't search through all workgroups.
    const existing = new Set(groups.getAll().map(({ guid }) => guid));
    return { guids: this.workgroups().guids.filter((guid) => existing.has(guid)) };
  });

  constructor() {
    // The component doesn't wait for the refresh, and shows whatever runningCampaigns$ emits in
    // the meantime.
    void inject(CampaignsService).refresh();
  }

  protected toggleCampaign(id: string): void {
    this.pendingCampaigns.update((pendingCampaigns) => {
      // Works on a copy, because a signal notifies its readers only when it gets a different
      // object. Changing the old set in place would leave the ticks in the view as they were.
      const changedCampaigns = new Set(pendingCampaigns);
      if (pendingCampaigns.has(id)) changedCampaigns.delete(id);
      else changedCampaigns.add(id);
      return changedCampaigns;
    });
  }

  protected applyCampaigns(): void {
    // Stores the whole pending set, including ticked campaigns that the current search hides.
    this.uiState.setActiveCampaigns([...this.pendingCampaigns()]);
  }

  protected clearCampaigns(): void {
    // The set has to be emptied first, because applyCampaigns stores what it finds there. Unlike a
    // single tick, clearing takes effect at once.
    this.pendingCampaigns.set(new Set());
    this.applyCampaigns();
  }
}
