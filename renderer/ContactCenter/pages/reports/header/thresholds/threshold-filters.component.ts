import { Component, computed, Directive, input, linkedSignal, output, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { limit } from '@core/utils/number-utils.model';
import { type PeriodUnitValue, secondsPeriod } from '@core/utils/period.model';
import { SECONDS_IN_HOUR } from '@core/utils/time-units.model';
import { PeriodUnitInputComponent } from '@ui-kit/date-time/period/period-unit-input.component';
import { DropdownFilterComponent } from '@ui-kit/filters/dropdown-filter.component';
import { of } from 'rxjs';
import { IconChronometerComponent } from '../icons/report-header-icons.component';

type ThresholdOptions = { defaultValue: number; min: number; max: number };

/** Makes the field emit the typed number immediately, without the usual delay after typing. */
const reportTypedNumber = (field: HTMLElement) => field.blur();

/** Lets the user set a threshold, such as how many seconds an effective call must last. */
@Directive()
abstract class ThresholdFilter {
  /** The default and the limits from the report's profile. They override `defaults`. */
  readonly options = input<Partial<ThresholdOptions>>();
  /** The user's threshold in seconds, or undefined to use the default. */
  readonly value = input<number>();
  readonly changed = output<number>();

  protected abstract readonly title: string;
  protected abstract readonly description: string;
  protected abstract readonly defaults: ThresholdOptions;

  protected readonly limits = computed(() => ({ ...this.defaults, ...this.options() }));
  protected readonly appliedSeconds = computed(() => this.value() ?? this.limits().defaultValue);
  /** The value in the field before the user applies it. */
  protected readonly editedSeconds = linkedSignal(() => this.appliedSeconds());
  /** The number as typed, which may be above the limit. Null until the user types. */
  protected readonly typedSeconds = signal<number | null>(null);
  protected readonly isChanged = computed(
    () => (this.typedSeconds() ?? this.editedSeconds()) !== this.appliedSeconds(),
  );
  protected readonly fieldValue = computed(() => secondsPeriod(this.editedSeconds()));
  /** Focuses the field as soon as it is visible. */
  protected readonly focusControl = of(true);

  protected edit({ value }: PeriodUnitValue): void {
    this.editedSeconds.set(value);
  }

  protected applyTypedNumber(event: Event, filter: DropdownFilterComponent): void {
    if (!this.isChanged()) return;
    // Closing the popup moves the focus to the filter's chip. Without this line, the Enter key
    // would then activate the chip and reopen the popup.
    event.preventDefault();
    reportTypedNumber(event.target as HTMLElement);
    filter.applyChanges();
  }

  protected apply(): void {
    const value = limit(this.editedSeconds(), this.limits());
    if (value !== this.appliedSeconds()) this.changed.emit(value);
  }
}

@Component({
  selector: 'app-effective-duration-filter',
  imports: [
    DropdownFilterComponent,
    FormsModule,
    IconChronometerComponent,
    PeriodUnitInputComponent,
  ],
  templateUrl: './threshold-filters.component.html',
  styleUrl: './threshold-filters.component.scss',
})
export class EffectiveDurationFilterComponent extends ThresholdFilter {
  protected readonly defaults = { defaultValue: 30, min: 1, max: SECONDS_IN_HOUR };
  protected readonly title = 'Effective duration';
  protected readonly description =
    'To count effective calls and calculate Effective answer rate, use calls with talk time more than';
}

@Component({
  selector: 'app-service-level-filter',
  imports: [
    DropdownFilterComponent,
    FormsModule,
    IconChronometerComponent,
    PeriodUnitInputComponent,
  ],
  templateUrl: './threshold-filters.component.html',
  styleUrl: './threshold-filters.component.scss',
})
export class ServiceLevelFilterComponent extends ThresholdFilter {
  protected readonly defaults = { defaultValue: 20, min: 0, max: SECONDS_IN_HOUR };
  protected readonly title = 'SLA threshold';
  protected readonly description =
    'To measure the Service level agreement (SLA) and ensure timely responses, consider calls with wait time of less than';
}
