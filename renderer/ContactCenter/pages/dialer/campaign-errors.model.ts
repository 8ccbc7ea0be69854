import { HttpErrorResponse } from '@angular/common/http';
import { isPlainObject } from '@core/utils/object-utils.model';
import type { Campaign } from '@data/campaigns/campaign.model';

/**
 * Returns the text that explains the error to the user, or an empty text if there is none.
 * `notFound` is the text for answers with the status 404.
 */
export function readErrorText(error: unknown, notFound = ''): string {
  if (typeof error === 'string') return error;
  if (!(error instanceof HttpErrorResponse)) return '';
  const body: unknown = error.error;
  // The backend has refused the request, with a title that is written for the user.
  const isRefusal = isPlainObject(body) && 'type' in body && 'status' in body;
  if (isRefusal && typeof body['title'] === 'string' && body['title']) return body['title'];
  return error.status === 404 ? notFound : '';
}

export function hasFailedImport({ backendErrors }: Campaign): boolean {
  return !!backendErrors?.some(({ code }) => code === 'ImportFailed');
}
