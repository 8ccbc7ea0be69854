import {
  booleanAttribute,
  Component,
  computed,
  type ElementRef,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { ContentEmptyDirective } from '@ui-kit/directives/content-empty.directive';
import { IconCloseComponent, IconSearchComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** The corners that are not rounded. */
export type DisabledRounding =
  'top' | 'right' | 'bottom' | 'left' | 'all-but-top-right' | 'all-but-top-left';

/** A search field for lists and selectors. Its style sheet has classes for different looks. */
@Component({
  selector: 'app-search-input',
  imports: [
    ContentEmptyDirective,
    IconCloseComponent,
    IconLabelDirective,
    IconSearchComponent,
    TooltipDirective,
  ],
  templateUrl: './search-input.component.html',
  styleUrl: './search-input.component.scss',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: SearchInputComponent, multi: true }],
})
export class SearchInputComponent implements ControlValueAccessor {
  readonly placeholder = input('');
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly disableBorder = input(false, { transform: booleanAttribute });
  readonly disableRounding = input<DisabledRounding | null>();
  readonly hint = input<string | null>();
  readonly maxlength = input<number | null>();
  /** Whether the value is invalid. The error shows only after the user has left the field. */
  readonly invalid = input(false, { transform: booleanAttribute });

  readonly cleared = output<void>();

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  protected readonly value = signal<string | null>(null);
  protected readonly isDisabled = signal(false);
  protected readonly isFocused = signal(false);
  protected readonly wasVisited = signal(false);
  protected readonly isInvalid = computed(() => this.invalid() && this.wasVisited());

  private isConnectedToForm = false;
  private onChange = (_value: string | null): void => {};
  private onTouched = (): void => {};

  /**
   * Waits until the field has been rendered, so that a parent component can call this immediately
   * after it has shown the field.
   */
  focus(): void {
    setTimeout(() => this.field().nativeElement.focus());
  }

  /**
   * Shows the form's value. From the second call on, also reports the value back to the form, which
   * then treats it like a value that the user has typed.
   */
  writeValue(value: string | null): void {
    this.setValue(value);
    this.isConnectedToForm = true;
  }

  registerOnChange(onChange: (value: string | null) => void): void {
    this.onChange = onChange;
  }

  registerOnTouched(onTouched: () => void): void {
    this.onTouched = onTouched;
  }

  setDisabledState(isDisabled: boolean): void {
    this.isDisabled.set(isDisabled);
  }

  protected setValue(value: string | null): void {
    this.value.set(value);
    if (!this.isConnectedToForm) return;
    this.onChange(value);
    this.onTouched();
  }

  protected clear(): void {
    this.setValue('');
    this.cleared.emit();
  }
}
