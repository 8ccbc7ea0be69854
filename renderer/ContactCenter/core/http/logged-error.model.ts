import { HttpErrorResponse } from '@angular/common/http';

/** What a log may hold of a failure: an answer and its address can name clients. */
export const toLoggedError = (error: unknown): unknown =>
  error instanceof HttpErrorResponse ? `HTTP status ${error.status}` : error;

/** Whether the log would say the same of both. */
export const isSameError = (left: unknown, right: unknown): boolean =>
  String(toLoggedError(left)) === String(toLoggedError(right));
