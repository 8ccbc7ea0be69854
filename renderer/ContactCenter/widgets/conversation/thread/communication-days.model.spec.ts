import type { CommunicationItem } from '@data/communications/communication-item.model';
import { Settings } from 'luxon';
import { groupByDay } from './communication-days.model';

afterEach(() => void (Settings.defaultZone = 'system'));

it("begins a day at midnight in the user's zone", () => {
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
