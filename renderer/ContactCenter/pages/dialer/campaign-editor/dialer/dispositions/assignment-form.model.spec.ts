/*
 * Checks the conversion between stored disposition assignments and the values of the menu form,
 * along with the summary of the retry rules. The conversions are tested as a round trip, so an
 * expected value that differs from the input shows what the form normalizes.
 */
import type { DispositionAssignment } from '@data/dispositions/disposition.model';
import {
  type AssignmentForm,
  normalizeForm,
  summarizeRetry,
  toAssignment,
  toAssignmentForm,
} from './assignment-form.model';

/**
 * One attempt is below the form's minimum of 2, which lets the tests show that a default taken
 * from the campaign is limited too.
 */
const defaults = { retryPeriodSecs: 1800, maxAttempts: 1 };
const custom = (retryPeriodSec: number, maxAttemptsPerRecord?: number): DispositionAssignment => ({
  resultCode: 'RetryCustom',
  customRetryConfig: { retryPeriodSec, maxAttemptsPerRecord },
});

it.each<[string, DispositionAssignment, boolean, DispositionAssignment]>([
  ['a final outcome', { resultCode: 'Final' }, true, { resultCode: 'Final' }],
  ['the campaign’s policy', { resultCode: 'Retry' }, true, { resultCode: 'Retry' }],
  ['custom rules', custom(3600, 5), true, custom(3600, 5)],
  ['a period between two units, rounded up', custom(90, 5), true, custom(120, 5)],
  [
    'attempts that an agent disposition can’t have',
    custom(3600, 5),
    false,
    { resultCode: 'RetryCustom', customRetryConfig: { retryPeriodSec: 3600 } },
  ],
])('converts %s to a form and back', (_, assignment, canSetMaxAttempts, expected) => {
  // A period of 90 seconds comes back as 120, since the form holds a whole number of one unit,
  // here 2 minutes.
  expect(toAssignment(toAssignmentForm(assignment, defaults, canSetMaxAttempts))).toEqual(expected);
});

it('starts custom rules with the campaign’s policy, and drops them for “Final”', () => {
  const retry: AssignmentForm = {
    code: 'Retry',
    customRules: true,
    retryPeriod: null,
    maxAttempts: null,
  };
  const filled = normalizeForm(retry, defaults, true);
  // The period of 1800 seconds becomes 30 minutes, and the single default attempt is raised to 2.
  expect(filled).toMatchObject({ retryPeriod: { type: 'minutes', value: 30 }, maxAttempts: 2 });
  // Entered numbers are limited as well: 25 is cut to the maximum of 20.
  expect(normalizeForm({ ...filled, maxAttempts: 25 }, defaults, true).maxAttempts).toBe(20);
  const final = { code: 'Final', customRules: false, retryPeriod: null, maxAttempts: null };
  expect(normalizeForm({ ...filled, code: 'Final' }, defaults, true)).toEqual(final);
});

it('marks only the rules that differ from the campaign’s policy', () => {
  expect(summarizeRetry({ resultCode: 'Final' }, defaults)).toBeNull();
  // The period is part of the custom rules but equals the campaign's 1800 seconds, so it isn't
  // marked. `isCustom` depends on the value, not on where it is stored.
  expect(summarizeRetry(custom(1800, 4), defaults)).toEqual({
    period: { value: 1800, isCustom: false },
    attempts: { value: 4, isCustom: true },
  });
});
