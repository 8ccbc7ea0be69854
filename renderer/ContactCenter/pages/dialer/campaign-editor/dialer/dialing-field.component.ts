import { Component, computed, input, linkedSignal, output } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { limit } from '@core/utils/number-utils.model';
import {
  periodToSeconds,
  type PeriodUnitValue,
  secondsPeriod,
  secondsToPeriod,
} from '@core/utils/period.model';
import { PeriodUnitInputComponent } from '@ui-kit/date-time/period/period-unit-input.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { DialingField } from './dialing-fields.model';

let lastId = 0;

@Component({
  selector: 'app-dialing-field',
  imports: [FormsModule, PeriodUnitInputComponent, TooltipDirective],
  templateUrl: './dialing-field.component.html',
  styleUrl: './dialing-field.component.scss',
  host: { '[class.locked]': 'isLocked()' },
})
export class DialingFieldComponent {
  readonly field = input.required<DialingField>();
  readonly value = input.required<number>();
  /** The reason why the field can't be changed, or null if it can be. */
  readonly lock = input<string | null>(null);
  readonly valueChange = output<number>();

  /**
   * The last emitted number, which must not be emitted again. `value` can't be used for this check,
   * because it is only updated at the next render.
   */
  private readonly latestNumber = linkedSignal(() => this.value());
  protected readonly labelId = `dialing-field-${++lastId}`;
  protected readonly isLocked = computed(() => this.lock() !== null);
  protected readonly period = computed(() => {
    const field = this.field();
    const hasUnits = field.kind === 'period' && field.maxUnit !== 'seconds';
    return hasUnits ? secondsToPeriod(this.value()) : secondsPeriod(this.value());
  });

  protected emitPeriod(period: PeriodUnitValue): void {
    this.reportNumber(periodToSeconds(period));
  }

  /**
   * Limits the entered number to the allowed range. Updates the field directly, because Angular
   * only does so if `value` changes.
   */
  protected emitAllowedNumber(
    input: HTMLInputElement,
    { min, max }: { min: number; max: number },
  ): void {
    const enteredNumber = Number.isNaN(input.valueAsNumber) ? 0 : input.valueAsNumber;
    const allowedNumber = limit(Math.round(enteredNumber), { min, max });
    input.value = String(allowedNumber);
    this.reportNumber(allowedNumber);
  }

  private reportNumber(number: number): void {
    if (number === this.latestNumber()) return;
    this.latestNumber.set(number);
    this.valueChange.emit(number);
  }
}
