import type { ReportColumn } from '../report-profile.model';
import {
  getDefaultOrdering,
  getDefaultSorting,
  type ReportColumnSorting,
  type ReportSorting,
} from '../report-sorting.model';

/** Maps aliases to sort directions. The first alias has the highest priority. */
export type Ordering = ReadonlyMap<string, string>;

function getDefaultColumnSorting({ ordering }: ReportColumn): ReportColumnSorting | undefined {
  const defaultOrdering = getDefaultOrdering(ordering);
  return defaultOrdering ? getDefaultSorting(defaultOrdering) : undefined;
}

/** The secondary breakdown has the same sort direction as the primary breakdown. */
function getSecondarySorting(
  secondary: ReportColumn,
  primary: ReportColumn,
  sorting: ReportSorting,
): ReportColumnSorting | undefined {
  const primarySorting = sorting[primary.id];
  if (!primarySorting) return getDefaultColumnSorting(secondary);
  const orderingId = sorting[secondary.id]?.id ?? secondary.ordering[0]?.id ?? '';
  return { id: orderingId, order: primarySorting.order };
}

/**
 * Sorts the total of each group before the group's details. In a total, the column of the secondary
 * breakdown is null.
 */
const TOTALS_FIRST = 'NULLS FIRST';

export function buildOrdering(
  columns: readonly ReportColumn[],
  [primary, secondary]: readonly ReportColumn[],
  sorting: ReportSorting,
): Ordering {
  const directionsByAlias = new Map<string, string>();
  for (const column of columns) {
    const isSecondary = primary !== undefined && column === secondary;
    const columnSorting = isSecondary
      ? getSecondarySorting(column, primary, sorting)
      : (sorting[column.id] ?? getDefaultColumnSorting(column));
    if (!columnSorting) continue;
    const direction = columnSorting.order.toUpperCase();
    for (const alias of findSortedAliases(column, columnSorting.id)) {
      directionsByAlias.set(alias, isSecondary ? `${direction} ${TOTALS_FIRST}` : direction);
    }
  }
  return directionsByAlias;
}

function findSortedAliases(column: ReportColumn, orderingId: string): readonly string[] {
  const aliases = column.ordering.find(({ id }) => id === orderingId)?.columns;
  if (!aliases) console.warn('[buildOrdering]: unknown ordering', orderingId);
  return aliases ?? [];
}
