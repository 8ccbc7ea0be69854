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
 * Emits the requested number and shows it when the caller has set it. With both bounds it can be
 * typed.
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
  /** A typed number is shown before the caller sets it. */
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
    const text = field.value;
    const typed = Number.parseInt(text, 10) || 0;
    const isWithin = typed >= (this.minCount() ?? 0) && typed <= (this.maxCount() ?? 0);
    if (typed && isWithin && typed !== this.current()) {
      this.current.set(typed);
      this.countChange.emit(typed);
    }
    field.value = String(this.current());
    if (!typed) throw new Error(`invalid input value: ${text}`);
  }
}
