import {
  getDefaultSorting,
  type ReportColumnOrdering,
  type ReportColumnSorting,
  toggleSorting,
} from '@data/reports/report-sorting.model';

/**
 * Returns what a click on the head of a column does next. A default ordering has two steps. All
 * others have a third, in which the rows are not sorted by the column.
 */
export function getNextSorting(
  ordering: ReportColumnOrdering,
  sorting: ReportColumnSorting | null,
): ReportColumnSorting | null {
  const first = getDefaultSorting(ordering);
  if (!sorting) return first;
  const next = toggleSorting(sorting);
  return ordering.default || next.order !== first.order ? next : null;
}
