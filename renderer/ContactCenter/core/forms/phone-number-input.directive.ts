/*
 * Acts as both the value accessor and the validator of a phone input. The base class handles the
 * text and calls `mask`, while Angular calls `validate` with the control.
 */
import { booleanAttribute, Directive, input, type OnChanges } from '@angular/core';
import {
  type AbstractControl,
  NG_VALIDATORS,
  NG_VALUE_ACCESSOR,
  type ValidationErrors,
  type Validator,
} from '@angular/forms';
import { validatePhoneControl } from '../utils/phone-utils.model';
import { MaskedInput } from './input-mask.directive';
import { maskPhone } from './input-mask.model';

/** Formats a phone number as the user types, and validates it. */
@Directive({
  selector: 'input[appPhoneNumberInput]',
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: PhoneNumberInputDirective, multi: true },
    { provide: NG_VALIDATORS, useExisting: PhoneNumberInputDirective, multi: true },
  ],
})
export class PhoneNumberInputDirective extends MaskedInput implements Validator, OnChanges {
  readonly omitValidation = input(false, { transform: booleanAttribute });

  protected override readonly mask = maskPhone;
  /**
   * Does nothing until Angular registers the form's callback.
   */
  private validateAgain = (): void => {};

  ngOnChanges(): void {
    // The form validates when its value changes, so it must be told when `omitValidation` changes.
    // Otherwise an old error would stay.
    this.validateAgain();
  }

  validate(control: AbstractControl<string | null>): ValidationErrors | null {
    return this.omitValidation() ? null : validatePhoneControl(control);
  }

  registerOnValidatorChange(validateAgain: () => void): void {
    this.validateAgain = validateAgain;
  }
}
