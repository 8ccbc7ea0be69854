import type { AbstractControl, ValidationErrors, ValidatorFn } from '@angular/forms';
import { findDuplicates } from '../utils/array-utils.model';
import { isDefined } from '../utils/value-utils.model';

type DuplicatesOptions = { removeDoubleSpaces?: boolean; caseSensitive?: boolean; trim?: boolean };

/**
 * Validates a control with a list of texts. The error contains the duplicates in their normalised
 * form.
 */
export const duplicatesValidator =
  ({ removeDoubleSpaces, ...options }: DuplicatesOptions = {}): ValidatorFn =>
  ({ value }: AbstractControl<unknown>): ValidationErrors | null => {
    if (!Array.isArray(value)) return null;
    const texts = value.filter(isDefined).map((text: unknown) => {
      const isSqueezed = removeDoubleSpaces && typeof text === 'string';
      return isSqueezed ? text.replace(/\s{2,}/g, ' ') : text;
    });
    const duplicates = findDuplicates(texts, options);
    return duplicates.length ? { duplicates } : null;
  };
