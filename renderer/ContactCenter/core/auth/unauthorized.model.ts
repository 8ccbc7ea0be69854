import { HttpErrorResponse } from '@angular/common/http';

/** Returns whether the backend has refused the token. A retry with a new token may succeed. */
export const isUnauthorized = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && error.status === 401;
