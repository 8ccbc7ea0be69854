/**
 * Reduces any error from an export to one of three codes, and turns the code into a message for
 * the user. Codes without a text of their own get the general message.
 */
const reducing =
  'Try reducing file size by refining filters or adjusting time period, or contact support for help.';

const messages: Partial<Record<ExportErrorCode, string>> = {
  429: 'Too many requests while exporting report. Try again later.',
  408: `It's taking too long to export report. ${reducing}`,
};

export type ExportErrorCode = 429 | 408 | 'unknown';

/**
 * HTTP errors have the status in `status`, but errors from GraphQL requests have it in `response`.
 */
export function getExportErrorCode(error: unknown): ExportErrorCode {
  // Object() turns null and undefined into an empty object, so reading the two properties can't
  // throw.
  const { status, response } = Object(error) as { status?: number; response?: { status?: number } };
  const code = status ?? response?.status;
  return code === 429 || code === 408 ? code : 'unknown';
}

export const getExportErrorMessage = (code: ExportErrorCode): string =>
  messages[code] ?? `An issue occurred while exporting report. ${reducing}`;
