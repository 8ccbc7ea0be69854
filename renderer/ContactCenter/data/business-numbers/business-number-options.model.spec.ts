/*
 * Checks the search, the state of the checkbox above the list and the test for North American
 * numbers. The search and checkbox cases share three options built with `toNumberOption`, the last
 * of which is disabled.
 */
import type { BusinessNumber } from './business-number.model';
import {
  filterNumberOptions,
  isNorthAmerican,
  summarizeSelection,
  toNumberOption,
} from './business-number-options.model';

const options = [
  ['+15125550100', 'Main line', true],
  ['+13125550199', 'Chicago office', true],
  ['+12125550123', 'New York', false],
].map(([number, label, isManageable]) =>
  toNumberOption({ number, label } as BusinessNumber, {
    isManageable: !!isManageable,
    notice: undefined,
  }),
);

// The case "-" guards against an empty number search: without its punctuation nothing is left, and
// an empty string would be found in every number. A search of blanks alone returns the whole list.
it.each([
  [' MAIN ', ['Main line']],
  ['mainline', ['Main line']],
  ['312 555', ['Chicago office']],
  ['+1212', ['New York']],
  ['(512) 555', ['Main line']],
  ['555-0123', ['New York']],
  ['-', []],
  ['555', ['Main line', 'Chicago office', 'New York']],
  ['  ', ['Main line', 'Chicago office', 'New York']],
  ['paris', []],
])('finds "%s"', (search, titles) => {
  expect(filterNumberOptions(options, search).map(({ title }) => title)).toEqual(titles);
});

// With one number selected, "Chicago office" can still be added, which makes the checkbox
// indeterminate.
it.each([
  ['nothing', [], { checked: false, indeterminate: false, disabled: false }],
  ['one', ['+15125550100'], { checked: false, indeterminate: true, disabled: false }],
  [
    'everything',
    options.map(({ id }) => id),
    { checked: true, indeterminate: false, disabled: false },
  ],
])('the checkbox above the list reflects a selection of %s', (_, selected, expected) => {
  expect(summarizeSelection(options, new Set(selected))).toEqual(expected);
});

it('recognizes North American numbers', () => {
  const numbers = ['+15125550100', '+441632960960'].map((number) => ({ number }) as BusinessNumber);
  expect(numbers.map(isNorthAmerican)).toEqual([true, false]);
});
