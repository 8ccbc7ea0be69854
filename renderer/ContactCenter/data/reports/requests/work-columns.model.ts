/*
 * Chooses the work columns that fit the given breakdowns. If the list holds only plain strings,
 * they are returned as they are. As soon as it holds one variant, the strings are ignored and the
 * first variant whose patterns fit supplies the value.
 */
import type {
  ReportColumn,
  ReportColumnRequest,
  WorkColumn,
  WorkColumnPair,
} from '../report-profile.model';

type WorkColumns = readonly WorkColumn[] | WorkColumnPair;

export const isPair = (value: WorkColumns): value is WorkColumnPair => Array.isArray(value[0]);

function matchesBreakdown(pattern: string | undefined, { id, breakdownType }: ReportColumn) {
  if (pattern === 'any-time-breakdown') return breakdownType === 'time';
  return pattern === '*' || pattern === id;
}

/** Returns the work columns for these breakdowns. The primary breakdown must come first. */
export function pickWorkColumns(
  { workColumns }: ReportColumnRequest,
  breakdowns: readonly ReportColumn[],
): WorkColumns {
  const variants = workColumns.filter((item) => typeof item !== 'string');
  if (variants.length === 0) return workColumns.filter((item) => typeof item === 'string');

  // The patterns are compared by position: ['*', 'any-time-breakdown'] fits two breakdowns if the
  // second one is of type time, but never a single one.
  const matchesAllBreakdowns = (patterns: readonly string[]) =>
    patterns.length === breakdowns.length &&
    breakdowns.every((breakdown, index) => matchesBreakdown(patterns[index], breakdown));
  // The order of the variants matters, because one without combinations fits everything and hides
  // those after it.
  const matchingVariant = variants.find(({ breakdownIds: combinations = [] }) => {
    const isForAllCombinations = combinations.length === 0;
    return isForAllCombinations || combinations.some(matchesAllBreakdowns);
  });
  if (matchingVariant) return matchingVariant.value;
  const ids = breakdowns.map(({ id }) => id).join();
  throw new Error(`[pickWorkColumns]: workColumn is missed for breakdowns ${ids}`);
}
