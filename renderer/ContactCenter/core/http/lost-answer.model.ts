import { HttpErrorResponse } from '@angular/common/http';
import { from, lastValueFrom, timeout } from 'rxjs';
import { MS_IN_MINUTE } from '../utils/time-units.model';

/** Without an answer for that long, a write counts as failed. */
export const ANSWER_WAIT_MS = MS_IN_MINUTE;

/**
 * Returns whether the service has answered that it did not do what was asked. After any other failure
 * it may have done it, or may still do so: read what the write was about before it is repeated.
 */
export const isRefusal = (error: unknown): error is HttpErrorResponse =>
  error instanceof HttpErrorResponse && error.status >= 400 && error.status < 500;

/** Throws when the answer takes too long, so that nobody waits for one that never comes. */
export const waitForAnswer = <Answer>(
  answer: Promise<Answer>,
  waitInMs = ANSWER_WAIT_MS,
): Promise<Answer> => lastValueFrom(from(answer).pipe(timeout(waitInMs)));

/**
 * Sends a write. If its answer is lost, `find` looks for what the write should have done. If there is
 * nothing, the first error is thrown. A refusal is thrown at once.
 */
export async function sendOrFind<Answer, Found>(
  send: () => Promise<Answer>,
  find: () => Promise<Found | false | undefined>,
): Promise<Answer | Found> {
  try {
    return await send();
  } catch (error) {
    if (isRefusal(error)) throw error;
    const found = await find();
    if (!found) throw error;
    return found;
  }
}
