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
  /** By which the import can be undone. */
  xTag?: string;
  errors?: {
    /** Some rows were refused; the file says which, and why. */
    particallyImported?: {
      tryToImportAmount: number;
      wrongAmount: number;
      resultingFile: { blob: Blob; name: string; mimeType: string };
    };
    /** The account has not enough room. */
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
  // The base64 holds the bytes of a text in UTF-8, so they are not to be read as characters.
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
  if (!(error instanceof HttpErrorResponse) || error.status !== 403) return result;
  return { ...result, errors: { importAttempt: readData(error.error) } };
}

/** The answer was asked for as text. */
function readData(text: unknown): ImportAttempt | undefined {
  try {
    return JSON.parse(String(text)).data;
  } catch {
    return undefined; // a refusal without details
  }
}
