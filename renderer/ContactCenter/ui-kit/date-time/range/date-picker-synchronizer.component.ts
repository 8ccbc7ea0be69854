import {
  afterNextRender,
  Component,
  computed,
  contentChildren,
  effect,
  input,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import { BaseValueAccessor } from '@core/forms/base-value-accessor';
import { filterDefined } from '@core/utils/stream-operators.model';
import { merge, skipWhile } from 'rxjs';
import { DatePickerItemComponent } from '../calendar/date-picker-item.component';
import { addMonths, type DateList, type DateText, formatMonth, readMonth } from '../days.model';

/**
 * By default, the first calendar's `minDate` and the last calendar's `maxDate` limit all calendars.
 * To limit each calendar only by its own dates, set `minDate` and `maxDate` to null.
 */
export type DatePickerSynchronizerConfig = { minDate?: string | null; maxDate?: string | null };

/** Makes the calendars inside this element show consecutive months and share their selection. */
@Component({
  selector: 'app-date-picker-synchronizer',
  template: `<div class="date-picker"><ng-content /></div>`,
  styles: `
    .date-picker {
      display: flex;
      gap: 16px;
    }
  `,
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: DatePickerSynchronizerComponent, multi: true },
  ],
})
export class DatePickerSynchronizerComponent extends BaseValueAccessor<DateList> {
  readonly config = input<DatePickerSynchronizerConfig>({});

  private readonly calendars = contentChildren(DatePickerItemComponent);
  private readonly minDate = computed(() => {
    const { minDate = 'firstChild' } = this.config();
    return minDate === 'firstChild' ? this.calendars().at(0)?.stateQuery.state().minDate : null;
  });
  private readonly maxDate = computed(() => {
    const { maxDate = 'lastChild' } = this.config();
    return maxDate === 'lastChild' ? this.calendars().at(-1)?.stateQuery.state().maxDate : null;
  });

  constructor() {
    super();
    effect(() => this.configureCalendars());
    afterNextRender(() => {
      this.keepMonthsConsecutive();
      this.sharePickedDates();
      this.showFormValue();
    });
  }

  override writeValue(value: unknown): void {
    if (value != null) super.writeValue(Array.isArray(value) ? value : []);
  }

  private configureCalendars(): void {
    const calendars = this.calendars();
    const minDate = this.minDate();
    const maxDate = this.maxDate();
    const lastIndex = calendars.length - 1;
    const calendarWithMonthList = calendars.find((calendar) => calendar.changingPeriodData());
    for (const [index, calendar] of calendars.entries()) {
      calendar.linkedCalendars = calendars;
      calendar.stateService.updateSynchronizer({
        isLeftArrowShown: index === 0,
        isRightArrowShown: index === lastIndex,
        isControlDisabled: !!calendarWithMonthList && calendarWithMonthList !== calendar,
        // Each calendar leaves enough months for the calendars on its left and right.
        minSelectableMonth: shiftMonth(minDate, index),
        maxSelectableMonth: shiftMonth(maxDate, index - lastIndex),
      });
    }
  }

  /**
   * When the user changes the month of one calendar, the other calendars change too, so that the
   * months stay consecutive. Initially, the last calendar determines the months.
   */
  private keepMonthsConsecutive(): void {
    const calendars = this.calendars();
    const alignMonthsWith = (changedIndex: number) => {
      const changedMonth = calendars[changedIndex]?.stateQuery.month();
      if (!changedMonth) return;
      for (const [index, { stateService }] of calendars.entries()) {
        stateService.updatePeriod(addMonths(changedMonth, index - changedIndex));
      }
    };
    const lastIndex = calendars.length - 1;
    alignMonthsWith(lastIndex);
    for (const [index, { stateQuery }] of calendars.entries()) {
      const displayedMonth$ = stateQuery.select(formatMonth);
      displayedMonth$
        .pipe(takeUntilDestroyed(this.destroyRef))
        .subscribe(() => alignMonthsWith(index));
    }
  }

  private sharePickedDates(): void {
    const calendars = this.calendars();
    const datesPickedByUser$ = merge(
      ...calendars.map(({ stateQuery }) => stateQuery.internalDates$),
    ).pipe(filterDefined());
    datesPickedByUser$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((dates) => {
      // Update the calendars before `_setValue`, which changes the month of each calendar without a
      // selection. The user's next click would then hit the wrong day.
      const isExternal = true;
      for (const { stateService } of calendars) stateService.updateSelectedDates(dates, isExternal);
      this._setValue(dates);
    });
  }

  private showFormValue(): void {
    const calendars = this.calendars();
    const hasNoMonthToShow = (dates: DateList) => dates.length === 0;
    const selectedDates$ = this._value$.pipe(
      filterDefined(),
      // Skips empty lists at the beginning, because each calendar opens at the month of the first
      // dates that it receives.
      skipWhile(hasNoMonthToShow),
    );
    selectedDates$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((dates) => {
      for (const calendar of calendars) calendar.writeValue(dates);
    });
  }
}

/** Returns a month like "2026-03", or undefined if there is no date. */
const shiftMonth = (date: DateText | null | undefined, monthCount: number): string | undefined =>
  date ? formatMonth(addMonths(readMonth(date), monthCount)) : undefined;
