import { HttpErrorResponse } from '@angular/common/http';
import { isPlainObject } from '@core/utils/object-utils.model';
import type { Campaign } from '@data/campaigns/campaign.model';

/**
 * Returns an error message for the user, or an empty string if there is none. `notFound` is the
 * message for responses with status 404.
 */
export function readErrorText(error: unknown, notFound = ''): string {
  if (typeof error === 'string') return error;
  if (!(error instanceof HttpErrorResponse)) return '';
  const body: unknown = error.error;
  // When the backend refuses a request, it sends a title that is written for the user.
  const isRefusal = isPlainObject(body) && 'type' in body && 'status' in body;
  if (isRefusal && typeof body['title'] === 'string' && body['title']) return body['title'];
  return error.status === 404 ? notFound : '';
}

export function hasFailedImport({ backendErrors }: Campaign): boolean {
  return !!backendErrors?.some(({ code }) => code === 'ImportFailed');
}
