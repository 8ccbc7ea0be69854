import { HttpErrorResponse } from '@angular/common/http';
import { isPlainObject } from '@core/utils/object-utils.model';
import type { Campaign } from '@data/campaigns/campaign.model';

/**
 * Returns an error message for the user, or an empty string if there is none. `notFoundText` is the
 * message for responses with status 404 that contain no message.
 */
export function readErrorText(error: unknown, notFoundText = ''): string {
  if (typeof error === 'string') return error;
  if (!(error instanceof HttpErrorResponse)) return '';
  const refusalTitle = readRefusalTitle(error.error);
  if (refusalTitle) return refusalTitle;
  return error.status === 404 ? notFoundText : '';
}

/** Returns the message for the user from a refused request, or null if the response has none. */
function readRefusalTitle(responseBody: unknown): string | null {
  const isRefusal =
    isPlainObject(responseBody) && 'type' in responseBody && 'status' in responseBody;
  if (!isRefusal) return null;
  const { title } = responseBody;
  return typeof title === 'string' ? title : null;
}

export function hasFailedImport({ backendErrors }: Campaign): boolean {
  return !!backendErrors?.some(({ code }) => code === 'ImportFailed');
}
