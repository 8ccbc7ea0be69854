import {
  booleanAttribute,
  Component,
  computed,
  type ElementRef,
  input,
  linkedSignal,
  output,
  viewChild,
} from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconChevronLeftComponent, IconChevronRightComponent } from '@ui-kit/icons/icons.component';

/**
 * A number with buttons that increase and decrease it. The buttons only emit the new number, so the
 * parent component must update `count`. If both limits are set, the user can also type a number.
 */
@Component({
  selector: 'app-counter',
  imports: [
    IconChevronLeftComponent,
    IconChevronRightComponent,
    MatTooltip,
    TertiaryButtonComponent,
  ],
  templateUrl: './counter.component.html',
  styleUrl: './counter.component.scss',
})
export class CounterComponent {
  readonly count = input<number | null>();
  readonly minCount = input<number | null>();
  readonly maxCount = input<number | null>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly countChange = output<number>();

  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');
  /**
   * The displayed number. Changes as soon as the user has typed a number, even before `count`
   * changes.
   */
  protected readonly current = linkedSignal(() => this.count() || 0);
  protected readonly incrementIsAllowed = computed(
    () => this.current() + 1 <= (this.maxCount() ?? Infinity),
  );
  protected readonly decrementIsAllowed = computed(
    () => this.current() - 1 >= (this.minCount() ?? -Infinity),
  );
  protected readonly editable = computed(() => this.minCount() != null && this.maxCount() != null);

  protected increment(): void {
    this.countChange.emit(this.current() + 1);
  }

  protected decrement(): void {
    this.countChange.emit(this.current() - 1);
  }

  protected handleManualChange(): void {
    const field = this.field()?.nativeElement;
    if (!field) return;
    const typedText = field.value;
    const typedNumber = Number.parseInt(typedText, 10);
    const isInvalidOrZero = !typedNumber;
    if (isInvalidOrZero) {
      field.value = String(this.current());
      throw new Error(`invalid input value: ${typedText}`);
    }
    const isWithinLimits =
      typedNumber >= (this.minCount() ?? 0) && typedNumber <= (this.maxCount() ?? 0);
    if (isWithinLimits && typedNumber !== this.current()) {
      this.current.set(typedNumber);
      this.countChange.emit(typedNumber);
    }
    field.value = String(this.current());
  }
}
