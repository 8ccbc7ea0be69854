/*
 * Combines two sources into a row of figures: the live call lists, which give the counts and the
 * longest wait, and the stored statistics. Both become signals, then formatted strings, or null
 * while data is missing, and meet in figures(), which feeds the widgets. The longest wait also
 * depends on the clock, so it passes from a signal through a timer and back into a signal. The
 * constructor starts the consistency check and the periodic sync, and the sync ends with the
 * component.
 */
import { booleanAttribute, Component, computed, DestroyRef, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { compareDateStrings } from '@core/utils/date-utils.model';
import { RealtimeConsistencyChecker } from '@data/live-calls/realtime-consistency-checker';
import { RealtimeInteractionsQuery } from '@data/live-calls/realtime-interactions.query';
import { RealtimeInteractionsService } from '@data/live-calls/realtime-interactions.service';
import { SupervisorStatisticsQuery } from '@data/statistics/supervisor-statistics.query';
import { formatUserTime } from '@core/utils/date-format.model';
import { distinctUntilChanged, map, type Observable, of, switchMap, timer } from 'rxjs';
import { formatWait } from './statistics-format.model';
import { StatisticsServiceLevelComponent } from './statistics-service-level.component';
import { StatisticsWidgetComponent } from './statistics-widget.component';

/**
 * The wait is displayed in whole seconds. Two ticks per second keep the display at most about half
 * a second behind.
 */
const TICKER_INTERVAL_MS = 500;

/** Live statistics of the contact centre, for supervisors. */
@Component({
  selector: 'app-supervisor-statistics',
  imports: [StatisticsServiceLevelComponent, StatisticsWidgetComponent],
  template: `
    <div class="figures">
      @for (figure of figures(); track figure.label) {
        <app-statistics-widget
          [isFirst]="$first"
          [isRealtime]="figure.header === 'Real-time'"
          [header]="figure.header"
          [label]="figure.label"
          [value]="figure.value"
          [realtimeError]="hasRealtimeError()"
          [lastUpdatedAt]="lastUpdatedAt()"
        />
      }
    </div>
    <app-statistics-service-level />
  `,
  styleUrl: './supervisor-statistics.component.scss',
  host: { '[class.agent-view]': 'agentView()' },
})
export class SupervisorStatisticsComponent {
  /** Set this on the agent page, where the columns have different widths. */
  readonly agentView = input(false, { transform: booleanAttribute });

  private readonly realtimeInteractionsQuery = inject(RealtimeInteractionsQuery);
  /**
   * Counts as loading until the query reports otherwise, so the live figures start as
   * placeholders.
   */
  private readonly isLoading = toSignal(this.realtimeInteractionsQuery.selectLoading(), {
    initialValue: true,
  });
  /**
   * Without an initial value, this is undefined until the first emission, which toCount() treats
   * like loading.
   */
  private readonly online = toSignal(this.realtimeInteractionsQuery.connectedCallsWithoutInternal$);
  private readonly waiting = toSignal(this.realtimeInteractionsQuery.waitingCalls$);
  protected readonly hasRealtimeError = toSignal(this.realtimeInteractionsQuery.realtimeError$, {
    initialValue: false,
  });
  private readonly lastUpdate = toSignal(this.realtimeInteractionsQuery.lastUpdate$);
  /**
   * The time of the last update if realtime events are missing. Null during normal operation,
   * because each event would change the time and render the statistics again.
   */
  protected readonly lastUpdatedAt = computed(() =>
    this.hasRealtimeError() ? formatUserTime(this.lastUpdate()) : null,
  );

  private readonly onlineCalls = computed(() => this.toCount(this.online()));
  private readonly waitingCalls = computed(() => this.toCount(this.waiting()));
  /**
   * When the longest-waiting caller started waiting. Null while loading, and an empty string if
   * nobody is waiting.
   */
  private readonly earliestStart = computed(() => {
    const waiting = this.waiting();
    if (this.isLoading() || !waiting) return null;
    // map() creates a new array, so sort() doesn't reorder the list that belongs to the query.
    const starts = waiting.map((call) => call.clientWaitingStartTime).sort(compareDateStrings);
    return starts[0] ?? '';
  });
  /**
   * switchMap stops the timer of the previous start time, so only one is running. The computed
   * signal notifies only if the earliest start differs, so a later caller who joins or leaves
   * doesn't restart the timer. distinctUntilChanged drops ticks that give the same text.
   */
  private readonly longestWait = toSignal(
    toObservable(this.earliestStart).pipe(
      switchMap((start) => this.selectWait(start)),
      distinctUntilChanged(),
    ),
    { initialValue: null },
  );

  private readonly statistics = inject(SupervisorStatisticsQuery).selectSignal((statistics) =>
    statistics.getValue(),
  );
  /**
   * toFixed() returns a string without decimals, so zero missed calls appear as "0" and not as the
   * placeholder.
   */
  private readonly missedCalls = computed(() => {
    const { loading, missedCalls } = this.statistics();
    return loading || missedCalls === undefined ? null : missedCalls.toFixed();
  });
  /**
   * An average of 75.8 seconds is cut to 75 and becomes "01:15".
   */
  private readonly averageWait = computed(() => {
    const { loading, averageWaitingTime } = this.statistics();
    return loading || averageWaitingTime === undefined ? null : formatWait(averageWaitingTime);
  });

  /**
   * The labels must be unique, because the template tracks the widgets by them. This keeps the
   * widgets in place although each change of the longest wait builds a new array. The template
   * also compares the header with 'Real-time' to choose the realtime display, so both places must
   * change together.
   */
  protected readonly figures = computed(() => [
    { header: 'Real-time', label: 'Online calls', value: this.onlineCalls() },
    { header: 'Real-time', label: 'Waiting calls', value: this.waitingCalls() },
    { header: 'Real-time', label: 'Longest waiting time', value: this.longestWait() },
    { header: 'Last hour', label: 'Missed calls', value: this.missedCalls() },
    { header: 'Last hour', label: 'Average waiting time', value: this.averageWait() },
  ]);

  constructor() {
    inject(RealtimeConsistencyChecker).init();
    const realtimeInteractionsService = inject(RealtimeInteractionsService);
    realtimeInteractionsService.initPeriodicSync();
    // inject() works only during construction, so the service is kept in a variable for this
    // callback, which runs later.
    inject(DestroyRef).onDestroy(() => realtimeInteractionsService.exitPeriodicSync());
  }

  /**
   * An empty list gives "0", which the widget shows as a value, while null gives the placeholder.
   */
  private toCount(calls: readonly unknown[] | undefined): string | null {
    return this.isLoading() || !calls ? null : String(calls.length);
  }

  private selectWait(start: string | null): Observable<string | null> {
    if (start === null) return of(null);
    if (start === '') return of('--:--');
    // The first value comes without waiting for an interval. Each tick calculates the wait from
    // the start time instead of adding to a counter, so late ticks don't add up to an error.
    return timer(0, TICKER_INTERVAL_MS).pipe(
      map(() => formatWait(this.realtimeInteractionsQuery.getSecondsSince(start))),
    );
  }
}
