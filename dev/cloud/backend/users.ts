import { toCsv } from '../http/csv.ts';
import { json, jsonText, Refusal } from '../http/router.ts';
import {
  flagText,
  listOf,
  nullable,
  oneOf,
  optional,
  readBody,
  readQuery,
  record,
  text,
} from '../http/shape.ts';
import { toUserRecord, writeUserRecord } from '../records/user-records.ts';
import { type NumberAccess, type User } from '../scenario/users.ts';
import { offer, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';
import {
  addUser,
  applyUpdate,
  changeUsers,
  createBlankUser,
  deleteUsers,
  findProblems,
  reservedExtensions,
  toAccessRecord,
  toUserDetails,
} from './user-changes.ts';
import { numberAccess, userUpdate } from './user-shapes.ts';

const base = endpoints.getUsersUrl;

const userIds = record({ userId: listOf(text) });
const invitation = record({
  firstName: text,
  lastName: text,
  login: text,
  password: text,
  roleId: text,
});
const assignment = record({
  userId: listOf(text),
  numbers: numberAccess,
  type: oneOf('assign', 'unassign'),
});

const assign = (access: NumberAccess, numbers: NumberAccess): NumberAccess => ({
  all: access.all || numbers.all,
  calls: [...new Set([...access.calls, ...numbers.calls])],
  messages: [...new Set([...access.messages, ...numbers.messages])],
});
const unassign = (access: NumberAccess, numbers: NumberAccess): NumberAccess => ({
  all: access.all && !numbers.all,
  calls: access.calls.filter((number) => !numbers.all && !numbers.calls.includes(number)),
  messages: access.messages.filter((number) => !numbers.all && !numbers.messages.includes(number)),
});

/** The members of the company. */
export function offerUsers(service: Service): void {
  const { scenario } = service;

  const find = (ids: string[]): User[] => {
    const users = [...scenario.users.values()].filter(({ isDeleted }) => !isDeleted);
    return ids.map((id) => {
      const user = users.find((candidate) => String(candidate.id) === id);
      if (user) return user;
      const errors = [{ error_code: 'UserNotFound', message: `There is no user ${id}` }];
      throw new Refusal(404, { status: 'fupd', errors });
    });
  };
  const findOne = (id = ''): User => {
    const [user] = find([id]);
    if (!user) throw new Refusal(404, { status: 'fupd' });
    return user;
  };

  offer(service, 'GET', base, (request, viewer) => {
    const { withDeleted = false } = readQuery(request, { withDeleted: optional(flagText) });
    const users = [...scenario.users.values()].filter(({ isDeleted }) => withDeleted || !isDeleted);
    const records = users.map((user) => writeUserRecord(scenario, user, viewer, request.origin));
    return jsonText(`[${records.join()}]`);
  });

  offer(service, 'POST', base, (request, viewer) => {
    const update = readBody(request, userUpdate);
    const errors = findProblems(scenario, update);
    if (!update.profile.email || errors.length > 0) return json({ status: 'fcrd', errors });
    const user = applyUpdate(createBlankUser(scenario), update);
    addUser(scenario, user);
    return json({ status: 'crd', data: toUserDetails(scenario, user, viewer, request.origin) });
  });

  offer(service, 'POST', `${base}/operation/changeRole`, (request, viewer) => {
    const body = readBody(request, record({ userId: listOf(text), roleId: text }));
    if (!scenario.roles.has(body.roleId)) {
      return json({
        status: 'fupd',
        errors: [{ error_code: 'RoleNotFound', message: 'Role not found' }],
      });
    }
    const changed = find(body.userId).map((user) => ({ ...user, roleId: body.roleId }));
    changeUsers(scenario, changed);
    const data = changed.map((user) => toUserRecord(scenario, user, viewer, request.origin));
    return json({ status: 'upd', data });
  });

  offer(service, 'POST', `${base}/operation/deleteUsers`, (request) => {
    readQuery(request, { force: flagText });
    deleteUsers(scenario, find(readBody(request, userIds).userId));
    return json({ status: 'del' });
  });

  offer(service, 'POST', `${base}/operation/getAccessSettings`, (request) => {
    const users = find(readBody(request, listOf(text)));
    return json(
      users.map(({ guid, access }) => ({
        userGuid: guid,
        access_settings: toAccessRecord(access),
      })),
    );
  });

  offer(service, 'POST', `${base}/operation/assignNumbers`, (request) => {
    const { userId, numbers, type } = readBody(request, assignment);
    const change = type === 'assign' ? assign : unassign;
    const changed = find(userId).map((user) => ({ ...user, access: change(user.access, numbers) }));
    changeUsers(scenario, changed);
    const data = changed.map(({ guid, access }) => ({
      userGuid: guid,
      access_settings: toAccessRecord(access),
    }));
    return json({ status: 'upd', data });
  });

  offer(service, 'POST', `${base}/operation/bulk/invite`, (request) => {
    const { agents } = readBody(request, record({ agents: listOf(invitation) }));
    const report: string[][] = [['Login', 'Result']];
    let added = 0;
    for (const { firstName, lastName, login, password, roleId } of agents) {
      const profile = { first_name: firstName, last_name: lastName, email: login, role: roleId };
      const [problem] = findProblems(scenario, { profile });
      report.push([login, problem?.message ?? 'Added']);
      if (problem) continue;
      addUser(scenario, { ...applyUpdate(createBlankUser(scenario), { profile }), password });
      added += 1;
    }
    return {
      status: added === agents.length ? 200 : 202,
      headers: {
        'content-type': 'text/csv',
        'X-IMPORTED-AMOUNT': String(added),
        'X-TOTAL-AMOUNT': String(agents.length),
      },
      body: toCsv(report),
    };
  });

  offer(service, 'GET', `${base}/:id`, ({ params, origin }, viewer) =>
    json(toUserDetails(scenario, findOne(params['id']), viewer, origin)),
  );

  offer(service, 'PUT', `${base}/:id`, (request, viewer) => {
    const user = findOne(request.params['id']);
    const update = readBody(request, userUpdate);
    const errors = findProblems(scenario, update, user.guid);
    if (errors.length > 0) return json({ status: 'fupd', errors });
    const changed = applyUpdate(user, update);
    changeUsers(scenario, [changed]);
    return json({ status: 'upd', data: toUserDetails(scenario, changed, viewer, request.origin) });
  });

  offer(service, 'DELETE', `${base}/:id`, (request) => {
    readQuery(request, { forceDelete: flagText });
    deleteUsers(scenario, [findOne(request.params['id'])]);
    return json({ status: 'del' });
  });

  offer(service, 'POST', `${base}/:id/resetPassword`, (request) => {
    readBody(request, optional(nullable(record({}))));
    findOne(request.params['id']);
    return json({ status: 'upd' });
  });

  offer(service, 'POST', `${base}/:id/replacePassword`, (request) => {
    const { newPassword } = readBody(request, record({ newPassword: text }));
    if (newPassword.length < 8) {
      return json({ status: 'fupd', message: 'Use at least 8 characters' });
    }
    const user = findOne(request.params['id']);
    scenario.users.set(user.guid, { ...user, password: newPassword });
    return json({ status: 'upd' });
  });

  offer(service, 'GET', endpoints.getOccupiedExtensions, () =>
    json({ reserved: reservedExtensions }),
  );
}
