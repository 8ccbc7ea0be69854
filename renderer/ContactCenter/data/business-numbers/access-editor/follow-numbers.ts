import { linkedSignal, type Signal } from '@angular/core';
import type { BusinessNumber } from '../business-number.model';
import { type BusinessNumberAccessOption, keepChoices } from './number-access.model';

export type AccessOptions = readonly BusinessNumberAccessOption[];

/**
 * Returns the options for an access editor, which keep their choices while the numbers are read
 * again. They begin anew with each other `occasion`, and are null until the numbers are loaded.
 */
export function followNumbers(
  numbers: Signal<readonly BusinessNumber[] | undefined>,
  occasion: Signal<unknown>,
  createOptions: (numbers: readonly BusinessNumber[]) => AccessOptions | null,
): Signal<AccessOptions | null> {
  type Source = { options: AccessOptions | null; occasion: unknown };
  return linkedSignal<Source, AccessOptions | null>({
    source: () => {
      const known = numbers();
      return { options: known ? createOptions(known) : null, occasion: occasion() };
    },
    computation: ({ options, occasion: current }, previous) =>
      options && previous?.value && previous.source.occasion === current
        ? keepChoices(options, previous.value)
        : options,
  });
}
