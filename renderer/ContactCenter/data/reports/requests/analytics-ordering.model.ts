import type { ReportColumn } from '../report-profile.model';
import {
  getDefaultOrdering,
  getDefaultSorting,
  type ReportColumnSorting,
  type ReportSorting,
} from '../report-sorting.model';

/** Maps aliases to directions. The first one counts most. */
export type Ordering = ReadonlyMap<string, string>;

function getDefault({ ordering }: ReportColumn): ReportColumnSorting | undefined {
  const found = getDefaultOrdering(ordering);
  return found ? getDefaultSorting(found) : undefined;
}

/** The rows of a secondary breakdown follow the direction that was chosen for the primary one. */
function getSecondarySorting(
  secondary: ReportColumn,
  primary: ReportColumn,
  sorting: ReportSorting,
): ReportColumnSorting | undefined {
  const chosen = sorting[primary.id];
  if (!chosen) return getDefault(secondary);
  const id = sorting[secondary.id]?.id ?? secondary.ordering[0]?.id ?? '';
  return { id, order: chosen.order };
}

export function buildOrdering(
  columns: readonly ReportColumn[],
  [primary, secondary]: readonly ReportColumn[],
  sorting: ReportSorting,
): Ordering {
  const ordering = new Map<string, string>();
  for (const column of columns) {
    const isSecondary = column === secondary && primary;
    const chosen = isSecondary
      ? getSecondarySorting(column, primary, sorting)
      : (sorting[column.id] ?? getDefault(column));
    if (!chosen) continue;
    const found = column.ordering.find(({ id }) => id === chosen.id);
    if (!found?.columns) console.warn('[buildOrdering]: unknown ordering', chosen.id);
    // Totals have no secondary value. They come before their details.
    const direction = `${chosen.order.toUpperCase()}${isSecondary ? ' NULLS FIRST' : ''}`;
    for (const alias of found?.columns ?? []) ordering.set(alias, direction);
  }
  return ordering;
}
