import {
  getDefaultSorting,
  type ReportColumnOrdering,
  type ReportColumnSorting,
  toggleSorting,
} from '@data/reports/report-sorting.model';

/**
 * Returns the sorting after a click on a column header. The first click sorts by the column, the
 * second reverses the order, and the third removes the sorting. If the report is sorted by this
 * column by default, each further click only reverses the order.
 */
export function getNextSorting(
  ordering: ReportColumnOrdering,
  sorting: ReportColumnSorting | null,
): ReportColumnSorting | null {
  const firstSorting = getDefaultSorting(ordering);
  if (!sorting) return firstSorting;
  const wasClickedTwice = sorting.order !== firstSorting.order;
  const canRemoveSorting = !ordering.default;
  return wasClickedTwice && canRemoveSorting ? null : toggleSorting(sorting);
}
