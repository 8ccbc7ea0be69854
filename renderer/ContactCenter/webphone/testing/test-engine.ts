/*
 * Runs the application's real softphone in a browser test, against a user of the local cloud. The
 * open method prepares storage, providers, sign-in and registration in a fixed order, and only
 * then creates the instance whose fields read from TestBed. Tests then act through the controllers
 * and wait for the call store to reach the state they need. Waits reject when their time runs out.
 */
import type { Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AuthService } from '@core/auth/auth.service';
import { WINDOW_CONFIG } from '@core/platform/window';
import { commands } from 'vitest/browser';
import { applicationProviders } from '../../app.providers';
import type { WebphoneCall } from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { WebphoneCallMethodsController } from '../controllers/webphone-call-methods.controller';
import { WebphoneController } from '../controllers/webphone.controller';
import { MediaDevicesController } from '../devices/media-devices.controller';
import { WebphoneSignalStore } from '../state/webphone-signal.store';
import { WebphoneStateQuery } from '../state/webphone-state.query';
import { listenFor } from './sound';
import { type CloudSession, heardBy } from './telephony';

/** The application's softphone, signed in to the local cloud and registered. */
export class TestWebphone {
  /**
   * These fields inject as soon as an instance is created, so TestBed must be configured by then.
   * The private constructor leaves open() as the way in.
   */
  readonly methods = TestBed.inject(WebphoneCallMethodsController);
  readonly calls = TestBed.inject(WebphoneCallQuery);
  private readonly state = TestBed.inject(WebphoneStateQuery);

  private constructor(readonly session: CloudSession) {}

  /** `index` selects a user of the local cloud, starting at 0. */
  static async open(index: number, providers: Provider[] = []): Promise<TestWebphone> {
    const session = await commands.cloudSession(index);
    // Values stored by an earlier test would otherwise be read by the services created below.
    localStorage.clear();
    const config = { provide: WINDOW_CONFIG, useValue: session.config };
    // Later providers win: the session's config replaces the application's, and the test's own
    // providers can replace both.
    TestBed.configureTestingModule({ providers: [...applicationProviders, config, providers] });
    const authService = TestBed.inject(AuthService);
    // The token is set before the service is marked as loaded, so code that waits for loading
    // finds it there.
    authService.updateWebToken(session.webToken);
    authService.setLoaded();
    await TestBed.inject(MediaDevicesController).getPermissions();
    await TestBed.inject(WebphoneController).connect({ register: true, sync: true });
    // The signal itself is the condition: it is called again and again until it returns true, for
    // at most five seconds.
    await vi.waitUntil(TestBed.inject(WebphoneSignalStore).registered, { timeout: 5000 });
    const { userAgent } = TestBed.inject(WebphoneStateQuery);
    onTestFinished(() => userAgent?.stop()); // The page stays open for the next test
    return new TestWebphone(session);
  }

  get banner(): string | undefined {
    return this.state.getValue().customError?.type;
  }
  get isRinging(): boolean {
    // Comparing with false makes a missing audio element count as not ringing.
    return this.state.getValue().audioElement?.paused === false;
  }
  get active(): WebphoneCall | undefined {
    return this.calls.getActive();
  }

  /** Resolves when the call has been answered. */
  async call(number: string): Promise<WebphoneCall> {
    const callid = await this.methods.call({ number });
    // A call that is never answered gets no connectedDate, so this rejects after the eight seconds
    // of until().
    return this.until(callid, ({ connectedDate }) => !!connectedDate);
  }

  async until(callid: string, isReady: (call: WebphoneCall) => boolean): Promise<WebphoneCall> {
    // waitUntil resolves with the first truthy value, so returning the call itself hands it to the
    // caller. Null means try again, also while the call is not in the store yet.
    const find = () => {
      const call = this.calls.getEntity(callid);
      return call && isReady(call) ? call : null;
    };
    return vi.waitUntil(find, { timeout: 8000 });
  }

  /** Resolves with the last digits of the numbers that the user hears. */
  async hears(callid: string): Promise<number[]> {
    const call = this.calls.getEntity(callid);
    const stream = call?.audioElement.srcObject;
    // An unknown call or one without a stream yields an empty list, just like silence.
    return stream instanceof MediaStream ? listenFor(call!.audioContext, stream) : [];
  }

  heardBy(number: string): Promise<string[]> {
    // Asks about the active call, so with several calls the result depends on which one is active.
    return heardBy(this.active?.guid ?? '', number);
  }

  isIdle(): Promise<boolean> {
    // Never resolves with false: if calls remain after eight seconds, it rejects.
    return vi.waitUntil(() => this.calls.getCount() === 0, { timeout: 8000 });
  }
}
