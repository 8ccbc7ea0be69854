import { isExceptionMessage, isObjectOperationStatus } from '../utils/operation-status.model';

/** Returns the error messages for the user from the body of a failed response. */
export function readErrorMessages(body: unknown): string[] {
  if (!isObjectOperationStatus(body) && !isExceptionMessage(body)) return [];
  if (body.message) return [body.message];
  // In a similar body from the backend's web framework, `errors` is not an array.
  if (!isObjectOperationStatus(body) || !Array.isArray(body.errors)) return [];
  return body.errors.map(({ message }) => message).filter(Boolean);
}
