import { HttpErrorResponse } from '@angular/common/http';
import { from, lastValueFrom, timeout } from 'rxjs';
import { MS_IN_MINUTE } from '../utils/time-units.model';

/** If there is no response to a write within this time, the page treats the write as failed. */
export const ANSWER_WAIT_MS = MS_IN_MINUTE;

/**
 * Returns whether the service has refused a write. After any other error, the write may have
 * succeeded, so check the stored data before you send the write again.
 */
export const isRefusal = (error: unknown): error is HttpErrorResponse =>
  error instanceof HttpErrorResponse && error.status >= 400 && error.status < 500;

/** Throws if the response takes too long, so that a lost response can't block the user forever. */
export const waitForAnswer = <Answer>(
  answer: Promise<Answer>,
  waitInMs = ANSWER_WAIT_MS,
): Promise<Answer> => lastValueFrom(from(answer).pipe(timeout(waitInMs)));

/**
 * Sends a write. If the response is lost, calls `findStoredResult` to check whether the write has
 * succeeded anyway. If there is no stored result, rethrows the error from `send`.
 */
export async function sendOrFindAfterLostAnswer<Answer, Result>(
  send: () => Promise<Answer>,
  findStoredResult: () => Promise<Result | false | undefined>,
): Promise<Answer | Result> {
  try {
    return await send();
  } catch (error) {
    if (isRefusal(error)) throw error;
    const storedResult = await findStoredResult();
    if (!storedResult) throw error;
    return storedResult;
  }
}
