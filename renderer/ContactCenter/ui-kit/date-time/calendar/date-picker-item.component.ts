/*
 * Connects a month calendar to Angular forms and handles its navigation by mouse and keyboard. The
 * component provides its own store, query and service, so each calendar has separate state that
 * its day cells share. Form values and settings go into that state through the service, and the
 * user's picks come back through `internalDates$` to the form and the `selected` output. The
 * displayed month is also part of the state, while the list of months keeps its year in
 * `changingPeriodData` until a month is chosen.
 */
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  type OnInit,
  output,
  signal,
  untracked,
  viewChild,
  viewChildren,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { MatTooltip } from '@angular/material/tooltip';
import { filterDefined } from '@core/utils/stream-operators.model';
import { isDefined } from '@core/utils/value-utils.model';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import {
  IconChevronDownComponent,
  IconChevronLeftComponent,
  IconChevronRightComponent,
  IconCloseComponent,
} from '@ui-kit/icons/icons.component';
import type { Observable } from 'rxjs';
import {
  addDays,
  addMonths,
  type CalendarMonth,
  type DateList,
  type DateText,
  formatDay,
  formatMonth,
  formatYear,
  isDayAllowed,
  readDayOfMonth,
  readMonth,
  toMonth,
} from '../days.model';
import { type Month, monthNames } from '../months.model';
import { DatePickerItemDayComponent } from './date-picker-item-day.component';
import {
  type DatePickerItemConfig,
  getSelectionBackgrounds,
  getTabStopDay,
  getWeekOrder,
  weekDayLabels,
} from './date-picker-item.model';
import { DatePickerItemQuery } from './date-picker-item.query';
import { DatePickerItemService } from './date-picker-item.service';
import { DatePickerItemStore } from './date-picker-item.store';
import { DatePickerMonthsComponent } from './date-picker-months.component';

/**
 * Up and down move by a week, which keeps the weekday. No distance is 0, so a falsy lookup means
 * that the key is not handled.
 */
const dayDistanceByKey: Partial<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -7,
  ArrowDown: 7,
};

/** Shows a month and lets the user select a date or a range. A range can span several months. */
@Component({
  selector: 'app-date-picker-item',
  imports: [
    DatePickerItemDayComponent,
    DatePickerMonthsComponent,
    IconChevronDownComponent,
    IconChevronLeftComponent,
    IconChevronRightComponent,
    IconCloseComponent,
    MatTooltip,
    TertiaryButtonComponent,
  ],
  templateUrl: './date-picker-item.component.html',
  styleUrl: './date-picker-item.component.scss',
  providers: [
    DatePickerItemStore,
    DatePickerItemQuery,
    DatePickerItemService,
    { provide: NG_VALUE_ACCESSOR, useExisting: DatePickerItemComponent, multi: true },
  ],
})
export class DatePickerItemComponent implements ControlValueAccessor, OnInit {
  /** Settings that are missing in a new `config` keep their previous value. */
  readonly config = input<DatePickerItemConfig>({});
  /** When this observable emits a date, the calendar shows the date's month. */
  readonly moveToDate = input<Observable<DateText>>();
  /** Emits all selected dates when the user changes the selection. */
  readonly selected = output<DateList>();

  /**
   * Public because linked calendars read each other's month in `moveFocus`.
   */
  readonly stateQuery = inject(DatePickerItemQuery);
  readonly stateService = inject(DatePickerItemService);
  /** The year above the list of months. Null while the calendar shows days. */
  readonly changingPeriodData = signal<{ year: number } | null>(null);

  /**
   * All calendars that show consecutive months, including this one. The arrow keys move between
   * these calendars.
   */
  linkedCalendars: readonly DatePickerItemComponent[] = [this];

  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);
  private readonly headerDate = viewChild.required<ElementRef<HTMLElement>>('headerDate');
  private readonly cells = viewChildren(DatePickerItemDayComponent);
  /**
   * Does nothing until a form registers its callback, so the calendar also works without a form
   * control.
   */
  private onChange = (_dates: DateList): void => {};
  private onTouched = (): void => {};

  protected readonly weekDays = computed(() =>
    getWeekOrder(this.stateQuery.state().firstWeekDay).map((weekDay) => weekDayLabels[weekDay]),
  );
  protected readonly monthName = computed(() => monthNames[this.stateQuery.month().month]);
  protected readonly effects = computed(() => {
    const { isDisabled, days, month, selectedDates, state } = this.stateQuery;
    return isDisabled()
      ? []
      : getSelectionBackgrounds(days(), month(), selectedDates(), state().valueCount);
  });

  /**
   * The day of the displayed month that has the focus. It is reset whenever the month changes, so
   * that a day such as 31 cannot remain the tab stop in a shorter month.
   */
  protected readonly focusedDay = linkedSignal<CalendarMonth, number | null>({
    source: this.stateQuery.month,
    computation: () => null,
  });
  protected readonly tabStop = computed(() => {
    const { month, selectedDates, state } = this.stateQuery;
    // The order matters: selected dates are preferred to today. The focused day, if there is one,
    // takes precedence over both.
    const preferredDates = [...(selectedDates() ?? []), this.stateQuery.now()];
    return this.focusedDay() ?? getTabStopDay(month(), state(), preferredDates);
  });

  protected readonly arrows = computed(() => {
    const { minDate, maxDate, synchronizer } = this.stateQuery.state();
    // No arrows are offered at all while the control is disabled.
    if (synchronizer.isControlDisabled) return [];
    const year = this.changingPeriodData()?.year;
    const isMonthListOpen = year !== undefined;
    const unit = isMonthListOpen ? 'year' : 'month';
    const shownPeriod = isMonthListOpen ? formatYear(year) : formatMonth(this.stateQuery.month());
    // Cuts a date to the precision of the shown period, so that both can be compared as text. This
    // works because dates begin with the year, then the month. If '2026-03' is shown and `minDate`
    // is '2026-03-05', both sides are '2026-03' and the back arrow is disabled. In the list of
    // months, only '2026' is compared.
    const toPeriod = (date: DateText) => date.slice(0, shownPeriod.length);
    // The synchronizer can hide an arrow only while days are shown. In the list of months both
    // arrows stay, since they change just this calendar's year.
    const arrows = [
      {
        step: -1,
        testId: 'date-picker-arrow-back',
        label: `Previous ${unit}`,
        isShown: isMonthListOpen || synchronizer.isLeftArrowShown,
        isDisabled: !!minDate && shownPeriod <= toPeriod(minDate),
      },
      {
        step: 1,
        testId: 'date-picker-arrow-next',
        label: `Next ${unit}`,
        isShown: isMonthListOpen || synchronizer.isRightArrowShown,
        isDisabled: !!maxDate && shownPeriod >= toPeriod(maxDate),
      },
    ];
    return arrows.filter(({ isShown }) => isShown);
  });

  constructor() {
    effect(() => {
      const config = this.config();
      // Only `config` may trigger this effect. Without `untracked`, signals that are read during
      // the update would become dependencies too, and later state changes could apply an old
      // config again.
      untracked(() => this.stateService.updateConfig(config));
    });
  }

  ngOnInit(): void {
    const datesPickedByUser$ = this.stateQuery.internalDates$.pipe(filterDefined());
    datesPickedByUser$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((dates) => {
      // The form is updated before `selected` emits, so a listener of that output already finds
      // the new form value.
      this.onChange(dates);
      this.onTouched();
      this.selected.emit(dates);
    });
    // Inputs have no value yet in the constructor, so the observable is read here. It is read only
    // once, so an observable that is bound later is not subscribed to.
    this.moveToDate()
      ?.pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((date) => this.showMonthOf(date));
  }

  private showMonthOf(date: DateText): void {
    this.stateService.updatePeriod(readMonth(date));
  }

  /**
   * Selects the dates. The first call also shows the month of the last date, but later calls keep
   * the displayed month. Null keeps the selection.
   */
  writeValue(value: unknown): void {
    const keepsSelection = value == null;
    if (keepsSelection) return;
    // A value that is not an array is treated as an empty list.
    const dates: DateList = Array.isArray(value) ? value : [];
    // Must be read before the update below, which replaces the null that marks a calendar without
    // any selection so far.
    const isFirstSelection = this.stateQuery.getValue().selectedDates.value === null;
    // Empty ends are skipped: `[start, null]` shows the month of the start, while a complete range
    // shows the month of its end.
    const lastDate = dates.findLast(isDefined);
    if (isFirstSelection && lastDate) this.showMonthOf(lastDate);
    const isExternal = true;
    this.stateService.updateSelectedDates(dates, isExternal);
  }

  registerOnChange(onChange: (dates: DateList) => void): void {
    this.onChange = onChange;
  }

  registerOnTouched(onTouched: () => void): void {
    this.onTouched = onTouched;
  }

  /** Switches between the list of days and the list of months. */
  protected changePeriod(): void {
    // Closing the list discards the year the user has turned to. When it opens again, it starts
    // from the year of the displayed month.
    this.changingPeriodData.update((data) =>
      data ? null : { year: this.stateQuery.month().year },
    );
  }

  protected selectMonth(year: number, month: Month): void {
    this.stateService.updatePeriod({ year, month });
    this.changingPeriodData.set(null);
    // The focused button disappears with the list of months, so the focus moves to the header.
    this.headerDate().nativeElement.focus();
  }

  /** Shows the next or previous month. In the list of months, shows the next or previous year. */
  protected turn(step: number): void {
    // Turning the year leaves the displayed month alone until `selectMonth` is called.
    const data = this.changingPeriodData();
    if (data) this.changingPeriodData.set({ year: data.year + step });
    else this.stateService.updatePeriod(addMonths(this.stateQuery.month(), step));
  }

  protected moveFocus(event: KeyboardEvent, focusedDay: number | null): void {
    const dayDistance = dayDistanceByKey[event.key];
    // Returns before `preventDefault`, so that keys such as Tab and Enter keep their normal
    // effect.
    if (focusedDay === null || !dayDistance) return;
    // Keeps the arrow keys from scrolling the page, even if the new date turns out not to be
    // allowed.
    event.preventDefault();
    // The result can lie in another month: the down arrow on March 30 leads to April 6.
    const newDate = addDays(formatDay(this.stateQuery.month(), focusedDay), dayDistance);
    const { minDate, maxDate } = this.stateQuery.state();
    if (!isDayAllowed(newDate, minDate, maxDate)) return;
    // Prefers a linked calendar that already shows the month of the new date. If there is none,
    // this calendar turns to that month itself.
    const calendarWithNewDate = this.linkedCalendars.find(
      ({ stateQuery }) => formatMonth(stateQuery.month()) === toMonth(newDate),
    );
    (calendarWithNewDate ?? this).focusDate(newDate);
  }

  private focusDate(date: string): void {
    this.showMonthOf(date);
    const dayOfMonth = readDayOfMonth(date);
    // The cells are looked up only when this callback runs, because before rendering they still
    // belong to the old month. The day number is enough to find the cell, since a calendar shows
    // one month and empty cells have null.
    const focusCell = () => {
      const cellOfDate = this.cells().find((cell) => cell.day() === dayOfMonth);
      cellOfDate?.focus();
    };
    // The injector is passed explicitly because a key press is handled outside an injection
    // context.
    afterNextRender(focusCell, { injector: this.injector });
  }
}
