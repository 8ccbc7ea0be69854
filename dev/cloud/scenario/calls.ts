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

export const toCallAgent = (guid: string, { wasConnected = false } = {}): CallAgent => ({
  guid,
  wasConnected,
  hasLeft: false,
  awayMs: 0,
  role: 'owner',
});

/** Creates the `CallAgent` object for an agent in a call that has already ended. */
export const toFormerAgent = (guid: string, wasConnected = true): CallAgent => ({
  ...toCallAgent(guid, { wasConnected }),
  hasLeft: true,
});

/** Creates the campaign data of a new call, which has no disposition yet. */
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

function updateAgents(scenario: Scenario, call: Call): void {
  const changedGuids: string[] = [];
  for (const agent of call.agents) {
    recordPresence(call, agent);
    const hasChanged = updateAgentStatus(scenario, agent.guid);
    if (hasChanged) changedGuids.push(agent.guid);
  }
  if (changedGuids.length > 0) scenario.events.emit('statuses', changedGuids);
}

/** Records when an agent joins or leaves the call. */
function recordPresence(call: Call, agent: CallAgent): void {
  if (isTalking(call, agent)) agent.joinedAt ??= new Date();
  else if (agent.wasConnected && call.answeredAt) agent.leftAt ??= call.endedAt ?? new Date();
}

/**
 * Sets an agent's status to "On a call" during calls, and restores the previous status afterwards.
 * Returns whether the status has changed.
 */
function updateAgentStatus(scenario: Scenario, userGuid: string): boolean {
  const { active, beforeCalls, beforeOffline } = scenario.statuses;
  const currentStatusId = active.get(userGuid)?.statusId;
  if (currentStatusId === undefined) return false;
  const onCall = statusIdOf('onCall');
  const isBusy = isOnCall(scenario, userGuid);
  const isShownAsBusy = currentStatusId === onCall;
  // An agent who was disconnected during a call stays offline until `restoreStatus` is called.
  // Otherwise, "Offline" would be stored as the status from before the call, and would come back
  // after the call.
  const wasDisconnectedDuringCall =
    currentStatusId === statusIdOf('offline') && beforeOffline.get(userGuid) === onCall;
  const isStatusCorrect = isBusy === isShownAsBusy;
  if (isStatusCorrect || wasDisconnectedDuringCall) return false;
  if (isBusy) beforeCalls.set(userGuid, currentStatusId);
  const statusId = isBusy ? onCall : (beforeCalls.get(userGuid) ?? statusIdOf('available'));
  active.set(userGuid, { statusId, changedAt: new Date(), innerPresence: null });
  return true;
}

/**
 * Starts or ends a pause, such as a hold. When a pause ends, adds its duration to the call's times.
 */
function updatePause(call: Call): void {
  const { pause, state, times } = call;
  const isPauseContinuing = pause?.kind === state;
  if (isPauseContinuing) return;
  const now = new Date();
  if (pause) times[pause.kind] += (now.getTime() - pause.since.getTime()) / 1000;
  const isPaused = state === 'hold' || state === 'transfer';
  call.pause = isPaused ? { kind: state, since: now } : null;
}

/** Adds the data that a call gets when it ends, such as an outcome and a recording. */
function addFinalData(call: Call): void {
  call.endedAt ??= new Date();
  call.outcome ??= outcomeOf(call);
  call.isRead ||= call.outcome === 'connected';
  const isRecorded = call.origin !== 'internal';
  if (!call.answeredAt || !isRecorded) return;
  const durationInSec = (call.endedAt.getTime() - call.answeredAt.getTime()) / 1000;
  call.recording ??= { file: 'service-call.wav', durationInSec };
}

/** Stores a new or changed call, emits `event`, and updates the statuses of the call's agents. */
export function putCall(scenario: Scenario, call: Call, event: CommunicationEvent): void {
  updatePause(call);
  if (call.state === 'completed') addFinalData(call);
  recordCommunication(scenario, call, event);
  const contact = scenario.contacts.findByPhone(call.clientNumber);
  const isInCrm = !!contact && contact.externalContacts.length > 0;
  // The real service sends this event when it has found the caller in the company's CRM.
  if (event === 'initial' && isInCrm) scenario.events.emit('communication', call, 'crmResolved');
  updateAgents(scenario, call);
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
 * Simulates the next step of a call that isn't controlled by a softphone. `newAgentGuid` is the
 * agent who receives a transferred call or answers a waiting client.
 */
export function stepCall(
  scenario: Scenario,
  call: Call,
  step: CallStep,
  newAgentGuid?: string,
): void {
  if (newAgentGuid) {
    const role = step === 'transfer' ? 'transferReceiver' : 'owner';
    call.agents.push({ ...toCallAgent(newAgentGuid), role });
  }
  if (step === 'connected') connectAgents(call);
  if (step === 'completed') {
    call.waitingSince = null;
    call.agents.forEach((agent) => (agent.hasLeft = true));
  }
  call.state = stateAfter[step];
  putCall(scenario, call, step);
}

/**
 * Connects the client to all agents. After a transfer, the agents who transferred the call leave.
 */
function connectAgents(call: Call): void {
  const isTransfer = call.state === 'transfer';
  call.answeredAt ??= new Date();
  call.waitingSince = null;
  for (const agent of call.agents) {
    const hasTransferredCall = isTransfer && agent.wasConnected;
    if (hasTransferredCall) agent.hasLeft = true;
    agent.wasConnected = true;
  }
}

/** Adds a supervisor to a call. In Intercept mode, the supervisor replaces the call's agents. */
export function startSupervision(scenario: Scenario, call: Call, supervisor: CallSupervisor): void {
  call.supervisors.push(supervisor);
  if (supervisor.mode === 'Intercept') {
    call.agents.forEach((agent) => (agent.hasLeft = true));
    call.agents.push(toCallAgent(supervisor.guid, { wasConnected: true }));
  }
  putCall(scenario, call, 'supervisorsChanged');
}

export function endSupervision(scenario: Scenario, call: Call, guid: string): void {
  if (!call.supervisors.some((supervisor) => supervisor.guid === guid)) return;
  call.supervisors = call.supervisors.filter((supervisor) => supervisor.guid !== guid);
  putCall(scenario, call, 'supervisorsChanged');
}
