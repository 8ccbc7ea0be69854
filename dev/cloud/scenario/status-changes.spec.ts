/*
 * Checks how a user's status behaves when disconnects and calls overlap. Each test builds its own
 * scenario, takes the first user as the agent, and drives calls with `stepCall` and the connection
 * with `setOffline` and `restoreStatus`.
 */
import { expect, it } from 'vitest';
import { createCall, stepCall, toCallAgent } from './calls.ts';
import { createScenario } from './scenarios.ts';
import { changeStatus, restoreStatus, setOffline } from './status-changes.ts';
import { statusIdOf } from './statuses.ts';

it('restores a user’s status after a disconnect, but not "On a call" if the call has ended', () => {
  const scenario = createScenario('company');
  const [guid = ''] = scenario.users.keys();
  const statusOf = () => scenario.statuses.active.get(guid);
  const lunch = scenario.statuses.catalog.find(({ name }) => name === 'Lunch')?.id ?? '';
  changeStatus(scenario, guid, lunch);
  setOffline(scenario, guid);
  // While the user is offline, `innerPresence` still carries the presence of the status from
  // before, here that of "Lunch".
  expect(statusOf()).toMatchObject({ statusId: statusIdOf('offline'), innerPresence: 'dnd' });
  restoreStatus(scenario, guid);
  expect(statusOf()?.statusId).toBe(lunch);

  const client = { clientNumber: '+15125551000', businessNumber: '+15125550100' };
  const call = createCall({ origin: 'incoming', ...client, agents: [toCallAgent(guid)] });
  stepCall(scenario, call, 'connected');
  expect(statusOf()?.statusId).toBe(statusIdOf('onCall'));
  setOffline(scenario, guid);
  // The call ends while the agent is offline. The status saved at the disconnect is "On a call",
  // which no longer applies, so `restoreStatus` has to go back one step further, to "Lunch".
  stepCall(scenario, call, 'completed');
  restoreStatus(scenario, guid);
  expect(statusOf()?.statusId).toBe(lunch);
});

it('restores the status from before a call that was put on hold while its agent was disconnected', () => {
  const scenario = createScenario('company');
  const [guid = ''] = scenario.users.keys();
  const statusOf = () => scenario.statuses.active.get(guid)?.statusId;
  changeStatus(scenario, guid, statusIdOf('dnd'));
  const client = { clientNumber: '+15125551000', businessNumber: '+15125550100' };
  const call = createCall({ origin: 'incoming', ...client, agents: [toCallAgent(guid)] });
  stepCall(scenario, call, 'connected');
  setOffline(scenario, guid);
  // This step happens while the active status is "Offline". It must not replace the status
  // remembered from before the call, or the last expectation would fail.
  stepCall(scenario, call, 'hold');
  restoreStatus(scenario, guid);
  expect(statusOf()).toBe(statusIdOf('onCall'));
  stepCall(scenario, call, 'completed');
  expect(statusOf()).toBe(statusIdOf('dnd'));
});

it('keeps the status "On a call" until the user’s last call ends', () => {
  const scenario = createScenario('company');
  const [guid = ''] = scenario.users.keys();
  const begin = (clientNumber: string) => {
    const client = { clientNumber, businessNumber: '+15125550100' };
    const call = createCall({ origin: 'incoming', ...client, agents: [toCallAgent(guid)] });
    stepCall(scenario, call, 'connected');
    return call;
  };
  const isOnCall = () => scenario.statuses.active.get(guid)?.statusId === statusIdOf('onCall');
  // The second call begins while the first is still connected, so the user is on two calls at
  // once.
  const [first, second] = [begin('+15125551000'), begin('+15125551001')];
  stepCall(scenario, first, 'completed');
  expect(isOnCall()).toBe(true);
  stepCall(scenario, second, 'completed');
  // Checks only that "On a call" is gone, not which status follows.
  expect(isOnCall()).toBe(false);
});
