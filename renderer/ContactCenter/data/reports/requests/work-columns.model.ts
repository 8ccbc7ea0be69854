import type {
  ReportColumn,
  ReportColumnRequest,
  WorkColumn,
  WorkColumnPair,
} from '../report-profile.model';

type WorkColumns = readonly WorkColumn[] | WorkColumnPair;

export const isPair = (value: WorkColumns): value is WorkColumnPair => Array.isArray(value[0]);

/** Returns the column's work columns for these breakdowns, the primary one first. */
export function pickWorkColumns(
  { workColumns }: ReportColumnRequest,
  breakdowns: readonly ReportColumn[],
): WorkColumns {
  const fits = (pattern: readonly string[]) =>
    pattern.length === breakdowns.length &&
    breakdowns.every(({ id, breakdownType }, index) => {
      const part = pattern[index];
      if (part === 'any-time-breakdown') return breakdownType === 'time';
      return part === '*' || part === id;
    });
  const plain: WorkColumn[] = [];
  for (const item of workColumns) {
    if (typeof item === 'string') plain.push(item);
    else if (!item.breakdownIds?.length || item.breakdownIds.some(fits)) return item.value;
  }
  if (plain.length === workColumns.length) return plain;
  const ids = breakdowns.map(({ id }) => id).join();
  throw new Error(`[pickWorkColumns]: workColumn is missed for breakdowns ${ids}`);
}
