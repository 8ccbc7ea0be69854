/*
 * Checks how the answer to an import becomes a result, without sending requests. The first table
 * runs each case through `readImportAnswer` and then `mapImportAnswer`, with the rules for record
 * lists or do-not-call lists. The later tests cover the file of rejected lines, its first byte,
 * and the search for the list that grew when the answer was lost.
 */
import { recordListImportRules } from '../record-lists/record-list.model';
import { tdncImportRules } from '../tdnc/tdnc-list.model';
import {
  findGrownList,
  type ListImport,
  mapImportAnswer,
  readImportAnswer,
} from './list-import.model';

/**
 * Three rejected lines make a 202 answer a partial import. With status 200 the same headers still
 * mean success, because `mapImportAnswer` looks at the rejected amount of an accepted import only
 * for 202.
 */
const amounts = { 'X-IMPORTED-AMOUNT': '120', 'X-ERROR-AMOUNT': '3', 'X-TAG': 'tag' };
const created = { ...amounts, 'X-CREATED-ID': 'new' };
const csv = 'Phone\n12';
/**
 * `JSON.stringify` leaves out an undefined `detail`, so a refusal without this argument has no
 * such field.
 */
const refuse = (errorCode: string, detail?: string) => JSON.stringify({ errorCode, detail });
const rules = { records: recordListImportRules, numbers: tdncImportRules };

type Case = [
  name: string,
  list: keyof typeof rules,
  operation: ListImport['operation'],
  answer: [status: number, headers: Record<string, string>, body: string | null],
  result: object,
];

// The same status can lead to different results. 202 with 3 rejected lines gives `partlyImported`,
// but with 0 it is a success. 409 means `alreadyInProgress` for "append", but `changedMeanwhile`
// for "create". Without an `X-CREATED-ID` header, `createdId` falls back to the requested list,
// here "old".
it.each<Case>([
  [
    'a new list',
    'records',
    'create',
    [201, { ...created, 'X-FDNC-RESULT': 'SkippedDueRate' }, ''],
    {
      success: true,
      createdId: 'new',
      importedAmount: 120,
      xTag: 'tag',
      fdncValidationResult: 'SkippedDueRate',
    },
  ],
  [
    'more lines for a list',
    'numbers',
    'append',
    [200, amounts, ''],
    { success: true, createdId: 'old', importedAmount: 120 },
  ],
  [
    'a file that was accepted without a rejected line',
    'numbers',
    'append',
    [202, { ...amounts, 'X-ERROR-AMOUNT': '0' }, ''],
    { success: true, createdId: 'old', importedAmount: 120 },
  ],
  [
    'a file with some rejected lines',
    'records',
    'replace',
    [202, created, csv],
    { success: false, createdId: 'new', errors: { partlyImported: { wrongAmount: 3 } } },
  ],
  [
    'a file that is too long for a new list',
    'records',
    'create',
    [403, { 'X-LINES-LIMIT': '50000' }, refuse('RecordListLinesLimitExceeded')],
    { errors: { outOfLinesLimit: { linesLimit: 50_000 } } },
  ],
  [
    'a file that is too long for a list',
    'records',
    'append',
    [403, { 'X-LINES-LIMIT': '50000' }, refuse('RecordListIsAlreadyFull')],
    { errors: { outOfLinesLimit: { linesLimit: 50_000 } } },
  ],
  [
    'one list too many',
    'records',
    'create',
    [403, { 'X-LISTS-LIMIT': '100' }, refuse('RecordListsCountLimitReached')],
    { errors: { outOfListsLimit: { listsLimit: 100 } } },
  ],
  [
    'a refusal for another reason',
    'records',
    'create',
    [403, {}, refuse('RecordListInvalidHeaders')],
    { errors: {} },
  ],
  [
    'too many numbers, without a limit in the answer',
    'numbers',
    'create',
    [403, {}, null],
    { errors: { importAttempt: { limitAmount: 0 } } },
  ],
  [
    'a list with another import in progress',
    'numbers',
    'append',
    [409, {}, refuse('Busy')],
    { errors: { alreadyInProgress: true } },
  ],
  [
    'a second do-not-call list',
    'numbers',
    'create',
    [409, {}, refuse('TenantDNCListAlreadyExists')],
    { errors: { changedMeanwhile: 'created' } },
  ],
  [
    'a list that a colleague has deleted',
    'records',
    'replace',
    [404, {}, refuse('', 'There is no list')],
    { errors: { changedMeanwhile: 'deleted' } },
  ],
  [
    'a refusal with its reason',
    'numbers',
    'append',
    [400, {}, refuse('TenantDNCListInvalidHeaders', 'The column Phone is missing')],
    { errors: { refused: 'The column Phone is missing' } },
  ],
  [
    'an empty file',
    'records',
    'create',
    [400, {}, refuse('RecordListNoLines', 'no lines')],
    { errors: { notImported: { isEmpty: true } } },
  ],
  ['a service that is down', 'numbers', 'create', [0, {}, null], { errors: { unanswered: true } }],
  [
    'the error page of a gateway',
    'numbers',
    'replace',
    [502, {}, '<h1>Bad gateway</h1>'],
    { errors: { unanswered: true } },
  ],
  ['a refusal without a reason', 'numbers', 'create', [400, {}, null], { errors: undefined }],
])('returns the result for %s', (_, list, operation, [status, headers, body], result) => {
  const answer = readImportAnswer(status, new Headers(headers), body);
  const outcome = mapImportAnswer(answer, { operation, listId: 'old' }, rules[list]);
  // `success: false` is the default, which the accepted cases override, so the refusals only need
  // to list their errors.
  expect(outcome).toMatchObject({ success: false, ...result });
  // `toMatchObject` ignores additional fields, so the keys are compared too: a second error field
  // beside the expected one must fail the test. Missing errors and an empty object both count as
  // no keys.
  if ('errors' in result)
    expect(Object.keys(outcome.errors ?? {})).toEqual(Object.keys(result.errors ?? {}));
});

it.each([
  ['the rejected lines', 202, csv, csv],
  ['lines that a refusal quotes', 400, refuse('RecordListInvalidData', csv), csv],
])('returns %s as a file', async (_, status, body, text) => {
  // Both answers carry the header with 3 rejected lines. That is why the 400 answer becomes
  // `notImported` rather than `refused`, although it has a `detail`.
  const answer = readImportAnswer(status, new Headers(amounts), body);
  const request = { operation: 'create', listId: '' } as const;
  const { errors } = mapImportAnswer(answer, request, recordListImportRules);
  const file = (errors?.partlyImported ?? errors?.notImported)?.resultingFile;
  expect(file).toMatchObject({ name: 'record_list_error.csv', mimeType: 'text/csv' });
  // `Blob.text()` drops a leading byte order mark while decoding, so the text equals the CSV even
  // though the file starts with the mark.
  expect(await file?.blob.text()).toBe(text);
});

it('record lists start with a byte order mark, so that spreadsheet programs read names correctly', async () => {
  // Reads the raw byte, because decoding the blob to text would hide the mark.
  const startOf = async ({ blob }: { blob: Blob }) => new Uint8Array(await blob.arrayBuffer())[0];
  expect(await startOf(rules.records.createFile('Jürgen'))).toBe(0xef);
  expect(await startOf(rules.numbers.createFile('Phone'))).toBe('P'.charCodeAt(0));
});

// The columns are the case, the operation, the requested list, the line counts after the import,
// and the expected list. Before the import, list "a" has 170 lines and "b" has 5.
it.each<[string, ListImport['operation'], string, number[], object | undefined]>([
  ['a longer list', 'append', 'a', [340, 5], { linesBefore: 170, lines: 340 }],
  ['a list that is as long as before', 'append', 'a', [170, 9], undefined],
  [
    'a list that the first attempt has created',
    'append',
    'c',
    [170, 5, 20],
    { linesBefore: 0, lines: 20 },
  ],
  ['a new list', 'create', '', [170, 5, 9, 20], { name: 'd', linesBefore: 0, lines: 20 }],
  ['only a new list by a colleague', 'create', '', [340, 5, 9], undefined],
  ['a replaced list', 'replace', 'a', [340, 5], undefined],
])(
  'detects the result of an import without an answer: %s',
  (_, operation, listId, lengths, expectedList) => {
    // Ids and names follow the position, so [170, 5, 9, 20] adds "c" with 9 lines and "d" with 20.
    const lists = (counts: number[]) =>
      counts.map((validLines, at) => ({ id: 'abcd'[at] ?? '', name: 'abcd'[at], validLines }));
    // Only the name matters here. Without its extension it is "d", so a "create" import skips the
    // new list "c" and finds "d".
    const file = new File([], 'd.csv');
    const grown = findGrownList({ operation, listId, file }, lists([170, 5]), lists(lengths));
    if (expectedList) expect(grown).toMatchObject(expectedList);
    else expect(grown).toBeUndefined();
  },
);
