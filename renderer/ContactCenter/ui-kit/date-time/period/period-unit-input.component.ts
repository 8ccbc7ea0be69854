import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { MatMenuTrigger } from '@angular/material/menu';
import { clampValue } from '@core/utils/number-utils.model';
import { deepEqual } from '@core/utils/object-utils.model';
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

/**
 * A field for a duration such as "5 min". The form receives the typed number only if the number is
 * within the limits of its unit.
 */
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
  host: {
    '[attr.aria-label]': 'null',
    '(focusin)': 'rememberValue()',
    '(focusout)': 'forgetValue($event)',
    '(keydown.escape)': 'restoreValue($event)',
    '(keyup.escape)': 'stopEscape($event)',
  },
})
export class PeriodUnitInputComponent implements ControlValueAccessor {
  readonly placeholder = input('');
  readonly ariaLabel = input<string | null>(null, { alias: 'aria-label' });
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly highlighted = input(false, { transform: booleanAttribute });
  /** Replaces the upper limit of every unit. */
  readonly max = input<number | null>(null);
  /** Emit `true` to focus the field, and `false` to remove the focus. */
  readonly focusControl = input<Observable<boolean>>();
  /**
   * Whether a number outside the limits is corrected when the user stops typing, not only on blur.
   */
  readonly normalizeValueOnKeyup = input(false, { transform: booleanAttribute });
  /** The largest unit that the user can choose. If undefined, the user can't change the unit. */
  readonly maxUnit = input<PeriodUnit>();
  readonly hint = input<string>();
  /**
   * Replaces the default limits of a unit. If only `min` is given, there is no maximum, and vice
   * versa.
   */
  readonly limitOverrides = input<PeriodUnitLimits>();
  /** Whether the value is invalid. The error shows only after the user has left the field. */
  readonly invalid = input(false, { transform: booleanAttribute });
  /**
   * Whether Escape restores the previous value instead of closing the surrounding dialog or menu.
   */
  readonly escapeEnabled = input(false, { transform: booleanAttribute });

  /**
   * Emits every number that the user types, even if it is outside the limits. Null if the field is
   * empty.
   */
  readonly numberTyped = output<number | null>();

  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');
  private readonly unitMenu = viewChild(MatMenuTrigger);
  /** Null while the field is empty. */
  private readonly number = signal<number | null>(0);
  protected readonly unit = signal<PeriodUnit>('seconds');
  protected readonly isDisabled = signal(false);
  protected readonly isFocused = signal(false);
  private readonly wasVisited = signal(false);
  protected readonly isInvalid = computed(() => this.invalid() && this.wasVisited());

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

  /**
   * The last value that was sent to the form or received from it. If the user leaves the field
   * empty, the field shows the number from this value again.
   */
  private lastFormValue: PeriodUnitValue | null = null;
  /** The number and unit when the component received focus. Escape restores them. */
  private valueOnFocus?: { number: number | null; unit: PeriodUnit };
  private readonly keyups = new Subject<void>();
  private onChange = (_value: PeriodUnitValue): void => {};
  private onTouched = (): void => {};

  constructor() {
    const destroyRef = inject(DestroyRef);
    toObservable(this.state)
      .pipe(debounceTime(reportDelayMs), takeUntilDestroyed())
      .subscribe(() => this.reportToForm());
    this.keyups
      .pipe(debounceTime(normalizationDelayMs), takeUntilDestroyed())
      .subscribe(() => this.normalizeValue());
    afterNextRender(() => {
      this.showNumber(this.number());
      this.focusControl()
        ?.pipe(takeUntilDestroyed(destroyRef))
        .subscribe((hasFocus) => (hasFocus ? this.focus() : this.blur()));
    });
  }

  /**
   * Waits until the field has been rendered, so that a parent component can call this immediately
   * after it has shown the field.
   */
  focus(): void {
    setTimeout(() => this.field()?.nativeElement.focus());
  }

  blur(): void {
    setTimeout(() => this.field()?.nativeElement.blur());
  }

  writeValue(formValue: PeriodUnitValue | null | undefined): void {
    const period = formValue ?? secondsPeriod(0);
    // Some forms send each value back to this field. Showing that value would discard the digits
    // that the user has typed since then.
    const isWrittenBack = deepEqual(period, this.lastFormValue);
    if (isWrittenBack) return;
    this.lastFormValue = period;
    this.showNumber(period.value);
    this.unit.set(period.type);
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
    this.numberTyped.emit(this.number());
  }

  protected handleFocus(): void {
    this.isFocused.set(true);
  }

  protected handleBlur(): void {
    this.isFocused.set(false);
    this.wasVisited.set(true);
    const isEmpty = this.number() === null;
    if (isEmpty) this.showNumber(this.lastFormValue?.value ?? null);
    this.normalizeValue();
    this.reportToForm(); // The click that removes the focus may also submit the form
    this.onTouched();
  }

  protected handleKeyUp(): void {
    if (this.normalizeValueOnKeyup()) this.keyups.next();
  }

  protected rememberValue(): void {
    this.valueOnFocus ??= { number: this.number(), unit: this.unit() };
  }

  /**
   * After the user has left the field and its unit menu, Escape no longer restores the old value.
   */
  protected forgetValue({ currentTarget, relatedTarget }: FocusEvent): void {
    const isFocusInside =
      currentTarget instanceof Node &&
      relatedTarget instanceof Node &&
      currentTarget.contains(relatedTarget);
    if (!isFocusInside && !this.unitMenu()?.menuOpen) this.valueOnFocus = undefined;
  }

  protected stopEscape(event: Event): void {
    if (this.escapeEnabled()) event.stopPropagation();
  }

  protected restoreValue(event: Event): void {
    const isUnitMenuOpen = this.unitMenu()?.menuOpen;
    if (!this.escapeEnabled() || !this.valueOnFocus || isUnitMenuOpen) return;
    event.stopPropagation();
    this.unit.set(this.valueOnFocus.unit);
    this.showNumber(this.valueOnFocus.number);
    this.reportToForm();
  }

  protected onSetUnit(type: PeriodUnit): void {
    this.unit.set(type);
    this.onTouched();
  }

  /** Reports the value to the form if the number is above 0 and within the limits. */
  private reportToForm(): void {
    const { number, unit } = this.state();
    const isEmptyOrZero = !number;
    if (isEmptyOrZero) return;
    const isWithinLimits = number === this.getNumberWithinLimits();
    if (isWithinLimits) {
      this.lastFormValue = { type: unit, value: number };
      this.onChange(this.lastFormValue);
    }
    const isUserTyping = this.isFocused();
    if (!isUserTyping) this.normalizeValue();
  }

  private normalizeValue(): void {
    this.showNumber(this.getNumberWithinLimits());
  }

  private getNumberWithinLimits(): number | null {
    const { min, max } = this.limits();
    return clampValue(this.number(), min, max);
  }

  /**
   * Sets the text directly. A binding would update the text only when the number changes, but "2.5"
   * must become "2" even if the number was already 2.
   */
  private showNumber(number: number | null): void {
    this.number.set(number);
    const field = this.field()?.nativeElement;
    if (field) field.value = String(number ?? '');
  }
}
