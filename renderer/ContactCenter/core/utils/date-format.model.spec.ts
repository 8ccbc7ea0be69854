import { DateTime, Settings } from 'luxon';
import { formatExactTime, formatUserDate, formatUserTime } from './date-format.model';

it.each([
  ['a text, in the asked zone', '2026-03-01T14:30:00+02:00', false, '12:30'],
  ['a text, with its own clock', '2026-03-01T14:30:00+02:00', true, '14:30'],
  ['a date', new Date('2026-03-01T14:30:00Z'), false, '14:30'],
  ['a date-time', DateTime.fromISO('2026-03-01T14:30:00Z'), false, '14:30'],
  ['nothing', null, false, ''],
  ['what is no date', 'soon', false, ''],
])('writes %s', (_, value, keepLocalTime, text) => {
  expect(formatUserDate(value, 'HH:mm', 'UTC', keepLocalTime)).toBe(text);
});

it.each(['2026-03-01T22:05:09Z', '2026-03-01T22:05:09', new Date('2026-03-01T22:05:09Z'), 'soon'])(
  'writes the exact time of %s as with a format',
  (value) => {
    const text = formatUserDate(value, 'MMM d, yyyy, hh:mm:ss a', 'America/Chicago');
    expect(formatExactTime(value, 'America/Chicago')).toBe(text);
  },
);

it('writes a short date without a format', () => {
  const date = DateTime.fromISO('2026-03-01T14:30:00Z', { locale: 'en-US' });
  expect(formatUserDate(date, undefined, 'UTC')).toBe('3/1/2026');
});

it('writes the time of day as the zone of the user has it, also after a change', () => {
  for (const [zone, text] of [
    ['America/Chicago', '12:05 AM'],
    ['Asia/Tokyo', '03:05 PM'],
  ]) {
    Settings.defaultZone = zone!;
    expect(formatUserTime('2026-03-01T06:05:00Z')).toBe(text);
  }
  Settings.defaultZone = 'system';
  expect(formatUserTime('soon')).toBe('');
});
