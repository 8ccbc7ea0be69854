/*
 * Checks which rows `mapReportNode` groups, drops with a logged error, rejects or passes through.
 */
import { mapReportNode } from './group-rows.model';
import type { ReportNode } from './report.model';

/**
 * Without `employee` the row counts as a total. With `null` as the day it has no primary value.
 */
const row = (day: number | null, employee?: string): ReportNode => ({
  ...(day !== null && { day: [day] }),
  ...(employee && { employee: [employee] }),
});
const data = (...nodes: ReportNode[]) => ({
  nodes,
  breakdowns: { primary: 'day', secondary: 'employee' },
  requestDate: '2026-03-01T10:00:00Z',
});

it('groups the detail rows below their totals, and keeps the order of the totals', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue();
  // `lost` has an employee but no total for day 5, so it is logged and left out of the result.
  const [sunday, saturday, lost] = [row(7), row(6), row(5, 'ann')];
  const details = [row(7, 'ann'), row(7, 'bob')];
  expect(mapReportNode(data(sunday, ...details, lost, saturday)).nodes).toEqual([
    { total: sunday, details },
    { total: saturday, details: [] },
  ]);
  expect(error).toHaveBeenCalledOnce();
});

it('throws for a row without a primary value, and does not change reports with one breakdown', () => {
  expect(() => mapReportNode(data(row(null)))).toThrow("can't map primary breakdown");
  // `toBe` checks that the very same object comes back, not a copy.
  const flat = { ...data(row(7)), breakdowns: { primary: 'day' } };
  expect(mapReportNode(flat)).toBe(flat);
});
