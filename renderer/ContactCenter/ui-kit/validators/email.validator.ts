import type { ValidatorFn } from '@angular/forms';
import { isValidEmail } from './email.model';

/** An empty value is the matter of a required check. */
export const emailValidator: ValidatorFn = ({ value }) =>
  !value || isValidEmail(value) ? null : { email: true };
