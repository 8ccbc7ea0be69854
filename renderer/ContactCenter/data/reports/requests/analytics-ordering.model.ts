import type { ReportColumn } from '../report-profile.model';
import {
  getDefaultOrdering,
  getDefaultSorting,
  type ReportColumnSorting,
  type ReportSorting,
} from '../report-sorting.model';

/** Maps aliases to sort directions. The first alias has the highest priority. */
export type Ordering = ReadonlyMap<string, string>;

function getDefault({ ordering }: ReportColumn): ReportColumnSorting | undefined {
  const matchingOrdering = getDefaultOrdering(ordering);
  return matchingOrdering ? getDefaultSorting(matchingOrdering) : undefined;
}

/** The secondary breakdown is sorted in the direction that the user has chosen for the primary one. */
function getSecondarySorting(
  secondary: ReportColumn,
  primary: ReportColumn,
  sorting: ReportSorting,
): ReportColumnSorting | undefined {
  const chosenSorting = sorting[primary.id];
  if (!chosenSorting) return getDefault(secondary);
  const id = sorting[secondary.id]?.id ?? secondary.ordering[0]?.id ?? '';
  return { id, order: chosenSorting.order };
}

export function buildOrdering(
  columns: readonly ReportColumn[],
  [primary, secondary]: readonly ReportColumn[],
  sorting: ReportSorting,
): Ordering {
  const ordering = new Map<string, string>();
  for (const column of columns) {
    const isSecondary = column === secondary && primary;
    const chosenSorting = isSecondary
      ? getSecondarySorting(column, primary, sorting)
      : (sorting[column.id] ?? getDefault(column));
    if (!chosenSorting) continue;
    const matchingOrdering = column.ordering.find(({ id }) => id === chosenSorting.id);
    if (!matchingOrdering?.columns)
      console.warn('[buildOrdering]: unknown ordering', chosenSorting.id);
    // Totals have no secondary value, so "NULLS FIRST" sorts them before their details.
    const direction = `${chosenSorting.order.toUpperCase()}${isSecondary ? ' NULLS FIRST' : ''}`;
    for (const alias of matchingOrdering?.columns ?? []) ordering.set(alias, direction);
  }
  return ordering;
}
