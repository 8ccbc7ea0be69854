/*
 * Shows a button for each month of the year given as input and emits the month that the user
 * clicks. The calendar's query supplies the visible month, the current time and the limits, from
 * which the state of each button is computed. The component doesn't write to the store, so the
 * parent has to act on the emitted month.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { monthShortNames, type Month } from '../months.model';
import { formatMonth, toMonth } from '../days.model';
import { DatePickerItemQuery } from './date-picker-item.query';

/**
 * `Object.entries` returns the keys as strings, so they are turned back into numbers.
 */
const monthLabels = Object.entries(monthShortNames).map(([month, label]) => ({
  month: Number(month) satisfies Month,
  label,
}));

@Component({
  selector: 'app-date-picker-months',
  template: `
    @for (item of months(); track item.month) {
      <button
        type="button"
        class="date-picker-months-item"
        [class.item-active]="item.isActive"
        [class.item-current]="item.isCurrent"
        [attr.id-test]="'date-picker-month-' + item.month + ',' + item.label"
        [attr.aria-pressed]="item.isActive"
        [disabled]="item.isDisabled"
        (click)="$event.stopPropagation(); selectMonth.emit(item.month)"
      >
        {{ item.label }}
      </button>
    }
  `,
  styleUrl: './date-picker-months.component.scss',
})
export class DatePickerMonthsComponent {
  readonly year = input.required<number>();
  readonly selectMonth = output<Month>();

  private readonly stateQuery = inject(DatePickerItemQuery);

  protected readonly months = computed(() => {
    const calendarMonth = formatMonth(this.stateQuery.month());
    const currentMonth = toMonth(this.stateQuery.now());
    const minMonth = this.stateQuery.minMonth();
    const maxMonth = this.stateQuery.maxMonth();
    return monthLabels.map(({ month, label }) => {
      // Includes the year from the input, which may differ from the calendar's year. The strings
      // compare in time order: with a `minMonth` of "2026-03", "2026-02" is disabled and "2026-03"
      // is not.
      const listedMonth = formatMonth({ year: this.year(), month });
      return {
        month,
        label,
        isActive: listedMonth === calendarMonth,
        isCurrent: listedMonth === currentMonth,
        isDisabled:
          (!!minMonth && listedMonth < minMonth) || (!!maxMonth && listedMonth > maxMonth),
      };
    });
  });
}
