/*
 * Tests the draft functions with fixed ISO dates, mostly comparing whole drafts, so that a wrong
 * flag fails as well as a wrong date.
 */
import {
  completeDraft,
  type DateRangeDraft,
  editDates,
  emptyDraft,
  isRangeAllowed,
  selectDays,
  showInZone,
} from './date-range-picker.model';

const noon = '2026-03-05T12:00:00.000-05:00';
/**
 * The offset stays -05:00 wherever the tests run, because the model parses dates with their own
 * zone.
 */
const wholeDay = {
  ...emptyDraft,
  dates: ['2026-03-05T00:00:00.000-05:00', '2026-03-05T23:59:59.999-05:00'],
  isFullDay: true,
};

it.each([
  ['a lone start', [noon], wholeDay],
  ['a lone end', [null, noon], wholeDay],
  ['nothing', [], emptyDraft],
])('completes a selection of %s before it is applied', (_, dates, applied) => {
  const draft: DateRangeDraft = { ...emptyDraft, dates };
  expect(completeDraft(draft)).toEqual(applied);
  // With a limit of 30, one whole day passes, but an empty selection fails because both dates are
  // required.
  expect(isRangeAllowed(completeDraft(draft).dates, 30)).toBe(dates.length > 0);
});

it('selects a single day as a whole, unless it has times', () => {
  const evening = '2026-03-05T18:00:00.000-05:00';
  expect(selectDays(emptyDraft, [noon, noon])).toEqual(wholeDay);
  expect(selectDays(emptyDraft, [noon, evening])).toEqual({
    ...emptyDraft,
    dates: [noon, evening],
  });
});

it('extends an end that was limited to the current minute when it moves to another day', () => {
  const end = '2026-03-06T18:00:59.999-05:00';
  expect(editDates({ ...emptyDraft, isEndLimitedToNow: true }, [noon, end])).toEqual({
    ...emptyDraft,
    dates: [noon, '2026-03-06T23:59:59.999-05:00'],
  });
  // Without the flag, the same end at second 59 is kept.
  expect(editDates(emptyDraft, [noon, end]).dates).toEqual([noon, end]);
});

it('converts the last selectable date to the time zone of the calendar', () => {
  // 20:00 at -05:00 is 01:00 UTC on the next day, which is 10:00 in Tokyo.
  expect(showInZone('2026-03-05T20:00:00.000-05:00', 'Asia/Tokyo')).toMatch(/^2026-03-06T10:00/);
});
