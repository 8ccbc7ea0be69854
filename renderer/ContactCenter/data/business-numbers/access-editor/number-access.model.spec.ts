/*
 * Checks the plain functions behind the access editor on small lists of options, without rendering
 * anything. `createOption` takes two pairs of booleans, first what is ticked and then what may be
 * changed, each in the order calls, messages. Without the second pair, both rights may be changed.
 */
import {
  type BusinessNumberAccessOption,
  filterOptions,
  isFullyChosen,
  copyChoices,
  listTicked,
  summarizeColumn,
  tickColumn,
  toAccessSettingsUpdate,
} from './number-access.model';

const createOption = (
  number: string,
  [calls, messages]: [boolean, boolean],
  [mayCall, mayText]: [boolean, boolean] = [true, true],
): BusinessNumberAccessOption => ({
  number,
  label: `Line ${number}`,
  outgoing_calls_available: mayCall,
  outgoing_calls: calls,
  messages_available: mayText,
  messages,
});

it('an update contains only numbers that are still granted', () => {
  const calls = [
    { number: '+1512', access_type: 'selected' } as const,
    { number: '+1713', access_type: 'Archived' } as const,
    { number: '+1214', access_type: 0 } as const,
  ];
  // `messages` isn't passed in, yet the update has an empty list for it.
  const update = { all: false, calls: ['+1512'], messages: [] };
  expect(toAccessSettingsUpdate({ all: false, calls })).toEqual(update);
});

it('the checkbox of a column changes only the numbers that the user may change', () => {
  const options = [
    createOption('1', [true, false]),
    createOption('2', [false, false]),
    createOption('3', [true, false], [false, true]),
  ];
  // `count` includes the locked third number, giving 2. The other fields look only at the first
  // two numbers, of which one is ticked, hence `indeterminate`.
  const state = { count: 2, checked: false, indeterminate: true, disabled: false };
  expect(summarizeColumn(options, 'outgoing_calls')).toEqual(state);
  tickColumn(options, 'outgoing_calls', false);
  // The third number keeps its tick because its call access can't be changed.
  expect(listTicked(options)).toEqual({ calls: ['3'], messages: [] });
  tickColumn(options, 'messages', true);
  expect(summarizeColumn(options, 'messages')).toMatchObject({ checked: true, count: 3 });
  expect(isFullyChosen(options)).toBe(false); // The third number's call access is locked
  expect(summarizeColumn([], 'messages')).toMatchObject({ checked: false, disabled: true });
});

it('reloading the numbers keeps the user’s choices', () => {
  const previous = [createOption('1', [false, true]), createOption('2', [true, true])];
  const reloadedOptions = [
    { ...createOption('1', [true, true]), label: 'New label' },
    createOption('3', [true, false]),
  ];
  // Number 1 takes its old choices but the new label, number 2 is dropped because the reload lacks
  // it, and number 3 has no earlier choice, so it keeps its own.
  const options = copyChoices(reloadedOptions, previous);
  expect(options.map(({ label }) => label)).toEqual(['New label', 'Line 3']);
  expect(listTicked(options)).toEqual({ calls: ['3'], messages: ['1'] });
});

it.each([
  ['', false, ['+15125550100', '+17135550163']],
  ['LINE +1512', false, ['+15125550100']],
  ['5016', false, ['+17135550163']],
  ['512 555', false, []], // Stored numbers contain no spaces
  ['', true, ['+15125550100']],
])('finds "%s", only editable: %s', (search, onlyEditable, expected) => {
  // The first number allows only messages to be changed, which is enough to count as editable; the
  // second allows neither.
  const options = [
    createOption('+15125550100', [false, false], [false, true]),
    createOption('+17135550163', [true, true], [false, false]),
  ];
  // The search ignores case in labels and matches any part of a number, so "5016" finds the one
  // ending in 50163.
  const matchingOptions = filterOptions(options, { search, onlyEditable });
  expect(matchingOptions.map(({ number }) => number)).toEqual(expected);
});
