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

  /** Settings that are undefined keep their value. Null removes `minDate` or `maxDate`. */
  updateConfig({ firstWeekDay, timezone, minDate, maxDate, ...rest }: DatePickerItemConfig): void {
    this.store.update((state) => ({
      firstWeekDay: firstWeekDay ?? state.firstWeekDay,
      timezone: timezone || state.timezone,
      minDate: minDate === undefined ? state.minDate : minDate,
      maxDate: maxDate === undefined ? state.maxDate : maxDate,
      month: rest.month ?? state.month,
      year: rest.year ?? state.year,
      valueCount: rest.valueCount ?? state.valueCount,
    }));
  }

  updateSelectedDates(value: DateList, isExternal: boolean): void {
    const current = this.store.getValue().selectedDates.value;
    if (JSON.stringify(value) === JSON.stringify(current)) return;
    this.store.update({ selectedDates: { value: [...value], isExternal } });
  }

  updatePeriod({ year, month }: CalendarMonth): void {
    this.store.update({ year, month });
  }

  updateSynchronizer(change: Partial<DatePickerItemSynchronizerState>): void {
    this.store.update(({ synchronizer }) => ({ synchronizer: { ...synchronizer, ...change } }));
  }
}
