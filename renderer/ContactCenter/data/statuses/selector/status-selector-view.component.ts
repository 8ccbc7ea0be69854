/*
 * Shows the active status on one of two trigger buttons and works out the menu choices, the lock
 * and the timer from its inputs. The active status is looked up by id in the list, and the choices
 * and the lock follow from it. The timer runs on a one-second interval that restarts when the
 * relevant time changes, and a separate signal remembers whether to hide it. The component stores
 * no status itself; a choice leaves through `selected`, and the parent must pass the new inputs
 * back.
 */
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { MatMenuTrigger } from '@angular/material/menu';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { elapsedSince } from '@core/utils/date-utils.model';
import { MS_IN_SECOND } from '@core/utils/time-units.model';
import { intervalCounter, switchMapDefined } from '@core/utils/stream-operators.model';
import { catchError, map, of } from 'rxjs';
import { allowsStatusChange, type InnerPresence, type MainStatus } from '../main-status.model';
import { DefaultTriggerComponent } from './default-trigger.component';
import { RowTriggerComponent } from './row-trigger.component';
import { findStatusChoices } from './status-choices.model';
import { StatusSelectorMenuComponent } from './status-selector-menu.component';

export type StatusSelectorVariant = 'default' | 'row';

/** A button that shows the active status and opens a menu for choosing another one. */
@Component({
  selector: 'app-status-selector-view',
  imports: [
    DefaultTriggerComponent,
    MatMenuTrigger,
    RowTriggerComponent,
    StatusSelectorMenuComponent,
  ],
  templateUrl: './status-selector-view.component.html',
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
  `,
  host: { '(click)': 'reportClick()' },
})
export class StatusSelectorViewComponent {
  readonly list = input.required<readonly MainStatus[]>();
  readonly activeId = input.required<string>();
  readonly activeInnerPresence = input<InnerPresence | null>();
  readonly variant = input<StatusSelectorVariant>('default');
  readonly readonly = input(false, { transform: booleanAttribute });
  /** The start time of the active status. */
  readonly time = input<string | null>();
  /**
   * The end time of the wrap-up. If it is set, a countdown replaces the time since the status
   * began.
   */
  readonly untilTime = input<string | null>();
  readonly selected = output<string>();

  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  /**
   * Undefined when the list lacks the active id. The choices are then empty and the selector is
   * not locked, so the parent should keep the active status in the list.
   */
  protected readonly active = computed(() => this.list().find(({ id }) => id === this.activeId()));
  protected readonly choices = computed(() => {
    const active = this.active();
    return active ? findStatusChoices(this.list(), active) : [];
  });
  protected readonly isLocked = computed(() => {
    const active = this.active();
    return !!active && !allowsStatusChange(active);
  });

  /** After the end of a wrap-up, no time is shown until the status changes. */
  private readonly isTimerHidden = linkedSignal({
    // All three inputs are read here, so a change to any of them runs the computation again with
    // the values from before.
    source: () => ({ id: this.activeId(), time: this.time(), untilTime: this.untilTime() }),
    // Once hidden, the timer stays hidden while the id is the same. Without this, clearing
    // `untilTime` would make the button jump from the countdown to the whole time since the
    // wrap-up began. For example, an end time of 10:01 that becomes null gives true, a new start
    // time keeps true, and a new id gives false.
    computation: (current, previous?: { source: TimedStatus; value: boolean }): boolean => {
      // On the first run there is no previous value, so this is true and the timer starts out
      // visible.
      const hasStatusChanged = previous?.source.id !== current.id;
      if (!previous || hasStatusChanged) return false;
      const { value: wasHidden, source: previousTimes } = previous;
      const hasWrapUpEnded = !!previousTimes.untilTime && !current.untilTime;
      const hasLostStartTime = !!previousTimes.time && !current.time;
      return wasHidden || hasWrapUpEnded || hasLostStartTime;
    },
  });
  /**
   * `untilTime` takes precedence over `time`. Errors are caught inside the inner stream, so a
   * failure ends only the current ticking, yields null and lets the next time start a new
   * interval. In the outer pipe, the same handler would end the timer for good.
   */
  private readonly seconds = toSignal(
    toObservable(computed(() => this.untilTime() ?? this.time())).pipe(
      switchMapDefined((time) =>
        intervalCounter(MS_IN_SECOND).pipe(
          map(() => elapsedSince(time)),
          catchError((error: unknown) => {
            console.error('[StatusSelectorViewComponent.seconds]:', error);
            return of(null);
          }),
        ),
      ),
    ),
  );
  /**
   * The time elapsed since a future moment is negative, so 40 seconds before the end `seconds` is
   * -40 and the countdown shows 40. A normal start time lies in the past and needs no change of
   * sign.
   */
  protected readonly timerInSec = computed(() => {
    const seconds = this.seconds();
    if (seconds == null || this.isTimerHidden()) return null;
    return this.untilTime() ? Math.abs(seconds) : seconds;
  });

  /**
   * Listens on the host, so one handler covers clicks that bubble up from either trigger variant.
   * It reports the click itself, whether or not a status is then chosen.
   */
  protected reportClick(): void {
    this.analyticsService.sendEvent('Nav_ChangeStatus', this.analyticsScreen.value, {
      Tab: 'Menu',
    });
  }
}
/**
 * Mirrors the object returned by `source` above. A field added there must be added here too before
 * the computation can compare it with its previous value.
 */
type TimedStatus = { id: string; time?: string | null; untilTime?: string | null };
