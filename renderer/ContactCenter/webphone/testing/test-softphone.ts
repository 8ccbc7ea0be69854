/*
 * Provides a second SIP client, so that tests can see a call from the other end without the
 * application's softphone. TestSoftphone registers and creates a TestCall for each call it dials
 * or receives. A TestCall collects the JSON messages of its session in order, plays the incoming
 * sound and reports how the call ended. All calls of a softphone share its audio context, so close
 * it last.
 */
import { commands } from 'vitest/browser';
import { filter, firstValueFrom, map } from 'rxjs';
import { JsSipUserAgent } from '../sip/jssip-user-agent';
import type { SipHeaders, SipSession, SipUserAgentEvent } from '../sip/sip.model';
import { hum, listenFor } from './sound';
import { type CloudSession, heardBy } from './telephony';

type CallData = { callid: string; details: Record<string, unknown> };
type Message = {
  cdata?: CallData;
  cstate?: { state_name: string; state_change_reason_name?: string; wrap_up_required?: boolean };
  cevent?: { event_name: string; reason?: string };
};

/** A SIP client that doesn't use the application's softphone. Its microphone plays a tone. */
export class TestSoftphone {
  private constructor(
    readonly userAgent: JsSipUserAgent,
    readonly settings: CloudSession,
    private readonly audio: AudioContext,
  ) {}

  /** `index` selects a user of the local cloud, starting at 0. */
  static async open(index: number): Promise<TestSoftphone> {
    const settings = await commands.cloudSession(index);
    const userAgent = new JsSipUserAgent({
      proxies: settings.telephony.proxies,
      user: settings.line.sipUser,
      password: settings.line.sipPassword,
      userAgent: 'BV_WP (Outcamp)',
      registerHeaders: [`X-BV-tid: ${settings.telephony.id}`],
      registerExpiresSec: 300,
      noAnswerTimeoutSec: 305,
      maxRecoveryIntervalSec: 30,
    });
    const softphone = new TestSoftphone(userAgent, settings, new AudioContext());
    userAgent.start();
    // next() subscribes in the same task as start(), before an event from the network can arrive.
    // The same holds for register() below.
    await softphone.next('connected');
    userAgent.register();
    await softphone.next('registered');
    return softphone;
  }

  next(type: SipUserAgentEvent['type']): Promise<SipUserAgentEvent> {
    // Subscribes when called, so call it before the action that causes the event, or directly
    // after it. It has no time limit of its own.
    return firstValueFrom(this.userAgent.events$.pipe(filter((event) => event.type === type)));
  }

  dial(number: string, headers: string[] = []): TestCall {
    const { proxies, id } = this.settings.telephony;
    this.userAgent.setDisplayName('+15125550100');
    // With number 101, first proxy 'host' and id 7, the target is 'sip:101@host;bvtid=7'.
    const target = `sip:${number}@${proxies[0]};bvtid=${id}`;
    // The last digit of the extension sets the tone: extension 104 hums at 600 + 100 * 4 = 1000
    // Hz, which listenFor reports as 4.
    const microphone = this.hum(this.settings.extension);
    return new TestCall(this.userAgent.call(target, { microphone, headers }), this.audio);
  }

  /** Resolves with the next incoming call. */
  async ring(): Promise<TestCall> {
    // Call ring() before the call is placed and await it afterwards. The TestCall is created while
    // the session event is handled, so it subscribes to the session at once.
    const rings$ = this.userAgent.events$.pipe(
      filter((event) => event.type === 'session'),
      map(({ session, request }) => new TestCall(session, this.audio, request)),
    );
    return firstValueFrom(rings$);
  }

  hum(number: string): MediaStream {
    return hum(this.audio, number);
  }

  async close(): Promise<void> {
    this.userAgent.stop();
    await this.audio.close();
  }
}

export class TestCall {
  /** Null for outgoing calls. */
  readonly callData: CallData | null;
  readonly messages: Message[] = [];
  readonly ended: Promise<string>;
  /**
   * The number of messages that earlier calls of receives() have used up.
   */
  private checkedCount = 0;
  private readonly speaker = new Audio();

  constructor(
    readonly session: SipSession,
    private readonly audio: AudioContext,
    request?: SipHeaders,
  ) {
    // Without a request or this header, the text 'null' is parsed, which gives null.
    this.callData = JSON.parse(request?.getHeader('X-BV-CallInfo') ?? 'null');
    const end = Promise.withResolvers<string>();
    this.ended = end.promise;
    // The connection may already exist, in which case its event has passed. Otherwise the
    // peerConnection event below delivers it.
    if (session.connection) this.playIncomingSound(session.connection);
    session.events$.subscribe((event) => {
      if (event.type === 'info') this.messages.push(JSON.parse(event.body));
      if (event.type === 'peerConnection') this.playIncomingSound(event.connection);
      if (event.type === 'reinvite') event.reject();
      // A promise settles once, so only the first end counts.
      if (event.type === 'ended') end.resolve(`${event.originator}: ${event.cause}`);
    });
  }

  get guid(): string {
    // An incoming call has its id from the header. An outgoing call learns it from the first
    // message with cdata, so the guid is empty until that has arrived.
    const data = this.callData ?? this.messages.find(({ cdata }) => cdata)?.cdata;
    return data?.callid ?? '';
  }

  /** Waits for exactly these states and events, not counting those of earlier checks. */
  async receives(...names: string[]): Promise<void> {
    // After receives('a', 'b') the count is 2, so receives('c') waits for a third message and
    // compares only that one. Messages beyond the expected ones are left for the next check.
    const start = this.checkedCount;
    await vi.waitUntil(() => this.messages.length >= start + names.length, { timeout: 5000 });
    this.checkedCount += names.length;
    expect(this.messages.slice(start, this.checkedCount).map(nameOf)).toEqual(names);
  }

  command(id: number, number?: string): Promise<void> {
    const args = number && { callerInfo: '', number: `sip:${number}@softphone;address=rtmfp` };
    // Without a number, args is left out entirely: command(5) sends {"command":{"id":5}}.
    return this.session.sendInfo(
      'application/bv_text',
      JSON.stringify({ command: { id, ...(args && { args }) } }),
    );
  }

  /** Resolves with the last digits of the numbers that the user hears. */
  async hears(): Promise<number[]> {
    return this.speaker.srcObject instanceof MediaStream
      ? listenFor(this.audio, this.speaker.srcObject)
      : [];
  }

  /** Resolves with the names of the speakers that another party hears. */
  heardBy(number: string): Promise<string[]> {
    return heardBy(this.guid, number);
  }

  private playIncomingSound(connection: RTCPeerConnection): void {
    connection.addEventListener('track', ({ streams }) => {
      // Until a track arrives, srcObject is not a stream and hears() returns an empty list.
      this.speaker.srcObject = streams[0] ?? null;
      void this.speaker.play();
    });
  }
}

/**
 * An event name takes precedence over a state name. A message with neither, such as one with only
 * cdata, counts in receives() as an empty name.
 */
const nameOf = ({ cstate, cevent }: Message): string =>
  cevent?.event_name ?? cstate?.state_name ?? '';
