import { randomUUID } from 'node:crypto';
import { parseCsv, toCsv } from '../http/csv.ts';
import { type CloudAnswer, type CloudRequest, json } from '../http/router.ts';
import { readUpload } from '../http/upload.ts';
import { type ListRow, type RecordList } from '../scenario/campaigns.ts';

/** For each field of a record, the index of its column in the CSV file. */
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
  target: RecordList | null;
  /** Whether the new rows replace the list's old rows. */
  isReplaced: boolean;
  userGuid: string;
  columns: ListColumns;
  linesLimit: number;
  breakOnLinesLimit: boolean;
  /** The prefix of every error code: "RecordList" or "TenantDNCList". */
  errorPrefix: string;
};

const refuse = (status: number, errorCode: string, detail: string, headers = {}): CloudAnswer => {
  const answer = json({ errorCode, detail }, status);
  return { ...answer, headers: { ...answer.headers, ...headers } };
};

const toNumber = (cell = ''): string => {
  const digits = cell.replace(/\D/g, '');
  return digits.length === 10 ? `+1${digits}` : `+${digits}`;
};

function readRow(cells: string[], columns: ListColumns, importTag: string): ListRow | null {
  const at = (place: number | undefined) => (place === undefined ? '' : (cells[place] ?? ''));
  const phones = columns.phones
    .map((place) => toNumber(cells[place]))
    .filter((phone) => phone !== '+');
  const isCallable = phones.length > 0 && phones.every((phone) => /^\+\d{11,15}$/.test(phone));
  return isCallable
    ? {
        firstName: at(columns.firstName),
        middleName: at(columns.middleName),
        lastName: at(columns.lastName),
        notes: columns.notes.map(at).filter(Boolean),
        phones,
        importTag,
      }
    : null;
}

/** Adds the rows of an uploaded file to a list. Skips invalid rows and rows beyond the limit. */
export async function importList(request: CloudRequest, options: ListImport): Promise<CloudAnswer> {
  const { lists, target, isReplaced, columns, linesLimit, errorPrefix } = options;
  const file = await readUpload(request);
  const [titles = [], ...lines] = parseCsv(await file.text());
  if (lines.length === 0) return refuse(400, `${errorPrefix}NoLines`, 'The file has no records');
  const existingRows = isReplaced ? [] : (target?.rows ?? []);
  const freeLines = linesLimit - existingRows.length;
  if (lines.length > freeLines && (options.breakOnLinesLimit || freeLines <= 0)) {
    const headers = { 'X-LINES-LIMIT': String(linesLimit) };
    return refuse(403, `${errorPrefix}LinesLimitExceeded`, 'The list would be too long', headers);
  }
  const importTag = randomUUID();
  const acceptedLines = lines.slice(0, freeLines);
  const parsedLines = acceptedLines.map((cells) => ({
    cells,
    row: readRow(cells, columns, importTag),
  }));
  const rows = parsedLines.flatMap(({ row }) => row ?? []);
  const rejected = parsedLines.filter(({ row }) => row === null).map(({ cells }) => cells);
  const rejectedFile = toCsv([titles, ...rejected]);
  if (rows.length === 0) {
    const headers = { 'X-ERROR-AMOUNT': String(rejected.length) };
    return refuse(400, `${errorPrefix}InvalidData`, rejectedFile, headers);
  }
  const list: RecordList = {
    id: target?.id ?? randomUUID(),
    name: target?.name ?? file.name.replace(/\.csv$/i, ''),
    createdAt: target?.createdAt ?? new Date(),
    createdBy: target?.createdBy ?? options.userGuid,
    rows: [...existingRows, ...rows],
  };
  lists.set(list.id, list);
  const headers = {
    'content-type': 'text/csv',
    'X-IMPORTED-AMOUNT': String(rows.length),
    'X-TOTAL-AMOUNT': String(lines.length),
    'X-ERROR-AMOUNT': String(rejected.length),
    'X-TAG': importTag,
    'X-CREATED-ID': list.id,
  };
  if (rejected.length > 0) return { status: 202, headers, body: rejectedFile };
  return { status: target ? 200 : 201, headers, body: '' };
}

/** Removes the rows that an import added, and deletes lists that are empty afterwards. */
export function undoImport(lists: Map<string, RecordList>, tag: string): boolean {
  const changed = [...lists.values()].filter(({ rows }) =>
    rows.some(({ importTag }) => importTag === tag),
  );
  for (const list of changed) {
    const rows = list.rows.filter(({ importTag }) => importTag !== tag);
    if (rows.length > 0) lists.set(list.id, { ...list, rows });
    else lists.delete(list.id);
  }
  return changed.length > 0;
}
