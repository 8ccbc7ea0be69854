/*
 * Renders one day button and turns a click on it into a new selection. The cell combines its day
 * number with the month in the calendar's shared state, and derives from that date whether it is
 * disabled, marked or today. The dates that a click would select are computed in advance, so the
 * tooltip previews exactly what `selectDay` then passes to the service.
 */
import { Component, computed, type ElementRef, inject, input, viewChild } from '@angular/core';
import { isDefined } from '@core/utils/value-utils.model';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { formatDay, isDayAllowed, moveToDay, toDay } from '../days.model';
import { getDayPosition, getPotentialDates, getRangeTooltip } from './date-picker-item.model';
import { DatePickerItemQuery } from './date-picker-item.query';
import { DatePickerItemService } from './date-picker-item.service';

/** A cell in the calendar. It is empty if `day` is null. */
@Component({
  selector: 'app-date-picker-item-day',
  imports: [TooltipDirective],
  template: `
    <button
      #button
      type="button"
      class="date-picker-item"
      appTooltipTextType="html"
      [class.item-current]="isToday()"
      [class.item-active]="position()"
      [class.item-active-first]="position() === 'first'"
      [class.item-active-last]="position() === 'last'"
      [attr.id-test]="'date-picker-day-' + day()"
      [attr.aria-pressed]="!!position()"
      [attr.aria-current]="isToday() ? 'date' : null"
      [attr.aria-hidden]="day() === null"
      [tabindex]="isTabStop() ? 0 : -1"
      [disabled]="isDisabled()"
      [appTooltip]="tooltip()"
      (click)="$event.stopPropagation(); selectDay()"
    >
      {{ day() }}
    </button>
  `,
  styleUrl: './date-picker-item-day.component.scss',
})
export class DatePickerItemDayComponent {
  readonly day = input.required<number | null>();
  /** Only one day of a month is a tab stop. The arrow keys move the focus to the other days. */
  readonly isTabStop = input(false);

  private readonly stateQuery = inject(DatePickerItemQuery);
  private readonly stateService = inject(DatePickerItemService);
  private readonly button = viewChild.required<ElementRef<HTMLButtonElement>>('button');

  private readonly date = computed(() => {
    const day = this.day();
    return day === null ? null : formatDay(this.stateQuery.month(), day);
  });

  /**
   * The dates that a click on this day would select. A new date gets the time of the date that is
   * already selected, or else the current time.
   */
  private readonly potentialDates = computed(() => {
    const date = this.date();
    if (date === null) return null;
    const selectedDates = this.stateQuery.selectedDates();
    // The list can contain empty ends, so the first defined date supplies the time. If that is
    // March 10 at 08:15, a click on day 5 gives March 5 at 08:15.
    const dateWithTime = selectedDates?.find(isDefined) ?? this.stateQuery.now();
    return getPotentialDates(
      moveToDay(dateWithTime, date),
      selectedDates,
      this.stateQuery.state().valueCount,
    );
  });

  readonly isDisabled = computed(() => {
    const { minDate, maxDate } = this.stateQuery.state();
    const date = this.date();
    // The null check must come before `isDayAllowed`, which needs a real date.
    return this.stateQuery.isDisabled() || date === null || !isDayAllowed(date, minDate, maxDate);
  });
  protected readonly isToday = computed(() => this.date() === toDay(this.stateQuery.now()));
  /**
   * Only the ends of a range have a position, so the days between them do not count as pressed. A
   * day that is both ends gets `item-active`, but neither the first nor the last class.
   */
  protected readonly position = computed(() =>
    getDayPosition(this.date() ?? '', this.stateQuery.selectedDates()),
  );
  protected readonly tooltip = computed(() => {
    const potentialDates = this.potentialDates();
    return potentialDates && getRangeTooltip(potentialDates, this.stateQuery.selectedDates());
  });

  /**
   * The calendar calls this after rendering, because the required `button` query throws if it is
   * read before the view exists.
   */
  focus(): void {
    this.button().nativeElement.focus();
  }

  protected selectDay(): void {
    const dates = this.potentialDates();
    // Marks the dates as picked by the user. Dates that come from the form are passed with `true`
    // in the calendar's `writeValue`.
    const isExternal = false;
    if (dates) this.stateService.updateSelectedDates(dates, isExternal);
  }
}
