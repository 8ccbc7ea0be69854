import { isPlainObject } from '@core/utils/object-utils.model';
import { ImportResponseHeader } from '@core/utils/response-utils.model';

export const LIST_FILE_TYPE = 'text/csv';

/** How to import a file of phone numbers. `listId` is empty for a new list. */
export type ListImport = {
  operation: 'create' | 'append' | 'replace';
  listId: string;
  file: File;
  /**
   * Whether to refuse a file that has too many lines for the list. Otherwise, the lines that fit
   * are imported.
   */
  breakOnLinesLimit: boolean;
  /** Query parameters that say what each column contains. */
  columns?: Record<string, string>;
};

/** Whether the numbers were checked against the national do-not-call registry, and if not, why. */
export type FdncValidationResult =
  'Unknown' | 'DisabledOnService' | 'DisabledOnTenant' | 'SkippedDueRate' | 'Success';

/** The response to an import, whether it was accepted or refused. */
export type ListImportAnswer = {
  status: number;
  importedAmount: number;
  wrongAmount: number;
  linesLimit: number;
  listsLimit: number;
  xTag: string;
  createdId: string;
  fdncValidationResult?: FdncValidationResult;
  errorCode?: string;
  /** The reason for a refusal. */
  detail?: string;
  /**
   * The response body if it isn't a JSON object: rejected lines as CSV, or a proxy's error page.
   */
  text?: string;
};

export type ListFile = { blob: Blob; mimeType: string };
type RejectedLines = { wrongAmount: number; resultingFile: ListFile & { name: string } };

export type ListUploadResult = {
  /** Whether every line was imported. */
  success: boolean;
  /** The list that contains the imported lines. */
  createdId?: string;
  importedAmount: number;
  /** Identifies this import, so that it can be undone. */
  xTag?: string;
  fdncValidationResult?: FdncValidationResult;
  errors?: ListImportErrors;
};

/**
 * Whether it is certain which lines were imported. `result` is missing if the import was cancelled.
 */
export function isOutcomeKnown(result: ListUploadResult | undefined): boolean {
  if (!result) return false;
  const { unanswered, fileChanged } = result.errors ?? {};
  return !unanswered && !fileChanged;
}

/** At most one of these fields is set. For an unknown error, none is set. */
export type ListImportErrors = {
  /** The service or the connection has failed, so it is unknown whether lines were imported. */
  unanswered?: true;
  /**
   * The browser can't read the file, because it was edited after the user chose it. If it was
   * edited during the upload, some lines may have been imported.
   */
  fileChanged?: true;
  partlyImported?: RejectedLines;
  /** Every line was rejected, or the file has no lines. */
  notImported?: RejectedLines & { isEmpty: boolean };
  /** Nothing was imported because a colleague has created or deleted the list. */
  changedMeanwhile?: 'created' | 'deleted';
  /** The backend's explanation of why nothing was imported. */
  refused?: string;
  alreadyInProgress?: true;
  /** The import would exceed the maximum length of a record list. */
  outOfLinesLimit?: { linesLimit: number };
  /** The tenant already has the maximum number of record lists. */
  outOfListsLimit?: { listsLimit: number };
  /** The import would exceed the maximum length of the do-not-call list. */
  importAttempt?: { limitAmount: number };
};

export type ListImportRules = {
  errorFileName: string;
  createFile: (text: string) => ListFile;
  /** The error code for a file without lines. */
  noLinesCode: string;
  /** Returns the rejected lines of a refused file as CSV text. */
  readRejected: (answer: ListImportAnswer) => string | undefined;
  readLimits: (answer: ListImportAnswer, operation: ListImport['operation']) => ListImportErrors;
};

type AnswerHeaders = { get(name: string): string | null };

export function readImportAnswer(
  status: number,
  headers: AnswerHeaders,
  body: unknown,
): ListImportAnswer {
  const readText = (name: string) => headers.get(name) ?? '';
  const readNumber = (name: string) => Number.parseInt(readText(name), 10) || 0;
  return {
    status,
    importedAmount: readNumber(ImportResponseHeader.ImportedAmount),
    wrongAmount: readNumber(ImportResponseHeader.ErrorAmount),
    linesLimit: readNumber(ImportResponseHeader.LinesLimit),
    listsLimit: readNumber(ImportResponseHeader.ListsLimit),
    xTag: readText(ImportResponseHeader.Tag),
    createdId: readText(ImportResponseHeader.CreatedId),
    fdncValidationResult: (headers.get('X-FDNC-RESULT') as FdncValidationResult) ?? undefined,
    ...readBody(body),
  };
}

function readBody(body: unknown): Pick<ListImportAnswer, 'errorCode' | 'detail' | 'text'> {
  if (typeof body !== 'string' || !body) return {};
  const record = parseRecord(body);
  return record
    ? { errorCode: record.errorCode, detail: record.text ?? record.detail }
    : { text: body };
}

function parseRecord(
  text: string,
): Partial<Record<'errorCode' | 'text' | 'detail', string>> | null {
  try {
    const value: unknown = JSON.parse(text);
    return isPlainObject(value) ? value : null;
  } catch {
    return null; // The text is CSV, not JSON
  }
}

export function mapImportAnswer(
  answer: ListImportAnswer,
  request: Pick<ListImport, 'operation' | 'listId'>,
  rules: ListImportRules,
): ListUploadResult {
  const { status, importedAmount, wrongAmount, xTag, fdncValidationResult } = answer;
  const isAccepted = status === 200 || status === 201 || status === 202;
  if (!isAccepted) return mapRefusedImport(answer, request.operation, rules);
  const listId = answer.createdId || request.listId;
  const isPartlyImported = status === 202 && wrongAmount > 0;
  if (isPartlyImported) {
    const partlyImported = toRejectedLines(answer.text, wrongAmount, rules);
    return { success: false, createdId: listId, importedAmount, xTag, errors: { partlyImported } };
  }
  return { success: true, createdId: listId, importedAmount, xTag, fdncValidationResult };
}

function mapRefusedImport(
  answer: ListImportAnswer,
  operation: ListImport['operation'],
  rules: ListImportRules,
): ListUploadResult {
  const { status, importedAmount, wrongAmount, xTag, errorCode, detail } = answer;
  const refusal = { success: false, importedAmount };
  const isUnanswered = status === 0 || status >= 500;
  if (isUnanswered) return { ...refusal, errors: { unanswered: true } };
  if (status === 403) return { ...refusal, errors: rules.readLimits(answer, operation) };
  if (status === 409 && operation !== 'create') {
    return { ...refusal, errors: { alreadyInProgress: true } };
  }
  const isEmpty = errorCode === rules.noLinesCode;
  if (isEmpty || wrongAmount > 0) {
    const rejectedLines = toRejectedLines(rules.readRejected(answer), wrongAmount, rules);
    return { ...refusal, xTag, errors: { notImported: { isEmpty, ...rejectedLines } } };
  }
  if (status === 409 && operation === 'create') {
    return { ...refusal, errors: { changedMeanwhile: 'created' } };
  }
  if (status === 404 && operation !== 'create') {
    return { ...refusal, errors: { changedMeanwhile: 'deleted' } };
  }
  return { ...refusal, errors: detail ? { refused: detail } : undefined };
}

const toRejectedLines = (
  csvText = '',
  wrongAmount: number,
  { createFile, errorFileName }: ListImportRules,
): RejectedLines => ({
  wrongAmount,
  resultingFile: { ...createFile(csvText), name: errorFileName },
});

/** The browser can't read a file that was edited after the user chose it. */
export async function isReadable(file: File): Promise<boolean> {
  try {
    await file.slice(0, 1).arrayBuffer();
    return true;
  } catch {
    return false;
  }
}

/** Returns a key that identifies the file, even after the user has chosen it again. */
export const toFileKey = ({ name, size }: File): string => `${name} ${size}`;

type CountedList = { id: string; validLines: number; name?: string };
/** A list that an import has created or extended. */
export type GrownList = { id: string; name?: string; linesBefore: number; lines: number };

/**
 * Compares the lists before and after an import whose response was lost, and returns the list that
 * probably contains the new lines. Ignores "replace" imports, because users can safely repeat them.
 */
export function findGrownList(
  { operation, listId, file }: Pick<ListImport, 'operation' | 'listId' | 'file'>,
  previousLists: readonly CountedList[],
  currentLists: readonly CountedList[],
): GrownList | undefined {
  const isSafeToRepeat = operation === 'replace';
  if (isSafeToRepeat) return undefined;
  const previousLineCounts = new Map(previousLists.map(({ id, validLines }) => [id, validLines]));
  const isNew = ({ id }: CountedList) => !previousLineCounts.has(id);
  // The service names a record list after its file. Do-not-call lists have no name.
  const fileName = file.name.replace(/\.csv$/i, '');
  const mayBeFromFile = ({ name }: CountedList) => name === undefined || name.startsWith(fileName);
  const hasNewLines = ({ id, validLines }: CountedList) =>
    id === listId && validLines > (previousLineCounts.get(id) ?? 0);
  const grownList = currentLists.find((list) =>
    operation === 'create' ? isNew(list) && mayBeFromFile(list) : hasNewLines(list),
  );
  if (!grownList) return undefined;
  return {
    id: grownList.id,
    name: grownList.name,
    linesBefore: previousLineCounts.get(grownList.id) ?? 0,
    lines: grownList.validLines,
  };
}

export function createListFile(text: string): ListFile {
  return { blob: new Blob([text], { type: LIST_FILE_TYPE }), mimeType: LIST_FILE_TYPE };
}
