/*
 * Checks at which moments, and to which accounts, a hint is shown, by setting a fake clock to the
 * edges of its period. The period runs from 25 April to 2 May, and both ends belong to it.
 */
import { getOnboardingData, isFeatureUpcoming } from './feature-hints.model';

const hint = {
  featureId: 'roles',
  dateStart: '2024-04-25',
  durationInDays: 7,
  title: '',
  text: '',
};
/**
 * Has the same feature id as `hint`. The first match wins, so this later period must not affect
 * the results.
 */
const second = { ...hint, dateStart: '2024-05-25' };
const created = (CreatedDateTime: string) => ({ CreatedDateTime });
const old = created('2020-01-01T00:00:00Z');

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// An empty creation date gives an invalid date, which is never earlier than the start, so the hint
// stays hidden.
it.each([
  ['before its start', '2024-04-24T23:59:59.999Z', old, false],
  ['at its start', '2024-04-25T00:00:00Z', old, true],
  ['at its end', '2024-05-02T00:00:00Z', old, true],
  ['after its end', '2024-05-02T00:00:00.001Z', old, false],
  ['to an account created at its start', '2024-04-26', created('2024-04-25T00:00:00Z'), false],
  [
    'to an account created just before its start',
    '2024-04-26',
    created('2024-04-24T23:59:59.999Z'),
    true,
  ],
  ['to an account of unknown age', '2024-04-26', created(''), false],
])('decides whether to show a hint %s', (_, now, limits, show) => {
  vi.setSystemTime(now);
  expect(getOnboardingData(limits, { onboardings: [hint, second] }, 'roles').show).toBe(show);
});

it('a feature is upcoming until its first day', () => {
  vi.setSystemTime('2024-04-24T23:59:59Z');
  expect(isFeatureUpcoming({ onboardings: [hint] }, 'roles')).toBe(true);
  expect(isFeatureUpcoming({ onboardings: [hint] }, 'Roles')).toBe(false);
  vi.setSystemTime('2024-04-25T00:00:00Z');
  expect(isFeatureUpcoming({ onboardings: [hint] }, 'roles')).toBe(false);
});
