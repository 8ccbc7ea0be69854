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
  /** Empty if something else has failed than the file. Absent if the file was refused. */
  errors?: {
    /** Set if rows were refused. The file lists them with the reasons. */
    particallyImported?: {
      tryToImportAmount: number;
      wrongAmount: number;
      resultingFile: { blob: Blob; name: string; mimeType: string };
    };
    /** Set if the account doesn't allow so many clients. */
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
  // `atob` returns the bytes of a UTF-8 text as characters.
  const bytes = Uint8Array.from(atob(body ?? ''), (character) => character.charCodeAt(0));
  const particallyImported = {
    tryToImportAmount: readImportAmount(headers, ImportResponseHeader.TotalAmount),
    wrongAmount: readImportAmount(headers, ImportResponseHeader.ErrorAmount),
    resultingFile: { blob: new Blob([bytes], { type: mimeType }), name: 'result.csv', mimeType },
  };
  return { ...result, errors: { particallyImported } };
}

export function mapImportRefusal(error: unknown): ContactsImportResult {
  const result = { success: false, importedAmount: 0 };
  // Without an answer, nothing is known to be wrong with the file.
  const isAnswered = error instanceof HttpErrorResponse && error.status > 0 && error.status < 500;
  if (!isAnswered) return { ...result, errors: {} };
  if (error.status !== 403) return result;
  return { ...result, errors: { importAttempt: readData(error.error) } };
}

/** The body is JSON text, since the request expects text. */
function readData(text: unknown): ImportAttempt | undefined {
  try {
    return JSON.parse(String(text)).data;
  } catch {
    return undefined; // a refusal without details
  }
}
