import type { ReportColumnOrdering, SortOrder } from '@data/reports/report-sorting.model';
import { getNextSorting } from './header-sorting.model';

it.each<[string, ReportColumnOrdering, (SortOrder | undefined)[]]>([
  ['steps down, up and back to unsorted', { id: 'calls' }, ['desc', 'asc', undefined, 'desc']],
  [
    'begins with the order of its own',
    { id: 'name', defaultOrder: 'asc' },
    ['asc', 'desc', undefined, 'asc'],
  ],
  [
    'never leaves a default unsorted',
    { id: 'time', default: true },
    ['desc', 'asc', 'desc', 'asc'],
  ],
])('%s', (_, ordering, expected) => {
  let sorting: ReturnType<typeof getNextSorting> = null;
  const orders = expected.map(() => (sorting = getNextSorting(ordering, sorting))?.order);
  expect(orders).toEqual(expected);
});
