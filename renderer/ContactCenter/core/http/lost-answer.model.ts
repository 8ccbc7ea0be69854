import { HttpErrorResponse } from '@angular/common/http';
import { from, lastValueFrom, timeout } from 'rxjs';
import { MS_IN_MINUTE } from '../utils/time-units.model';

/** If there is no response to a write within this time, the page treats the write as failed. */
export const ANSWER_WAIT_MS = MS_IN_MINUTE;

/**
 * Returns whether the service has refused a write. After any other error, the write may still have
 * succeeded, so load the current data before you repeat it.
 */
export const isRefusal = (error: unknown): error is HttpErrorResponse =>
  error instanceof HttpErrorResponse && error.status >= 400 && error.status < 500;

/**
 * Throws if the response takes too long. Otherwise, a lost response would block the user forever.
 */
export const waitForAnswer = <Answer>(
  answer: Promise<Answer>,
  waitInMs = ANSWER_WAIT_MS,
): Promise<Answer> => lastValueFrom(from(answer).pipe(timeout(waitInMs)));

/**
 * Sends a write. If the response is lost, calls `find` to check whether the write has succeeded
 * anyway, and returns what `find` returns. If `find` finds nothing, throws the error of the write.
 */
export async function sendOrFind<Answer, Result>(
  send: () => Promise<Answer>,
  find: () => Promise<Result | false | undefined>,
): Promise<Answer | Result> {
  try {
    return await send();
  } catch (error) {
    if (isRefusal(error)) throw error;
    const result = await find();
    if (!result) throw error;
    return result;
  }
}
