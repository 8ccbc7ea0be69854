import { isGrouped, type ReportData } from '@data/reports/report.model';
import type { ReportItem } from './result-value.model';

export type ResultRow = {
  item: ReportItem;
  /** The index of the group that the row belongs to. */
  group: number;
  isChild: boolean;
  hasChildren: boolean;
  /** Whether the row is the last detail row of its group. */
  isLastChild: boolean;
};

/**
 * Returns the rows in groups. Each group starts with the row that is always visible, followed by
 * its detail rows.
 */
export function createRowGroups(
  { nodes }: Pick<ReportData, 'nodes'>,
  profileId: string,
): ResultRow[][] {
  const groups = isGrouped(nodes) ? nodes : nodes.map((total) => ({ total, details: [] }));
  return groups.map(({ total, details }, groupIndex) =>
    [total, ...details].map((report, position) => ({
      item: { profileId, report },
      group: groupIndex,
      isChild: position > 0,
      hasChildren: position === 0 && details.length > 0,
      isLastChild: position > 0 && position === details.length,
    })),
  );
}

export const listShownRows = (
  groups: readonly ResultRow[][],
  openGroups: ReadonlySet<number>,
): ResultRow[] =>
  groups.flatMap((rows, group) => (openGroups.has(group) ? rows : rows.slice(0, 1)));

/** With `singleSelection`, opening or closing a group also closes all other groups. */
export function toggleGroup(
  openGroups: ReadonlySet<number>,
  toggledGroup: number,
  { shouldOpen, singleSelection = false }: { shouldOpen: boolean; singleSelection?: boolean },
): ReadonlySet<number> {
  const newOpenGroups = new Set(singleSelection ? [] : openGroups);
  if (shouldOpen) newOpenGroups.add(toggledGroup);
  else newOpenGroups.delete(toggledGroup);
  return newOpenGroups;
}

const rowHeight = { low: 48, high: 64 };
/** The space between an open group and the next group. */
const gapBelowGroup = 12;

/** Returns the height in px, including the space below an open group. */
export const getRowHeight = ({ isLastChild }: ResultRow, isWide: boolean): number =>
  (isWide ? rowHeight.high : rowHeight.low) + (isLastChild ? gapBelowGroup : 0);
