/*
 * Joins phones, outside parties and stored call records into running calls. Calls start from a
 * softphone's INVITE, a simulated client or a supervisor, and every phone that takes part gets its
 * `AgentCall` from `startAgentCall`, which also reports state changes back to the record. The set
 * `agentCalls` is the shared state: `tick` moves sound through it, and searches by guid tell who
 * is on a call. When an `AgentCall` signals its end, `removeAgentCall` takes it out of the set and
 * decides whether the stored call continues or is completed.
 */
import { setTimeout as delay } from 'node:timers/promises';
import {
  createCall,
  endSupervision,
  putCall,
  startSupervision,
  toCallAgent,
  toCampaignPart,
} from '../scenario/calls.ts';
import { type ExternalContact } from '../scenario/contacts.ts';
import { type Call, type CallAgent, type CommunicationEvent } from '../scenario/journal.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { type User } from '../scenario/users.ts';
import { type AgentPhone, SimulatedPhone } from './agent-phone.ts';
import { AgentCall, type CallData, type CallDetails } from './agent-call.ts';
import { Command } from './call-control.ts';
import { completeCall, updateCallState, joinCall, leaveCall, ringAgent } from './call-record.ts';
import { createDialedRecord } from './campaign-call.ts';
import type { OutsideWorld } from './outside-world.ts';
import { Echo, linkParties, type Party } from './party.ts';
import { displayNameOf, headerValue, userOf } from './sip-message.ts';
import { type Signalling, SoftphoneSession } from './softphone-session.ts';
import {
  type CallAttendance,
  type CampaignCall,
  type IncomingCall,
  type SipHeader,
  type SipRequest,
  type SupervisionMode,
  type WrapUp,
} from './telephony.model.ts';

/**
 * The softphone's INVITE has already been accepted when the number turns out to be busy. A SIP
 * status can't say so any more, so the reason is sent when the call ends.
 */
const busy: SipHeader[] = [['Reason', 'SIP ;cause=486;text="Busy Here"']];

/** Connects softphones with each other and with the simulated outside world. */
export class Switchboard {
  /**
   * Several entries can have the same guid, for example those of an agent, a colleague and a
   * supervisor on one call.
   */
  readonly agentCalls = new Set<AgentCall>();
  readonly wrapUps: WrapUp[] = [];
  /** The delay before the platform carries out a command. */
  reactionMs = 150;
  private readonly signalling: Signalling;
  private readonly scenario: Scenario;
  private readonly outside: OutsideWorld;

  constructor(signalling: Signalling, scenario: Scenario, outside: OutsideWorld) {
    this.signalling = signalling;
    this.scenario = scenario;
    this.outside = outside;
    // Stored calls can also change without a phone, and then the simulated phones have to follow.
    scenario.events.on('communication', ({ guid }, event) => this.pressMatchingKey(guid, event));
  }

  /** Simulates a call from an outside number to an agent. Returns the guid of the ringing call. */
  receive({ userGuid, from, businessNumber, callerType, widgetName }: IncomingCall): string {
    const call = this.startRecordedCall({ origin: 'incoming', clientNumber: from, businessNumber });
    const caller = { type: callerType ?? 'other', validated: true };
    const details = { client: from, caller, widget_name: widgetName };
    // Isn't awaited, because the caller needs the guid while the phone is still ringing.
    // `connectClient` completes the record itself if nobody answers.
    void this.connectClient(userGuid, call, callData(call, 'Incoming', details));
    return call.guid;
  }

  /** Simulates a campaign call, which connects an agent with a client from a record list. */
  receiveCampaign({ userGuid, campaignName, record }: CampaignCall): string {
    const { client, businessNumber, details } = createDialedRecord(
      this.scenario,
      campaignName,
      record,
    );
    const campaign = toCampaignPart(details.campid ?? '');
    // The `campaign` part makes `startAgentCall` ask for a wrap-up, whose result `wrapUp` later
    // stores in the same part.
    const call = this.startRecordedCall({
      origin: 'outcamp',
      clientNumber: client,
      businessNumber,
      campaign,
    });
    void this.connectClient(userGuid, call, callData(call, 'Outcamp', details));
    return call.guid;
  }

  /** Connects a call from a softphone whose INVITE has been accepted. */
  async connect(invite: SipRequest, session: AgentPhone, agent: User): Promise<void> {
    const supervisionRequest = headerValue(invite, 'X-BV-CallMgmt');
    // Has to come before the number is read, because the header alone decides that this is a
    // supervision, whatever the URI says.
    if (supervisionRequest) return this.supervise(supervisionRequest, session, agent);
    const number = userOf(invite.uri);
    // The softphone passes the business number as the display name: `"+15125550100"
    // <sip:a@localhost>` gives `+15125550100`.
    const businessNumber = displayNameOf(headerValue(invite, 'From'));
    if (number === 'echo') return this.playEcho(session, agent, businessNumber);
    return this.callNumber(number, session, agent, businessNumber);
  }

  /** Connects an agent with a colleague or an outside number. */
  private async callNumber(
    number: string,
    session: AgentPhone,
    agent: User,
    businessNumber: string,
  ): Promise<void> {
    // Without this case, `findColleague` would find the agent's own extension, and the call would
    // be recorded as internal.
    const isCallToSelf = number === agent.extension;
    const colleague = isCallToSelf ? undefined : this.findColleague(number);
    const caller = toCallAgent(agent.guid, { wasConnected: true });
    // An internal call has no client number. The colleague is listed from the start, but only the
    // caller counts as connected.
    const call = this.startRecordedCall({
      origin: colleague ? 'internal' : 'outgoing',
      clientNumber: colleague ? '' : number,
      businessNumber,
      agents: colleague ? [caller, toCallAgent(colleague.guid)] : [caller],
    });
    // The agent call must exist before the checks below, because the phone is told about each
    // failure and ending the agent call closes the record.
    const agentCall = this.startAgentCall(session, agent, call, callData(call, 'Outgoing'));

    const { kind: habit } = this.outside.habitOf(number);
    if (habit === 'busy') return agentCall.end(busy);
    if (habit === 'unreachable') return this.failDialing(agentCall, 'NumberUnreachable');
    if (isCallToSelf) return this.failDialing(agentCall, 'CallToSelf');
    agentCall.announce();
    // The end signal stops the dialing if the agent hangs up first. The second handler covers only
    // a failed dial, not an error thrown by `connect`.
    await this.dial(call, number, [agent.extension], 'internal', agentCall.endSignal).then(
      (party) => agentCall.connect([party]),
      () => agentCall.end(busy), // The other side declined, or the agent has already hung up.
    );
  }

  private async failDialing(agentCall: AgentCall, reason: string): Promise<void> {
    agentCall.announce(reason);
    // Leaves a pause between the announcement and the failure, as long as the reaction to a
    // command.
    await delay(this.reactionMs);
    agentCall.sendEvent('DialFailed');
    await agentCall.end();
  }

  /** Plays back what the agent says. This test call doesn't appear in the history. */
  private playEcho(session: AgentPhone, agent: User, businessNumber: string): void {
    // The call is created but not put into the journal. `findCall` therefore returns undefined for
    // it, which keeps state changes and the hang-up away from the records.
    const call = createCall({ origin: 'outgoing', clientNumber: '', businessNumber });
    const data = callData(call, 'Outgoing');
    this.startAgentCall(session, agent, call, data).connect([new Echo()], { cdata: data });
  }

  /** Transmits the next 20 ms of sound in every call. */
  tick(): void {
    for (const agentCall of this.agentCalls) agentCall.tick();
  }

  /** Called when an agent has finished the wrap-up of a campaign call. */
  wrapUp(wrapUp: WrapUp): void {
    this.wrapUps.push(wrapUp);
    const call = this.findCall(wrapUp.RequestGuid);
    // The wrap-up stays in `wrapUps` even if its call is unknown or isn't a campaign call. Only
    // the record is left alone.
    if (!call?.campaign) return;
    call.campaign.agentDispositionId = wrapUp.AgentDisposition ?? null;
    call.times.wrapUp = wrapUp.WrapUpTimeSec;
  }

  private async connectClient(userGuid: string, call: Call, data: CallData): Promise<void> {
    const client = this.outside.enter(call.clientNumber);
    const clientHangUp = new AbortController();
    // Keeps the client's other events. If the client hangs up while phones are ringing, the signal
    // cancels the ringing.
    client.events = { ...client.events, onLeave: () => clientHangUp.abort() };
    const agent = this.scenario.users.get(userGuid);
    const pendingAgentCall = agent && this.callAgent(agent, call, data, clientHangUp.signal);
    // An unknown user gives undefined, and a declined, cancelled or unanswered call gives null.
    // Both lead to the completion of the record below.
    const agentCall = await pendingAgentCall?.catch(() => null);
    if (agentCall) agentCall.connect([client]);
    else completeCall(this.scenario, call);
  }

  /** Calls an agent. Resolves when the agent answers. */
  private async callAgent(
    agent: User,
    call: Call,
    data: CallData,
    signal: AbortSignal,
  ): Promise<AgentCall> {
    // The record shows the agent as ringing before any softphone is called. `joinCall` follows
    // only after an answer, so a failed attempt never counts as joined.
    const ringingAgent = ringAgent(this.scenario, call, agent.guid, roleOfCalledAgent(data));
    const sipUser = this.sipUserOf(agent);
    const identities = {
      from: `<sip:${data.details.client}@localhost>`,
      to: `"${call.businessNumber}" <sip:${sipUser}@localhost>`,
      headers: [['X-BV-CallInfo', JSON.stringify(data)]] satisfies SipHeader[],
    };
    const softphones = this.signalling.registrar.softphones(sipUser);
    // Softphones can answer campaign calls automatically, so only one of them may ring.
    const canAnswerAutomatically = data.origin === 'Outcamp';
    // Stays an empty list if no softphone is registered. `ringSoftphones` then rejects at once,
    // because `Promise.any` has nothing to wait for.
    const latestSoftphone = softphones.slice(-1);
    const softphonesToRing = canAnswerAutomatically ? latestSoftphone : softphones;
    const session = await SoftphoneSession.ringSoftphones(
      this.signalling,
      softphonesToRing,
      identities,
      signal,
    );
    joinCall(ringingAgent);
    return this.startAgentCall(session, agent, call, data);
  }

  /** Calls a colleague or an outside number. Resolves with the party that answers. */
  private async dial(
    call: Call,
    number: string,
    callerNumbers: string[],
    type: 'internal' | 'consult' | 'transfer',
    signal: AbortSignal,
  ): Promise<Party> {
    const colleague = this.findColleague(number);
    const hasSoftphone =
      colleague && this.signalling.registrar.softphones(this.sipUserOf(colleague)).length > 0;
    // A colleague without a registered softphone is simulated like an outside number.
    if (!hasSoftphone) return this.outside.dial(number, signal);
    // Only the first number is displayed. For a transfer that is the first number on the agent's
    // call, not the agent's own extension.
    const [displayedNumber] = callerNumbers;
    const caller = { type: 'other', validated: true };
    const data = callData(call, 'Incoming', { client: displayedNumber, caller, type });
    const colleaguesCall = await this.callAgent(colleague, call, data, signal);
    // The two parties are the ends of one link. The colleague's call gets the end that represents
    // the callers, and whoever dialed gets the end that represents the colleague.
    const [callersParty, colleagueParty] = linkParties(callerNumbers, [number]);
    colleaguesCall.connect([callersParty]);
    return colleagueParty;
  }

  /**
   * Simulates a supervisor whose application isn't running. The supervisor joins the call, changes
   * the mode or, if `mode` is null, leaves.
   */
  simulateSupervisor({ guid, supervisorGuid, mode: newMode }: CallAttendance): void {
    const call = this.findCall(guid);
    const supervisor = this.scenario.users.get(supervisorGuid);
    if (!call || !supervisor) throw new Error('There is no such call or user');
    // Removes the phone of the previous mode first, so that a supervisor who changes the mode
    // isn't on the call twice.
    this.hangUpSimulatedPhone(call, supervisor);
    // Has to be read before `endSupervision`, after which the supervisor is no longer listed.
    const hadTakenOverCall = call.supervisors.some(
      (current) => current.guid === supervisorGuid && current.mode === 'Intercept',
    );
    endSupervision(this.scenario, call, supervisorGuid);
    if (newMode === null) {
      // A supervisor who took over the call has replaced its agent, so nobody is left to talk to
      // the client. In the other modes the call goes on without the supervisor.
      if (hadTakenOverCall) completeCall(this.scenario, call);
      return;
    }
    const conversation = this.conversationOf(call);
    // Without running sound there is nothing to connect a phone to, so only the record changes.
    if (!conversation) {
      startSupervision(this.scenario, call, { guid: supervisorGuid, mode: newMode });
      return;
    }
    const phone = new SimulatedPhone(supervisor.extension);
    this.connectSupervisor(conversation, call, newMode, phone, supervisor);
  }

  private hangUpSimulatedPhone(call: Call, user: User): void {
    for (const { context, session } of this.callsOf(call.guid)) {
      const isUsersPhone = context.ownNumber === user.extension;
      if (isUsersPhone && session instanceof SimulatedPhone) void session.leave();
    }
  }

  private supervise(supervisionRequest: string, session: AgentPhone, supervisor: User): void {
    // `Spy=abc;nodeId=node-1` gives the mode "Spy" and the guid "abc".
    const [, mode, guid = ''] = /^(\w+)=([^;]+);nodeId=/.exec(supervisionRequest) ?? [];
    const call = this.findCall(guid);
    // Prefers a conversation that is already running. Simulating a second one for the same call
    // would double its voices.
    const conversation = call && (this.conversationOf(call) ?? this.simulateConversation(call));
    if (!conversation) return void session.end();
    this.connectSupervisor(conversation, call, mode as SupervisionMode, session, supervisor);
  }

  private callsOf(guid: string): AgentCall[] {
    // Returns a copy, so that callers can end calls while they loop over the result.
    return [...this.agentCalls].filter(({ context }) => context.data.callid === guid);
  }

  /** Returns the agent's call with the client. Ignores the calls of supervisors who joined them. */
  private conversationOf({ guid }: Call): AgentCall | undefined {
    // A call without a session is skipped, because its agent has left. A supervisor who
    // intercepted the call does count, as the call is now theirs.
    return this.callsOf(guid).find(
      ({ context, session }) => session && !isSupervision(context.data),
    );
  }

  /**
   * Simulates the voices on a call whose agents have no softphone, so that a supervisor hears them.
   */
  private simulateConversation(call: Call): AgentCall | undefined {
    // The first agent who is still on the call gets the simulated phone. The other agents are
    // added below as voices, like the client.
    const [agent, ...colleagues] = call.agents
      .filter(({ wasConnected, hasLeft }) => wasConnected && !hasLeft)
      .map(({ guid }) => this.scenario.users.get(guid))
      .filter((user) => user !== undefined);
    // Only a connected call has voices. For a held or ringing call the supervisor's session ends
    // instead.
    if (!agent || call.state !== 'connected') return undefined;
    const phone = new SimulatedPhone(agent.extension);
    const data = callData(call, 'Incoming', { client: call.clientNumber });
    const agentCall = this.startAgentCall(phone, agent, call, data);
    // Internal calls have an empty client number, which must not become a party.
    const otherNumbers = [
      call.clientNumber,
      ...colleagues.map(({ extension }) => extension),
      ...call.outsiders.map((outsider) => outsider.phone),
    ].filter((number) => number !== '');
    agentCall.connect(otherNumbers.map((number) => this.outside.enter(number)));
    // Supervisors who joined before the sound was simulated exist only in the record, so they are
    // added here. One who intercepted the call is already among its agents.
    for (const { guid, mode } of call.supervisors) {
      const extension = this.scenario.users.get(guid)?.extension;
      const isAlreadyAgent = mode === 'Intercept';
      if (extension && !isAlreadyAgent)
        agentCall.addSupervisor(this.outside.enter(extension), mode);
    }
    return agentCall;
  }

  /** When a stored call is held, resumed or ended, presses the matching key on simulated phones. */
  private pressMatchingKey(guid: string, event: CommunicationEvent): void {
    for (const { session, context } of this.callsOf(guid)) {
      // Real softphones are skipped, because their users press the keys themselves. Supervisors
      // who merely joined don't control the call.
      if (!(session instanceof SimulatedPhone) || isSupervision(context.data)) continue;
      if (event === 'completed') session.press(Command.TerminateAll);
      if (event === 'hold' || event === 'transfer') session.press(Command.Hold);
      if (event === 'unhold' || event === 'connected') session.press(Command.ReturnFromMenu);
    }
  }

  private connectSupervisor(
    conversation: AgentCall,
    call: Call,
    mode: SupervisionMode,
    phone: AgentPhone,
    supervisor: User,
  ): void {
    startSupervision(this.scenario, call, { guid: supervisor.guid, mode });
    // `crole` marks this as a supervisor's call. `isSupervision` and `removeAgentCall` rely on it.
    const data = callData(call, 'Outgoing', { crole: mode });
    const agentCall = this.startAgentCall(phone, supervisor, call, data);
    if (mode === 'Intercept') {
      // The agent's parties move to the supervisor, so the client stays on the line while the
      // agent drops out.
      const parties = conversation.handOver(supervisor.guid);
      return agentCall.connect(parties, { cdata: data, reason: 'SupervisorIntercept' });
    }
    // The supervisor's phone gets a single party that represents everybody on the conversation:
    // the agent's own number and all others.
    const conversationNumbers = [conversation.context.ownNumber, ...conversation.numbers];
    const [conversationParty, supervisorParty] = linkParties(conversationNumbers, [
      supervisor.extension,
    ]);
    conversation.addSupervisor(supervisorParty, mode);
    agentCall.connect([conversationParty], { cdata: data });
  }

  private startAgentCall(session: AgentPhone, agent: User, call: Call, data: CallData): AgentCall {
    const agentCall: AgentCall = new AgentCall(session, {
      data,
      ownNumber: agent.extension,
      needsWrapUp: call.campaign !== null,
      isControllable: !isSupervision(data),
      // A function instead of a value, so that a change of `reactionMs` also affects calls that
      // are already running.
      reactionMs: () => this.reactionMs,
      contactsOf: (number) =>
        this.scenario.contacts.findByPhone(number)?.externalContacts.map(toCrmRecord) ?? [],
      dial: (to, type, signal) => {
        // In a transfer the new colleague will talk to the agent's parties, so their numbers are
        // passed on. In a consultation it is the agent who talks. `agentCall` is read only when
        // somebody dials, after it has been assigned.
        const callerNumbers = type === 'transfer' ? agentCall.numbers : [agent.extension];
        return this.dial(call, to, callerNumbers, type, signal);
      },
      onStateChanged: (state) => {
        const isStored = this.findCall(call.guid) !== undefined;
        // Echo calls have no record, and the state of a supervisor's phone says nothing about the
        // state of the client's call.
        if (isStored && !isSupervision(data)) updateCallState(this.scenario, call, state);
      },
      onAgentLeft: () => leaveCall(this.scenario, call, agent.guid),
    });
    this.agentCalls.add(agentCall);
    // Every ending goes through this signal, whichever side hangs up, so the cleanup needs only
    // one place.
    agentCall.endSignal.addEventListener('abort', () =>
      this.removeAgentCall(agentCall, agent, call),
    );
    return agentCall;
  }

  private removeAgentCall(agentCall: AgentCall, agent: User, call: Call): void {
    // Comes first, so that `callsOf` below returns only the calls that remain.
    this.agentCalls.delete(agentCall);
    const isStored = this.findCall(call.guid) !== undefined;
    if (!isStored) return;
    // Includes "Intercept", unlike `isSupervision`, because every mode has an entry among the
    // supervisors that must be ended.
    const isSupervisor = agentCall.context.data.details.crole !== undefined;
    if (isSupervisor) endSupervision(this.scenario, call, agent.guid);
    const remainingCalls = this.callsOf(call.guid);
    // The last phone has gone, so the call itself is over. With other phones left, only this agent
    // leaves.
    if (remainingCalls.length === 0) {
      for (const callAgent of call.agents) {
        // An agent can be listed more than once, for example after being transferred back, so all
        // matching entries are marked.
        if (callAgent.guid === agent.guid) callAgent.hasLeft = true;
      }
      return completeCall(this.scenario, call);
    }
    // The session is null if the agent left earlier. Such an agent may have rejoined the call in
    // the meantime, and must not be marked as gone.
    const hadAgentLeftBefore = agentCall.session === null;
    if (!hadAgentLeftBefore) leaveCall(this.scenario, call, agent.guid);
    const isNobodyListening = remainingCalls.every(
      ({ session }) => session instanceof SimulatedPhone,
    );
    // Removing the calls from the set stops their sound without triggering their end signals.
    // Ending them would run this method again and complete a record that has to stay connected.
    if (isNobodyListening && this.conversationOf(call)) {
      // Ends only the simulated sound. The stored call continues.
      remainingCalls.forEach((remainingCall) => this.agentCalls.delete(remainingCall));
    }
  }

  private startRecordedCall(details: Parameters<typeof createCall>[0]): Call {
    const call = createCall(details);
    // Stores the call before any phone rings, so that `findCall` knows it when the first state
    // change arrives.
    putCall(this.scenario, call, 'initial');
    return call;
  }

  private findCall(guid: string): Call | undefined {
    const entry = this.scenario.journal.get(guid);
    // The journal holds other kinds of entries as well, and their guids must not be taken for
    // calls.
    return entry?.kind === 'call' ? entry : undefined;
  }

  private findColleague(number: string): User | undefined {
    return [...this.scenario.users.values()].find(
      ({ extension, isDeleted }) => extension === number && !isDeleted,
    );
  }

  private sipUserOf(user: User): string {
    const lines = [...this.scenario.lines.values()];
    return lines.find(({ userGuid }) => userGuid === user.guid)?.sipUser ?? '';
  }
}

/**
 * The type comes from `dial`. Calls from clients and plain internal calls end up in the default
 * case, so the called agent owns the call.
 */
function roleOfCalledAgent({ details }: CallData): CallAgent['role'] {
  switch (details.type) {
    case 'consult':
      return 'consultant';
    case 'transfer':
      return 'transferReceiver';
    default:
      return 'owner';
  }
}

const toCrmRecord = ({ system, fullName, link, connectedAt }: ExternalContact): object => ({
  crm: system,
  fullname: fullName,
  properties: { link },
  integrationEnabledDate: connectedAt.toISOString(),
});

/** Whether the call belongs to a supervisor who joined an agent's call without taking it over. */
const isSupervision = ({ details }: CallData): boolean =>
  details.crole !== undefined && details.crole !== 'Intercept';

/**
 * All phones on a call get the same `callid` and start time from its record. `callsOf` finds the
 * phones that belong together by this `callid`.
 */
const callData = (
  { guid, at }: Call,
  origin: 'Incoming' | 'Outgoing' | 'Outcamp',
  details: CallDetails = {},
): CallData => ({ callid: guid, origin, starttime: at.toISOString(), details });
