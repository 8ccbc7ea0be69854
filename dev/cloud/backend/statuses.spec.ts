/*
 * Checks over HTTP that editing the status catalog also moves users whose status disappears. One
 * running cloud serves the whole test, and its steps build on each other: a status is added, then
 * the user's current status is deleted, then the next one is hidden, until none is left to move
 * to. Results are read directly from the scenario.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Cloud, startCloud } from '../index.ts';
import { type Status, statusIdOf } from '../scenario/statuses.ts';

let cloud: Cloud;
beforeAll(async () => {
  cloud = await startCloud();
});
afterAll(() => cloud.stop());

/**
 * Turns a stored status into the shape that the PUT route expects, where `presence` is called
 * `systemPresence`.
 */
const toBody = ({ presence, ...status }: Status) => ({ ...status, systemPresence: presence });
const find = (name: string): Status => {
  const status = cloud.scenario.statuses.catalog.find((candidate) => candidate.name === name);
  if (!status) throw new Error(`There is no status ${name}`);
  return status;
};

/**
 * Sends a change with empty lists for whatever the caller leaves out, signed in as the first user,
 * and returns the resulting status code.
 */
async function save(change: { add?: object[]; replace?: object[]; delete?: string[] }) {
  const [{ email } = { email: '' }] = cloud.scenario.users.values();
  const response = await fetch(`${cloud.address}/v4/statuses/StatusesConfig`, {
    method: 'PUT',
    headers: { authorization: `Bearer ${cloud.control.issueToken({ email, kind: 'access' })}` },
    body: JSON.stringify({ add: [], replace: [], delete: [], ...change }),
  });
  const { operationStatus } = await response.json();
  return operationStatus;
}

it('adds a status at the end of the list, and moves users out of hidden and deleted statuses', async () => {
  const [userGuid = ''] = cloud.scenario.users.keys();
  const statusOf = () => cloud.scenario.statuses.active.get(userGuid)?.statusId;
  // The id "1" must be replaced by the server. JSON drops the undefined `orderIndex`, so the
  // server has to choose the position.
  const added = { ...toBody(find('Lunch')), id: '1', name: 'Paperwork', orderIndex: undefined };
  expect(await save({ add: [added] })).toBe('upd');
  expect(find('Paperwork').id).toMatch(/^[\da-f-]{36}$/);
  expect(cloud.scenario.statuses.catalog.at(-1)?.name).toBe('Paperwork');

  const lunch = find('Lunch');
  cloud.control.changeStatus({ userGuid, statusId: lunch.id });
  expect(await save({ delete: [lunch.id] })).toBe('upd');
  expect(statusOf()).toBe(statusIdOf('dnd'));

  // The status keeps its id and is merely hidden, which must move the user just as a deletion
  // does.
  const dnd = { ...toBody(find('Do not disturb')), selectable: 'notSelectable' };
  expect(await save({ replace: [dnd] })).toBe('upd');
  expect(statusOf()).toBe(find('Training').id);

  // With these gone, no status is left to move to, so the user stays in Training although it's now
  // deleted.
  const remainingIds = ['Training', 'Team meeting', 'Paperwork'].map((name) => find(name).id);
  expect(await save({ delete: remainingIds })).toBe('cantFindNextStatusToTransferError');
  expect(statusOf()).toBe(remainingIds[0]);
});
