import { booleanAttribute, Component, computed, input, linkedSignal, output } from '@angular/core';
import { outputFromObservable, toObservable } from '@angular/core/rxjs-interop';
import { NG_VALIDATORS, NG_VALUE_ACCESSOR } from '@angular/forms';
import { skipWhile } from 'rxjs';
import { InputFieldDirective } from './input-field.directive';
import { inputFieldImports } from './input-field.imports';

type ErrorState = { hasError: boolean; isEditing: boolean };

/** A text input for forms and panels, with a label, hints and errors. */
@Component({
  selector: 'app-input',
  imports: [inputFieldImports],
  templateUrl: './input-field.component.html',
  styleUrl: './input-field.component.scss',
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: InputComponent, multi: true },
    { provide: NG_VALIDATORS, useExisting: InputComponent, multi: true },
  ],
  host: {
    class: 'input-wrapper',
    '[class]': '[viewType(), size()]',
    '[class.highlight-error]': 'highlightError()',
  },
})
export class InputComponent extends InputFieldDirective {
  readonly viewType = input<'inline' | 'form'>('inline');
  override readonly label = input<string | null>();
  override readonly labelHint = input<string | null>();
  override readonly bottomInfo = input<string | null>();
  /** Whether errors are shown as a line under the field or as a tooltip. */
  readonly errorType = input<'inline' | 'tooltip'>('inline');
  override readonly errorAlignment = input<'start' | 'end'>('start');
  /** Whether an error also colours the background of the field. Works only with the size "huge". */
  readonly highlightError = input(false, { transform: booleanAttribute });
  readonly size = input<'normal' | 'larger' | 'large' | 'huge'>('normal');
  readonly edit = input(false, { transform: booleanAttribute });
  readonly hasError = input(false, { transform: booleanAttribute });
  readonly errorText = input<string | null>();
  readonly pendingDelete = input(false, { transform: booleanAttribute });

  /** Emits after each validation of the typed text. True if the text is invalid. */
  readonly inputError = output<boolean>();
  readonly waitForDelete = output<boolean>();
  /**
   * Emits when the field gains or loses focus, and on each click outside the field. True if the
   * text is unsaved.
   */
  readonly clickout = output<boolean>();

  protected override readonly isEditing = linkedSignal(() => this.edit());
  protected override readonly isDeletePending = linkedSignal(() => this.pendingDelete());
  protected override readonly isDisabled = linkedSignal(() => this.disabled());
  /**
   * The error disappears when editing ends, and reappears when `hasError` changes or validation
   * fails.
   */
  protected override readonly isInError = linkedSignal<ErrorState, boolean>({
    source: () => ({ hasError: this.hasError(), isEditing: this.isEditing() }),
    computation: ({ hasError, isEditing }, previous) => {
      if (previous?.source.hasError !== hasError) return hasError;
      const isEnding = previous.source.isEditing && !isEditing;
      return previous.value && !isEnding;
    },
  });
  protected override readonly errorMessage = linkedSignal(() => this.errorText() ?? '');
  private readonly hasVisibleMessage = computed(
    () => this.isInError() && !!this.errorMessage() && this.isEditing(),
  );
  protected override readonly isErrorLineShown = computed(
    () => this.hasVisibleMessage() && this.errorType() === 'inline',
  );
  protected override readonly boxTooltip = computed(() => {
    if (!this.isInError()) return this.hint();
    return this.hasVisibleMessage() && this.errorType() !== 'inline' ? this.errorMessage() : null;
  });
  protected override readonly unsaved = computed(
    () => this.highlightUnsaved() && this.isChanged() && !this.loading() && !this.isInError(),
  );

  readonly editStateChanged = outputFromObservable(
    toObservable(this.isEditing).pipe(skipWhile((isEditing) => !isEditing)),
  );

  setDisabledState(isDisabled: boolean): void {
    this.isDisabled.set(isDisabled);
  }

  protected override setError(error: string | false): void {
    this.isInError.set(!!error);
    this.errorMessage.set(error || '');
  }

  protected override updateError(): void {
    super.updateError();
    this.inputError.emit(this.isInError());
  }

  protected override markUnsaved(isUnsaved: boolean): void {
    super.markUnsaved(isUnsaved);
    this.clickout.emit(isUnsaved);
  }

  protected override onDelete(): void {
    super.onDelete();
    this.waitForDelete.emit(true);
  }

  protected override onDeleteCancel(event: MouseEvent): void {
    super.onDeleteCancel(event);
    this.waitForDelete.emit(false);
  }
}
