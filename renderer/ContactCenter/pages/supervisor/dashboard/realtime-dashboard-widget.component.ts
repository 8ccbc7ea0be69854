/*
 * Joins the live calls, the selected tab and the filters into the view data of the supervisor
 * dashboard. Streams of calls, campaigns, users and workgroups become signals, and computed values
 * derive the rows, the loading and error states and the visibility of the filters from them. The
 * filter state is provided by this component, so the widget and its children share one instance
 * that ends with the widget. The active mode and the selected agent belong to the parent, and
 * changes are reported through outputs. Creating the widget starts a periodic sync of the calls,
 * and destroying it stops that sync.
 */
import { SlicePipe } from '@angular/common';
import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { rendererEnvironment } from '@core/environment/environment';
import { LocationService } from '@core/platform/location.service';
import { whenLoaded } from '@core/store/when-loaded';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { RealtimeConsistencyChecker } from '@data/live-calls/realtime-consistency-checker';
import { RealtimeInteractionsQuery } from '@data/live-calls/realtime-interactions.query';
import { RealtimeInteractionsService } from '@data/live-calls/realtime-interactions.service';
import { UsersGroupsQuery } from '@data/users-groups/users-groups.query';
import { UsersQuery } from '@data/users/users.query';
import { ArrowKeysDirective } from '@ui-kit/directives/arrow-keys.directive';
import { passFocusOn } from '@ui-kit/directives/pass-focus-on';
import { EmptyResultsComponent } from '@ui-kit/empty-results/empty-results.component';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { HeaderNotificationItemComponent } from '@ui-kit/header-notification/header-notification-item.component';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { DateTime } from 'luxon';
import { combineLatest, map } from 'rxjs';
import type { SuperviseRequest } from '../call-row/live-call-row.model';
import { RealtimeCallItemComponent } from '../call-row/realtime-call-item.component';
import {
  type DashboardMode,
  dashboardTabs,
  type DashboardViewMode,
  toTabIndex,
} from '../dashboard-mode.model';
import { filterCampaignCalls, getFilteredUserGuids } from '../filters/agents-filter.model';
import { RealtimeCallsUiStateQuery } from '../filters/realtime-calls-ui-state.query';
import { RealtimeCallsUiStateService } from '../filters/realtime-calls-ui-state.service';
import { RealtimeCallsUiStateStore } from '../filters/realtime-calls-ui-state.store';
import { RealtimeDashboardFilterComponent } from '../filters/realtime-dashboard-filter.component';
import { AgentStatusesWidgetComponent } from '../statuses/agent-statuses-widget.component';
import { CallsEmptyComponent } from './calls-empty.component';
import { CampaignsCallsEmptyComponent } from './campaigns-calls-empty.component';
import { throttleLongList } from './throttle-long-list';
import { RealtimeDashboardTabsComponent } from './realtime-dashboard-tabs.component';

/**
 * The tab bar reads the same setting, which keeps its counts and the lists here on the same
 * period.
 */
const { updateDelayMs } = rendererEnvironment.hugeTenant;
/** The height of a row in px, including the gap below it. */
const rowHeight = 72;

/** Dashboard with the company's live calls and the statuses of its agents. */
@Component({
  selector: 'app-realtime-dashboard-widget',
  imports: [
    AgentStatusesWidgetComponent,
    ArrowKeysDirective,
    CallsEmptyComponent,
    CampaignsCallsEmptyComponent,
    EmptyResultsComponent,
    HeaderNotificationItemComponent,
    LoadFailureComponent,
    RealtimeCallItemComponent,
    RealtimeDashboardFilterComponent,
    RealtimeDashboardTabsComponent,
    RowWindowDirective,
    ScrollableContainerComponent,
    SlicePipe,
  ],
  providers: [RealtimeCallsUiStateStore, RealtimeCallsUiStateQuery, RealtimeCallsUiStateService],
  templateUrl: './realtime-dashboard-widget.component.html',
  styleUrl: './realtime-dashboard-widget.component.scss',
  host: { '[class.collapsed]': `viewMode() === 'collapsed'` },
})
export class RealtimeDashboardWidgetComponent {
  readonly viewMode = input<DashboardViewMode>('full');
  readonly activeMode = input<DashboardMode>('default');
  /** The guid of the agent selected on the board. */
  readonly selectedUser = input<string | null>(null);
  readonly callAction$ = output<SuperviseRequest>();
  readonly modeChanged = output<DashboardMode>();
  readonly selectedUserChanged = output<string>();

  /**
   * An unknown mode falls back to the first tab, so a tab is found for every value.
   */
  protected readonly tab = computed(() => dashboardTabs[toTabIndex(this.activeMode())]);

  private readonly locationService = inject(LocationService);
  private readonly realtimeInteractionsQuery = inject(RealtimeInteractionsQuery);
  protected readonly realtimeInteractionsService = inject(RealtimeInteractionsService);

  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly realtimeCallsUiStateQuery = inject(RealtimeCallsUiStateQuery);
  private readonly usersGroupsQuery = inject(UsersGroupsQuery);
  private readonly usersQuery = inject(UsersQuery);

  private readonly regularCalls = toSignal(
    this.realtimeInteractionsQuery.regularCalls$.pipe(throttleLongList(updateDelayMs)),
  );
  /**
   * Filters before throttling, so the length of the filtered list decides whether updates are
   * slowed down. If 5 of 50 campaign calls match the selection, each change still comes through at
   * once.
   */
  private readonly filteredCampaignCalls = toSignal(
    combineLatest([
      this.realtimeInteractionsQuery.campaignCalls$,
      this.realtimeCallsUiStateQuery.selectedCampaigns$,
    ]).pipe(
      map(([calls, selected]) => filterCampaignCalls(calls, selected)),
      throttleLongList(updateDelayMs),
    ),
  );
  /**
   * The calls in the selected tab. The lists of both tabs stay subscribed, so that switching is
   * instant.
   */
  protected readonly calls = computed(() =>
    this.activeMode() === 'outcamp' ? this.filteredCampaignCalls() : this.regularCalls(),
  );
  /**
   * Uses the unfiltered list on purpose: when the selected campaigns leave no rows, the filters
   * must stay visible so that the selection can be undone.
   */
  private readonly campaignCalls = toSignal(this.realtimeInteractionsQuery.campaignCalls$);
  protected readonly hasCampaignCalls = computed(() => !!this.campaignCalls()?.length);
  /**
   * Gives one height for each call in the selected tab, so 3 calls result in [72, 72, 72]. The
   * array is empty while there is no list yet.
   */
  protected readonly rowHeights = computed(() => this.calls()?.map(() => rowHeight) ?? []);

  protected readonly isQueryLoading = toSignal(this.realtimeInteractionsQuery.selectLoading());
  private readonly liveCalls = this.realtimeInteractionsQuery.selectSignal((calls) =>
    calls.getValue(),
  );
  protected readonly hasFailed = this.realtimeInteractionsQuery.selectSignal((calls) =>
    calls.hasLoadFailed(),
  );
  /**
   * Anything but an explicit false counts as loading, including the undefined that isQueryLoading
   * has before its first value. Even after that, the list of the selected tab must have arrived.
   */
  protected readonly isLoading = computed(() => this.isQueryLoading() !== false || !this.calls());
  protected readonly activeId = computed(() => this.liveCalls().active);
  protected readonly activeCommand = computed(() => this.liveCalls().command);
  protected readonly userGuid = toSignal(inject(ConfigStateQuery).$userGuid, { initialValue: '' });

  private readonly lastUpdateDate = toSignal(this.realtimeInteractionsQuery.lastUpdate$);
  /**
   * Stays empty until there has been a first update, and shows the time without the date.
   */
  protected readonly lastUpdate = computed(() => {
    const date = this.lastUpdateDate();
    return date ? DateTime.fromJSDate(date).toLocaleString(DateTime.TIME_SIMPLE) : '';
  });
  /**
   * The statuses tab shows no calls, so a failure of the live calls isn't reported there.
   */
  protected readonly showCallsError = computed(
    () =>
      this.activeMode() !== 'statuses' &&
      this.liveCalls().customError?.errorType === 'realtime_failed',
  );

  /**
   * Undefined until the campaigns first arrive, which shouldShowFilters treats as no running
   * campaign.
   */
  private readonly hasRunningCampaign = toSignal(
    this.campaignsQuery.runningCampaigns$.pipe(map(({ length }) => length > 0)),
  );
  /**
   * The board of agents always has filters, and the default tab never does. The campaign tab has
   * them while a campaign is running or a campaign call exists, because calls may still be listed
   * when no campaign is running.
   */
  protected readonly shouldShowFilters = computed(() => {
    if (this.activeMode() === 'statuses') return true;
    const hasCampaigns = this.hasRunningCampaign() || this.hasCampaignCalls();
    return this.activeMode() === 'outcamp' && hasCampaigns;
  });

  /** The guids of the agents on the board. Undefined until the users and workgroups have loaded. */
  protected readonly usersFiltered = toSignal(
    combineLatest({
      users: this.usersQuery.selectAllExistingUsers(),
      runningCampaigns: this.campaignsQuery.runningCampaigns$,
      workgroups: whenLoaded(this.usersGroupsQuery, this.usersGroupsQuery.selectAll()),
      selectedCampaigns: this.realtimeCallsUiStateQuery.selectedCampaigns$,
      selectedEmployees: this.realtimeCallsUiStateQuery.selectedEmployees$,
      selectedWorkgroups: this.realtimeCallsUiStateQuery.selectedWorkgroups$,
    }).pipe(map(getFilteredUserGuids)),
  );
  /**
   * The total before filtering, against which the number of filtered agents can be compared. It is
   * undefined until the first list of users arrives.
   */
  protected readonly usersCount = toSignal(
    this.usersQuery.selectAllExistingUsers().pipe(map(({ length }) => length)),
  );

  constructor() {
    inject(RealtimeConsistencyChecker).init();
    this.realtimeInteractionsService.initPeriodicSync();
    // Ends the sync started above, so that it doesn't go on after the dashboard is closed. Keep
    // the two calls paired when changing either of them.
    inject(DestroyRef).onDestroy(() => this.realtimeInteractionsService.exitPeriodicSync());
  }

  protected reload(): void {
    this.locationService.reload();
  }

  /**
   * Moves focus to the panel when the focused row disappears. If the row of another call got focus
   * instead, the next key press could make the supervisor join that call.
   */
  protected moveFocusToPanel(event: FocusEvent): void {
    // Returning the panel itself, rather than an element inside it, is what keeps the focus off
    // the other rows.
    passFocusOn(event, (panel) => panel);
  }
}
