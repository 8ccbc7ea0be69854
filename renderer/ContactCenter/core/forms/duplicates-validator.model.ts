/*
 * Builds a validator that cleans up the entries of a list and passes them to `findDuplicates`. The
 * error carries the duplicates themselves, so that a message can show them.
 */
import type { AbstractControl, ValidationErrors, ValidatorFn } from '@angular/forms';
import { findDuplicates } from '../utils/array-utils.model';
import { isDefined } from '../utils/value-utils.model';

type DuplicatesOptions = { removeDoubleSpaces?: boolean; caseSensitive?: boolean; trim?: boolean };

/** Reports duplicates in a control whose value is a list of strings. */
export const duplicatesValidator =
  ({ removeDoubleSpaces, ...options }: DuplicatesOptions = {}): ValidatorFn =>
  ({ value }: AbstractControl<unknown>): ValidationErrors | null => {
    // A value that isn't a list counts as valid, even a text with a repeated word.
    if (!Array.isArray(value)) return null;
    // Empty entries are dropped first, so that two blank rows are not reported as duplicates of
    // each other.
    const texts = value.filter(isDefined).map((text: unknown) => {
      if (!removeDoubleSpaces || typeof text !== 'string') return text;
      return text.replace(/\s{2,}/g, ' ');
    });
    const duplicates = findDuplicates(texts, options);
    return duplicates.length ? { duplicates } : null;
  };
