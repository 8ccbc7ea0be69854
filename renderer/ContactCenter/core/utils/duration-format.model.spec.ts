/*
 * Checks the conversion of seconds to clocks, short labels and words, and of clocks back to
 * seconds. The tables concentrate on rounding, negative or missing values, and the limits at which
 * the format changes.
 */
import {
  addSecondsToClock,
  formatClock,
  formatDurationShort,
  formatDurationWords,
  parseClock,
} from './duration-format.model';

const day = 86_400;

// A value of -0.4 rounds to zero, so it gets no minus sign.
it.each([
  [65, '01:05', '00:01:05'],
  [3725, '01:02:05', '01:02:05'],
  [-65, '-01:05', '-00:01:05'],
  [-0.4, '00:00', '00:00:00'],
  [360_000, '100:00:00', '100:00:00'],
  [undefined, '00:00', '00:00:00'],
])('formats %s seconds as %s, in full as %s', (seconds, short, full) => {
  expect(formatClock(seconds)).toBe(short);
  expect(formatClock(seconds, { full: true })).toBe(full);
});

// 90,000 seconds are 25 hours: the short form keeps the extra hour, while the full form drops it.
it.each([
  [59, '00:59', '00:00:59'],
  [3900, '1h 5m', '01:05:00'],
  [90_000, '1d 1h', '1 day'],
  [2 * day, '2d 0h', '2 days'],
  [1000 * day, '999d+', '999d+'],
])('shortens %i seconds to %s, in full to %s', (seconds, short, full) => {
  expect(formatDurationShort(seconds)).toBe(short);
  expect(formatDurationShort(seconds, { full: true })).toBe(full);
});

// 400 days are split into 365, 30 and 5. Units with a count of zero are left out, and the space
// after the last word stays.
it.each([
  [0, ''],
  [120, '2 min '],
  [90_061, '1 day 1 hour 1 min 1 sec'],
  [400 * day, '1 year 1 month 5 days '],
])('formats %i seconds in words', (seconds, words) =>
  expect(formatDurationWords(seconds)).toBe(words),
);

it.each([
  ['1:02:03', 3723],
  ['02:03', 123],
  ['', 0],
])('parses "%s"', (clock, seconds) => expect(parseClock(clock)).toBe(seconds));

// "09:00" means nine minutes, so adding an hour gives 01:09:00.
it.each([
  ['23:59:00', 120, '23:59:59', '00:01:00'],
  ['00:00:30', -60, '00:00:00', '23:59:30'],
  ['09:00', 3600, '01:09:00', '01:09:00'],
])('changes %s by %i seconds, up to midnight or beyond it', (clock, seconds, clamped, wrapped) => {
  expect(addSecondsToClock(clock, seconds)).toBe(clamped);
  expect(addSecondsToClock(clock, seconds, false)).toBe(wrapped);
});
