/*
 * Derives the columns and column groups of a log report from one list of log columns.
 */
import type { ReportColumn, ReportColumnGroup } from '../report-profile.model';

export type LogColumn = Omit<ReportColumn, 'groupType' | 'ordering' | 'request'> &
  Partial<Pick<ReportColumn, 'ordering'>>;

/**
 * `ordering` precedes the spread, so a column's own value wins; `groupType` follows it and is
 * fixed.
 */
export const toColumns = (columns: readonly LogColumn[]): ReportColumn[] =>
  columns.map((column) => ({ ordering: [], ...column, groupType: 'table' }));

export const toGroups = (
  columns: readonly LogColumn[],
  names: Record<string, string>,
): ReportColumnGroup[] =>
  Object.entries(names).map(([id, name]) => ({
    id,
    name,
    type: 'table',
    multiSelectDisabled: false,
    columns: columns.filter(({ groupId }) => groupId === id),
  }));
