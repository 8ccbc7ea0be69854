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
 * Emits the time since or until a date every second. A number means seconds from now. With an
 * observable, the timer restarts for each new date. All other values are emitted unchanged.
 */
@Pipe({ name: 'timer' })
export class TimerPipe implements PipeTransform {
  private readonly pageLocale = inject(LOCALE_ID);
  private readonly destroyRef = inject(DestroyRef);

  transform(
    value: Date | number | string | null | undefined | Observable<unknown>,
    format = 'mediumDate',
    timeZone = 'UTC', // A duration has no time zone
    locale = this.pageLocale,
  ): Observable<unknown> {
    const formatDistance = (date: Date) => {
      const distanceMs = Math.abs(Date.now() - date.getTime());
      return formatDate(distanceMs, format, locale, timeZone);
    };
    const startTimer = (date: Date) =>
      intervalCounter(1000).pipe(
        map(() => formatDistance(date)),
        takeUntilDestroyed(this.destroyRef),
      );
    if (isObservable(value)) {
      return value.pipe(filter(isValidDate), distinctUntilChanged(), switchMap(startTimer));
    }
    if (isValidDate(value)) return startTimer(value);
    if (typeof value === 'number' && !Number.isNaN(value)) {
      const secondsFromNow = value;
      return startTimer(new Date(Date.now() + secondsFromNow * 1000));
    }
    return of(value);
  }
}
