/*
 * Checks that describeAssignment adds a Period only when a custom retry applies.
 */
import { describeAssignment } from './disposition-event.model';

// 90 seconds is one and a half minutes and still counts as minutes, while 3600 seconds is exactly
// one hour.
it.each([
  [90, 'minutes'],
  [3600, 'hours'],
])('names the unit of a retry after %i seconds', (retryPeriodSec, Period) => {
  const assignment = { resultCode: 'RetryCustom', customRetryConfig: { retryPeriodSec } } as const;
  expect(describeAssignment(assignment)).toEqual({ Mode: 'retry', Rules: 'custom', Period });
});

it('names no unit if the campaign’s retry policy applies', () => {
  // Must be ignored below, because only RetryCustom reads it.
  const customRetryConfig = { retryPeriodSec: 60 };
  expect(describeAssignment({ resultCode: 'Retry', customRetryConfig })).toEqual({
    Mode: 'retry',
    Rules: 'default',
  });
  expect(describeAssignment({ resultCode: 'Final' })).toEqual({ Mode: 'final', Rules: 'default' });
});
