/*
 * Runs the connection check on fake timers against a stub user agent, and counts the registration
 * renewals. A late check must cause one renewal, an unanswered ping none, and a ping answered with
 * an error one more.
 */
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import type { SipFailure, SipMessageOptions } from '../sip/sip.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { WebphoneCallStateService } from '../calls/webphone-call-state.service';
import { WebphoneStateQuery } from '../state/webphone-state.query';
import { WebphoneStateService } from '../state/webphone-state.service';
import { WebphoneRtcHelperService } from './webphone-rtc-helper.service';
import { WrapUpMessages } from './wrap-up-messages';

it('renews the registration after the computer slept, and when the platform refuses a ping', async () => {
  let failure: SipFailure | null = null;
  const userAgent = {
    isConnected: true,
    renewRegistration: vi.fn(),
    // Reports the current `failure` at once, or nothing while it is null, so each ping's outcome
    // is set by assigning the variable.
    sendMessage: (_target: string, _body: string, { onFailed }: SipMessageOptions) =>
      failure && onFailed?.(failure),
  };
  const providers = [
    { provide: ConfigStateQuery, useValue: { getValue: () => ({}) } },
    { provide: WebphoneStateQuery, useValue: { userAgent, wsConnectionTimeoutSec: 20 } },
    fake(WebphoneStateService, { updateCheckTimer: () => undefined }),
    fake(WrapUpMessages, { sendUnsentMessages: () => undefined }),
    fake(WebphoneCallQuery, {}),
    fake(WebphoneCallStateService, {}),
  ];
  TestBed.configureTestingModule({ providers });
  // Must come before `startTimers`, which reads the clock and creates the interval.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  TestBed.inject(WebphoneRtcHelperService).startTimers();

  // Checks run after 20, 40 and 60 seconds, each on time, so the delay is 0.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(userAgent.renewRegistration).not.toHaveBeenCalled();
  vi.setSystemTime(Date.now() + 5 * 60_000); // Timers don't run while the computer sleeps
  // The first check sees 320 s since the last one, a delay of 300 s, which is over the 60 s limit.
  // The second is on time again, so there is only one renewal.
  await vi.advanceTimersByTimeAsync(40_000);
  expect(userAgent.renewRegistration).toHaveBeenCalledTimes(1);
  // A null status means no answer came, which doesn't show that the registration is lost.
  failure = { status: null };
  await vi.advanceTimersByTimeAsync(20_000);
  expect(userAgent.renewRegistration).toHaveBeenCalledTimes(1);
  failure = { status: 503 };
  await vi.advanceTimersByTimeAsync(20_000);
  expect(userAgent.renewRegistration).toHaveBeenCalledTimes(2);
});
