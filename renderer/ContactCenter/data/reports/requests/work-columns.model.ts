import type {
  ReportColumn,
  ReportColumnRequest,
  WorkColumn,
  WorkColumnPair,
} from '../report-profile.model';

type WorkColumns = readonly WorkColumn[] | WorkColumnPair;

export const isPair = (value: WorkColumns): value is WorkColumnPair => Array.isArray(value[0]);

/** Returns the work columns for these breakdowns. The primary breakdown must come first. */
export function pickWorkColumns(
  { workColumns }: ReportColumnRequest,
  breakdowns: readonly ReportColumn[],
): WorkColumns {
  const matchesBreakdowns = (pattern: readonly string[]) =>
    pattern.length === breakdowns.length &&
    breakdowns.every(({ id, breakdownType }, index) => {
      const part = pattern[index];
      if (part === 'any-time-breakdown') return breakdownType === 'time';
      return part === '*' || part === id;
    });
  const plainWorkColumns: WorkColumn[] = [];
  for (const item of workColumns) {
    if (typeof item === 'string') plainWorkColumns.push(item);
    else if (!item.breakdownIds?.length || item.breakdownIds.some(matchesBreakdowns))
      return item.value;
  }
  if (plainWorkColumns.length === workColumns.length) return plainWorkColumns;
  const ids = breakdowns.map(({ id }) => id).join();
  throw new Error(`[pickWorkColumns]: workColumn is missed for breakdowns ${ids}`);
}
