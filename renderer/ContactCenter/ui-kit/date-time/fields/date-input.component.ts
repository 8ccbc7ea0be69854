import { CdkTrapFocus } from '@angular/cdk/a11y';
import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { outputFromObservable, takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { MatTooltip } from '@angular/material/tooltip';
import { BaseValueAccessor } from '@core/forms/base-value-accessor';
import { IconCalendarComponent, IconCloseComponent } from '@ui-kit/icons/icons.component';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import { DateTime } from 'luxon';
import { delay, type Observable, Subject } from 'rxjs';
import { DatePickerItemComponent } from '../calendar/date-picker-item.component';
import type { DatePickerItemConfig } from '../calendar/date-picker-item.model';
import { type DateList, type DateText, readDayOfMonth, readMonth } from '../days.model';
import {
  composeDate,
  correctNumbers,
  type DateField,
  type DateNumbers,
  dateSegments,
  toFullYear,
} from './date-input.model';
import { SegmentsComponent } from './segments.component';

/**
 * A date field. The user types the date or picks it from a calendar. A typed date keeps the time of
 * day and the UTC offset of the previous value. A date from the calendar gets the current time.
 */
@Component({
  selector: 'app-date-input',
  imports: [
    CdkTrapFocus,
    DatePickerItemComponent,
    IconCalendarComponent,
    IconCloseComponent,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    MatTooltip,
    PopupBodyDirective,
    SegmentsComponent,
  ],
  templateUrl: './date-input.component.html',
  styleUrl: './date-input.component.scss',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: DateInputComponent, multi: true }],
})
export class DateInputComponent extends BaseValueAccessor<DateText> {
  readonly min = input<DateText | null>(null);
  readonly max = input<DateText | null>(null);
  /** The time zone of the calendar. Typed dates don't use this time zone. */
  readonly timezone = input<string>();
  /** Emit `true` to focus the month, and `false` to remove the focus from this field. */
  readonly focusControl = input<Observable<boolean>>();
  readonly showDatePickerButton = input(false, { transform: booleanAttribute });
  readonly showClearButton = input(false, { transform: booleanAttribute });

  private readonly finished = new Subject<void>();
  /**
   * Emits when the date is complete and the focus has left the year. The delay lets the browser
   * focus the next element first.
   */
  readonly inputFinished = outputFromObservable(this.finished.pipe(delay(0)));

  private readonly fields = viewChild.required(SegmentsComponent);
  private readonly menuTrigger = viewChild(MatMenuTrigger);

  protected readonly segments = dateSegments;
  protected readonly isDisabled = signal(false);
  protected readonly value = toSignal(this._value$, { requireSync: true });
  protected readonly datePickerItemConfig = computed<DatePickerItemConfig>(() => ({
    minDate: this.min(),
    maxDate: this.max(),
    valueCount: 1,
    timezone: this.timezone(),
  }));
  /** The date that the user has picked in the calendar but not applied yet. */
  protected readonly datePickerTemp = signal<DateList | null>(null);

  constructor() {
    super();
    afterNextRender(() => {
      this._value$
        .pipe(takeUntilDestroyed(this.destroyRef))
        .subscribe((value) => this.showDate(value));
    });
  }

  override writeValue(text: DateText | null | undefined): void {
    const date = text ? DateTime.fromISO(text, { setZone: true }) : null;
    if (date && !date.isValid) {
      throw new Error(`[DateInputComponent.WriteValue]: Date is invalid: ${date.invalidReason}`);
    }
    super.writeValue(date?.toISO() ?? null);
  }

  setDisabledState(isDisabled: boolean): void {
    this.isDisabled.set(isDisabled);
  }

  protected updateField(blurredField: string): void {
    const typedNumbers = this.readNumbers();
    this.fields().showNumbers(
      correctNumbers(blurredField as DateField, typedNumbers, this.value()),
    );
  }

  protected updateDate(blurredField: string): void {
    const bounds = { min: this.min(), max: this.max() };
    const date = composeDate(this.readNumbers(), this.value(), bounds);
    if (!date) return;
    this._setValue(date);
    if (blurredField === 'year') this.finished.next();
  }

  protected onClear(): void {
    this._setValue(null);
  }

  protected onApply(): void {
    const date = this.datePickerTemp()?.[0];
    if (date) this._setValue(date);
    this.menuTrigger()?.closeMenu();
  }

  private readNumbers(): DateNumbers {
    const fields = this.fields();
    return {
      month: fields.getNumber('month'),
      day: fields.getNumber('day'),
      year: toFullYear(fields.getNumber('year')),
    };
  }

  private showDate(date: DateText | null): void {
    const numbers = date
      ? { ...readMonth(date), day: readDayOfMonth(date) }
      : { month: null, day: null, year: null };
    this.fields().showNumbers(numbers);
  }
}
