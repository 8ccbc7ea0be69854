import {
  afterNextRender,
  afterRenderEffect,
  Component,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { outputFromObservable, takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import { BaseValueAccessor } from '@core/forms/base-value-accessor';
import type { IsoText } from '@core/utils/iso-text.model';
import { delay, type Observable, Subject } from 'rxjs';
import { SegmentsComponent } from './segments.component';
import {
  type ClockTime,
  composeTime,
  correctTime,
  formatMinutes,
  type Meridiem,
  readTime,
  type TimeField,
  timeSegments,
  toClockTime,
  toMinutes,
} from './time-input.model';

/** A time field with AM and PM. Its value has the 24-hour format "14:05:00". */
@Component({
  selector: 'app-time-input',
  imports: [SegmentsComponent],
  template: `
    <div class="time-input" [class.input-disabled]="isDisabled()">
      <div class="time-input-side side-time">
        <app-segments
          separator=":"
          tooltipClass="time-input-tooltip"
          [segments]="segments"
          [disabled]="isDisabled()"
          [focusControl]="focusControl()"
          (fieldBlurred)="updateField($event)"
          (groupBlurred)="finish($event)"
        />
      </div>
      <div class="time-input-side side-meridiem">
        @for (half of meridiems; track half.name) {
          <button
            type="button"
            [class.button-active]="meridiem() === half.name"
            [attr.id-test]="half.testId"
            [attr.aria-pressed]="meridiem() === half.name"
            [disabled]="isDisabled()"
            (click)="updateMeridiemType(half.name)"
          >
            {{ half.name }}
          </button>
        }
      </div>
    </div>
  `,
  styleUrl: './time-input.component.scss',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: TimeInputComponent, multi: true }],
})
export class TimeInputComponent extends BaseValueAccessor<string> {
  /** For `min` and `max`, only the time of day matters, not the date. */
  readonly min = input<IsoText | null>();
  readonly max = input<IsoText | null>();
  /** Emit `true` to focus the hour, and `false` to remove the focus from this field. */
  readonly focusControl = input<Observable<boolean>>();

  private readonly finished = new Subject<'next'>();
  /**
   * Emits when the time is complete and the focus has left the minute. The delay lets the browser
   * focus the next element first.
   */
  readonly inputFinished = outputFromObservable(this.finished.pipe(delay(0)));

  private readonly fields = viewChild.required(SegmentsComponent);
  protected readonly segments = timeSegments;
  protected readonly meridiems = [
    { name: 'AM', testId: 'time-input-meridiem-am' },
    { name: 'PM', testId: 'time-input-meridiem-pm' },
  ] as const;
  protected readonly isDisabled = signal(false);
  protected readonly meridiem = signal<Meridiem | null>(null);
  private readonly value = toSignal(this._value$, { requireSync: true });

  constructor() {
    super();
    afterNextRender(() => {
      this._value$
        .pipe(takeUntilDestroyed(this.destroyRef))
        .subscribe((value) => this.showValue(value));
    });
    afterRenderEffect(() => {
      this.min();
      this.max();
      // The limits don't apply while the user is typing, because the time is corrected on blur.
      untracked(() => {
        if (!this.fields().focusedName()) this.applyLimits();
      });
    });
  }

  /** Shows the given time in the fields. Null leaves the fields unchanged. */
  override writeValue(text: string | null | undefined): void {
    const keepsShownTime = text == null;
    if (keepsShownTime) return;
    const time = readTime(text);
    if (!time.isValid) {
      throw new Error(`[TimeInputComponent.WriteValue]: Time is invalid: ${time.invalidReason}`);
    }
    super.writeValue(formatMinutes(toMinutes(time)));
  }

  setDisabledState(isDisabled: boolean): void {
    this.isDisabled.set(isDisabled);
  }

  protected updateField(blurredField: string): void {
    const typedNumber = this.fields().getNumber(blurredField);
    this.showTime(correctTime(blurredField as TimeField, typedNumber, this.value()));
  }

  protected finish(blurredField: string): void {
    const isComplete = this.updateTime();
    if (isComplete && blurredField === 'minute') this.finished.next('next');
  }

  protected updateMeridiemType(meridiem: Meridiem): void {
    this.meridiem.set(meridiem);
    this.updateTime();
  }

  /**
   * Limits the displayed time to `min` and `max`, and reports it to the form. Returns false if part
   * of the time is missing.
   */
  private updateTime(): boolean {
    const fields = this.fields();
    const typedTime = {
      hour: fields.getNumber('hour'),
      minute: fields.getNumber('minute'),
      meridiem: this.meridiem(),
    };
    const time = composeTime(typedTime, { min: this.min(), max: this.max() });
    if (time === null) return false;
    this._setValue(time);
    return true;
  }

  private showValue(value: string | null): void {
    if (value === null) return;
    const wasEmpty = this.meridiem() === null;
    this.showTime(toClockTime(value));
    if (wasEmpty) this.applyLimits();
  }

  private applyLimits(): void {
    this.updateTime();
  }

  private showTime({ meridiem, ...numbers }: Partial<ClockTime>): void {
    if (meridiem) this.meridiem.set(meridiem);
    this.fields().showNumbers(numbers);
  }
}
