import { HttpErrorResponse } from '@angular/common/http';
import { isPlainObject } from '@core/utils/object-utils.model';
import type { Campaign } from '@data/campaigns/campaign.model';

/**
 * Returns what the user can be told of the error, or an empty text. `notFound` tells that what was
 * to be changed doesn't exist.
 */
export function readErrorText(error: unknown, notFound = ''): string {
  if (typeof error === 'string') return error;
  if (!(error instanceof HttpErrorResponse)) return '';
  const body: unknown = error.error;
  // A refusal with a title that the backend has written for the user.
  const isRefusal = isPlainObject(body) && 'type' in body && 'status' in body;
  if (isRefusal && typeof body['title'] === 'string' && body['title']) return body['title'];
  return error.status === 404 ? notFound : '';
}

export function hasFailedImport({ backendErrors }: Campaign): boolean {
  return !!backendErrors?.some(({ code }) => code === 'ImportFailed');
}
