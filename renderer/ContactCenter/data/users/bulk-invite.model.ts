/*
 * Converts the backend's answer to a bulk invitation into a result with a message and, where there
 * is one, a CSV report. Successful responses and errors have separate entry points, but both take
 * their numbers from the import headers. Whatever can't be turned into a result is thrown to the
 * caller.
 */
import { HttpErrorResponse, type HttpHeaders, type HttpResponse } from '@angular/common/http';
import { ImportResponseHeader, isClientError } from '@core/utils/response-utils.model';

export type BulkInviteAgent = {
  firstName: string;
  lastName: string;
  login: string;
  password: string;
  roleId: string;
};

export type BulkInviteResult = {
  type: 'success' | 'error';
  /** Missing if `UsersService` has already shown the error. */
  message?: string;
  /** The backend's report on each user, as CSV. */
  file?: Blob;
};

export function mapBulkInviteAnswer(answer: HttpResponse<Blob>): BulkInviteResult {
  const { body, headers, status } = answer;
  if (!body) throw new Error('Response is successful but it does not contain body');
  // Angular treats each 2xx status as a success, so a 202 arrives here and not in
  // `mapBulkInviteFailure`, though the user has to see it as an error.
  const hasRejectedUsers = status === 202;
  if (hasRejectedUsers) return { type: 'error', file: body, message: describeRejected(headers) };
  // Another 2xx status is logged but still reported as a success.
  if (status !== 200) {
    console.warn(
      'Bulk invitation has ended successfully but the response status code is unexpected:',
      status,
    );
  }
  // A total of 1 gives "1 user has been successfully added", and 3 gives "3 users have been
  // successfully added".
  const total = readAmount(headers, ImportResponseHeader.TotalAmount);
  const subject = total === 1 ? 'user has' : 'users have';
  return { type: 'success', file: body, message: `${total} ${subject} been successfully added` };
}

/** Converts an error to a result if the backend says what was wrong. Rethrows all other errors. */
export function mapBulkInviteFailure(error: unknown): BulkInviteResult {
  if (!(error instanceof HttpErrorResponse)) throw error;
  // This is checked before the headers and the body, because the status alone explains the
  // failure. The result has no file.
  if (error.status === 409) {
    return {
      type: 'error',
      message:
        'Bulk user creation is in progress. Please try again later or contact our support team.',
    };
  }
  const { headers, error: body } = error;
  // The body becomes the attached file, so it must be a Blob and be declared as CSV.
  const isCsv = headers.get('Content-Type') === 'text/csv' && body instanceof Blob;
  if (!isClientError(error) || !isCsv) throw error;
  return { type: 'error', file: body, message: describeRejected(headers) };
}

/**
 * With a total of 10 and 7 imported users, the message starts with "3 out of 10 users".
 */
function describeRejected(headers: HttpHeaders): string {
  const total = readAmount(headers, ImportResponseHeader.TotalAmount);
  const rejected = total - readAmount(headers, ImportResponseHeader.ImportedAmount);
  return `${rejected} out of ${total} users could not be added. Refer to the attached CSV file for details`;
}

/**
 * Throws if the header is missing or doesn't start with an integer, so that "NaN" never gets into
 * a message.
 */
function readAmount(headers: HttpHeaders, name: string): number {
  const value = headers.get(name);
  if (value === null) throw new Error('There is no import result headers in response');
  const amount = Number.parseInt(value, 10);
  if (Number.isNaN(amount)) throw new Error(`Could not parse an integer from "${value}"`);
  return amount;
}
