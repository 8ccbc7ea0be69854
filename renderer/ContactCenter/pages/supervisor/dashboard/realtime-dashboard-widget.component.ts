import { SlicePipe } from '@angular/common';
import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { rendererEnvironment } from '@core/environment/environment';
import { LocationService } from '@core/platform/location.service';
import { RealtimeConsistencyChecker } from '@data/live-calls/realtime-consistency-checker';
import { RealtimeInteractionsQuery } from '@data/live-calls/realtime-interactions.query';
import { RealtimeInteractionsService } from '@data/live-calls/realtime-interactions.service';
import { EmptyResultsComponent } from '@ui-kit/empty-results/empty-results.component';
import { HeaderNotificationItemComponent } from '@ui-kit/header-notification/header-notification-item.component';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { DateTime } from 'luxon';
import { switchMap } from 'rxjs';
import type { SuperviseRequest } from '../call-row/live-call-row.model';
import { RealtimeCallItemComponent } from '../call-row/realtime-call-item.component';
import type { DashboardMode, DashboardViewMode } from '../dashboard-mode.model';
import { CallsEmptyComponent } from './calls-empty.component';
import { CampaignsCallsEmptyComponent } from './campaigns-calls-empty.component';
import { followLongList } from './follow-long-list';
import { RealtimeDashboardTabsComponent } from './realtime-dashboard-tabs.component';

const { updateDelayMs } = rendererEnvironment.hugeTenant;
/** A row and the gap below it, in px. */
const rowHeight = 72;

/** The company's live calls and agents, as the supervisor watches them. */
@Component({
  selector: 'app-realtime-dashboard-widget',
  imports: [
    CallsEmptyComponent,
    CampaignsCallsEmptyComponent,
    EmptyResultsComponent,
    HeaderNotificationItemComponent,
    RealtimeCallItemComponent,
    RealtimeDashboardTabsComponent,
    RowWindowDirective,
    ScrollableContainerComponent,
    SlicePipe,
  ],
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

  private readonly locationService = inject(LocationService);
  private readonly realtimeInteractionsQuery = inject(RealtimeInteractionsQuery);

  protected readonly calls = toSignal(
    toObservable(this.activeMode).pipe(
      switchMap((mode) => {
        const { campaignCalls$, regularCalls$ } = this.realtimeInteractionsQuery;
        return mode === 'outcamp' ? campaignCalls$ : regularCalls$;
      }),
      followLongList(updateDelayMs),
    ),
  );
  private readonly campaignCalls = toSignal(this.realtimeInteractionsQuery.campaignCalls$);
  protected readonly noCampaignCalls = computed(() => !this.campaignCalls()?.length);
  protected readonly rowHeights = computed(() => this.calls()?.map(() => rowHeight) ?? []);

  private readonly isQueryLoading = toSignal(this.realtimeInteractionsQuery.selectLoading());
  private readonly liveCalls = this.realtimeInteractionsQuery.selectSignal((calls) =>
    calls.getValue(),
  );
  /** Until a first snapshot has come, nobody knows whether there are calls. */
  protected readonly isLoading = computed(
    () =>
      this.isQueryLoading() !== false || !this.liveCalls().lastUpdateBySnapshot || !this.calls(),
  );
  protected readonly activeId = computed(() => this.liveCalls().active);
  protected readonly activeCommand = computed(() => this.liveCalls().command);
  protected readonly userGuid = toSignal(inject(ConfigStateQuery).$userGuid, { initialValue: '' });

  private readonly lastUpdateDate = toSignal(this.realtimeInteractionsQuery.lastUpdate$);
  protected readonly lastUpdate = computed(() => {
    const date = this.lastUpdateDate();
    return date ? DateTime.fromJSDate(date).toLocaleString(DateTime.TIME_SIMPLE) : '';
  });
  protected readonly showCallsError = computed(
    () =>
      this.activeMode() !== 'statuses' &&
      this.liveCalls().customError?.errorType === 'realtime_failed',
  );

  constructor() {
    inject(RealtimeConsistencyChecker).init();
    const realtimeInteractionsService = inject(RealtimeInteractionsService);
    realtimeInteractionsService.initPeriodicSync();
    inject(DestroyRef).onDestroy(() => realtimeInteractionsService.exitPeriodicSync());
  }

  protected reload(): void {
    this.locationService.reload();
  }
}
