import { HttpErrorResponse } from '@angular/common/http';

/** Returns whether a request was refused because of its token, so that a new one may help. */
export const isUnauthorized = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && error.status === 401;
