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
import { addMonths, type DateList, formatMonth, readMonth } from '../days.model';

/**
 * By default, the `minDate` of the first calendar ("firstChild") and the `maxDate` of the last one
 * ("lastChild") apply to all calendars. With any other value, each calendar uses its own limits.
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
    effect(() => this.updateControls());
    afterNextRender(() => {
      this.linkMonths();
      this.linkSelections();
    });
  }

  override writeValue(value: unknown): void {
    if (value != null) super.writeValue(Array.isArray(value) ? value : []);
  }

  private updateControls(): void {
    const [calendars, min, max] = [this.calendars(), this.minDate(), this.maxDate()];
    const last = calendars.length - 1;
    const opened = calendars.find((calendar) => calendar.changingPeriodData());
    for (const [index, calendar] of calendars.entries()) {
      calendar.neighbours = calendars;
      calendar.stateService.updateSynchronizer({
        isLeftArrowShown: index === 0,
        isRightArrowShown: index === last,
        isControlDisabled: !!opened && opened !== calendar,
        // Leaves enough selectable months for the calendars to the left and right.
        minSelectableMonth: min ? formatMonth(addMonths(readMonth(min), index)) : undefined,
        maxSelectableMonth: max ? formatMonth(addMonths(readMonth(max), index - last)) : undefined,
      });
    }
  }

  /**
   * When one calendar moves to another month, the remaining calendars follow, so that the months
   * stay consecutive. The initial months depend on the last calendar.
   */
  private linkMonths(): void {
    const calendars = this.calendars();
    const alignWith = (anchor: number) => {
      const month = calendars[anchor]?.stateQuery.month();
      for (const [index, { stateService }] of calendars.entries()) {
        if (month) stateService.updatePeriod(addMonths(month, index - anchor));
      }
    };
    alignWith(calendars.length - 1);
    for (const [index, { stateQuery }] of calendars.entries()) {
      stateQuery
        .select(formatMonth)
        .pipe(takeUntilDestroyed(this.destroyRef))
        .subscribe(() => alignWith(index));
    }
  }

  private linkSelections(): void {
    const calendars = this.calendars();
    merge(...calendars.map(({ stateQuery }) => stateQuery.internalDates$))
      .pipe(filterDefined(), takeUntilDestroyed(this.destroyRef))
      .subscribe((dates) => {
        // Updates the calendars before `writeValue` does. Otherwise they would show the month of the first
        // dates that they receive, and the days would move under the pointer.
        for (const { stateService } of calendars) stateService.updateSelectedDates(dates, true);
        this._setValue(dates);
      });
    this._value$
      .pipe(
        filterDefined(),
        // The calendars show the month of the first dates that they receive. An empty list before these
        // dates would prevent that.
        skipWhile((dates) => dates.length === 0),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((dates) => {
        for (const calendar of calendars) calendar.writeValue(dates);
      });
  }
}
