/*
 * Prepares report columns in groups for display and computes the next ordered list of selected
 * ids. The groups are built from the report structure, then narrowed by search text and by count,
 * and groups left empty are dropped at each stage. Toggling and moving work on ids alone and
 * return new arrays, so callers can keep the old selection for comparison.
 */
import { difference } from '@core/utils/array-utils.model';
import { type BreakdownPair, MISCELLANEOUS_GROUP_ID } from '@data/reports/report.model';
import {
  isTimeColumn,
  type ReportColumn,
  type ReportStructure,
} from '@data/reports/report-profile.model';

export type ColumnChoices = {
  id: string;
  name: string;
  /** Whether only one column of the group can be visible at a time. */
  isSingleChoice: boolean;
  columns: readonly ReportColumn[];
};

/** Returns the table columns in groups. Columns without a group form the last group. */
export function getColumnChoices({
  groups,
  columns,
}: Pick<ReportStructure, 'groups' | 'columns'>): ColumnChoices[] {
  // Only columns without a group id land here. One whose id matches no table group is in neither
  // part of the result.
  const ungrouped = columns.filter(({ groupId }) => !groupId);
  return [
    ...groups
      .filter(({ type }) => type === 'table')
      .map(({ id, name, multiSelectDisabled }) => ({
        id,
        name,
        isSingleChoice: multiSelectDisabled,
        columns: columns.filter(({ groupId }) => groupId === id),
      })),
    {
      id: MISCELLANEOUS_GROUP_ID,
      name: 'Miscellaneous',
      isSingleChoice: false,
      columns: ungrouped,
    },
  ].filter(({ columns }) => columns.length > 0);
}

export function searchColumns(groups: readonly ColumnChoices[], text: string): ColumnChoices[] {
  // A blank text becomes an empty query, which every name contains, so all columns are found.
  const query = text.trim().toLowerCase();
  const isFound = ({ name }: ReportColumn) => name.toLowerCase().includes(query);
  return groups
    .map((group) => ({ ...group, columns: group.columns.filter(isFound) }))
    .filter(({ columns }) => columns.length > 0);
}

/** Returns only the first `count` columns, still in their groups. */
export function takeColumns(groups: readonly ColumnChoices[], count: number): ColumnChoices[] {
  const takenGroups: ColumnChoices[] = [];
  let remainingCount = count;
  for (const group of groups) {
    // With a count of 12 and groups of 5, 4 and 6 columns, this takes 5, 4 and 3. Later groups get
    // an empty slice and are left out. Infinity stays Infinity after each subtraction, so nothing
    // is cut.
    const columns = group.columns.slice(0, remainingCount);
    if (columns.length > 0) takenGroups.push({ ...group, columns });
    remainingCount -= columns.length;
  }
  return takenGroups;
}

export function toggleColumn(
  selectedIds: readonly string[],
  toggledId: string,
  { isSingleChoice, columns }: ColumnChoices,
): string[] {
  if (isSingleChoice) {
    const groupIds = columns.map(({ id }) => id);
    // Removes all ids of the group, including the toggled one. Toggling the selected column again
    // therefore keeps it selected and puts it first.
    return [toggledId, ...difference(selectedIds, groupIds)];
  }
  const isSelected = selectedIds.includes(toggledId);
  return isSelected ? difference(selectedIds, [toggledId]) : [...selectedIds, toggledId];
}

/** Moves a column. The indexes count only movable columns, because locked columns stay in place. */
export function moveColumn(
  selectedIds: readonly string[],
  movableIds: readonly string[],
  { previousIndex, currentIndex }: { previousIndex: number; currentIndex: number },
): string[] {
  const reorderedMovableIds = [...movableIds];
  const movedIds = reorderedMovableIds.splice(previousIndex, 1);
  // The target index counts the list after the removal: moving a from 0 to 2 in a, b, c gives b,
  // c, a.
  reorderedMovableIds.splice(currentIndex, 0, ...movedIds);

  const newSelectedIds = [...selectedIds];
  for (const [index, replacedId] of movableIds.entries()) {
    // Looks in the original list, because the copy is already partly overwritten. Each movable id
    // must be selected, or its position would be -1. With fixed, a, b, c and the new order b, c,
    // a, positions 1 to 3 are refilled and fixed stays at 0.
    const position = selectedIds.indexOf(replacedId);
    newSelectedIds[position] = reorderedMovableIds[index] ?? replacedId;
  }
  return newSelectedIds;
}

/** Columns that compare periods are only available with a time breakdown. */
export function isColumnAvailable(
  column: ReportColumn,
  { primary, secondary }: BreakdownPair,
  allColumns: readonly ReportColumn[],
): boolean {
  if (!isTimeColumn(column)) return true;
  // Breakdowns are columns too, so their ids are looked up among all columns. Without a breakdown
  // nothing matches, and the column is unavailable.
  const selectedBreakdowns = allColumns.filter(({ id }) => id === primary || id === secondary);
  return selectedBreakdowns.some(isTimeColumn);
}
