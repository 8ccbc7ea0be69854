import { formatDate } from '@angular/common';
import { DestroyRef, inject, LOCALE_ID, Pipe, type PipeTransform } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { intervalCounter } from '@core/utils/stream-operators.model';
import {
  distinctUntilChanged,
  filter,
  isObservable,
  map,
  type Observable,
  of,
  switchMap,
} from 'rxjs';

const isValidDate = (value: unknown): value is Date =>
  value instanceof Date && !Number.isNaN(value.getTime());

/**
 * Every second, emits the time until or since a date. The date can also be a number of seconds from
 * now, or an observable of dates. Other values are emitted unchanged.
 */
@Pipe({ name: 'timer' })
export class TimerPipe implements PipeTransform {
  private readonly pageLocale = inject(LOCALE_ID);
  private readonly destroyRef = inject(DestroyRef);

  transform(
    dateOrSecondsFromNow: Date | number | string | null | undefined | Observable<unknown>,
    format = 'mediumDate',
    timeZone = 'UTC', // A duration has no time zone
    locale = this.pageLocale,
  ): Observable<unknown> {
    const formatDuration = (durationMs: number) => {
      // `formatDate` can't format a duration, so 90 seconds are formatted as the time 00:01:30.
      const durationAfter1970 = new Date(durationMs);
      return formatDate(durationAfter1970, format, locale, timeZone);
    };
    const startTimer = (date: Date) =>
      intervalCounter(1000).pipe(
        map(() => formatDuration(Math.abs(Date.now() - date.getTime()))),
        takeUntilDestroyed(this.destroyRef),
      );
    if (isObservable(dateOrSecondsFromNow)) {
      const date$ = dateOrSecondsFromNow.pipe(filter(isValidDate), distinctUntilChanged());
      return date$.pipe(switchMap(startTimer));
    }
    if (isValidDate(dateOrSecondsFromNow)) return startTimer(dateOrSecondsFromNow);
    if (typeof dateOrSecondsFromNow === 'number' && !Number.isNaN(dateOrSecondsFromNow)) {
      return startTimer(new Date(Date.now() + dateOrSecondsFromNow * 1000));
    }
    return of(dateOrSecondsFromNow);
  }
}
