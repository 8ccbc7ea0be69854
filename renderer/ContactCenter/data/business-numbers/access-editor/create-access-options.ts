import { linkedSignal, type Signal } from '@angular/core';
import type { BusinessNumber } from '../business-number.model';
import { type BusinessNumberAccessOption, copyChoices } from './number-access.model';

export type AccessOptions = readonly BusinessNumberAccessOption[];

/**
 * Returns the options for an access editor, or null until the numbers are loaded. The user's
 * choices are kept when the numbers are reloaded, and discarded when `resetTrigger` changes.
 */
export function createAccessOptions(
  numbers: Signal<readonly BusinessNumber[] | undefined>,
  resetTrigger: Signal<unknown>,
  createOptions: (numbers: readonly BusinessNumber[]) => AccessOptions | null,
): Signal<AccessOptions | null> {
  type Source = { options: AccessOptions | null; trigger: unknown };
  return linkedSignal<Source, AccessOptions | null>({
    source: () => {
      const loadedNumbers = numbers();
      return {
        options: loadedNumbers ? createOptions(loadedNumbers) : null,
        trigger: resetTrigger(),
      };
    },
    computation: ({ options, trigger }, previous) => {
      const editedOptions = previous?.value;
      const isReset = previous?.source.trigger !== trigger;
      if (!options || !editedOptions || isReset) return options;
      return copyChoices(options, editedOptions);
    },
  });
}
