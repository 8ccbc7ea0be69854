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

/** A field for a duration with a unit. Only numbers within the limits are reported to the form. */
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
    '(keydown.escape)': 'restore($event)',
    '(keyup.escape)': 'keepEscape($event)',
  },
})
export class PeriodUnitInputComponent implements ControlValueAccessor {
  readonly placeholder = input('');
  readonly ariaLabel = input<string | null>(null, { alias: 'aria-label' });
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly highlighted = input(false, { transform: booleanAttribute });
  /** Replaces the upper limit of every unit. */
  readonly max = input<number | null>(null);
  /** `true` focuses the field, `false` removes the focus. */
  readonly focusControl = input<Observable<boolean>>();
  /** Corrects the number also during typing, after a pause. */
  readonly normalizeValueOnKeyup = input(false, { transform: booleanAttribute });
  /** The largest unit to choose from. Without it the unit can't be changed. */
  readonly maxUnit = input<PeriodUnit>();
  readonly hint = input<string>();
  /** Replaces both limits of a unit, not just the given one. */
  readonly limitOverrides = input<PeriodUnitLimits>();
  /** The error shows only after the user has left the field. */
  readonly invalid = input(false, { transform: booleanAttribute });
  /** Escape takes the editing back instead of closing the surrounding dialog or menu. */
  readonly escapeEnabled = input(false, { transform: booleanAttribute });

  /** Emits each number that is typed, also beyond the limits. Null means that the field is empty. */
  readonly numberTyped = output<number | null>();

  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');
  private readonly unitMenu = viewChild(MatMenuTrigger);
  /** Null while the field is empty. */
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

  /** The last value known to the form. An empty field returns to its number. */
  private formValue: PeriodUnitValue | null = null;
  /** What number and unit were when one of them got the focus. */
  private before?: { number: number | null; unit: PeriodUnit };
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

  /** Waits for the next turn, so that a field the caller has just shown can be focused. */
  focus(): void {
    setTimeout(() => this.field()?.nativeElement.focus());
  }

  blur(): void {
    setTimeout(() => this.field()?.nativeElement.blur());
  }

  writeValue(written: PeriodUnitValue | null | undefined): void {
    const value = written ?? secondsPeriod(0);
    // Callers may write back what the field has just reported. That must not replace the next digit.
    if (deepEqual(value, this.formValue)) return;
    this.formValue = value;
    this.show(value.value);
    this.unit.set(value.type);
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
    this.wasLeft.set(true);
    if (this.number() === null) this.show(this.formValue?.value ?? null);
    this.normalizeValue();
    this.report(); // the form may be sent by the click that ends the editing
    this.onTouched();
  }

  protected handleKeyUp(): void {
    if (this.normalizeValueOnKeyup()) this.keyups.next();
  }

  protected rememberValue(): void {
    this.before ??= { number: this.number(), unit: this.unit() };
  }

  /** Between number, unit and the menu of units, the editing goes on. */
  protected forgetValue({ currentTarget, relatedTarget }: FocusEvent): void {
    const isWithin =
      currentTarget instanceof Node &&
      relatedTarget instanceof Node &&
      currentTarget.contains(relatedTarget);
    if (!isWithin && !this.unitMenu()?.menuOpen) this.before = undefined;
  }

  protected keepEscape(event: Event): void {
    if (this.escapeEnabled()) event.stopPropagation();
  }

  protected restore(event: Event): void {
    const isForMenu = this.unitMenu()?.menuOpen;
    if (!this.escapeEnabled() || !this.before || isForMenu) return;
    event.stopPropagation();
    this.unit.set(this.before.unit);
    this.show(this.before.number);
    this.report();
  }

  protected onSetUnit(type: PeriodUnit): void {
    this.unit.set(type);
    this.onTouched();
  }

  /** Zero and an empty field are not reported. */
  private report(): void {
    const { number, unit } = this.state();
    if (!number) return;
    if (number === this.limitNumber()) {
      this.formValue = { type: unit, value: number };
      this.onChange(this.formValue);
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

  /** Sets the text directly, because it can differ for the same number: "2.5" is read as 2. */
  private show(number: number | null): void {
    this.number.set(number);
    const field = this.field()?.nativeElement;
    if (field) field.value = String(number ?? '');
  }
}
