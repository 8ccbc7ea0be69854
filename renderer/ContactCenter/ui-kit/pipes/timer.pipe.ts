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
 * Emits the time since or until a date every second. A number means seconds from now. With a stream, the
 * timer starts again for each new date. All other values are emitted unchanged.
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
    const tick = (moment: Date) =>
      intervalCounter(1000).pipe(
        map(() => Math.abs(Date.now() - moment.getTime())),
        map((duration) => formatDate(duration, format, locale, timeZone)),
        takeUntilDestroyed(this.destroyRef),
      );
    if (isObservable(value)) {
      return value.pipe(filter(isValidDate), distinctUntilChanged(), switchMap(tick));
    }
    if (isValidDate(value)) return tick(value);
    if (typeof value === 'number' && !Number.isNaN(value)) {
      return tick(new Date(Date.now() + value * 1000));
    }
    return of(value);
  }
}
