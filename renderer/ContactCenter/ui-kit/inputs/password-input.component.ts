/*
 * Wraps `app-input` as a form control for passwords and adds a button that switches between hidden
 * and plain text. The form's value arrives through `writeValue`, is kept in the `text` signal and
 * is bound to the inner field. Typed text comes back through `changeText`, which updates the same
 * signal and then calls the callback from `registerOnChange`. The error comes from the parent
 * component.
 */
import { booleanAttribute, Component, input, signal } from '@angular/core';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconEyeComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { InputComponent } from './input.component';

/** A password field with a button that reveals the text. */
@Component({
  selector: 'app-password-input',
  imports: [IconEyeComponent, InputComponent, TertiaryButtonComponent, TooltipDirective],
  template: `
    <app-input
      viewType="form"
      errorAlignment="end"
      stretched
      edit
      [type]="type()"
      [text]="text()"
      [label]="label()"
      [readonly]="readonly()"
      [hasError]="!!error()"
      [errorText]="error()"
      [bottomInfo]="bottomInfo()"
      (textChange)="changeText($event)"
    />
    <button
      app-tertiary-button
      type="button"
      [attr.aria-label]="type() === 'password' ? 'Show password' : 'Hide password'"
      [appTooltip]="type() === 'password' ? 'Show' : 'Hide'"
      (click)="type.set(type() === 'password' ? 'text' : 'password')"
    >
      <app-icon-eye />
    </button>
  `,
  styles: `
    :host {
      display: flex;
      gap: 8px;
      width: 100%;
      min-height: 88px;
    }
    app-input {
      flex: 1;
    }
    button {
      margin-top: 32px; /* Aligns the button with the field, which is below a label */
    }
  `,
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: PasswordInputComponent, multi: true }],
})
export class PasswordInputComponent implements ControlValueAccessor {
  readonly label = input<string | null>();
  /**
   * An empty string counts as no error, because the template passes `!!error()` as `hasError`.
   */
  readonly error = input<string | null>();
  readonly bottomInfo = input<string | null>();
  readonly readonly = input(false, { transform: booleanAttribute });

  protected readonly type = signal<'password' | 'text'>('password');
  protected readonly text = signal('');

  /**
   * Does nothing until the form registers its callback, so `changeText` can call it at any time.
   */
  private reportChange = (_text: string): void => {};

  /**
   * Turns null, for example after a form reset, into an empty string. It doesn't call
   * `reportChange`, so a value set by the form is not reported back as typed.
   */
  writeValue(value: string | null): void {
    this.text.set(value ?? '');
  }

  registerOnChange(reportChange: (text: string) => void): void {
    this.reportChange = reportChange;
  }

  /**
   * Does nothing, because errors depend only on the value, not on whether the field was touched.
   */
  registerOnTouched(): void {}

  protected changeText(text: string): void {
    this.text.set(text);
    this.reportChange(text);
  }
}
