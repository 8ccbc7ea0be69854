/*
 * Turns an uploaded CSV file into rows of a record list, and can take such an import back.
 * `importList` checks the file and the line limit, separates valid rows from rejected lines, and
 * writes to the caller's map only once all checks have passed. Each new row carries the tag of its
 * import, which is returned in `X-TAG` and is what `undoImport` looks for.
 */
import { randomUUID } from 'node:crypto';
import { parseCsv, toCsv } from '../http/csv.ts';
import { type CloudAnswer, type CloudRequest, json } from '../http/router.ts';
import { readUpload } from '../http/upload.ts';
import { type ListRow, type RecordList } from '../scenario/campaigns.ts';

/** The index of each field's column in the CSV file. */
export type ListColumns = {
  firstName?: number;
  middleName?: number;
  lastName?: number;
  notes: number[];
  phones: number[];
};

export type ListImport = {
  lists: Map<string, RecordList>;
  /** The list to which the rows are added. Null creates a new list. */
  existingList: RecordList | null;
  /** Whether the new rows replace the list's old rows. */
  replacesRows: boolean;
  userGuid: string;
  columns: ListColumns;
  /**
   * The most rows that the list may hold after the import, including old rows that are kept.
   */
  linesLimit: number;
  /**
   * If true, a file that doesn't fit is refused as a whole. If false, its first lines fill the
   * list up to the limit.
   */
  breakOnLinesLimit: boolean;
  /** The prefix of every error code: "RecordList" or "TenantDNCList". */
  errorPrefix: string;
};

/**
 * Returns the refusal as an answer and doesn't throw, so the caller has to return it to stop the
 * import.
 */
const createRefusal = (
  status: number,
  errorCode: string,
  detail: string,
  headers = {},
): CloudAnswer => {
  const answer = json({ errorCode, detail }, status);
  return { ...answer, headers: { ...answer.headers, ...headers } };
};

/**
 * Ten digits count as a number without a country code, so `(212) 555-0100` becomes `+12125550100`.
 * Other lengths only get the plus sign.
 */
const toPhoneNumber = (cell: string): string => {
  const digits = cell.replace(/\D/g, '');
  return digits.length === 10 ? `+1${digits}` : `+${digits}`;
};

/** Returns null if the line has no phone number, or an invalid one. */
function readRow(cells: string[], columns: ListColumns, importTag: string): ListRow | null {
  const cellAt = (columnIndex: number | undefined): string =>
    columnIndex === undefined ? '' : (cells[columnIndex] ?? '');
  // Cells without a digit are dropped before the conversion. Otherwise they would become a bare
  // `+` and make the whole line invalid.
  const phones = columns.phones
    .map((columnIndex) => cellAt(columnIndex))
    .filter((cell) => /\d/.test(cell))
    .map(toPhoneNumber);
  // One bad number rejects the line even if its other numbers are fine. `555-0100` fails because
  // it has 7 digits, not 11 to 15.
  const isCallable = phones.length > 0 && phones.every((phone) => /^\+\d{11,15}$/.test(phone));
  if (!isCallable) return null;
  return {
    firstName: cellAt(columns.firstName),
    middleName: cellAt(columns.middleName),
    lastName: cellAt(columns.lastName),
    notes: columns.notes.map((columnIndex) => cellAt(columnIndex)).filter((note) => note !== ''),
    phones,
    importTag,
  };
}

/** Adds the rows of an uploaded file to a list. Skips invalid rows and rows beyond the limit. */
export async function importList(request: CloudRequest, options: ListImport): Promise<CloudAnswer> {
  const { lists, existingList, replacesRows, columns, linesLimit, errorPrefix } = options;
  const file = await readUpload(request);
  // The first line is taken as titles and never imported, so a file with nothing else counts as
  // having no records.
  const [titles = [], ...lines] = parseCsv(await file.text());
  if (lines.length === 0) {
    return createRefusal(400, `${errorPrefix}NoLines`, 'The file has no records');
  }
  const keptRows = replacesRows ? [] : (existingList?.rows ?? []);
  // With a limit of 100,000 and 99,990 kept rows, 10 lines are free. A file of 25 lines is then
  // either refused or cut to its first 10.
  const freeLines = linesLimit - keptRows.length;
  const isTooLong = lines.length > freeLines;
  const isListFull = freeLines <= 0;
  // A full list refuses the file in both modes. This also keeps `freeLines` positive for the
  // `slice` below, where a negative end would count from the end of the file.
  if (isTooLong && (isListFull || options.breakOnLinesLimit)) {
    const headers = { 'X-LINES-LIMIT': String(linesLimit) };
    const errorCode = `${errorPrefix}LinesLimitExceeded`;
    return createRefusal(403, errorCode, 'The list would be too long', headers);
  }
  const importTag = randomUUID();
  const importedRows: ListRow[] = [];
  const rejectedLines: string[][] = [];
  for (const cells of lines.slice(0, freeLines)) {
    const row = readRow(cells, columns, importTag);
    if (row) importedRows.push(row);
    else rejectedLines.push(cells);
  }
  const rejectedFile = toCsv([titles, ...rejectedLines]);
  if (importedRows.length === 0) {
    const headers = { 'X-ERROR-AMOUNT': String(rejectedLines.length) };
    return createRefusal(400, `${errorPrefix}InvalidData`, rejectedFile, headers);
  }
  // An existing list keeps its id, name, creation date and creator. It is replaced by a new
  // object, so the old one isn't changed.
  const list: RecordList = {
    id: existingList?.id ?? randomUUID(),
    name: existingList?.name ?? file.name.replace(/\.csv$/i, ''),
    createdAt: existingList?.createdAt ?? new Date(),
    createdBy: existingList?.createdBy ?? options.userGuid,
    rows: [...keptRows, ...importedRows],
  };
  lists.set(list.id, list);
  // The total counts all lines below the titles. If lines were cut at the limit, it is larger than
  // the imported and rejected amounts together.
  const headers = {
    'content-type': 'text/csv',
    'X-IMPORTED-AMOUNT': String(importedRows.length),
    'X-TOTAL-AMOUNT': String(lines.length),
    'X-ERROR-AMOUNT': String(rejectedLines.length),
    'X-TAG': importTag,
    'X-CREATED-ID': list.id,
  };
  if (rejectedLines.length > 0) return { status: 202, headers, body: rejectedFile };
  return { status: existingList ? 200 : 201, headers, body: '' };
}

/** Removes the rows that an import added, and deletes lists that are empty afterwards. */
export function undoImport(lists: Map<string, RecordList>, undoneTag: string): boolean {
  // Collected before the loop changes the map. An unknown tag matches no list, and the result is
  // then false.
  const affectedLists = [...lists.values()].filter(({ rows }) =>
    rows.some(({ importTag }) => importTag === undoneTag),
  );
  for (const list of affectedLists) {
    const remainingRows = list.rows.filter(({ importTag }) => importTag !== undoneTag);
    if (remainingRows.length > 0) lists.set(list.id, { ...list, rows: remainingRows });
    else lists.delete(list.id);
  }
  return affectedLists.length > 0;
}
