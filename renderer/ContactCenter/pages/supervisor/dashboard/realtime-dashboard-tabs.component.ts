/*
 * Draws the tab bar of the dashboard, with live counts on the two call tabs and the current date
 * and time beside them. The parent owns the selected mode: it comes in through an input, is
 * converted to an index for the tab list, and a selected tab goes back out as a mode. The index
 * passed to the tab list changes only once the parent passes in the new mode.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { rendererEnvironment } from '@core/environment/environment';
import { RealtimeInteractionsQuery } from '@data/live-calls/realtime-interactions.query';
import { TabListComponent } from '@ui-kit/tabs/tab-list.component';
import { DateTime } from 'luxon';
import { map } from 'rxjs';
import {
  type DashboardMode,
  dashboardTabs,
  toDashboardMode,
  toTabIndex,
} from '../dashboard-mode.model';
import { SupervisorClock } from '../supervisor-clock';
import { SupervisorDashboardAnalytics } from '../supervisor-dashboard-analytics';
import { throttleLongList } from './throttle-long-list';
import { RealtimeDateTimeComponent } from './realtime-date-time.component';

const { updateDelayMs } = rendererEnvironment.hugeTenant;

@Component({
  selector: 'app-realtime-dashboard-tabs',
  imports: [RealtimeDateTimeComponent, TabListComponent],
  template: `
    <app-tab-list [tabs]="tabs()" [selected]="selected()" (tabSelected)="selectTab($event)">
      <app-realtime-date-time [inputDate$]="date$" />
    </app-tab-list>
  `,
  styles: `
    :host {
      display: block;
      container-type: inline-size;
    }
    // As the panel gets narrower, first hide the date and then the time to make room for the tabs.
    @container (max-width: 560px) {
      app-realtime-date-time {
        --date-display: none;
      }
    }
    @container (max-width: 470px) {
      app-realtime-date-time {
        display: none;
      }
    }
  `,
})
export class RealtimeDashboardTabsComponent {
  readonly mode = input.required<DashboardMode>();
  readonly modeChanged = output<DashboardMode>();

  private readonly analytics = inject(SupervisorDashboardAnalytics);
  private readonly realtimeInteractionsQuery = inject(RealtimeInteractionsQuery);

  /**
   * Counts after throttling, so with 20 or more calls the number changes at most once per period.
   * It is undefined until the first list arrives.
   */
  private readonly callsCount = toSignal(
    this.realtimeInteractionsQuery.regularCalls$.pipe(
      throttleLongList(updateDelayMs),
      map(({ length }) => length),
    ),
  );
  /**
   * Counts all campaign calls, whatever campaigns are selected in the filter, so the number can be
   * higher than that of the rows shown.
   */
  private readonly campaignCallsCount = toSignal(
    this.realtimeInteractionsQuery.campaignCalls$.pipe(
      throttleLongList(updateDelayMs),
      map(({ length }) => length),
    ),
  );
  protected readonly selected = computed(() => toTabIndex(this.mode()));
  protected readonly tabs = computed(() => {
    // Keyed by mode, so a tab added to dashboardTabs needs an entry here too. The board of agents
    // has no count.
    const counts = {
      default: this.callsCount(),
      outcamp: this.campaignCallsCount(),
      statuses: null,
    };
    return dashboardTabs.map((tab) => ({ ...tab, count: counts[tab.mode] }));
  });
  protected readonly date$ = toObservable(inject(SupervisorClock).now).pipe(
    map((now) => DateTime.fromMillis(now)),
  );

  protected selectTab(index: number): void {
    // An index without a tab becomes the default mode, so listeners and analytics get a valid mode
    // in any case.
    const mode = toDashboardMode(index);
    this.modeChanged.emit(mode);
    this.analytics.sendDashboardTabEvent(mode);
  }
}
