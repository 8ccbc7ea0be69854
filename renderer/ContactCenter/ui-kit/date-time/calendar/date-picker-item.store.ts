import { Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';
import { DateTime } from 'luxon';
import type { DateList, DateText } from '../days.model';
import type { Month } from '../months.model';
import { CalendarWeekDay } from './date-picker-item.model';

/** `app-date-picker-synchronizer` sets this state in each of its calendars. */
export type DatePickerItemSynchronizerState = {
  isLeftArrowShown: boolean;
  isRightArrowShown: boolean;
  isControlDisabled: boolean;
  /** The first month that the user can select, for example "2026-03". */
  minSelectableMonth?: string;
  maxSelectableMonth?: string;
};

export type DatePickerItemState = {
  firstWeekDay: CalendarWeekDay;
  minDate: DateText | null;
  maxDate: DateText | null;
  valueCount: 1 | 2;
  month: Month;
  year: number;
  /** `isExternal` is false if the user picked the dates in this calendar. */
  selectedDates: { value: DateList | null; isExternal: boolean };
  timezone?: string;
  synchronizer: DatePickerItemSynchronizerState;
};

/** Not provided in the root injector, because each calendar needs its own store. */
@Service({ autoProvided: false })
export class DatePickerItemStore extends BaseStore<DatePickerItemState> {
  constructor() {
    const { year, month } = DateTime.now();
    super(
      {
        firstWeekDay: CalendarWeekDay.Sunday,
        minDate: null,
        maxDate: null,
        valueCount: 1,
        month,
        year,
        selectedDates: { value: null, isExternal: false },
        synchronizer: { isLeftArrowShown: true, isRightArrowShown: true, isControlDisabled: false },
      },
      { name: 'date-picker-item-state' },
    );
  }
}
