/*
 * Checks the week and weekday texts, including the error for an index past Saturday.
 */
import { formatWeekDay, formatWeekPeriod } from './period-texts.model';

// January 7, 2024 is a Sunday and starts its own week, while Monday, January 8 already gives the
// week of the following Sunday, January 14.
it.each([
  ['2024-01-07', 'Jan 7, 2024 – Jan 13, 2024'],
  ['2024-01-07T00:00:00+11:00', 'Jan 7, 2024 – Jan 13, 2024'],
  ['2024-01-08', 'Jan 14, 2024 – Jan 20, 2024'],
])('formats the week of %s', (date, text) => expect(formatWeekPeriod(date)).toBe(text));

it('numbers the days of the week from Sunday', () => {
  expect([0, 6].map(formatWeekDay)).toEqual(['Sunday', 'Saturday']);
  expect(() => formatWeekDay(7)).toThrow('cannot be more than 6');
});
