import { HttpErrorResponse } from '@angular/common/http';

/** Leaves out the response and its URL, because they can contain clients' personal data. */
export const toLoggedError = (error: unknown): unknown =>
  error instanceof HttpErrorResponse ? `HTTP status ${error.status}` : error;

/** Returns whether two errors look the same in the log. */
export const isSameError = (left: unknown, right: unknown): boolean =>
  String(toLoggedError(left)) === String(toLoggedError(right));
