import { isExceptionMessage, isObjectOperationStatus } from '../utils/operation-status.model';

/** What the body of a refused request says to the user: one message, or one for each thing that is wrong. */
export function readErrorMessages(body: unknown): string[] {
  if (!isObjectOperationStatus(body) && !isExceptionMessage(body)) return [];
  if (body.message) return [body.message];
  // Errors of the backend's framework have a status too, and a record of errors instead of a list.
  const errors = isObjectOperationStatus(body) && Array.isArray(body.errors) ? body.errors : [];
  return errors.map(({ message }) => message).filter(Boolean);
}
