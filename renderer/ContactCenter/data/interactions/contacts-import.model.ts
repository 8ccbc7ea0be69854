import { HttpErrorResponse, type HttpResponse } from '@angular/common/http';
import { ImportResponseHeader, readImportAmount } from '@core/utils/response-utils.model';

type ImportAttempt = {
  tryToImportAmount: number;
  limitAmount: number;
  allowedToImportAmount: number;
};

export type ContactsImportResult = {
  success: boolean;
  importedAmount: number;
  /** Identifies the import, so that it can be undone. */
  xTag?: string;
  /**
   * Undefined if all clients were imported, or if the backend couldn't read the file. An empty
   * object if the import failed for another reason, such as a lost connection.
   */
  errors?: {
    /** Set if some rows were refused. `resultingFile` lists the refused rows with the reasons. */
    particallyImported?: {
      tryToImportAmount: number;
      wrongAmount: number;
      resultingFile: { blob: Blob; name: string; mimeType: string };
    };
    /** Set if the file contains more clients than the account allows. */
    importAttempt?: ImportAttempt;
  };
};

const mimeType = 'text/csv';

export function mapImportAnswer({
  status,
  headers,
  body,
}: HttpResponse<string>): ContactsImportResult {
  const result = {
    success: status === 200,
    importedAmount: readImportAmount(headers, ImportResponseHeader.ImportedAmount),
    xTag: headers.get(ImportResponseHeader.Tag) ?? '',
  };
  if (status !== 202) return result;
  // `atob` returns one character per byte, so this line converts the characters back to bytes.
  const bytes = Uint8Array.from(atob(body ?? ''), (character) => character.charCodeAt(0));
  const particallyImported = {
    tryToImportAmount: readImportAmount(headers, ImportResponseHeader.TotalAmount),
    wrongAmount: readImportAmount(headers, ImportResponseHeader.ErrorAmount),
    resultingFile: { blob: new Blob([bytes], { type: mimeType }), name: 'result.csv', mimeType },
  };
  return { ...result, errors: { particallyImported } };
}

export function mapImportError(error: unknown): ContactsImportResult {
  const failedResult = { success: false, importedAmount: 0 };
  const hasResponse = error instanceof HttpErrorResponse && error.status > 0;
  // After an internal server error, the backend may accept the same file on the next attempt.
  const wasFileRefused = hasResponse && error.status < 500;
  const retryableFailure = { ...failedResult, errors: {} };
  if (!wasFileRefused) return retryableFailure;
  const hasTooManyContacts = error.status === 403;
  const isFileUnreadable = !hasTooManyContacts;
  if (isFileUnreadable) return failedResult;
  return { ...failedResult, errors: { importAttempt: parseImportAttempt(error.error) } };
}

/**
 * Parses the JSON in the error's body. Angular leaves it as text, because the request expects text.
 */
function parseImportAttempt(errorBody: unknown): ImportAttempt | undefined {
  try {
    return JSON.parse(String(errorBody)).data;
  } catch {
    return undefined; // The backend gave no details about the refusal
  }
}
