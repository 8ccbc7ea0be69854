/*
 * Checks how result codes are classified, and how response bodies are told apart by their members.
 */
import {
  isExceptionMessage,
  isNotFail,
  isObjectOperationStatus,
  isSuccess,
} from './operation-status.model';

it.each([
  ['upd', true, true],
  ['pupd', false, true],
  ['nochanges', false, true],
  ['fupd', false, false],
])('classifies the result code %s', (code, success, notFail) => {
  // A partial update is no success but no failure either, so the two functions differ.
  expect(isSuccess(code)).toBe(success);
  expect(isNotFail(code)).toBe(notFail);
});

it('distinguishes the two kinds of response bodies of failed requests', () => {
  const bodies = [
    { status: 'fupd' },
    { message: 'Busy', details: '' },
    { message: 'x' },
    'x',
    null,
  ];
  // An empty `details` still counts, because only the member's presence matters.
  expect(bodies.map(isObjectOperationStatus)).toEqual([true, false, false, false, false]);
  expect(bodies.map(isExceptionMessage)).toEqual([false, true, false, false, false]);
});
