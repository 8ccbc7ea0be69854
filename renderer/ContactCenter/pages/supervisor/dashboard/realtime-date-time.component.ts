/*
 * Formats a stream of dates as a localized date and a short time, and renders nothing until the
 * first date arrives. If the parent passes another stream, switchMap drops the old one.
 */
import { Component, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { deepEqual } from '@core/utils/object-utils.model';
import { DateTime } from 'luxon';
import { map, type Observable, switchMap } from 'rxjs';

@Component({
  selector: 'app-realtime-date-time',
  template: `
    @if (texts(); as texts) {
      <span>{{ texts.date }}</span>
      <time>{{ texts.time }}</time>
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      gap: var(--space-s);
      color: var(--text-muted);
      font: var(--text-small);
      white-space: nowrap;
    }
    span {
      display: var(--date-display, inline);
    }
    time {
      padding: var(--space-xs) var(--space-s);
      border-radius: var(--radius-s);
      color: var(--text);
      background: var(--surface-sunken);
      font: var(--text-small-strong);
    }
  `,
})
export class RealtimeDateTimeComponent {
  readonly inputDate$ = input.required<Observable<DateTime>>();

  /**
   * Compares by content, because each date produces a new object. The texts contain no seconds, so
   * ticks within the same minute don't update the view.
   */
  protected readonly texts = toSignal(
    toObservable(this.inputDate$).pipe(
      switchMap((date$) => date$),
      map((date) => ({
        date: date.toLocaleString(DateTime.DATE_FULL),
        time: date.toLocaleString(DateTime.TIME_SIMPLE),
      })),
    ),
    { equal: deepEqual },
  );
}
