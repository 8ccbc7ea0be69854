/*
 * Checks the pure date functions behind the calendar: month layout, the effect of a click, range
 * markings, tooltips and the tab stop. Most cases use March 2026, which begins on a Sunday and so
 * fills its first row from the first column. The range from March 10 to 20 has different times at
 * its ends, which reveals whose time a moved date keeps.
 */
import type { DateList } from '../days.model';
import {
  CalendarWeekDay,
  getSelectionBackgrounds,
  getDayPosition,
  getMonthDays,
  getPotentialDates,
  getRangeTooltip,
  getTabStopDay,
} from './date-picker-item.model';

const march = { year: 2026, month: 3 };

// The last two columns are the empty cells before day 1 and the total number of cells. At least
// one empty cell follows the last day: October has 4 + 31 = 35 cells, yet a sixth row makes 42.
it.each([
  ['February that fills four rows', 2015, 2, CalendarWeekDay.Sunday, 0, 35],
  ['a month that ends with its fifth row', 2026, 10, CalendarWeekDay.Sunday, 4, 42],
  ['a month that begins in the last column', 2026, 8, CalendarWeekDay.Sunday, 6, 42],
  [
    'a month that begins on Sunday, the last day of the week',
    2026,
    3,
    CalendarWeekDay.Monday,
    6,
    42,
  ],
  ['a leap year', 2024, 2, CalendarWeekDay.Sunday, 4, 35],
])('lays out %s', (_, year, month, firstWeekDay, blanks, cells) => {
  const days = getMonthDays({ year, month }, firstWeekDay);
  expect([days.indexOf(1), days.length]).toEqual([blanks, cells]);
});

// A clicked day gets the time of the first selected date.
const [start, end] = ['2026-03-10T08:15:00.000-04:00', '2026-03-20T17:45:00.000-04:00'];
const click = (day: number) => `2026-03-${String(day).padStart(2, '0')}T08:15:00.000-04:00`;

// A lone start is replaced by an earlier click, but an explicit null end is filled even if that
// puts the dates out of order. A moved end keeps its own time, 17:45, and does not take the 08:15
// of the click.
it.each<[string, DateList | null, number, DateList]>([
  ['begins', null, 5, [click(5)]],
  ['moves a lone start back', [start], 5, [click(5)]],
  ['ends on a later day', [start], 12, [start, click(12)]],
  ['ends on the day it began', [start], 10, [start, start]],
  ['moves the start back', [start, end], 5, [click(5), end]],
  ['moves the end', [start, end], 25, [start, '2026-03-25T17:45:00.000-04:00']],
  ['shrinks to the first day', [start, end], 10, [start, '2026-03-10T17:45:00.000-04:00']],
  ['shrinks to the last day', [start, end], 20, [click(20), end]],
  ['fills an empty end, whatever the day', [start, null], 5, [start, click(5)]],
])('a click in a range %s', (_, dates, day, expected) => {
  expect(getPotentialDates(click(day), dates, 2)).toEqual(expected);
});

it('a click on a single date replaces it', () => {
  expect(getPotentialDates(click(5), [start], 1)).toEqual([click(5)]);
});

it('marks the ends of a range', () => {
  const positions = ['2026-03-10', '2026-03-15', '2026-03-20'];
  expect(positions.map((day) => getDayPosition(day, [start, end]))).toEqual([
    'first',
    null,
    'last',
  ]);
  // Without an end, the start counts as both ends.
  expect(getDayPosition('2026-03-10', [start, null])).toBe('both');
});

it.each<[string, DateList, number, [area: string, style: string][]]>([
  [
    'within the month',
    [start, end],
    2,
    [
      ['3 / 3 / 4 / 8', 'all'],
      ['4 / 1 / 5 / 7', 'all'],
    ],
  ],
  ['from the month before', ['2026-02-20', '2026-03-03'], 2, [['2 / 1 / 3 / 4', 'start']]],
  [
    'into the next month',
    ['2026-03-27', '2026-04-03'],
    2,
    [
      ['5 / 6 / 6 / 8', 'all'],
      ['6 / 1 / 7 / 4', 'end'],
    ],
  ],
  ['elsewhere', ['2026-04-01', '2026-04-03'], 2, []],
  ['of one day', [start, start], 2, []],
  ['without an end', [start], 2, []],
  ['of a single date', [start], 1, [['3 / 3 / 4 / 4', 'all']]],
])('draws the bands of a range %s', (_, dates, valueCount, expected) => {
  const days = getMonthDays(march, CalendarWeekDay.Sunday);
  const effects = getSelectionBackgrounds(days, march, dates, valueCount);
  expect(effects.map(({ area, style }) => [area, style])).toEqual(expected);
});

// Both end days count, so March 10 to 20 is 11 days. In a range, the date that differs from the
// current selection is bold.
it.each<[string, DateList, DateList | null, string, string]>([
  [
    // The clocks go back on November 1, so the range lasts 30 days and an hour.
    'whole days over the autumn clock change',
    ['2026-10-10T00:00:00.000-04:00', '2026-11-08T23:59:59.999-05:00'],
    ['2026-10-10T00:00:00.000-04:00'],
    '30 days',
    'Oct 10, 2026 – <b>Nov 8, 2026</b>',
  ],
  ['a moved start', [start, end], [end, end], '11 days', '<b>Mar 10, 2026</b> – Mar 20, 2026'],
  ['a single day', [start, start], [start], 'Single day', 'Mar 10, 2026'],
])('the tooltip shows the length of %s', (_, potential, selected, body, note) => {
  expect(getRangeTooltip(potential, selected)).toEqual({ body, note });
});

// Dates that are empty or in another month are skipped, which leaves March 12. March 30 is after
// `maxDate`, so it becomes 24, and without any preferred date the first allowed day is used.
it('the Tab key moves the focus to a day that can be selected', () => {
  const bounds = { minDate: '2026-03-05', maxDate: '2026-03-24' };
  expect(getTabStopDay(march, bounds, [null, '2026-02-09', '2026-03-12'])).toBe(12);
  expect(getTabStopDay(march, bounds, ['2026-03-30'])).toBe(24);
  expect(getTabStopDay(march, bounds, [])).toBe(5);
});
