import { once } from 'node:events';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Cloud, startCloud } from '../index.ts';
import { createCall, putCall, stepCall } from '../scenario/calls.ts';
import { type Contact, phonesOf } from '../scenario/contacts.ts';
import { type Role } from '../scenario/roles.ts';
import { type User } from '../scenario/users.ts';

const contactsPath = '/v4/contactcenter/contacts';
const admin = 'nora.whitfield@cedarfinch.example';
const agent = 'marcus.hale@cedarfinch.example';

let cloud: Cloud;
beforeAll(async () => {
  cloud = await startCloud();
});
afterAll(() => cloud.stop());

async function ask(method: string, path: string, body?: unknown, email = admin) {
  const isForm = body instanceof FormData;
  const response = await fetch(cloud.address + path, {
    method,
    headers: {
      authorization: `Bearer ${cloud.control.issueToken({ email, kind: 'access' })}`,
      ...(!isForm && { 'content-type': 'application/json' }),
    },
    body: isForm || body === undefined ? body : JSON.stringify(body),
  });
  const text = await response.text();
  const isJson = response.headers.get('content-type')?.includes('json');
  return {
    status: response.status,
    headers: response.headers,
    body: isJson ? JSON.parse(text) : text,
  };
}

const pickContact = (isAutomatic: boolean): Contact & { phone: string } => {
  const contact = cloud.scenario.contacts
    .all()
    .find((candidate) => candidate.isAutomatic === isAutomatic && !candidate.isDeleted);
  const [phone] = contact ? phonesOf(contact) : [];
  if (!contact || !phone) throw new Error('There is no such contact');
  return { ...contact, phone };
};

const message = { from: '+15125550100', to: ['+15125551000'], message: 'Hello' };
it.each([
  ['an unknown field', 'POST', '/v4/messages/send', { ...message, text: 'Hello' }],
  ['a missing field', 'POST', '/v4/messages/send', { to: message.to }],
  ['a wrong type', 'PUT', '/v4/instance-settings/fdnc-check/enabled', 'true'],
  ['a wrong letter case', 'POST', contactsPath, { firstName: 'Ada' }],
  ['an unknown query key', 'GET', '/v4/autodialer/campaigns?pageSize=1000', undefined],
  ['a value outside its list', 'GET', '/v4/interactions?tab=Everything', undefined],
])('refuses %s', async (_, method, path, body) => {
  const answer = await ask(method, path, body);
  expect(answer.status).toBe(400);
  expect(answer.body.message).toBeTruthy();
});

it('accepts an unchanged campaign with every field that it has sent', async () => {
  const path = '/v4/autodialer/campaigns';
  const { body } = await ask('GET', `${path}?PageSize=1000&CalcLocalPresenceScore=true`);
  for (const campaign of body.items) {
    const sent = { ...campaign, id: campaign.campaignId, name: campaign.uniqueName, agents: [] };
    expect((await ask('PUT', `${path}/${campaign.campaignId}`, sent)).body).toHaveProperty('state');
  }
});

const findCampaign = (state: string) => {
  const campaign = [...cloud.scenario.dialer.campaigns.values()].find((own) => own.state === state);
  if (!campaign) throw new Error(`No campaign is ${state}`);
  return campaign;
};

it('ignores the state that an outdated editor saves, and refuses a campaign name that is taken', async () => {
  const seen = findCampaign('Running');
  const path = `/v4/autodialer/campaigns/${seen.campaignId}`;
  cloud.control.changeCampaign({ id: seen.campaignId, change: { state: 'Paused' } });
  expect((await ask('PUT', path, seen)).body).toEqual({ state: 'Paused' });

  const { uniqueName } = findCampaign('Ready');
  const refused = await ask('PUT', path, { ...seen, uniqueName });
  expect(refused.body).toMatchObject({
    status: 409,
    title: `Another campaign is called ${uniqueName}`,
  });
});

it('removes a deleted list from campaigns, but not from running ones', async () => {
  const [running, ready] = [findCampaign('Running'), findCampaign('Ready')];
  const [id = ''] = running.recordLists;
  cloud.control.changeCampaign({ id: ready.campaignId, change: { recordLists: [id] } });
  expect((await ask('DELETE', `/v4/record-lists/${id}`)).body).toEqual({ status: 'Deleted' });
  expect((await ask('GET', `/v4/record-lists`)).body.items).not.toContainEqual(
    expect.objectContaining({ id }),
  );
  const { campaigns } = cloud.scenario.dialer;
  expect(campaigns.get(running.campaignId)).toMatchObject({ state: 'Running', recordLists: [id] });
  expect(campaigns.get(ready.campaignId)).toMatchObject({ state: 'Incomplete', recordLists: [] });
});

it('reads the columns of a large file from its first lines', async () => {
  const form = new FormData();
  const rows = 'First Name,Phone 1\nAda,5125551000\n'.padEnd(200_000, 'Bob,5125551001\n');
  form.append('file', new Blob([rows]), 'people.csv');
  const { body } = await ask('POST', '/v4/record-lists/mapping/resolve', form);
  expect(body).toMatchObject([
    { clientColumnExample: 'Ada', mapToColumnCode: 'FirstName' },
    { clientColumnExample: '5125551000', mapToColumnCode: 'Phone1' },
  ]);
});

it('lists the contacts that were edited, deleted or messaged since a given time', async () => {
  const [edited, deleted, talkedTo] = cloud.scenario.contacts.all();
  if (!edited || !deleted || !talkedTo) throw new Error('There are too few contacts');
  const since = new Date().toISOString();
  await ask('PATCH', `${contactsPath}/${edited.id}`, { comment: 'Prefers mornings' });
  await ask('DELETE', `${contactsPath}/${deleted.id}`);
  await ask('POST', '/v4/messages/send', { ...message, to: phonesOf(talkedTo).slice(0, 1) });

  const changes = `${contactsPath}?updatedSince=${since}&pageSize=2`;
  const first = (await ask('GET', `${changes}&page=1`)).body.data.contacts;
  const second = (await ask('GET', `${changes}&page=2`)).body.data.contacts;
  const found = [...first, ...second].map(({ contactId, state }) => [contactId, state]);
  expect(found).toEqual([
    [edited.id, undefined],
    [deleted.id, 'deleted'],
    [talkedTo.id, undefined],
  ]);
  expect(second[0].actualInteraction.text).toBe('Hello');
});

it('returns when a user last wrote to a client, whichever of the client’s numbers was used', async () => {
  const { id, phone } = pickContact(false);
  const otherPhone = '+15125559002';
  await ask('POST', `${contactsPath}/${id}/channels`, { phone: otherPhone });
  await ask('POST', '/v4/messages/send', { ...message, to: [otherPhone] });
  await ask('POST', '/v4/messages/send', { ...message, to: [phone] });
  const { body } = await ask('GET', `${contactsPath}?phone=${encodeURIComponent(phone)}`);
  const [{ recentAgents, actualInteraction }] = body.data.contacts;
  const { guid } = findUser(({ email }) => email === admin);
  expect(recentAgents[guid]).toBe(actualInteraction.timestamp);
});

it('lets a new contact take the number of an automatic contact, but not that of a saved one', async () => {
  const automatic = pickContact(true);
  const saved = pickContact(false);
  const told = once(cloud.scenario.events, 'contacts');
  const { body } = await ask('POST', contactsPath, {
    FirstName: 'Ada',
    LastName: 'Moss',
    InitialPhoneNumber: automatic.phone,
  });
  expect(body.data.deletedContactIds).toEqual([automatic.id]);
  expect(body.data.createdContacts[0].actualInteraction.clientAddress).toBe(automatic.phone);
  expect((await told)[0].created[0].firstName).toBe('Ada');

  const id = body.data.createdContacts[0].contactId;
  const refused = await ask('POST', `${contactsPath}/${id}/channels/`, { phone: saved.phone });
  expect(refused.status).toBe(409);
  expect(refused.body.data[0].contactId).toBe(saved.id);
});

it('imports the valid rows of a file, returns the rejected ones, and can undo the import', async () => {
  const rows = [
    'First Name,Middle Name,Last Name,E-mail Address,Notes,Phone 1,Phone 2,Phone 3',
    'Zoë,,Ames,zoe@mail.example,"Two units, one upstairs",15125559001,,',
    `Bob,,Taken,,,${pickContact(false).phone},,`,
  ];
  const form = new FormData();
  form.append('file', new Blob([rows.join('\r\n')]), 'clients.csv');
  const answer = await ask('POST', `${contactsPath}/import?tzoffset=300&force=false`, form);
  expect(answer.status).toBe(202);
  expect(answer.headers.get('X-IMPORTED-AMOUNT')).toBe('1');
  expect(Buffer.from(answer.body, 'base64').toString('utf8')).toContain('Bob,,Taken');
  expect(cloud.scenario.contacts.findByPhone('+15125559001')?.firstName).toBe('Zoë');

  await ask('DELETE', `${contactsPath}/bytag?tag=${answer.headers.get('X-TAG')}`);
  expect(cloud.scenario.contacts.findByPhone('+15125559001')).toBeUndefined();
});

it('keeps a note that was saved during a call when the call ends', async () => {
  const { scenario } = cloud;
  const { phone: clientNumber } = pickContact(false);
  const call = createCall({ origin: 'incoming', clientNumber, businessNumber: '+15125550100' });
  putCall(scenario, call, 'initial');
  const token = cloud.control.issueToken({ email: admin, kind: 'access' });
  await fetch(`${cloud.address}/v4/communications/${call.guid}/comment`, {
    method: 'POST',
    headers: { authorization: `Bearer ${token}`, 'content-type': 'text/plain' },
    body: 'Call back at noon',
  });
  stepCall(scenario, call, 'completed');
  expect(scenario.journal.get(call.guid)).toMatchObject({
    state: 'completed',
    comment: 'Call back at noon',
  });
});

it('hides the text of a message from agents who have no right to its number', async () => {
  // Senders may always read their own messages, so the test needs a message without a sender.
  const hidden = cloud.scenario.journal
    .all()
    .find(
      (entry) =>
        entry.kind === 'message' && entry.businessNumber === '+15125550177' && !entry.userGuid,
    );
  const path = `/v4/communications?guids=${hidden?.guid}`;
  const [forAdmin] = (await ask('GET', path)).body.requests;
  const [forAgent] = (await ask('GET', path, undefined, agent)).body.requests;
  expect(forAdmin.textModel.text).not.toBe('');
  expect(forAgent.textModel).toEqual({ text: '', availability: 'notAvailable' });
});

it('refuses messages after too many were sent, and says when to retry', async () => {
  const told = once(cloud.scenario.events, 'messagesLimited');
  cloud.control.limitMessages({ seconds: 30 });
  await told;
  const answer = await ask('POST', '/v4/messages/send', message);
  expect([answer.status, answer.headers.get('Retry-After')]).toEqual([429, '30']);
  cloud.control.limitMessages({ seconds: 0 });
  expect((await ask('POST', '/v4/messages/send', message)).status).toBe(200);
});

const usersPath = '/v4/users';
const findUser = (isWanted: (user: User) => boolean): User => {
  const user = [...cloud.scenario.users.values()].find((own) => !own.isDeleted && isWanted(own));
  if (!user) throw new Error('There is no such user');
  return user;
};
const detailsOf = ({ id }: User) => `${usersPath}/${id}`;

it('refuses to read, change or invite members for users who lack the rights', async () => {
  const administrator = findUser(({ email }) => email === admin);
  const own = findUser(({ email }) => email === agent);
  const manager = findUser(({ roleId }) => roleId === 'TenantManager');
  const rename = { profile: { first_name: 'Nobody' } };
  const promote = { profile: { role: 'TenantAdmin' } };
  const requests: [string, string, unknown, User][] = [
    ['GET', detailsOf(administrator), undefined, own],
    ['PUT', detailsOf(administrator), rename, own],
    ['PUT', detailsOf(administrator), rename, manager],
    ['PUT', detailsOf(own), promote, manager],
    ['PUT', '/v4/profile', promote, own],
    ['POST', usersPath, { profile: { email: 'a@b.example', role: 'TenantAdmin' } }, manager],
    ['DELETE', `${detailsOf(manager)}?forceDelete=false`, undefined, manager],
    ['POST', `${detailsOf(administrator)}/replacePassword`, { newPassword: 'abc123' }, manager],
  ];
  for (const [method, path, body, sender] of requests) {
    expect((await ask(method, path, body, sender.email)).status, `${method} ${path}`).toBe(403);
  }
  expect((await ask('PUT', detailsOf(own), rename, manager.email)).body.status).toBe('upd');
});

it('reports each invalid field, and keeps the old emergency address if the new one is refused', async () => {
  const user = findUser(
    ({ roleId, emergencyAddress }) => roleId === 'TenantAgent' && !!emergencyAddress,
  );
  const profile = { extension: '911', phones: ['+4930123456', '+15125550100', null] };
  const refused = await ask('PUT', detailsOf(user), { profile });
  expect(refused.status).toBe(400);
  expect(refused.body.errors.map(({ error_code: code }: { error_code: string }) => code)).toEqual([
    'ExtensionOccupied',
    'InternationalPhoneNotAllowed',
    'PhoneIsBusinessNumber',
  ]);
  const address = { ...user.emergencyAddress, house_number: '35-75' };
  const { body } = await ask('PUT', detailsOf(user), {
    profile: { first_name: 'Renamed' },
    emergency_address: address,
  });
  expect(body).toMatchObject({
    status: 'pupd',
    errors: [{ error_code: 'AddressProviderError' }],
    data: { profile: { first_name: 'Renamed' }, emergency_address: user.emergencyAddress },
  });
});

it('removes a single number from a user who has all, and gives new administrators all numbers', async () => {
  const user = findUser(({ roleId, access }) => roleId === 'TenantManager' && access.all);
  const numbers = { all: false, calls: ['+15125550100'], messages: [] };
  await ask('POST', `${usersPath}/operation/assignNumbers`, {
    userId: [String(user.id)],
    numbers,
    type: 'unassign',
  });
  const { access } = cloud.scenario.users.get(user.guid) ?? user;
  expect(access.all).toBe(false);
  expect(access.calls).not.toContain('+15125550100');
  expect(access.messages).toHaveLength(access.calls.length + 1);
  const promotion = { userId: [String(user.id)], roleId: 'TenantAdmin' };
  await ask('POST', `${usersPath}/operation/changeRole`, promotion);
  expect(cloud.scenario.users.get(user.guid)?.access.all).toBe(true);
});

const rolesPath = '/v4/roles';
const findRole = (name: string): Role => {
  const role = [...cloud.scenario.roles.values()].find((known) => known.name === name);
  if (!role) throw new Error(`There is no role ${name}`);
  return role;
};
const toBody = (role: Role) => {
  const body: Partial<Role> = { ...role };
  delete body.isDefault;
  delete body.formerNumbers;
  return body;
};

it('stops users from creating, changing or assigning a role that has more rights than theirs', async () => {
  const lead = findUser(({ roleId }) => roleId === findRole('Team lead').id);
  const own = findUser(({ email }) => email === agent);
  const colleague = findUser(({ roleId, guid }) => roleId === 'TenantAgent' && guid !== own.guid);
  const deputy = findRole('Deputy manager');
  const standby = findRole('Weekend and public holiday standby for emergencies in all branches');
  const give = (user: User, { id }: Role) => ({ userId: [String(user.id)], roleId: id });
  const changeRole = `${usersPath}/operation/changeRole`;
  const refused: [string, string, unknown, User][] = [
    ['POST', changeRole, give(own, findRole('Administrator')), own],
    ['POST', changeRole, give(colleague, deputy), lead],
    [
      'POST',
      changeRole,
      give(
        findUser(({ roleId }) => roleId === 'TenantManager'),
        standby,
      ),
      lead,
    ],
    ['POST', rolesPath, { ...toBody(deputy), id: 'NEW_ROLE', name: 'Mine' }, lead],
    ['PUT', `${rolesPath}/${standby.id}`, { ...toBody(standby), account: ['refill'] }, lead],
    ['PUT', `${rolesPath}/${standby.id}`, { ...toBody(standby), name: 'Standby' }, own],
    ['DELETE', `${rolesPath}/${deputy.id}`, undefined, lead],
  ];
  for (const [method, path, body, sender] of refused) {
    expect((await ask(method, path, body, sender.email)).status, `${method} ${path}`).toBe(403);
  }
  const allowed = await ask('POST', changeRole, give(colleague, standby), lead.email);
  expect(allowed.body.status).toBe('upd');
  const asAgent = { profile: { role: 'TenantAgent' } };
  const save = await ask('PUT', `${usersPath}/${colleague.id}`, asAgent, lead.email);
  expect(save.body.status).toBe('upd');
});

it('keeps a role’s former numbers and unknown rights, but refuses to add an unknown right', async () => {
  const branch = findRole('Branch office');
  const calls = { scope: 'specificNumbers', numbers: branch.calls.numbers.slice(1) };
  const { body } = await ask('PUT', `${rolesPath}/${branch.id}`, { ...toBody(branch), calls });
  const kinds = body.data.calls.numbers.map(({ accessType }: { accessType: string }) => accessType);
  expect(kinds).toEqual(['selected', 'archive', 'archive', 'archive']);

  const analyst = { ...toBody(findRole('Analyst')), name: 'Data analyst' };
  const path = `${rolesPath}/${analyst.id}`;
  expect((await ask('PUT', path, analyst)).body.data.reports).toContain('schedule');
  expect((await ask('PUT', path, analyst)).body.status).toBe('nochanges');
  expect((await ask('PUT', path, { ...analyst, lists: ['schedule'] })).status).toBe(400);
  const copy = { ...analyst, id: 'NEW_ROLE', name: 'Analyst (copy)' };
  expect((await ask('POST', rolesPath, copy)).body.status).toBe('crd');
});
