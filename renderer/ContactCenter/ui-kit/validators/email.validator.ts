import type { ValidatorFn } from '@angular/forms';
import { isValidEmail } from './email.model';

/** An empty value is valid here. Use a required validator for that. */
export const emailValidator: ValidatorFn = ({ value }) =>
  !value || isValidEmail(value) ? null : { email: true };
