import type { BreakdownPair, ReportColumnType } from '@data/reports/report.model';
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

/** Returns how the rows are sorted by the column, or null if they aren't. */
export function getColumnSorting(
  { id, ordering }: Pick<ReportColumn, 'id' | 'ordering'>,
  sorting: ReportSorting,
): ReportColumnSorting | null {
  const byDefault = getDefaultOrdering(ordering);
  return sorting[id] ?? (byDefault && getDefaultSorting(byDefault));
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
  const secondary = breakdowns?.secondary;
  const detailsType: ReportColumnType | undefined = columns.get(secondary ?? '')?.type;
  return shownIds
    .filter((id) => id !== secondary)
    .flatMap((id) => columns.get(id) ?? [])
    .map((column) => ({
      column,
      width: getColumnWidth(column, { isWide, detailsType }),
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
  let end = 0;
  return columns.filter((entry) => {
    const start = end;
    end += entry.width;
    return entry.column.primary || (end > left && start < left + width);
  });
}

/** Returns the sorting of all columns after the user has changed one of them. */
export function changeSorting(
  sorting: ReportSorting,
  { id, ordering }: Pick<ReportColumn, 'id' | 'ordering'>,
  changed: ReportColumnSorting | null,
): ReportSorting {
  if (!ordering.length) throw new Error('sorting is not allowed');
  const others = Object.entries(sorting).filter(([columnId]) => columnId !== id);
  return Object.fromEntries(changed ? [...others, [id, changed]] : others);
}
