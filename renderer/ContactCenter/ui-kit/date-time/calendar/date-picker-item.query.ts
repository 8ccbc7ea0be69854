/*
 * Derives the values that a calendar shows from the state in its store. The state is read once
 * into a signal, and the computed signals build on it, so an update to the store reaches the
 * month, the grid of days and the limits without further calls. Picked dates also leave as an
 * observable, which skips dates that were set from outside.
 */
import { computed, inject, Service, type Signal } from '@angular/core';
import { StoreQuery } from '@core/store/store-query';
import { DateTime } from 'luxon';
import { filter, map } from 'rxjs';
import { type DateText, toMonth } from '../days.model';
import { getMonthDays } from './date-picker-item.model';
import { DatePickerItemStore, type DatePickerItemState } from './date-picker-item.store';

@Service({ autoProvided: false })
export class DatePickerItemQuery extends StoreQuery<DatePickerItemState> {
  readonly state: Signal<DatePickerItemState> = this.selectSignal((query) => query.getValue());
  readonly selectedDates = computed(() => this.state().selectedDates.value);
  readonly isDisabled = computed(() => this.state().synchronizer.isControlDisabled);

  /**
   * The getter builds a new object on each change of the state, so the custom comparison is what
   * keeps readers from being notified while year and month are the same.
   */
  readonly month = computed(
    () => {
      const { year, month } = this.state();
      return { year, month };
    },
    { equal: (left, right) => left.year === right.year && left.month === right.month },
  );
  readonly days = computed(() => getMonthDays(this.month(), this.state().firstWeekDay));

  /** The first month that can be selected, for example "2026-03". */
  readonly minMonth = computed(() => {
    // Both limits apply, so the later month wins. Strings like "2026-03" sort by time: with a
    // `minDate` in "2026-03" and a synchronizer limit of "2026-05", the result is "2026-05".
    // Without limits it is undefined.
    const { minDate, synchronizer } = this.state();
    const lowerLimits = [minDate && toMonth(minDate), synchronizer.minSelectableMonth];
    return lowerLimits
      .filter((month) => !!month)
      .sort()
      .at(-1);
  });
  /**
   * Here the earlier month wins, because it is the stricter upper limit.
   */
  readonly maxMonth = computed(() => {
    const { maxDate, synchronizer } = this.state();
    const upperLimits = [maxDate && toMonth(maxDate), synchronizer.maxSelectableMonth];
    return upperLimits
      .filter((month) => !!month)
      .sort()
      .at(0);
  });

  /** Emits the dates that the user picks in this calendar, and null before the first selection. */
  readonly internalDates$ = this.select('selectedDates').pipe(
    filter(({ isExternal }) => !isExternal),
    map(({ value }) => value),
  );

  /**
   * As a signal of its own, this shields `now` from other state changes. The clock is read again
   * only if the time zone changes.
   */
  private readonly timezone = computed(() => this.state().timezone);
  /** The time when the calendar was opened, in the calendar's time zone. */
  readonly now = computed((): DateText => DateTime.now().setZone(this.timezone()).toISO() ?? '');

  constructor() {
    super(inject(DatePickerItemStore));
  }
}
