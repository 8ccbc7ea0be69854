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
  const query = text.trim().toLowerCase();
  const isFound = ({ name }: ReportColumn) => name.toLowerCase().includes(query);
  return groups
    .map((group) => ({ ...group, columns: group.columns.filter(isFound) }))
    .filter(({ columns }) => columns.length > 0);
}

/** Returns only the first `count` columns, still in their groups. */
export function takeColumns(groups: readonly ColumnChoices[], count: number): ColumnChoices[] {
  let room = count;
  return groups
    .map((group) => {
      const columns = group.columns.slice(0, room);
      room -= columns.length;
      return { ...group, columns };
    })
    .filter(({ columns }) => columns.length > 0);
}

export function toggleColumn(
  selected: readonly string[],
  id: string,
  { isSingleChoice, columns }: ColumnChoices,
): string[] {
  if (isSingleChoice) {
    const others = difference(
      selected,
      columns.map((column) => column.id),
    );
    return [id, ...others];
  }
  return selected.includes(id) ? selected.filter((other) => other !== id) : [...selected, id];
}

/** Moves a column among the movable ones. Columns that can't be moved keep their position. */
export function moveColumn(
  selected: readonly string[],
  movable: readonly string[],
  { previousIndex, currentIndex }: { previousIndex: number; currentIndex: number },
): string[] {
  const order = movable.toSpliced(previousIndex, 1);
  order.splice(currentIndex, 0, ...movable.slice(previousIndex, previousIndex + 1));
  const positions = movable.map((id) => selected.indexOf(id)).sort((left, right) => left - right);
  return selected.map((id, position) => order[positions.indexOf(position)] ?? id);
}

/** Columns that compare periods are only available with a time breakdown. */
export function isAvailableWith(
  column: ReportColumn,
  { primary, secondary }: BreakdownPair,
  columns: readonly ReportColumn[],
): boolean {
  const isBreakdown = ({ id }: ReportColumn) => id === primary || id === secondary;
  return (
    !isTimeColumn(column) || columns.some((other) => isBreakdown(other) && isTimeColumn(other))
  );
}
