/*
 * Starts the SIP server, the switchboard and the clock that moves the sound, and returns controls
 * with which tests steer the simulated people and connections. Requests enter through
 * `Platform.receive`, which passes those of a known call to its session and sorts the rest by
 * method. A new call gets a session, and the switchboard connects it once the audio offer is
 * answered. The server, the registrar and the map of sessions are shared through `signalling`, so
 * a session stored there is found again by its Call-ID.
 */
import type { Certificate } from '../certificate.ts';
import type { Line, Scenario } from '../scenario/scenario.ts';
import { OutsideWorld } from './outside-world.ts';
import { Registrar, type Registration } from './registrar.ts';
import { addressOf, headerValue, createResponse, userOf } from './sip-message.ts';
import { SipServer, type SipSocket } from './sip-server.ts';
import { type Signalling, SoftphoneSession } from './softphone-session.ts';
import { frameMs } from './sound.ts';
import { Switchboard } from './switchboard.ts';
import { type SipRequest, type TelephonyControl } from './telephony.model.ts';

export type Telephony = { control: TelephonyControl; stop: () => Promise<void> };

/**
 * Port 0 makes the operating system choose a free port.
 */
const ANY_FREE_PORT = 0;

/** Starts the telephone network for the softphones, and writes its addresses into the scenario. */
export async function startTelephony(
  scenario: Scenario,
  certificate: Certificate,
  ports = [ANY_FREE_PORT, ANY_FREE_PORT],
): Promise<Telephony> {
  const platform = new Platform(scenario);
  // The real port numbers are known only after listening, so the proxies are written into the
  // scenario afterwards.
  const openPorts = await platform.server.listen(ports, certificate);
  scenario.telephony.proxies = openPorts.map((port) => `localhost:${port}`);
  const clock = startClock(() => platform.switchboard.tick());
  return {
    control: platform.createControl(),
    stop: async () => {
      // The clock stops first, so that no tick reads or sends sound while the connections close.
      clearInterval(clock);
      await platform.stop();
    },
  };
}

/** Calls `tick` for every 20 ms that have passed, even if the timer fires late. */
function startClock(tick: () => void): NodeJS.Timeout {
  // This is the due time of the next frame, not the time of the last check, so delays don't add
  // up. If a frame is due at 100 ms and the timer fires at 145 ms, the loop ticks for 100, 120 and
  // 140, and the next frame is due at 160.
  let nextTickAt = performance.now();
  const catchUp = () => {
    const now = performance.now();
    while (nextTickAt <= now) {
      tick();
      nextTickAt += frameMs;
    }
  };
  const checkIntervalMs = frameMs / 2; // Shorter than a frame, so that no frame is late.
  return setInterval(catchUp, checkIntervalMs);
}

class Platform {
  readonly server = new SipServer((request, socket) => this.receive(request, socket));
  readonly switchboard: Switchboard;
  private readonly outside = new OutsideWorld();
  private readonly signalling: Signalling;
  private readonly scenario: Scenario;
  /**
   * Maps a user's guid to the SIP status that refuses the user's new requests. Null lifts the
   * refusal.
   */
  private readonly refusals = new Map<string, number | null>();

  constructor(scenario: Scenario) {
    this.scenario = scenario;
    this.signalling = {
      server: this.server,
      registrar: new Registrar(scenario),
      contact: 'sip:platform@localhost;transport=ws',
      sessions: new Map(),
    };
    this.switchboard = new Switchboard(this.signalling, scenario, this.outside);
    // Calls and outside people belong to the old scenario's data, so they end with it. The server
    // and the clock keep running.
    scenario.events.on('replaced', () => {
      for (const agentCall of this.switchboard.agentCalls) void agentCall.end();
      this.outside.forget();
    });
  }

  createControl(): TelephonyControl {
    const { switchboard, outside, server, signalling } = this;
    // Several agents can have a call with the same id, so this returns a list.
    const callsOf = (guid: string) =>
      [...switchboard.agentCalls].filter(({ context }) => context.data.callid === guid);
    return {
      placeCall: (call) => switchboard.receive(call),
      placeCampaignCall: (call) => switchboard.receiveCampaign(call),
      attendCall: (attendance) => switchboard.simulateSupervisor(attendance),
      setHabit: ({ number, habit }) => outside.learnHabit(number, habit),
      answer: (number) => outside.answer(number),
      leave: (number) => outside.leave(number),
      setReactionMs: (ms) => {
        switchboard.reactionMs = ms;
      },
      setRefusal: ({ userGuid, status }) => this.refusals.set(userGuid, status),
      dropConnection: (userGuid) => {
        for (const { socket } of this.softphonesOf(userGuid)) socket.drop();
      },
      silenceConnection: (userGuid) => {
        for (const { socket } of this.softphonesOf(userGuid)) socket.isSilent = true;
      },
      forgetRegistration: (userGuid) => {
        for (const softphone of this.softphonesOf(userGuid)) signalling.registrar.forget(softphone);
      },
      reinvite: async (guid) => {
        // Simulated phones have no SIP session and are filtered out. Of several softphones on the
        // call, the first is used.
        const [softphone] = callsOf(guid).flatMap(({ session }) =>
          session instanceof SoftphoneSession ? session : [],
        );
        // The status is 0 when no softphone is on the call or no response came back.
        return (await softphone?.reinvite())?.status ?? 0;
      },
      listen: (guid) =>
        callsOf(guid).map(({ mixer, session }) => ({
          heard: mixer.heard,
          tones: session?.audio.tones ?? [],
        })),
      sipLog: () => server.log,
      wrapUps: () => switchboard.wrapUps,
    };
  }

  async stop(): Promise<void> {
    await Promise.all([...this.signalling.sessions.values()].map(({ audio }) => audio.close()));
    await this.server.close();
  }

  private receive(request: SipRequest, socket: SipSocket): void {
    // Requests within a known call skip the refusal check below, so a refusal set during a call
    // doesn't disturb that call.
    const session = this.signalling.sessions.get(headerValue(request, 'Call-ID') ?? '');
    if (session) return void session.receive(request, socket);
    const refusal = this.refusals.get(this.lineOf(request)?.userGuid ?? '');
    // An ACK never gets a response in SIP, so it is left out here and ignored in the switch below.
    if (refusal && request.method !== 'ACK') return socket.send(createResponse(request, refusal));
    switch (request.method) {
      case 'REGISTER':
        return this.signalling.registrar.register(request, socket);
      case 'MESSAGE':
        return this.receiveMessage(request, socket);
      case 'INVITE':
        return void this.receiveCall(request, socket);
      case 'ACK':
        return;
      default:
        // Other methods, such as BYE, make sense only within a call, and no session has this
        // Call-ID. Status 481 says that the call doesn't exist.
        return socket.send(createResponse(request, 481));
    }
  }

  private async receiveCall(invite: SipRequest, socket: SipSocket): Promise<void> {
    const line = this.lineOf(invite);
    const agent = line && this.scenario.users.get(line.userGuid);
    const softphones = line ? this.signalling.registrar.softphones(line.sipUser) : [];
    // The invite must come over the same connection that the line registered with. A softphone
    // that has reconnected must therefore register again before it can call.
    const isRegistered = softphones.some((softphone) => softphone.socket === socket);
    if (!agent || !isRegistered) return socket.send(createResponse(invite, 403));
    const session = SoftphoneSession.forInvite(this.signalling, invite);
    socket.send(createResponse(invite, 100));
    await session.answerOffer(invite, socket);
    // The session can end while the offer is being answered, for example when the caller gives up.
    // Such a call must not reach the switchboard.
    if (!session.isOver) await this.switchboard.connect(invite, session, agent);
  }

  private softphonesOf(userGuid: string): Registration[] {
    const line = [...this.scenario.lines.values()].find(
      (candidate) => candidate.userGuid === userGuid,
    );
    return line ? this.signalling.registrar.softphones(line.sipUser) : [];
  }

  private lineOf(request: SipRequest): Line | undefined {
    // The user part of the From address is the key of the line, so this finds the sender's line
    // and not the line being called.
    return this.scenario.lines.get(userOf(addressOf(headerValue(request, 'From'))));
  }

  /** Handles the end of a wrap-up. Other messages, such as "ping", only need a response. */
  private receiveMessage(request: SipRequest, socket: SipSocket): void {
    // The user part of the request's address tells the message types apart, and only a wrap-up has
    // a body that is parsed.
    if (userOf(request.uri) === 'wrapup') this.switchboard.wrapUp(JSON.parse(request.body));
    socket.send(createResponse(request, 200));
  }
}
