import { HttpErrorResponse } from '@angular/common/http';

/** What a log may hold of a failure: an answer and its address can name clients. */
export const toLoggedError = (error: unknown): unknown =>
  error instanceof HttpErrorResponse ? `HTTP status ${error.status}` : error;
