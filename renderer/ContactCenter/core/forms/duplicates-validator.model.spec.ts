/*
 * Runs the validator on plain objects that have just a `value`, which is the one property it
 * reads. The cases cover duplicates, empty entries and a value that isn't a list.
 */
import type { AbstractControl } from '@angular/forms';
import { duplicatesValidator } from './duplicates-validator.model';

const validate = duplicatesValidator({ removeDoubleSpaces: true, trim: true });

it.each([
  [['Ann  Lee', 'ann lee ', 'Bob'], { duplicates: ['ann lee'] }],
  [['Ann', 'Bob', null, null], null],
  ['Ann Ann', null],
])('finds the duplicates in %j', (value, errors) =>
  expect(validate({ value } as AbstractControl)).toEqual(errors),
);
