/*
 * Derives what the bar shows from the mode input and from the state of the Unanswered tab in
 * InteractionsQuery. The component doesn't change the mode itself: it emits modeChanged, and the
 * toggle follows once the parent passes the new mode back. Refreshing goes through
 * InteractionsService, either when the tab opens or when the user asks for it; only the second
 * case also emits refreshRequested.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { MatMenu, MatMenuItem, MatMenuTrigger } from '@angular/material/menu';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { MatTooltip } from '@angular/material/tooltip';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { MS_IN_SECOND } from '@core/utils/time-units.model';
import { type InteractionsTab, isRecentTab } from '@data/interactions/interactions-tab.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { InteractionsService } from '@data/interactions/interactions.service';
import {
  IconChevronDownComponent,
  IconInfoComponent,
  IconRefreshComponent,
} from '@ui-kit/icons/icons.component';
import { EMPTY, interval, map, of, switchMap, take, withLatestFrom } from 'rxjs';
import { FilterButtonComponent } from './filter-button.component';
import { getLastUpdateTimeString } from './last-update.model';

/** The bar above the list. Shows or hides internal calls, and updates the Unanswered tab. */
@Component({
  selector: 'app-contact-list-filter',
  imports: [
    FilterButtonComponent,
    IconChevronDownComponent,
    IconInfoComponent,
    IconRefreshComponent,
    MatMenu,
    MatMenuItem,
    MatMenuTrigger,
    MatSlideToggle,
    MatTooltip,
  ],
  templateUrl: './contact-list-filter.component.html',
  styleUrl: './contact-list-filter.component.scss',
})
export class ContactListFilterComponent {
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  readonly mode = input<InteractionsTab>('Unanswered');
  readonly modeChanged = output<InteractionsTab>();
  readonly refreshRequested = output();

  protected readonly isRecent = computed(() => isRecentTab(this.mode()));
  protected readonly isUnanswered = computed(() => this.mode() === 'Unanswered');
  protected readonly withInternal = computed(() => this.mode() === 'RecentWithInternal');

  /**
   * Starts as true, so the update time stays hidden until the stored mode turns out to be manual.
   */
  protected readonly isAutoRefresh = toSignal(
    this.interactionsQuery.unansweredTabUpdateMode$.pipe(map((mode) => mode === 'auto')),
    { initialValue: true },
  );
  protected readonly hasMissedUnreadEvents = toSignal(this.interactionsQuery.hasNewUnanswered$);
  /** When the Unanswered tab was last updated. The text appears a second after the tab opens. */
  protected readonly updateTimeString = toSignal(
    toObservable(computed(() => this.isUnanswered() && !this.isAutoRefresh())).pipe(
      switchMap((isShown) => {
        // Clears the text at once when the user leaves the tab or turns on automatic updates.
        // switchMap has already stopped the previous timer by then.
        if (!isShown) return of(undefined);
        // Builds the text anew on each tick from the latest known time. withLatestFrom drops ticks
        // until a time has been emitted, so the text can take longer than one second to appear.
        return interval(MS_IN_SECOND).pipe(
          withLatestFrom(this.interactionsQuery.unansweredLastTimeUpdate$),
          map(([, time]) => getLastUpdateTimeString(time)),
        );
      }),
    ),
  );

  /**
   * The limit of two emissions means that later changes of the loading state don't refresh the tab
   * again. Leaving the tab switches to EMPTY, which cancels a pending second refresh, and coming
   * back starts the count afresh.
   */
  constructor() {
    // Refresh the list when the Unanswered tab opens, and again when the first page has loaded.
    toObservable(this.isUnanswered)
      .pipe(
        switchMap((isShown) =>
          isShown ? this.interactionsQuery.selectLoading('Unanswered').pipe(take(2)) : EMPTY,
        ),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.interactionsService.refreshUnansweredTab());
  }

  protected internalCallsFilterChanged(isShown: boolean): void {
    this.modeChanged.emit(isShown ? 'RecentWithInternal' : 'Recent');
    this.analyticsService.sendEvent(
      isShown ? 'Show_Internal' : 'Hide_Internal',
      this.analyticsScreen.value,
    );
  }

  /**
   * Used for refreshes that the user causes. The output lets the parent react visibly, which the
   * refresh on opening the tab doesn't need.
   */
  protected refreshUnanswered(): void {
    this.interactionsService.refreshUnansweredTab();
    this.refreshRequested.emit();
  }

  /**
   * Switching to manual refreshes once, so the user starts from a current list. The mode is stored
   * before that refresh. Switching to automatic only stores the mode.
   */
  protected changeUpdateMode(isAuto: boolean): void {
    this.interactionsService.setTabUpdateMode('Unanswered', isAuto ? 'auto' : 'manual');
    if (!isAuto) this.refreshUnanswered();
  }
}
