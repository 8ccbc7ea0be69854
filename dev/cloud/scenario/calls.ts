import { randomUUID } from 'node:crypto';
import { isTalking } from './call-times.ts';
import {
  type Call,
  type CallAgent,
  type CampaignPart,
  type CallOutcome,
  type CommunicationEvent,
  type CallSupervisor,
} from './journal.ts';
import { recordCommunication, type Scenario } from './scenario.ts';
import { statusIdOf } from './statuses.ts';

/** Creates a call that starts now. The given fields replace the default values. */
export const createCall = (
  fields: Pick<Call, 'origin' | 'clientNumber' | 'businessNumber'> & Partial<Call>,
): Call => ({
  kind: 'call',
  guid: randomUUID(),
  state: 'initial',
  outcome: null,
  at: new Date(),
  answeredAt: null,
  endedAt: null,
  waitingSince: null,
  agents: [],
  outsiders: [],
  application: fields.origin === 'incoming' ? 'Main call flow' : null,
  supervisors: [],
  workgroupGuid: null,
  rung: [],
  times: { greeting: 0, preview: 0, hold: 0, transfer: 0, wrapUp: 0 },
  pause: null,
  campaign: null,
  recording: null,
  voicemail: null,
  isRead: fields.origin !== 'incoming',
  comment: null,
  ...fields,
});

export const toCallAgent = (guid: string, wasConnected = false): CallAgent => ({
  guid,
  wasConnected,
  hasLeft: false,
  awayMs: 0,
  role: 'owner',
});

/** Creates the `CallAgent` object for an agent in a call that has already ended. */
export const toFormerAgent = (guid: string, wasConnected = true): CallAgent => ({
  ...toCallAgent(guid, wasConnected),
  hasLeft: true,
});

/** Creates the campaign data of a call that has no disposition yet. */
export const toCampaignPart = (id: string): CampaignPart => ({
  id,
  agentDispositionId: null,
  systemDispositionId: null,
});

const outcomeOf = ({ answeredAt, origin }: Call): CallOutcome => {
  if (answeredAt) return 'connected';
  return origin === 'incoming' ? 'missed' : 'noAnswer';
};

/** Whether the user is talking on any call. */
export const isOnCall = ({ journal }: Scenario, userGuid: string): boolean =>
  journal
    .liveCalls()
    .some((call) => call.agents.some((agent) => agent.guid === userGuid && isTalking(call, agent)));

/**
 * Stores when agents join and leave the call. Sets their status to "On a call" while they talk, and
 * restores their previous status afterwards.
 */
function updateAgentStatuses(scenario: Scenario, call: Call): void {
  const { statuses, events } = scenario;
  const { active, beforeCalls } = statuses;
  const onCall = statusIdOf('onCall');
  const changed = call.agents.filter((agent) => {
    const { guid } = agent;
    if (isTalking(call, agent)) agent.joinedAt ??= new Date();
    else if (agent.wasConnected && call.answeredAt) agent.leftAt ??= call.endedAt ?? new Date();
    const isBusy = isOnCall(scenario, guid);
    const current = active.get(guid);
    if (!current || isBusy === (current.statusId === onCall)) return false;
    const statusId = isBusy ? onCall : (beforeCalls.get(guid) ?? statusIdOf('available'));
    if (isBusy) beforeCalls.set(guid, current.statusId);
    active.set(guid, { statusId, changedAt: new Date(), innerPresence: null });
    return true;
  });
  if (changed.length > 0)
    events.emit(
      'statuses',
      changed.map(({ guid }) => guid),
    );
}

/** Adds up how long the client was on hold and in transfers. */
function measurePause(call: Call): void {
  const { pause, state, times } = call;
  if (pause?.kind === state) return;
  const now = new Date();
  if (pause) times[pause.kind] += (now.getTime() - pause.since.getTime()) / 1000;
  call.pause = state === 'hold' || state === 'transfer' ? { kind: state, since: now } : null;
}

/** Stores a new or changed call and emits the event. Ended calls get an outcome and a recording. */
export function putCall(scenario: Scenario, call: Call, event: CommunicationEvent): void {
  measurePause(call);
  if (call.state === 'completed') {
    call.endedAt ??= new Date();
    call.outcome ??= outcomeOf(call);
    call.isRead ||= call.outcome === 'connected';
    if (call.answeredAt && call.origin !== 'internal') {
      const durationInSec = (call.endedAt.getTime() - call.answeredAt.getTime()) / 1000;
      call.recording ??= { file: 'service-call.wav', durationInSec };
    }
  }
  recordCommunication(scenario, call, event);
  const contact = scenario.contacts.findByPhone(call.clientNumber);
  // The real service sends this event when it has found the caller in the company's CRM.
  if (event === 'initial' && contact && contact.externalContacts.length > 0) {
    scenario.events.emit('communication', call, 'crmResolved');
  }
  updateAgentStatuses(scenario, call);
}

export type CallStep = 'connected' | 'hold' | 'unhold' | 'transfer' | 'completed';

const stateAfter: Record<CallStep, Call['state']> = {
  connected: 'connected',
  hold: 'hold',
  unhold: 'connected',
  transfer: 'transfer',
  completed: 'completed',
};

/**
 * Simulates the next step of a call that doesn't involve any softphone. `agentGuid` is the agent
 * who receives a transferred call or answers a waiting client.
 */
export function stepCall(scenario: Scenario, call: Call, step: CallStep, agentGuid?: string): void {
  const isTransferred = call.state === 'transfer';
  if (agentGuid) {
    const role = step === 'transfer' ? 'transferReceiver' : 'owner';
    call.agents.push({ ...toCallAgent(agentGuid), role });
  }
  if (step === 'connected') {
    call.answeredAt ??= new Date();
    call.waitingSince = null;
    for (const agent of call.agents) {
      agent.hasLeft ||= isTransferred && agent.wasConnected;
      agent.wasConnected = true;
    }
  }
  if (step === 'completed') {
    call.waitingSince = null;
    call.agents.forEach((agent) => (agent.hasLeft = true));
  }
  call.state = stateAfter[step];
  putCall(scenario, call, step);
}

/** A supervisor who intercepts a call becomes its agent. */
export function startSupervision(scenario: Scenario, call: Call, supervisor: CallSupervisor): void {
  call.supervisors.push(supervisor);
  if (supervisor.mode === 'Intercept') {
    call.agents.forEach((agent) => (agent.hasLeft = true));
    call.agents.push(toCallAgent(supervisor.guid, true));
  }
  putCall(scenario, call, 'supervisorsChanged');
}

export function endSupervision(scenario: Scenario, call: Call, guid: string): void {
  if (!call.supervisors.some((supervisor) => supervisor.guid === guid)) return;
  call.supervisors = call.supervisors.filter((supervisor) => supervisor.guid !== guid);
  putCall(scenario, call, 'supervisorsChanged');
}
