import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { MatMenuTrigger } from '@angular/material/menu';
import { clampValue } from '@core/utils/number-utils.model';
import { type PeriodUnit, type PeriodUnitValue, secondsPeriod } from '@core/utils/period.model';
import { IconChevronDownComponent, IconCloseComponent } from '@ui-kit/icons/icons.component';
import { ChoiceMenuComponent } from '@ui-kit/menus/choice-menu.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { debounceTime, type Observable, Subject } from 'rxjs';
import {
  getOfferedUnits,
  periodUnitLimits,
  type PeriodUnitLimits,
} from './period-unit-input.model';

const reportDelayMs = 150;
const normalizationDelayMs = 2000;

/** A length of time as a number and a unit. The form hears only of numbers within the limits. */
@Component({
  selector: 'app-period-unit-input',
  imports: [
    ChoiceMenuComponent,
    IconChevronDownComponent,
    IconCloseComponent,
    MatMenuTrigger,
    TooltipDirective,
  ],
  templateUrl: './period-unit-input.component.html',
  styleUrl: './period-unit-input.component.scss',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: PeriodUnitInputComponent, multi: true }],
  host: { '[attr.aria-label]': 'null' },
})
export class PeriodUnitInputComponent implements ControlValueAccessor {
  readonly placeholder = input('');
  readonly ariaLabel = input<string | null>(null, { alias: 'aria-label' });
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly highlighted = input(false, { transform: booleanAttribute });
  /** For every unit, in place of its own. */
  readonly max = input<number | null>(null);
  /** True focuses the field, false takes the focus away. */
  readonly focusControl = input<Observable<boolean>>();
  /** Also while the user goes on typing, after a pause. */
  readonly normalizeValueOnKeyup = input(false, { transform: booleanAttribute });
  /** The units up to this one are offered; without it there is no choice. */
  readonly maxUnit = input<PeriodUnit>();
  readonly hint = input<string>();
  /** A unit's record replaces its usual one whole. */
  readonly limitOverrides = input<PeriodUnitLimits>();
  /** Shows once the user has left the field. */
  readonly invalid = input(false, { transform: booleanAttribute });
  /** Escape empties the field, instead of closing what it stands in. */
  readonly escapeEnabled = input(false, { transform: booleanAttribute });

  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');
  /** Null where there is no number. */
  private readonly number = signal<number | null>(0);
  protected readonly unit = signal<PeriodUnit>('seconds');
  protected readonly isDisabled = signal(false);
  protected readonly isFocused = signal(false);
  private readonly wasLeft = signal(false);
  protected readonly isInvalid = computed(() => this.invalid() && this.wasLeft());

  protected readonly units = computed(() => getOfferedUnits(this.maxUnit()));
  protected readonly unitChoices = computed(() =>
    this.units().map(({ type, label }) => ({
      id: type,
      label: label.charAt(0).toUpperCase() + label.slice(1),
    })),
  );
  protected readonly activeTitle = computed(
    () => this.units().find(({ type }) => type === this.unit())?.name ?? '',
  );

  private readonly limits = computed(() => {
    const limits = { ...periodUnitLimits, ...this.limitOverrides() }[this.unit()];
    return { min: limits?.min ?? 0, max: this.max() ?? limits?.max };
  });
  private readonly state = computed(() => ({
    number: this.number(),
    unit: this.unit(),
    limits: this.limits(),
    isFocused: this.isFocused(),
  }));

  /** What the form holds while the field is empty. */
  private formNumber: number | null = null;
  private readonly keyups = new Subject<void>();
  private onChange = (_value: PeriodUnitValue): void => {};
  private onTouched = (): void => {};

  constructor() {
    const destroyRef = inject(DestroyRef);
    toObservable(this.state)
      .pipe(debounceTime(reportDelayMs), takeUntilDestroyed())
      .subscribe(() => this.report());
    this.keyups
      .pipe(debounceTime(normalizationDelayMs), takeUntilDestroyed())
      .subscribe(() => this.normalizeValue());
    afterNextRender(() => {
      this.show(this.number());
      this.focusControl()
        ?.pipe(takeUntilDestroyed(destroyRef))
        .subscribe((hasFocus) => (hasFocus ? this.focus() : this.blur()));
    });
  }

  /** In the next turn, when what the caller has just shown is there. */
  focus(): void {
    setTimeout(() => this.field()?.nativeElement.focus());
  }

  blur(): void {
    setTimeout(() => this.field()?.nativeElement.blur());
  }

  writeValue(value: PeriodUnitValue | null | undefined): void {
    const { type, value: number } = value ?? secondsPeriod(0);
    this.formNumber = number;
    this.show(number);
    this.unit.set(type);
  }

  registerOnChange(onChange: (value: PeriodUnitValue) => void): void {
    this.onChange = onChange;
  }

  registerOnTouched(onTouched: () => void): void {
    this.onTouched = onTouched;
  }

  setDisabledState(isDisabled: boolean): void {
    this.isDisabled.set(isDisabled);
  }

  protected inputValue(text: string): void {
    const number = Number.parseInt(text, 10);
    this.number.set(Number.isNaN(number) ? null : number);
  }

  protected handleBlur(): void {
    this.isFocused.set(false);
    this.wasLeft.set(true);
    if (this.number() === null) this.show(this.formNumber);
    this.normalizeValue();
    this.onTouched();
  }

  protected handleKeyUp(): void {
    if (this.normalizeValueOnKeyup()) this.keyups.next();
  }

  protected keepEscape(event: Event): void {
    if (this.escapeEnabled()) event.stopPropagation();
  }

  protected reset(event: Event): void {
    if (!this.escapeEnabled()) return;
    event.stopPropagation();
    this.writeValue(null);
  }

  protected onSetUnit(type: PeriodUnit): void {
    this.unit.set(type);
    this.onTouched();
  }

  /** Zero is what an emptied field holds: nothing to tell. */
  private report(): void {
    const { number, unit } = this.state();
    if (!number) return;
    if (number === this.limitNumber()) {
      this.formNumber = number;
      this.onChange({ type: unit, value: number });
    }
    if (!this.isFocused()) this.normalizeValue();
  }

  private normalizeValue(): void {
    this.show(this.limitNumber());
  }

  private limitNumber(): number | null {
    const { min, max } = this.limits();
    return clampValue(this.number(), min, max);
  }

  /** Writes the field itself, whose text may differ where the number doesn't: "2.5" counts as 2. */
  private show(number: number | null): void {
    this.number.set(number);
    const field = this.field()?.nativeElement;
    if (field) field.value = String(number ?? '');
  }
}
