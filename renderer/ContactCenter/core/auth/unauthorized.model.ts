import { HttpErrorResponse } from '@angular/common/http';

/** Returns whether the backend refused the request's token. A retry with a new token may succeed. */
export const isUnauthorized = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && error.status === 401;
