/*
 * Checks the rules for matching file columns with record fields: which column gets a field, how
 * the matches are listed and when a phone field is present. The matching functions return maps
 * that are fed into the next call, so the tests chain them.
 */
import type {
  RecordListColumnCode,
  RecordListColumnMetadata,
} from '@data/record-lists/record-list.model';
import {
  hasPhone,
  isFieldTaken,
  listMatches,
  matchColumn,
  matchSuggestedFields,
  unmatchColumn,
} from './column-matches.model';

/**
 * The position of each argument becomes the column index, and undefined stands for a column
 * without a suggestion.
 */
const columnsFor = (...codes: (RecordListColumnCode | undefined)[]): RecordListColumnMetadata[] =>
  codes.map((mapToColumnCode, clientColumnIndex) => ({
    clientColumnIndex,
    clientColumnName: '',
    clientColumnExample: '',
    mapToColumnCode,
  }));

it('gives a field that is suggested twice to the first column, but allows several columns of notes', () => {
  const columns = columnsFor('Phone1', 'Comment', 'Comment', 'Phone1');
  const matches = matchSuggestedFields(columns);
  // Column 3 is absent because column 0 already holds Phone1.
  expect([...matches]).toEqual([
    [0, 'Phone1'],
    [1, 'Comment'],
    [2, 'Comment'],
  ]);
  expect([isFieldTaken(matches, 'Phone1'), isFieldTaken(matches, 'Comment')]).toEqual([
    true,
    false,
  ]);
});

it('adds columns without a field to the notes on request, before the other columns', () => {
  const columns = columnsFor('LastName', undefined, undefined, undefined, undefined);
  // Column 3 is matched before column 2, which shows that listMatches sorts by index rather than
  // by insertion.
  const matches = matchColumn(
    matchColumn(matchSuggestedFields(columns), 3, 'Phone2'),
    2,
    'FirstName',
  );
  const mapped = [
    { columnIndex: 0, columnCode: 'LastName' },
    { columnIndex: 2, columnCode: 'FirstName' },
    { columnIndex: 3, columnCode: 'Phone2' },
  ];
  expect(listMatches(columns, matches, { noteAutoMap: false })).toEqual(mapped);
  expect(listMatches(columns, matches, { noteAutoMap: true })).toEqual([
    { columnIndex: 1, columnCode: 'Comment' },
    { columnIndex: 4, columnCode: 'Comment' },
    ...mapped,
  ]);
});

it('requires at least one of the phone fields', () => {
  const matches = matchSuggestedFields(columnsFor('FirstName', 'Phone10'));
  expect(hasPhone(matches)).toBe(true);
  // Column 1 held the only phone field.
  expect(hasPhone(unmatchColumn(matches, 1))).toBe(false);
});
