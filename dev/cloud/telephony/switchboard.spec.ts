/*
 * Checks that sound, call records and agent statuses stay consistent while phones join, leave,
 * transfer and cancel. Most tests put a `ListeningPhone` where a softphone session would be, and
 * only the last one uses a real session. All tests share one scenario, outside world and
 * switchboard, so `findCall` looks for a suitable call afresh instead of relying on a fixed one.
 * Sound moves only when `tick` is called, and effects that arrive asynchronously are polled.
 */
import { expect, it } from 'vitest';
import { talkTimeOf } from '../scenario/call-times.ts';
import { stepCall } from '../scenario/calls.ts';
import { createScenario } from '../scenario/scenarios.ts';
import { statusIdOf } from '../scenario/statuses.ts';
import { type AgentPhone, type PhoneEvents } from './agent-phone.ts';
import { AgentCall } from './agent-call.ts';
import { AudioPeer } from './audio-peer.ts';
import { Command } from './call-control.ts';
import { updateCallState, joinCall, leaveCall, ringAgent } from './call-record.ts';
import { OutsideWorld } from './outside-world.ts';
import { Registrar } from './registrar.ts';
import { SipServer, type SipSocket } from './sip-server.ts';
import { SoftphoneSession } from './softphone-session.ts';
import { type Frame, loudness } from './sound.ts';
import { Switchboard } from './switchboard.ts';
import { type SipMessage } from './telephony.model.ts';

const scenario = createScenario('company');
/**
 * The server is never told to listen. The tests pass their requests directly to the switchboard or
 * the session.
 */
const signalling = {
  server: new SipServer(() => undefined),
  registrar: new Registrar(scenario),
  contact: '',
  sessions: new Map(),
};
const outside = new OutsideWorld();
const switchboard = new Switchboard(signalling, scenario, outside);
const [supervisor] = scenario.users.values();

/** A supervisor's softphone that measures the loudest sound it receives. */
class ListeningPhone implements AgentPhone {
  loudest = 0;
  isEnded = false;
  events: PhoneEvents = { command: () => 480, ended: () => undefined };
  readonly audio = {
    readFrame: () => null,
    sendFrame: (frame: Frame | null) => {
      // Keeps the maximum, because simulated speech has pauses and the last frame may be silent.
      this.loudest = Math.max(this.loudest, loudness(frame));
    },
    isLost: false,
    tones: [],
  };
  async sendMessage(): Promise<void> {}
  async end(): Promise<void> {
    this.isEnded = true;
  }
  /**
   * The user hangs up, which the phone reports through `events`. In contrast, `end` is called by
   * the platform.
   */
  async leave(): Promise<void> {
    this.events.ended();
  }
}

async function supervise(mode: string, guid: string) {
  if (!supervisor) throw new Error('There is nobody');
  const phone = new ListeningPhone();
  const invite = {
    method: 'INVITE',
    uri: 'sip:echo@localhost',
    headers: [['X-BV-CallMgmt', `${mode}=${guid};nodeId=node-1`]] as [string, string][],
    body: '',
  };
  await switchboard.connect(invite, phone, supervisor);
  // 60 frames of 20 ms are 1.2 s, longer than one cycle of `voice` with its 300 ms beep and 700 ms
  // pause.
  for (let frame = 0; frame < 60; frame++) switchboard.tick();
  return phone;
}

/**
 * Requires a call without supervisors, so that the supervisor who joins is the only one in the
 * assertions.
 */
const findCall = () => {
  const call = scenario.journal
    .liveCalls()
    .find(({ state, supervisors }) => state === 'connected' && supervisors.length === 0);
  if (!call) throw new Error('Nobody talks');
  return call;
};

it('lets a supervisor hear a simulated call, which continues after the supervisor has left', async () => {
  const call = findCall();
  for (const mode of ['Spy', 'Whisper', 'BargeIn']) {
    const phone = await supervise(mode, call.guid);
    expect(phone.loudest).toBeGreaterThan(0.1);
    expect(call.supervisors).toMatchObject([{ mode }]);
    await phone.leave();
    // The simulated conversation disappears along with the supervisor's call, although the stored
    // call is still connected.
    expect(switchboard.agentCalls.size).toBe(0);
    expect(call).toMatchObject({ state: 'connected', supervisors: [] });
  }
});

it('ends the supervision with the call, and an intercepted call when its supervisor hangs up', async () => {
  const first = findCall();
  const listener = await supervise('Spy', first.guid);
  // Changes only the stored call. The switchboard has to notice this and hang up the supervisor's
  // phone.
  stepCall(scenario, first, 'completed');
  await expect.poll(() => listener.isEnded).toBe(true);

  const second = findCall();
  const owner = await supervise('Intercept', second.guid);
  const talking = second.agents.filter(({ hasLeft }) => !hasLeft).map(({ guid }) => guid);
  // After an interception, the supervisor is the one agent left on the call. That is why hanging
  // up completes it, unlike in the modes above.
  expect(talking).toEqual([supervisor?.guid]);
  await owner.leave();
  expect(second.state).toBe('completed');
});

it('ends the status "On a call" when an agent leaves a conference that continues', async () => {
  if (!supervisor) throw new Error('There is nobody');
  const phone = new ListeningPhone();
  const [client, consultant] = ['+15125558001', '+15125558002'];
  for (const number of [client, consultant]) {
    // Both outside numbers answer without a delay, so the test doesn't wait for ringing.
    outside.learnHabit(number, { kind: 'answers', afterMs: 0 });
  }
  const uri = `sip:${client}@localhost`;
  await switchboard.connect({ method: 'INVITE', uri, headers: [], body: '' }, phone, supervisor);
  const command = (id: number, number?: string) =>
    phone.events.command(JSON.stringify({ command: { id, args: { number: `sip:${number}@x` } } }));
  const isOnCall = () =>
    scenario.statuses.active.get(supervisor.guid)?.statusId === statusIdOf('onCall');
  expect(isOnCall()).toBe(true);
  command(Command.DialConsultant, consultant);
  // Repeats the command until it is accepted, because the consultant has to answer before the
  // calls can be merged. Polling stops at the first 200, so no second merge follows.
  await expect.poll(() => command(Command.MergeAll), { timeout: 5000 }).toBe(200);
  const [call] = switchboard.agentCalls;
  await expect.poll(() => call?.numbers).toEqual([client, consultant]);
  await phone.leave();
  expect(isOnCall()).toBe(false);
  // The client and the consultant keep talking without the agent, so the call must not be
  // completed.
  expect(call?.state).toBe('joined');
});

it('gives an agent the status "On a call" again when a colleague transfers the client back', () => {
  const call = findCall();
  const [{ guid = '' } = {}] = call.agents;
  const isOnCall = () => scenario.statuses.active.get(guid)?.statusId === statusIdOf('onCall');
  leaveCall(scenario, call, guid);
  expect(isOnCall()).toBe(false);

  // Ringing alone must not set the status. It comes back only when the agent has joined and the
  // call is in the state "talking".
  const agent = ringAgent(scenario, call, guid, 'owner');
  expect(isOnCall()).toBe(false);
  const secondsAgo = (seconds: number) => new Date(Date.now() - seconds * 1000);
  // Backdates the agent's first stay on the call: from 300 s ago until 200 s ago. Rejoining now
  // must not count the absence as talk time.
  Object.assign(agent, { joinedAt: secondsAgo(300), leftAt: secondsAgo(200) });
  joinCall(agent);
  updateCallState(scenario, call, 'talking');
  expect(isOnCall()).toBe(true);
  expect(talkTimeOf(call, agent)).toBe(100); // 300 s minus 200 s away.
});

it('records the call as connected again after a declined transfer', async () => {
  const call = findCall();
  const [{ guid = '' } = {}] = call.agents;
  const phone = new ListeningPhone();
  // The test decides when the colleague declines, so that it can first observe the state
  // "dialing".
  const { promise: answered, reject: decline } = Promise.withResolvers<never>();
  const agentCall = new AgentCall(phone, {
    data: { callid: call.guid, origin: 'Incoming', starttime: '', details: {} },
    ownNumber: '',
    needsWrapUp: false,
    isControllable: true,
    reactionMs: () => 0,
    contactsOf: () => [],
    dial: () => {
      ringAgent(scenario, call, supervisor?.guid ?? '', 'transferReceiver');
      return answered;
    },
    onStateChanged: (state) => updateCallState(scenario, call, state),
    onAgentLeft: () => leaveCall(scenario, call, guid),
  });
  agentCall.connect([outside.enter(call.clientNumber)]);
  phone.events.command(JSON.stringify({ command: { id: Command.Transfer } }));
  await expect.poll(() => call.state).toBe('dialing');
  decline(new Error('declined'));
  await expect.poll(() => call.state).toBe('connected');
});

it('accepts that a softphone cancels its call before the platform has answered', async () => {
  const caller = new AudioPeer();
  const invite = { method: 'INVITE', uri: '', headers: [], body: await caller.offer() };
  const responses: SipMessage[] = [];
  const socket = {
    send: (response: SipMessage) => responses.push(response),
  } as unknown as SipSocket;
  const session = SoftphoneSession.forInvite(signalling, invite);
  // Isn't awaited yet, so that the CANCEL arrives while the audio answer is still being prepared.
  // Otherwise the INVITE would already have been accepted with 200.
  const answered = session.answerOffer(invite, socket);
  await session.receive({ ...invite, method: 'CANCEL' }, socket);
  await answered;
  // The 200 answers the CANCEL and the 487 answers the INVITE, in this order.
  expect(responses).toMatchObject([{ status: 200 }, { status: 487 }]);
  await caller.close();
});
