/*
 * Writes changes to the calendar's store, which holds the settings, the visible month, the
 * selection and the synchronizer's state. Each method replaces only its own part of the state.
 */
import { inject, Service } from '@angular/core';
import type { CalendarMonth, DateList } from '../days.model';
import type { DatePickerItemConfig } from './date-picker-item.model';
import {
  DatePickerItemStore,
  type DatePickerItemSynchronizerState,
} from './date-picker-item.store';

@Service({ autoProvided: false })
export class DatePickerItemService {
  private readonly store = inject(DatePickerItemStore);

  /** Undefined settings keep their previous value. Null removes `minDate` or `maxDate`. */
  updateConfig(config: DatePickerItemConfig): void {
    this.store.update((state) => {
      const isTimezoneLoaded = !!config.timezone;
      // These defaults apply only to undefined, so null gets through and clears a limit. The `??`
      // fallbacks below treat null like undefined and keep the previous value.
      const { minDate = state.minDate, maxDate = state.maxDate } = config;
      return {
        firstWeekDay: config.firstWeekDay ?? state.firstWeekDay,
        month: config.month ?? state.month,
        year: config.year ?? state.year,
        valueCount: config.valueCount ?? state.valueCount,
        timezone: isTimezoneLoaded ? config.timezone : state.timezone,
        minDate,
        maxDate,
      };
    });
  }

  updateSelectedDates(value: DateList, isExternal: boolean): void {
    const current = this.store.getValue().selectedDates.value;
    // Equal dates leave the store untouched, including `isExternal`, so setting the same selection
    // again doesn't change who it is attributed to.
    if (JSON.stringify(value) === JSON.stringify(current)) return;
    this.store.update({ selectedDates: { value: [...value], isExternal } });
  }

  updatePeriod({ year, month }: CalendarMonth): void {
    this.store.update({ year, month });
  }

  updateSynchronizer(change: Partial<DatePickerItemSynchronizerState>): void {
    // Merges by hand, because `synchronizer` is a nested object and a partial change would
    // otherwise drop its other fields.
    this.store.update(({ synchronizer }) => ({ synchronizer: { ...synchronizer, ...change } }));
  }
}
