/*
 * Clicks one column header several times in a row and checks the order after each click. Each
 * result is fed into the next call.
 */
import type { ReportColumnOrdering, SortOrder } from '@data/reports/report-sorting.model';
import { getNextSorting } from './header-sorting.model';

it.each<[string, ReportColumnOrdering, (SortOrder | undefined)[]]>([
  [
    'changes from descending to ascending to unsorted',
    { id: 'calls' },
    ['desc', 'asc', undefined, 'desc'],
  ],
  [
    'starts with the default order of the column',
    { id: 'name', defaultOrder: 'asc' },
    ['asc', 'desc', undefined, 'asc'],
  ],
  [
    'never removes the default sorting',
    { id: 'time', default: true },
    ['desc', 'asc', 'desc', 'asc'],
  ],
])('%s', (_, ordering, expected) => {
  let sorting: ReturnType<typeof getNextSorting> = null;
  // A removed sorting is null, so its order becomes undefined, and the next click starts again
  // with the first order.
  const orders = expected.map(() => (sorting = getNextSorting(ordering, sorting))?.order);
  expect(orders).toEqual(expected);
});
