import { putCall, toCallAgent } from '../scenario/calls.ts';
import { type Call, type CallAgent } from '../scenario/journal.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { type ControlState } from './call-control.ts';

const heldStates: ControlState[] = ['held', 'callingConsultant', 'allHeld'];

/** Records that an agent's phone is ringing, and adds the agent to the call if necessary. */
export function ringAgent(
  scenario: Scenario,
  call: Call,
  guid: string,
  role: CallAgent['role'],
): CallAgent {
  const existingAgent = call.agents.find((agent) => agent.guid === guid);
  const agent = existingAgent ?? { ...toCallAgent(guid), role };
  if (!existingAgent) call.agents.push(agent);
  call.state = 'dialing';
  putCall(scenario, call, 'dialing');
  return agent;
}

/** Records that the agent has joined the call, or has returned to it after a transfer. */
export function joinCall(agent: CallAgent): void {
  const { joinedAt, leftAt } = agent;
  if (joinedAt && leftAt) agent.awayMs += Date.now() - leftAt.getTime();
  agent.wasConnected = true;
  agent.hasLeft = false;
  delete agent.leftAt;
}

/** Updates the stored call when an agent answers it, puts it on hold or resumes it. */
export function updateCallState(scenario: Scenario, call: Call, controlState: ControlState): void {
  const wasOnHold = call.state === 'hold';
  const newState = heldStates.includes(controlState) ? 'hold' : 'connected';
  if (newState === call.state || call.state === 'completed') return;
  call.state = newState;
  call.answeredAt ??= new Date();
  putCall(scenario, call, wasOnHold ? 'unhold' : newState);
}

/** Records that an agent has left a call that continues without the agent. */
export function leaveCall(scenario: Scenario, call: Call, guid: string): void {
  const leavingAgent = call.agents.find((agent) => agent.guid === guid && !agent.hasLeft);
  if (!leavingAgent || call.state === 'completed') return;
  leavingAgent.hasLeft = true;
  putCall(scenario, call, call.state === 'hold' ? 'hold' : 'connected');
}

export function completeCall(scenario: Scenario, call: Call): void {
  if (call.state === 'completed') return;
  call.state = 'completed';
  putCall(scenario, call, 'completed');
}
