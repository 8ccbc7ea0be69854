import { isDefined } from '@core/utils/value-utils.model';
import type { BreakdownPair } from '@data/reports/report.model';
import type { ReportColumn } from '@data/reports/report-profile.model';
import {
  getDefaultOrdering,
  getDefaultSorting,
  type ReportColumnSorting,
  type ReportSorting,
} from '@data/reports/report-sorting.model';
import { getColumnWidth } from './column-layout.model';

export type ResultColumn = {
  column: ReportColumn;
  /** In px. */
  width: number;
  sorting: ReportColumnSorting | null;
};

/** Returns the column's chosen or default sorting, or null if the column has neither. */
export function getColumnSorting(
  { id, ordering }: Pick<ReportColumn, 'id' | 'ordering'>,
  sorting: ReportSorting,
): ReportColumnSorting | null {
  const chosenSorting = sorting[id];
  if (chosenSorting) return chosenSorting;
  const defaultOrdering = getDefaultOrdering(ordering);
  return defaultOrdering ? getDefaultSorting(defaultOrdering) : null;
}

/**
 * Returns the columns in the order of `shownIds`. Leaves out the secondary breakdown, because
 * detail rows show it in the first column.
 */
export function arrangeColumns(
  columns: ReadonlyMap<string, ReportColumn>,
  shownIds: readonly string[],
  {
    breakdowns,
    sorting,
    isWide,
  }: { breakdowns?: BreakdownPair; sorting: ReportSorting; isWide: boolean },
): ResultColumn[] {
  const secondaryId = breakdowns?.secondary;
  const secondaryColumn = secondaryId ? columns.get(secondaryId) : undefined;
  return shownIds
    .filter((id) => id !== secondaryId)
    .map((id) => columns.get(id))
    .filter(isDefined)
    .map((column) => ({
      column,
      width: getColumnWidth(column, { isWide, secondaryType: secondaryColumn?.type }),
      sorting: getColumnSorting(column, sorting),
    }));
}

/**
 * Returns the primary column and all columns that are at least partly visible. `left` and `width`
 * are in px.
 */
export function findColumnsInView(
  columns: readonly ResultColumn[],
  { left, width }: { left: number; width: number },
): ResultColumn[] {
  const columnsInView: ResultColumn[] = [];
  let columnStart = 0;
  for (const entry of columns) {
    const columnEnd = columnStart + entry.width;
    const isInView = columnEnd > left && columnStart < left + width;
    const isPinned = entry.column.primary;
    if (isInView || isPinned) columnsInView.push(entry);
    columnStart = columnEnd;
  }
  return columnsInView;
}

/** Replaces the sorting of one column. If `columnSorting` is null, removes that sorting. */
export function changeSorting(
  sorting: ReportSorting,
  { id, ordering }: Pick<ReportColumn, 'id' | 'ordering'>,
  columnSorting: ReportColumnSorting | null,
): ReportSorting {
  if (ordering.length === 0) throw new Error('sorting is not allowed');
  const otherSortings = Object.entries(sorting).filter(([columnId]) => columnId !== id);
  return Object.fromEntries(
    columnSorting ? [...otherSortings, [id, columnSorting]] : otherSortings,
  );
}
