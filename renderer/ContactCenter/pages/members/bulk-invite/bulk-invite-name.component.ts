/*
 * Acts as a form control for a single name, so a parent can bind it to a `FormControl`. Values
 * from the form arrive in `writeValue` and are kept in `text`, while typing goes through
 * `changeText`, which updates `text` and reports to the form. Removing the field is left to the
 * parent, which listens to `remove`.
 */
import { booleanAttribute, Component, input, output, signal, viewChild } from '@angular/core';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconTrashComponent } from '@ui-kit/icons/icons.component';
import { InputComponent } from '@ui-kit/inputs/input.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** A field for the name of an invited person, with a button to remove the field. */
@Component({
  selector: 'app-bulk-invite-name',
  imports: [IconTrashComponent, InputComponent, TertiaryButtonComponent, TooltipDirective],
  template: `
    <app-input
      edit
      stretched
      viewType="form"
      errorAlignment="end"
      [aria-label]="label() ? null : 'First & Last name'"
      [label]="label()"
      [placeholder]="placeholder()"
      [text]="text()"
      [disabled]="isDisabled()"
      [hasError]="!!error()"
      [errorText]="error()"
      (textChange)="changeText($event)"
      (focusout)="reportTouched()"
    />
    <button
      app-tertiary-button
      type="button"
      appearance="stroke"
      aria-label="Remove"
      appTooltip="Remove"
      [disabled]="removeDisabled()"
      (click)="remove.emit()"
    >
      <app-icon-trash />
    </button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: flex-start;
      gap: var(--space-s);
    }
    app-input {
      flex: 1;
    }
    button {
      width: 40px;
      height: 40px;
    }
    app-input:has(.label) + button {
      margin-top: 24px; // Aligns the button with the field below the label
    }
  `,
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: BulkInviteNameComponent, multi: true }],
})
export class BulkInviteNameComponent implements ControlValueAccessor {
  /**
   * Without a label, the field gets an `aria-label` instead, so it still has an accessible name.
   */
  readonly label = input<string | null>(null);
  readonly placeholder = input('');
  /**
   * Null and an empty string both leave the field without the error state.
   */
  readonly error = input<string | null>(null);
  readonly removeDisabled = input(false, { transform: booleanAttribute });
  readonly remove = output();

  private readonly field = viewChild.required(InputComponent);
  protected readonly text = signal('');
  protected readonly isDisabled = signal(false);
  /**
   * Does nothing until Angular registers its callback, so typing before that doesn't fail.
   */
  private reportText: (text: string) => void = () => undefined;
  /**
   * Called from the template when the focus leaves the field. The invitation form shows a name's
   * error once its control is touched.
   */
  protected reportTouched: () => void = () => undefined;

  focus(): void {
    this.field().forceFocus();
  }

  /**
   * Doesn't report the text back, because that would mark the control as dirty without any typing.
   * Null becomes an empty field.
   */
  writeValue(text: string | null): void {
    this.text.set(text ?? '');
  }

  registerOnChange(reportText: (text: string) => void): void {
    this.reportText = reportText;
  }

  registerOnTouched(reportTouched: () => void): void {
    this.reportTouched = reportTouched;
  }

  /**
   * Affects the text field alone; the remove button follows `removeDisabled`.
   */
  setDisabledState(isDisabled: boolean): void {
    this.isDisabled.set(isDisabled);
  }

  protected changeText(text: string): void {
    this.text.set(text);
    this.reportText(text);
  }
}
