/*
 * Checks which index findNextTab returns for a start index and a step of 1 or -1, including
 * wrapping, disabled tabs and a start without any selection.
 */
import { findNextTab } from './tab-list.model';

const on = { disabled: false };
const off = { disabled: true };

it.each<[string, { disabled: boolean }[], number, 1 | -1, number]>([
  ['skips a disabled tab', [on, off, on], 0, 1, 2],
  ['wraps at the end', [on, off, on], 2, 1, 0],
  ['wraps at the start', [on, off, on], 0, -1, 2],
  ['stays if all other tabs are disabled', [on, off, off], 0, 1, 0],
  ['starts with the first tab if none is selected', [on, on], -1, 1, 0],
])('%s', (_, tabs, start, step, expected) => expect(findNextTab(tabs, start, step)).toBe(expected));
