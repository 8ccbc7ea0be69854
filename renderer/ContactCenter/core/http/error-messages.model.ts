import { isExceptionMessage, isObjectOperationStatus } from '../utils/operation-status.model';

/** Returns the error messages in the body of a failed response. They are written for the user. */
export function readErrorMessages(body: unknown): string[] {
  if (!isObjectOperationStatus(body) && !isExceptionMessage(body)) return [];
  if (body.message) return [body.message];
  // Errors from the backend's web framework also have an `errors` field, but it is not an array.
  if (!isObjectOperationStatus(body) || !Array.isArray(body.errors)) return [];
  return body.errors.map(({ message }) => message).filter(Boolean);
}
