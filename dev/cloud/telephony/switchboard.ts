import { setTimeout as delay } from 'node:timers/promises';
import { createCall, putCall } from '../scenario/calls.ts';
import { type ExternalContact } from '../scenario/contacts.ts';
import { type Call } from '../scenario/journal.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { type User } from '../scenario/users.ts';
import { AgentCall, type CallData, type CallDetails } from './agent-call.ts';
import type { SupervisionMode } from './call-control.ts';
import { completeCall, followControl, ringAgent, toCallAgent } from './call-record.ts';
import { dialRecord } from './campaign-call.ts';
import type { OutsideWorld } from './outside-world.ts';
import { Echo, linkParties, type Party } from './party.ts';
import {
  displayNameOf,
  headerValue,
  type SipHeader,
  type SipRequest,
  userOf,
} from './sip-message.ts';
import { type Signalling, SoftphoneSession } from './softphone-session.ts';

export type IncomingCall = {
  /** The agent whose telephone rings. */
  userGuid: string;
  from: string;
  businessNumber: string;
  callerType?: 'cc' | 'cbk' | 'other';
  widgetName?: string;
};
export type CampaignCall = {
  userGuid: string;
  campaignName: string;
  /** The place in the campaign's record lists, from 0. */
  record: number;
};

/** What an agent's softphone says at the end of a campaign call. */
export type WrapUp = {
  Type: 'WrapUpEnd';
  RequestGuid: string;
  AgentDisposition?: string;
  WrapUpTimeSec: number;
  Final?: boolean;
};

const busy: SipHeader[] = [['Reason', 'SIP ;cause=486;text="Busy Here"']];

/** Connects softphones with the world and with each other. */
export class Switchboard {
  readonly agentCalls = new Set<AgentCall>();
  readonly wrapUps: WrapUp[] = [];
  /** How long the platform takes to do what it was told. */
  reactionMs = 150;
  private readonly signalling: Signalling;
  private readonly scenario: Scenario;
  private readonly outside: OutsideWorld;

  constructor(signalling: Signalling, scenario: Scenario, outside: OutsideWorld) {
    this.signalling = signalling;
    this.scenario = scenario;
    this.outside = outside;
  }

  /** Somebody outside calls an agent; gives the guid of the call, which rings from now on. */
  receive({ userGuid, from, businessNumber, callerType, widgetName }: IncomingCall): string {
    const call = this.open({ origin: 'incoming', clientNumber: from, businessNumber });
    const caller = { type: callerType ?? 'other', validated: true };
    const details = { client: from, caller, widget_name: widgetName };
    void this.offer(userGuid, call, callData(call, 'Incoming', details));
    return call.guid;
  }

  /** The dialer has a client for an agent. */
  receiveCampaign({ userGuid, campaignName, record }: CampaignCall): string {
    const { client, businessNumber, details } = dialRecord(this.scenario, campaignName, record);
    const id = details.campid ?? '';
    const campaign = { id, agentDispositionId: null, systemDispositionId: null };
    const call = this.open({ origin: 'outcamp', clientNumber: client, businessNumber, campaign });
    void this.offer(userGuid, call, callData(call, 'Outcamp', details));
    return call.guid;
  }

  /** A softphone dials; its request is answered already. */
  async connect(invite: SipRequest, session: SoftphoneSession, agent: User): Promise<void> {
    const management = headerValue(invite, 'X-BV-CallMgmt');
    if (management) return this.supervise(management, session, agent);
    const number = userOf(invite.uri);
    const isSelf = number === agent.extension;
    const colleague = isSelf ? undefined : this.colleague(number);
    const caller = toCallAgent(agent.guid, true);
    const call = this.open({
      origin: colleague ? 'internal' : 'outgoing',
      clientNumber: colleague ? '' : number,
      businessNumber: displayNameOf(headerValue(invite, 'From')),
      agents: colleague ? [caller, toCallAgent(colleague.guid)] : [caller],
    });
    const data = callData(call, 'Outgoing');
    const agentCall = this.seat(session, agent, call, data);
    if (number === 'echo') return agentCall.connect([new Echo()], { cdata: data });

    const { kind } = this.outside.habitOf(number);
    if (kind === 'busy') return agentCall.end(busy);
    if (kind === 'unreachable' || isSelf) {
      agentCall.announce(kind === 'unreachable' ? 'NumberUnreachable' : 'CallToSelf');
      await delay(this.reactionMs);
      agentCall.tellEvent('DialFailed');
      return agentCall.end();
    }
    agentCall.announce();
    await this.dial(call, number, [agent.extension], 'internal', agentCall.over).then(
      (party) => agentCall.connect([party]),
      () => agentCall.end(busy), // declined; if the agent gave up, the call is over anyway
    );
  }

  /** Moves 20 ms of sound in every call. */
  tick(): void {
    for (const agentCall of this.agentCalls) agentCall.tick();
  }

  /** An agent is done with a campaign call. */
  wrapUp(wrapUp: WrapUp): void {
    this.wrapUps.push(wrapUp);
    const campaign = this.call(wrapUp.RequestGuid)?.campaign;
    if (campaign) campaign.agentDispositionId = wrapUp.AgentDisposition ?? null;
  }

  private async offer(userGuid: string, call: Call, data: CallData): Promise<void> {
    const client = this.outside.enter(call.clientNumber);
    const patience = new AbortController();
    client.events = { ...client.events, left: () => patience.abort() };
    const agent = this.scenario.users.get(userGuid);
    const answered = agent && this.ring(agent, call, data, patience.signal);
    const agentCall = await answered?.catch(() => null);
    if (agentCall) agentCall.connect([client]);
    else completeCall(this.scenario, call);
  }

  /** Resolves when the agent answers. */
  private async ring(
    agent: User,
    call: Call,
    data: CallData,
    signal: AbortSignal,
  ): Promise<AgentCall> {
    const record = ringAgent(this.scenario, call, agent.guid);
    const sipUser = this.sipUserOf(agent);
    const identities = {
      from: `<sip:${data.details.client}@localhost>`,
      to: `"${call.businessNumber}" <sip:${sipUser}@localhost>`,
      headers: [['X-BV-CallInfo', JSON.stringify(data)]] satisfies SipHeader[],
    };
    const session = await SoftphoneSession.invite(this.signalling, sipUser, identities, signal);
    record.wasConnected = true;
    return this.seat(session, agent, call, data);
  }

  private async dial(
    call: Call,
    number: string,
    callers: string[],
    type: 'internal' | 'consult' | 'transfer',
    signal: AbortSignal,
  ): Promise<Party> {
    const colleague = this.colleague(number);
    const hasSoftphone =
      colleague && this.signalling.registrar.registration(this.sipUserOf(colleague));
    if (!hasSoftphone) return this.outside.dial(number, signal);
    const caller = { type: 'other', validated: true };
    const data = callData(call, 'Incoming', { client: callers[0], caller, type });
    const agentCall = await this.ring(colleague, call, data, signal);
    const [callingSide, calledSide] = linkParties(callers, [number]);
    agentCall.connect([callingSide]);
    return calledSide;
  }

  private supervise(management: string, session: SoftphoneSession, supervisor: User): void {
    const [, command, guid = ''] = /^(\w+)=([^;]+);nodeId=/.exec(management) ?? [];
    const mode = command as SupervisionMode;
    const call = this.call(guid);
    const supervised = [...this.agentCalls].find(
      ({ context, session: agent }) =>
        context.data.callid === guid && !isListening(context.data) && agent,
    );
    if (!supervised || !call) return void session.end();

    call.supervisors.push({ guid: supervisor.guid, mode });
    putCall(this.scenario, call, 'supervisorsChanged');
    const data = callData(call, 'Outgoing', { crole: mode });
    const agentCall = this.seat(session, supervisor, call, data);
    if (mode === 'Intercept') {
      const parties = supervised.handOver(supervisor.guid);
      return agentCall.connect(parties, { cdata: data, reason: 'SupervisorIntercept' });
    }
    const everybody = [supervised.context.ownNumber, ...supervised.numbers];
    const [conversation, listener] = linkParties(everybody, [supervisor.extension]);
    supervised.attend(listener, mode);
    agentCall.connect([conversation], { cdata: data });
  }

  private seat(session: SoftphoneSession, agent: User, call: Call, data: CallData): AgentCall {
    const agentCall: AgentCall = new AgentCall(session, {
      data,
      ownNumber: agent.extension,
      needsWrapUp: call.campaign !== null,
      isControllable: !isListening(data),
      reactionMs: () => this.reactionMs,
      contactsOf: (number) =>
        this.scenario.contacts.findByPhone(number)?.externalContacts.map(toCrmRecord) ?? [],
      dial: (to, type, signal) => {
        const callers = type === 'consult' ? [agent.extension] : agentCall.numbers;
        return this.dial(call, to, callers, type, signal);
      },
      changed: (state) => {
        if (!isListening(data)) followControl(this.scenario, call, state);
      },
    });
    this.agentCalls.add(agentCall);
    agentCall.over.addEventListener('abort', () => this.unseat(agentCall, agent, call));
    return agentCall;
  }

  private unseat(agentCall: AgentCall, agent: User, call: Call): void {
    this.agentCalls.delete(agentCall);
    for (const record of call.agents) record.hasLeft ||= record.guid === agent.guid;
    if (agentCall.context.data.details.crole) {
      call.supervisors = call.supervisors.filter(({ guid }) => guid !== agent.guid);
      putCall(this.scenario, call, 'supervisorsChanged');
    }
    const isGoingOn = [...this.agentCalls].some(({ context }) => context.data.callid === call.guid);
    if (!isGoingOn) completeCall(this.scenario, call);
  }

  private open(known: Parameters<typeof createCall>[0]): Call {
    const call = createCall(known);
    putCall(this.scenario, call, 'initial');
    return call;
  }

  private call(guid: string): Call | undefined {
    const entry = this.scenario.journal.get(guid);
    return entry?.kind === 'call' ? entry : undefined;
  }

  private colleague(number: string): User | undefined {
    return [...this.scenario.users.values()].find(
      ({ extension, isDeleted }) => extension === number && !isDeleted,
    );
  }

  private sipUserOf(user: User): string {
    const lines = [...this.scenario.lines.values()];
    return lines.find(({ userGuid }) => userGuid === user.guid)?.sipUser ?? '';
  }
}

const toCrmRecord = ({ system, fullName, link, connectedAt }: ExternalContact): object => ({
  crm: system,
  fullname: fullName,
  properties: { link },
  integrationEnabledDate: connectedAt.toISOString(),
});

/** Listening supervisors have no say in the call. */
const isListening = ({ details }: CallData): boolean =>
  details.crole !== undefined && details.crole !== 'Intercept';

const callData = (
  { guid, at }: Call,
  origin: 'Incoming' | 'Outgoing' | 'Outcamp',
  details: CallDetails = {},
): CallData => ({ callid: guid, origin, starttime: at.toISOString(), details });
