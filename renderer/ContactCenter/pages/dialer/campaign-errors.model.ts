import { isPlainObject } from '@core/utils/object-utils.model';
import type { Campaign } from '@data/campaigns/campaign.model';

/** Returns the text for the user that the backend sends with a refusal, or an empty text. */
export function readErrorTitle(body: unknown): string {
  const isRefusal = isPlainObject(body) && 'type' in body && 'status' in body;
  return isRefusal && typeof body['title'] === 'string' ? body['title'] : '';
}

export function hasFailedImport({ backendErrors }: Campaign): boolean {
  return !!backendErrors?.some(({ code }) => code === 'ImportFailed');
}
