import type { ValidatorFn } from '@angular/forms';
import { isValidEmail } from './email.model';

/** Accepts an empty value. If the address is required, add `Validators.required`. */
export const emailValidator: ValidatorFn = ({ value }) =>
  !value || isValidEmail(value) ? null : { email: true };
