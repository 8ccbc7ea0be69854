/*
 * Tests how thread items are grouped into days, and then into parts of at most 50. The items are
 * bare objects with just the fields that the grouping reads. The tests of parts pass an earlier
 * result back in, because stable ids and object identity depend on it.
 */
import type { CommunicationItem } from '@data/communications/communication-item.model';
import { Settings } from 'luxon';
import { groupByDay, groupIntoParts } from './communication-days.model';

// Luxon's default zone is global, so without this the later tests would run in Chicago time.
afterEach(() => void (Settings.defaultZone = 'system'));

it("starts a new day at midnight in the user's time zone", () => {
  // Chicago is six hours behind UTC in February, so the first time is 23:59:59 on 7 February and
  // the second is midnight on 8 February.
  Settings.defaultZone = 'America/Chicago';
  const times = [
    '2026-02-08T05:59:59Z',
    '2026-02-08T06:00:00Z',
    '2026-02-08T23:00:00Z',
    '2026-03-08T12:00:00Z',
  ];
  const days = groupByDay(times.map((time) => ({ time }) as CommunicationItem));
  expect(days.map(({ items }) => items.length)).toEqual([1, 2, 1]);
});

const create = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, index) => ({
    requestGuid: String(from + index),
    time: new Date(Date.UTC(2026, 1, 8, 18) + (from + index) * 1000).toISOString(),
  })) as CommunicationItem[];

it('keeps items in their part when older and newer items are added', () => {
  const describe = (parts: ReturnType<typeof groupIntoParts>) =>
    parts.map(({ id, dayStart, items }) => [id, items.length, dayStart !== null]);
  const first = groupIntoParts(create(100, 130));
  // Items 70 to 99 form a new part. Part '100' gets its 30 items back and takes 20 new ones, up to
  // 149, so item 150 starts another part.
  const grown = groupIntoParts(create(70, 170), first);
  expect(describe(grown)).toEqual([
    ['70', 30, true],
    ['100', 50, false],
    ['150', 20, false],
  ]);
  expect(describe(groupIntoParts(create(20, 171), grown))).toEqual([
    ['20', 50, true],
    ['70', 30, false],
    ['100', 50, false],
    ['150', 21, false],
  ]);
});

it('returns unchanged parts as the same objects, so that they are not drawn again', () => {
  const items = create(0, 60);
  const [first, last] = groupIntoParts(items);
  // The second part had 10 items and takes the new one. The first is full and keeps the same item
  // objects, so it is reused.
  const [firstNow, lastNow] = groupIntoParts([...items, ...create(60, 61)], [first!, last!]);
  expect(firstNow).toBe(first);
  expect(lastNow?.items).toHaveLength(11);
});
