import { includes } from '@core/utils/array-utils.model';
import {
  type RecordListColumnCode,
  type RecordListColumnMatch,
  type RecordListColumnMetadata,
  recordListPhoneColumns,
} from '@data/record-lists/record-list.model';

/** Maps the index of each file column to the record field that the column is imported into. */
export type ColumnMatches = ReadonlyMap<number, RecordListColumnCode>;

/** The record fields, in the order in which the menu shows them. */
export const ColumnCodeLabel: readonly { code: RecordListColumnCode; label: string }[] = [
  { code: 'FirstName', label: 'First Name' },
  { code: 'MiddleName', label: 'Middle Name' },
  { code: 'LastName', label: 'Last Name' },
  ...recordListPhoneColumns.map((code) => ({ code, label: code.replace('Phone', 'Phone ') })),
  { code: 'Comment', label: 'Notes' },
];

const labels = new Map(ColumnCodeLabel.map(({ code, label }) => [code, label]));
export const findFieldLabel = (code: RecordListColumnCode | undefined): string =>
  (code && labels.get(code)) ?? '';

/** Several columns can go into the notes, but only one column into any other field. */
export function isFieldTaken(matches: ColumnMatches, code: RecordListColumnCode): boolean {
  return code !== 'Comment' && includes([...matches.values()], code);
}

/** Maps a file column to a record field, unless another column already has that field. */
export function matchColumn(
  matches: ColumnMatches,
  columnIndex: number,
  code: RecordListColumnCode,
): ColumnMatches {
  return isFieldTaken(matches, code) ? matches : new Map(matches).set(columnIndex, code);
}

export function unmatchColumn(matches: ColumnMatches, columnIndex: number): ColumnMatches {
  return new Map([...matches].filter(([index]) => index !== columnIndex));
}

/** If the backend suggests the same field for several columns, the first column gets it. */
export function matchSuggestedFields(columns: readonly RecordListColumnMetadata[]): ColumnMatches {
  let matches: ColumnMatches = new Map();
  for (const { clientColumnIndex, mapToColumnCode: suggestedField } of columns) {
    if (suggestedField) matches = matchColumn(matches, clientColumnIndex, suggestedField);
  }
  return matches;
}

export function hasPhone(matches: ColumnMatches): boolean {
  return [...matches.values()].some((code) => includes(recordListPhoneColumns, code));
}

/**
 * Lists the matches in the order of the columns. With `noteAutoMap`, the list starts with the
 * unmapped columns, which are matched with the notes.
 */
export function listMatches(
  columns: readonly RecordListColumnMetadata[],
  matches: ColumnMatches,
  { noteAutoMap: addsUnmappedToNotes }: { noteAutoMap: boolean },
): RecordListColumnMatch[] {
  const chosenMatches = [...matches]
    .map(([columnIndex, columnCode]) => ({ columnIndex, columnCode }))
    .sort((left, right) => left.columnIndex - right.columnIndex);
  if (!addsUnmappedToNotes) return chosenMatches;
  const noteMatches = columns
    .filter(({ clientColumnIndex }) => !matches.has(clientColumnIndex))
    .map(({ clientColumnIndex }) => ({
      columnIndex: clientColumnIndex,
      columnCode: 'Comment' as const,
    }));
  return [...noteMatches, ...chosenMatches];
}
