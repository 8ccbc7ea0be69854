/*
 * Checks that calls arriving within the waiting time are announced together, using fake timers and
 * a fake call store.
 */
import { LiveAnnouncer } from '@angular/cdk/a11y';
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import type { WebphoneCall } from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { CallAnnouncer } from './call-announcer';

// Runs even after a failed expectation, so fake timers can't leak into another test.
afterEach(() => void vi.useRealTimers());

it('announces two simultaneous calls in one text, and skips a call that no longer rings', async () => {
  vi.useFakeTimers();
  const announce = vi.fn(async () => undefined);
  // A call with an `idleDate` stands for one that has ended.
  const ring = (displayName: string, idleDate: Date | null = null) =>
    ({ startedParty: { displayName, number: '' }, idleDate }) as WebphoneCall;
  const calls: Record<string, WebphoneCall> = {
    ann: ring('Ann'),
    bob: ring('Bob'),
    cid: ring('Cid', new Date()),
  };
  TestBed.configureTestingModule({
    providers: [
      fake(LiveAnnouncer, { announce }),
      fake(WebphoneCallQuery, { getEntity: (callid: string) => calls[callid] }),
    ],
  });
  const announcer = TestBed.inject(CallAnnouncer);
  // The calls start at 0, 100 and 200 ms. Ann and Bob wake at 500 and 600 ms and leave the
  // announcement to Cid, the latest, at 700 ms.
  for (const callid of ['ann', 'bob', 'cid']) {
    void announcer.announce(callid);
    await vi.advanceTimersByTimeAsync(100);
  }
  await vi.advanceTimersByTimeAsync(1000);
  const text = 'Incoming call: Ann, Incoming call: Bob';
  expect(announce).toHaveBeenCalledExactlyOnceWith(text, 'assertive');
});
