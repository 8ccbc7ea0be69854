import type { AbstractControl, ValidationErrors, ValidatorFn } from '@angular/forms';
import { findDuplicates } from '../utils/array-utils.model';
import { isDefined } from '../utils/value-utils.model';

type DuplicatesOptions = { removeDoubleSpaces?: boolean; caseSensitive?: boolean; trim?: boolean };

/** For a control that holds a list of texts; names those that repeat, as they were compared. */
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
