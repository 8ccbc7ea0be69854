/*
 * Checks the start and end of the date presets against a fixed clock. New York is the default
 * zone, which the presets use if no zone is passed. The cases sit near a clock change or midnight,
 * where the offset or the day is easy to get wrong.
 */
import { Settings } from 'luxon';
import { datePeriodPresets } from './date-period-presets.model';

beforeEach(() => {
  vi.useFakeTimers();
  Settings.defaultZone = 'America/New_York';
});
// The default zone is a global setting of Luxon, so it has to be reset like the clock.
afterEach(() => {
  vi.useRealTimers();
  Settings.defaultZone = 'system';
});

const [sunday, saturday] = ['2026-03-15T12:00:00-04:00', '2026-03-14T12:00:00-04:00'];

// "week" counts from Sunday: on Sunday, weekday 7, it has 7 % 7 + 1 = 1 day, and on Saturday,
// weekday 6, it has 7.
it.each([
  ['today', sunday, '2026-03-15T00:00:00.000-04:00', '2026-03-15T23:59:59.999-04:00'],
  ['yesterday', sunday, '2026-03-14T00:00:00.000-04:00', '2026-03-14T23:59:59.999-04:00'],
  // The clock went forward on the 8th.
  ['7days', saturday, '2026-03-08T00:00:00.000-05:00', '2026-03-14T23:59:59.999-04:00'],
  ['week', sunday, '2026-03-15T00:00:00.000-04:00', '2026-03-15T23:59:59.999-04:00'],
  ['week', saturday, '2026-03-08T00:00:00.000-05:00', '2026-03-14T23:59:59.999-04:00'],
  ['month', saturday, '2026-03-01T00:00:00.000-05:00', '2026-03-14T23:59:59.999-04:00'],
  // In New York it is still February.
  [
    'month',
    '2026-03-01T03:00:00Z',
    '2026-02-01T00:00:00.000-05:00',
    '2026-02-28T23:59:59.999-05:00',
  ],
])('%s at %s starts %s and ends %s', (id, now, start, end) => {
  vi.setSystemTime(now);
  expect(datePeriodPresets.get(id)?.date()).toEqual([start, end]);
});

// 03:00 UTC on the 22nd is 22:00 on the 21st in New York, so the period begins on the 21st.
it('"All time" begins on the day on which the account was created in the time zone of the user', () => {
  vi.setSystemTime(sunday);
  const allTime = datePeriodPresets.get('all-time');
  expect(allTime?.date('2024-02-22T03:00:00Z')).toEqual([
    '2024-02-21T00:00:00.000-05:00',
    '2026-03-15T23:59:59.999-04:00',
  ]);
  expect(() => allTime?.date()).toThrow('start date is required for "All time" period');
});

it('computes the presets in the given time zone', () => {
  vi.setSystemTime('2026-03-14T20:00:00-04:00'); // It is already Sunday in Sydney
  // The account was created at 07:00 on the 22nd in Sydney, a day later than in UTC.
  const read = (id: string) =>
    datePeriodPresets.get(id)?.date('2024-02-21T20:00:00Z', 'Australia/Sydney');
  const today = ['2026-03-15T00:00:00.000+11:00', '2026-03-15T23:59:59.999+11:00'];
  expect(read('today')).toEqual(today);
  expect(read('week')).toEqual(today);
  expect(read('yesterday')?.[0]).toBe('2026-03-14T00:00:00.000+11:00');
  expect(read('all-time')).toEqual(['2024-02-22T00:00:00.000+11:00', today[1]]);
});
