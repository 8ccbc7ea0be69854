/*
 * Registers the member routes on the service and keeps their results in the shared scenario. A
 * typical handler reads the body against a shape, finds the users by id, checks the viewer's
 * rights, and only then stores changed copies and answers with them. That order matters: a bad
 * body, an unknown id or a missing right ends the request before anything has changed. Requests
 * for several users succeed or fail as a whole, except for the bulk invitation, which judges its
 * rows one by one and reports on them.
 */
import { toCsv } from '../http/csv.ts';
import { json, jsonText, Refusal } from '../http/router.ts';
import {
  checkQuery,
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
import { type Scenario } from '../scenario/scenario.ts';
import { MIN_PASSWORD_LENGTH, noNumbers, type NumberAccess, type User } from '../scenario/users.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';
import { requirePermission, memberRightsOf } from './member-rights.ts';
import {
  addUser,
  applyUpdate,
  changeUsers,
  createBlankUser,
  deleteUsers,
  findValidationErrors,
  reservedExtensions,
  saveUser,
  toAccessRecord,
  toUserDetails,
  withRole,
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

/**
 * Merges two grants without duplicates: calls [A, B] plus [B, C] give [A, B, C]. Once either side
 * has `all`, the result has it too, and the lists are still merged.
 */
const addNumbers = (access: NumberAccess, numbers: NumberAccess): NumberAccess => ({
  all: access.all || numbers.all,
  calls: [...new Set([...access.calls, ...numbers.calls])],
  messages: [...new Set([...access.messages, ...numbers.messages])],
});
/**
 * Removes numbers from a user's access. If the user had access to all numbers, the result lists
 * every remaining number.
 */
function removeNumbers(
  access: NumberAccess,
  removedNumbers: NumberAccess,
  scenario: Scenario,
): NumberAccess {
  if (removedNumbers.all) return noNumbers;
  const isNothingRemoved = removedNumbers.calls.length + removedNumbers.messages.length === 0;
  // Without this early return, removing nothing from a user with access to all numbers would
  // replace `all` with a fixed list, which wouldn't include numbers added later.
  if (isNothingRemoved) return access;
  const companyNumbers = [...scenario.numbers.values()]
    .filter(({ deletedAt }) => !deletedAt)
    .map(({ number }) => number);
  // `all` must be spelled out before single numbers can be taken away. With company numbers A, B
  // and C, removing A from the calls of a user with full access gives calls [B, C], messages [A,
  // B, C] and `all: false`.
  const currentCalls = access.all ? companyNumbers : access.calls;
  const currentMessages = access.all ? companyNumbers : access.messages;
  return {
    all: false,
    calls: currentCalls.filter((number) => !removedNumbers.calls.includes(number)),
    messages: currentMessages.filter((number) => !removedNumbers.messages.includes(number)),
  };
}

/** Handles requests to list, invite, change and delete members. */
export function addUserRoutes(service: Service): void {
  const { scenario } = service;

  // Returns the users in the order of the given ids, and an id given twice yields its user twice.
  // Ids arrive as text, so the stored ids are converted before comparing. Deleted users count as
  // unknown, and a single unknown id refuses the whole request. An empty list gives an empty
  // result.
  const findUsers = (ids: string[]): User[] => {
    const users = [...scenario.users.values()].filter(({ isDeleted }) => !isDeleted);
    return ids.map((id) => {
      const user = users.find((candidate) => String(candidate.id) === id);
      if (user) return user;
      const errors = [{ error_code: 'UserNotFound', message: `There is no user ${id}` }];
      throw new Refusal(404, { status: 'fupd', errors });
    });
  };
  const findUser = (id = ''): User => {
    const [user] = findUsers([id]);
    // An unknown id has already been refused in `findUsers`, so this check just narrows the type.
    if (!user) throw new Refusal(404, { status: 'fupd' });
    return user;
  };

  addRoute(service, 'GET', base, (request, viewer) => {
    const { withDeleted = false } = readQuery(request, { withDeleted: optional(flagText) });
    const users = [...scenario.users.values()].filter(({ isDeleted }) => withDeleted || !isDeleted);
    const records = users.map((user) => writeUserRecord(scenario, user, viewer, request.origin));
    // The records are already JSON text, so they are joined with commas instead of being
    // serialized again. Without users the body is `[]`.
    return jsonText(`[${records.join()}]`);
  });

  addRoute(service, 'POST', base, (request, viewer) => {
    const update = readBody(request, userUpdate);
    requirePermission(memberRightsOf(scenario, viewer).mayCreate(update));
    const errors = findValidationErrors(scenario, update);
    // The shape leaves the email optional because updates share it, so creating a user has to
    // insist on it here. `errors` can therefore be empty in this refusal.
    if (!update.profile.email || errors.length > 0) {
      throw new Refusal(400, { status: 'fcrd', errors });
    }
    const user = applyUpdate(createBlankUser(scenario), update);
    addUser(scenario, user);
    return json({ status: 'crd', data: toUserDetails(scenario, user, viewer, request.origin) });
  });

  addRoute(service, 'POST', `${base}/operation/changeRole`, (request, viewer) => {
    const body = readBody(request, record({ userId: listOf(text), roleId: text }));
    // The role is looked up before the users, so an unknown role is reported even if some of the
    // ids are unknown too.
    const role = scenario.roles.get(body.roleId);
    if (!role) {
      return json({
        status: 'fupd',
        errors: [{ error_code: 'RoleNotFound', message: 'Role not found' }],
      });
    }
    const users = findUsers(body.userId);
    const { mayChangeRole } = memberRightsOf(scenario, viewer);
    // Rights are checked for the whole list before the first change, so one forbidden user leaves
    // all of them as they were.
    requirePermission(users.every((user) => mayChangeRole(user, role)));
    const changed = users.map((user) => withRole(user, role.id));
    changeUsers(scenario, changed);
    const data = changed.map((user) => toUserRecord(scenario, user, viewer, request.origin));
    return json({ status: 'upd', data });
  });

  addRoute(service, 'POST', `${base}/operation/deleteUsers`, (request, viewer) => {
    checkQuery(request, { force: flagText });
    const users = findUsers(readBody(request, userIds).userId);
    // `mayDelete` is passed on without its object, so it can't rely on `this`.
    requirePermission(users.every(memberRightsOf(scenario, viewer).mayDelete));
    deleteUsers(scenario, users);
    return json({ status: 'del' });
  });

  addRoute(service, 'POST', `${base}/operation/getAccessSettings`, (request, viewer) => {
    // The body is a bare array of ids here, not an object with `userId`.
    const users = findUsers(readBody(request, listOf(text)));
    requirePermission(users.every(memberRightsOf(scenario, viewer).maySee));
    return json(
      users.map(({ guid, access }) => ({
        userGuid: guid,
        access_settings: toAccessRecord(access),
      })),
    );
  });

  addRoute(service, 'POST', `${base}/operation/assignNumbers`, (request, viewer) => {
    const { userId, numbers, type } = readBody(request, assignment);
    // Both functions are called with the same three arguments below. `addNumbers` ignores the
    // scenario, which `removeNumbers` needs to list the company's numbers.
    const change = type === 'assign' ? addNumbers : removeNumbers;
    const users = findUsers(userId);
    const rights = memberRightsOf(scenario, viewer);
    requirePermission(users.every((user) => rights.mayChangeNumbers(user, numbers)));
    const changed = users.map((user) => ({
      ...user,
      access: change(user.access, numbers, scenario),
    }));
    changeUsers(scenario, changed);
    const data = changed.map(({ guid, access }) => ({
      userGuid: guid,
      access_settings: toAccessRecord(access),
    }));
    return json({ status: 'upd', data });
  });

  addRoute(service, 'POST', `${base}/operation/bulk/invite`, (request, viewer) => {
    const { agents } = readBody(request, record({ agents: listOf(invitation) }));
    const { mayInvite } = memberRightsOf(scenario, viewer);
    // The roles of all rows are checked first. One role that the viewer may not give out refuses
    // the whole import, while problems found later only skip their own row.
    requirePermission(agents.every(({ roleId }) => mayInvite(roleId)));
    const report: string[][] = [['Login', 'Result']];
    let added = 0;
    for (const { firstName, lastName, login, password, roleId } of agents) {
      const profile = { first_name: firstName, last_name: lastName, email: login, role: roleId };
      // Validation runs inside the loop, so a row is checked after the valid rows above it have
      // been added. Only the first problem gets into the report.
      const [problem] = findValidationErrors(scenario, { profile });
      report.push([login, problem?.message ?? 'Added']);
      if (problem) continue;
      // The profile shape has no password, so the password is set on the finished user.
      addUser(scenario, { ...applyUpdate(createBlankUser(scenario), { profile }), password });
      added += 1;
    }
    // Status 202 marks a partial import. With three rows and one problem, the headers say 2 of 3
    // and the CSV has a heading and three result rows. An empty list counts as complete: 0 equals
    // 0, so the status is 200.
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

  addRoute(service, 'GET', `${base}/:id`, ({ params, origin }, viewer) => {
    const user = findUser(params['id']);
    requirePermission(memberRightsOf(scenario, viewer).maySee(user));
    return json(toUserDetails(scenario, user, viewer, origin));
  });

  addRoute(service, 'PUT', `${base}/:id`, (request, viewer) => {
    const user = findUser(request.params['id']);
    // The body is read before the permission check because the right depends on what the update
    // contains, not just on the user.
    const update = readBody(request, userUpdate);
    requirePermission(memberRightsOf(scenario, viewer).mayUpdate(user, update));
    return json(
      saveUser(scenario, user, update, (changed) =>
        toUserDetails(scenario, changed, viewer, request.origin),
      ),
    );
  });

  addRoute(service, 'DELETE', `${base}/:id`, (request, viewer) => {
    checkQuery(request, { forceDelete: flagText });
    const user = findUser(request.params['id']);
    requirePermission(memberRightsOf(scenario, viewer).mayDelete(user));
    deleteUsers(scenario, [user]);
    return json({ status: 'del' });
  });

  addRoute(service, 'POST', `${base}/:id/resetPassword`, (request, viewer) => {
    readBody(request, optional(nullable(record({}))));
    requirePermission(memberRightsOf(scenario, viewer).mayEdit(findUser(request.params['id'])));
    return json({ status: 'upd' });
  });

  addRoute(service, 'POST', `${base}/:id/replacePassword`, (request, viewer) => {
    const { newPassword } = readBody(request, record({ newPassword: text }));
    const user = findUser(request.params['id']);
    requirePermission(memberRightsOf(scenario, viewer).mayEdit(user));
    if (newPassword.length < MIN_PASSWORD_LENGTH) {
      const message = `Use at least ${MIN_PASSWORD_LENGTH} characters`;
      throw new Refusal(400, { status: 'fupd', message });
    }
    // Stores a copy under the same key. A `Map` keeps the position of an existing key, so the
    // order of the users, which `cloudSession` relies on for its index, stays the same.
    scenario.users.set(user.guid, { ...user, password: newPassword });
    return json({ status: 'upd' });
  });

  addRoute(service, 'GET', endpoints.getOccupiedExtensions, () =>
    json({ reserved: reservedExtensions }),
  );
}
