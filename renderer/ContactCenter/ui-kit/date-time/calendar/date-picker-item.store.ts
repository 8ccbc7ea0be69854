import { Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';
import { DateTime } from 'luxon';
import type { DateList, DateText } from '../days.model';
import type { Month } from '../months.model';
import { CalendarWeekDay } from './date-picker-item.model';

/** What a synchronizer sets in the calendars that it keeps together. */
export type DatePickerItemSynchronizerState = {
  isLeftArrowShown: boolean;
  isRightArrowShown: boolean;
  isControlDisabled: boolean;
  /** Such as "2026-03". */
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
  /** The list is null until there was one; `isExternal` tells what was written in from what was clicked. */
  selectedDates: { value: DateList | null; isExternal: boolean };
  timezone?: string;
  synchronizer: DatePickerItemSynchronizerState;
};

/** One for each calendar. */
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
