/*
 * Adds the state of an inline field to the shared base class. Editing, error and pending deletion
 * are models, so with a two-way binding a change made by the field also reaches its parent. The
 * base class passes the result of its checks to `setError`, and the stored error then decides
 * whether `onSave` goes through.
 */
import { Component, computed, input, linkedSignal, model } from '@angular/core';
import { NG_VALIDATORS, NG_VALUE_ACCESSOR } from '@angular/forms';
import { InputFieldDirective } from './input-field.directive';
import { inputFieldImports } from './input-field.imports';
import { SecondClickDirective } from './second-click.directive';

/** Shows a value that turns into a text field on click. */
@Component({
  selector: 'app-input-inline-base',
  imports: [inputFieldImports],
  templateUrl: './input-field.component.html',
  styleUrl: './input-field.component.scss',
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: InputInlineBaseComponent, multi: true },
    { provide: NG_VALIDATORS, useExisting: InputInlineBaseComponent, multi: true },
  ],
  hostDirectives: [SecondClickDirective],
  host: { class: 'input-wrapper', '[class]': 'size()' },
})
export class InputInlineBaseComponent extends InputFieldDirective {
  readonly size = input('small');
  readonly edit = model(false);
  /** `true` marks the value as invalid without showing a message. */
  readonly error = model<boolean | string | null>(false);
  readonly waitForDelete = model(false);

  protected override readonly isEditing = this.edit;
  protected override readonly isDeletePending = this.waitForDelete;
  protected override readonly isInError = computed(() => !!this.error());
  protected override readonly errorMessage = computed(() => {
    const error = this.error();
    return typeof error === 'string' ? error : '';
  });
  protected override readonly isEditOffered = computed(
    () => !this.edit() && !this.readonly() && !this.hint() && !this.inputTooltip(),
  );
  /**
   * Becomes null whenever editing starts or ends, so a height measured in one edit doesn't carry
   * over to the next.
   */
  protected override readonly minTextAreaHeight = linkedSignal<unknown, number | null>({
    source: this.edit,
    computation: () => null,
  });

  protected override setError(error: string | false): void {
    this.error.set(error);
  }

  /**
   * An error set by the parent also blocks saving. Typing can replace it only in email and
   * extension fields; for other types the parent has to reset `error` first.
   */
  protected override onSave(): void {
    if (!this.isInError()) super.onSave();
  }

  protected override onChange(): void {
    if (this.type() === 'multiline') {
      // A text area that measures 60 px at one change gets 60 as its minimum, so later deletions
      // in the same edit don't shrink it below that.
      const currentHeight = this.control()?.nativeElement.offsetHeight ?? null;
      this.minTextAreaHeight.set(currentHeight);
    }
    super.onChange();
  }
}

/**
 * Like `app-input-inline-base`, but shows the error message under the field. This component can't
 * be bound to a form control.
 */
@Component({
  selector: 'app-input-inline',
  imports: [inputFieldImports],
  templateUrl: './input-field.component.html',
  styleUrl: './input-field.component.scss',
  host: { class: 'input-wrapper', '[class]': 'size()' },
})
export class InputInlineComponent extends InputInlineBaseComponent {
  override readonly errorAlignment = input<'start' | 'end'>('start');

  /**
   * The end of editing hides the line but leaves `error` as it is.
   */
  protected override readonly isErrorLineShown = computed(
    () => !!this.errorMessage() && this.edit(),
  );
}
