/*
 * Checks how the results table chooses its columns, finds those in view and changes their sorting.
 * The tests share a small map of columns, keyed by id as in the table.
 */
import type { ReportColumn } from '@data/reports/report-profile.model';
import { arrangeColumns, changeSorting, findColumnsInView } from './result-columns.model';

/**
 * By default `ordering` is empty, and `changeSorting` throws for such a column. Tests that sort
 * must pass an ordering.
 */
const column = (id: string, more: Partial<ReportColumn> = {}): ReportColumn => ({
  id,
  name: id,
  type: 'number',
  groupId: '',
  groupType: 'table',
  ordering: [],
  ...more,
});
const columns = new Map(
  [
    column('employee', { ordering: [{ id: 'by-name', default: true, defaultOrder: 'asc' }] }),
    column('week'),
    column('calls', { ordering: [{ id: 'by-calls' }] }),
  ].map((entry) => [entry.id, entry]),
);

it('leaves out the secondary breakdown and columns that no longer exist', () => {
  const shown = arrangeColumns(columns, ['employee', 'week', 'gone', 'calls'], {
    breakdowns: { primary: 'employee', secondary: 'week' },
    sorting: {},
    isWide: true,
  });
  // No sorting was chosen, so `employee` falls back to its default ordering. `calls` can be sorted
  // but has no default, which gives null.
  expect(shown.map(({ column, sorting }) => [column.id, sorting])).toEqual([
    ['employee', { id: 'by-name', order: 'asc' }],
    ['calls', null],
  ]);
});

it('finds columns that are at least partly visible, and the primary one', () => {
  const widths = { name: 100, gone: 50, cutAtLeft: 50, whole: 50, cutAtRight: 50, later: 50 };
  const shown = Object.entries(widths).map(([id, width]) => {
    return { column: column(id, { primary: id === 'name' }), width, sorting: null };
  });
  // The view spans 150 to 251 px. `gone` ends exactly at 150 and is left out, while `cutAtRight`
  // starts at 250 and is kept for a single pixel. `name` ends at 100 but is primary.
  const inView = findColumnsInView(shown, { left: 150, width: 101 });
  expect(inView.map(({ column }) => column.id)).toEqual([
    'name',
    'cutAtLeft',
    'whole',
    'cutAtRight',
  ]);
});

it('changes the sorting by one column and keeps the other columns', () => {
  const employee = { id: 'by-name', order: 'desc' } as const;
  const calls = { id: 'by-calls', order: 'asc' } as const;
  // A map keeps the order of insertion, so the third entry is `calls`.
  const [, , byCalls] = [...columns.values()];
  const sorting = changeSorting({ employee }, byCalls!, calls);
  expect(sorting).toEqual({ employee, calls });
  expect(changeSorting(sorting, byCalls!, null)).toEqual({ employee });
});
