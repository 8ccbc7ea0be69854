import type { HttpResponse } from '@angular/common/http';

export const ImportResponseHeader = {
  ImportedAmount: 'X-IMPORTED-AMOUNT',
  TotalAmount: 'X-TOTAL-AMOUNT',
  ErrorAmount: 'X-ERROR-AMOUNT',
  /** The maximum number of lines in an imported list. */
  LinesLimit: 'X-LINES-LIMIT',
  /** The maximum number of lists that the tenant can have. */
  ListsLimit: 'X-LISTS-LIMIT',
  Tag: 'X-TAG',
  CreatedId: 'X-CREATED-ID',
} as const;

/** Returns 0 if the header is missing. */
export const readImportAmount = (headers: HeaderReader, name: string): number =>
  parseInt(headers.get(name) ?? '', 10) || 0;

type HeaderReader = { get(name: string): string | null };
export type FileResponse = { blob: Blob; fileName?: string };

export const isClientError = ({ status }: { status: number }): boolean =>
  status >= 400 && status < 500;

export function fileNameFromHeaders(headers: HeaderReader, fallback: string): string;
export function fileNameFromHeaders(headers: HeaderReader, fallback?: string): string | undefined;
export function fileNameFromHeaders(headers: HeaderReader, fallback?: string) {
  // A quoted name may contain semicolons.
  const fileNameParameter = /(?:^|;)\s*filename=("[^"]*"|[^;]*)/;
  const name = headers.get('Content-Disposition')?.match(fileNameParameter)?.[1];
  return name?.replace(/["']/g, '').trim() ?? fallback;
}

/** Returns undefined for a response without a body. */
export function toFileResponse({
  body,
  headers,
}: HttpResponse<BlobPart>): FileResponse | undefined {
  // The body of an empty response may be an empty blob instead of null.
  const blob = body instanceof Blob ? body : new Blob(body ? [body] : []);
  return blob.size > 0 ? { blob, fileName: fileNameFromHeaders(headers) } : undefined;
}
