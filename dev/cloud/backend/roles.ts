/*
 * Lists, creates, changes and deletes the roles that decide what members may do. Changes pass
 * through a chain of checks before anything is stored: the shape of the body, unknown rights, the
 * viewer's own rights, and then the name. Some failures throw and end the request, while others
 * come back as a normal answer whose status starts with "f". After an update, the role is stored
 * first and events then tell the members who hold it.
 */
import { randomUUID } from 'node:crypto';
import { isDeepStrictEqual } from 'node:util';
import { json, Refusal } from '../http/router.ts';
import { readBody } from '../http/shape.ts';
import { isCovered, rightsOf } from '../scenario/rights.ts';
import { findUnknownRight, type Role, type RoleBody, roleBody } from '../scenario/roles.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { type User } from '../scenario/users.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';
import { requirePermission } from './member-rights.ts';

const base = endpoints.getRolesUrl;

/**
 * Merges the two kinds of numbers into one list for the client: the role's current ones are marked
 * "selected" and its former ones "archive". `formerNumbers` is split off so that it doesn't appear
 * as a field of its own.
 */
const toRecord = (scenario: Scenario, role: Role, viewer: User) => {
  const { formerNumbers, ...rights } = role;
  const toNumbers = (numbers: string[], accessType: string) =>
    numbers.map((number) => ({ number, accessType }));
  return {
    ...rights,
    isCovered: isCovered(scenario, role, viewer),
    calls: {
      ...role.calls,
      numbers: [
        ...toNumbers(role.calls.numbers, 'selected'),
        ...toNumbers(formerNumbers, 'archive'),
      ],
    },
  };
};

export function addRoleRoutes(service: Service): void {
  const { scenario } = service;

  const fail = (status: string, code: string, message: string) =>
    json({ status, errors: [{ error_code: code, message }] });

  // Returns an error code and a message, or null. On an update, `id` excludes the role itself, so
  // that it can keep its name. Names are compared without outer spaces or case, so " Sales "
  // collides with "sales".
  const findProblem = ({ name }: RoleBody, id?: string): [string, string] | null => {
    const isTaken = [...scenario.roles.values()].some(
      (role) => role.id !== id && role.name.toLowerCase() === name.trim().toLowerCase(),
    );
    if (name.trim() === '') return ['RoleNameRequired', 'A role needs a name'];
    return isTaken ? ['RoleNameInvalid', 'Another role has this name'] : null;
  };

  /** Users can't create, change or delete a role that has more rights than their own. */
  const requireOwnRights = (viewer: User, ...roles: Role[]): void =>
    requirePermission(
      rightsOf(scenario, viewer)('full', 'roles') &&
        roles.every((role) => isCovered(scenario, role, viewer)),
    );

  // The roles in `stored` are what the body's rights are compared with: all roles for a new one,
  // but just the previous version for an update.
  const refuseUnknownRights = (body: RoleBody, stored: readonly Role[]): void => {
    const path = findUnknownRight(body, stored);
    if (path) throw new Refusal(400, { message: `"body.${path}" has a right that is unknown` });
  };

  addRoute(service, 'GET', base, (_, viewer) =>
    json([...scenario.roles.values()].map((role) => toRecord(scenario, role, viewer))),
  );

  addRoute(service, 'POST', base, (request, viewer) => {
    const body = readBody(request, roleBody);
    if (body.id !== 'NEW_ROLE') throw new Refusal(400, { message: 'A new role has no id yet' });
    refuseUnknownRights(body, [...scenario.roles.values()]);
    // The fields after the spread override the body, so a client can't choose the id or create a
    // default role.
    const role: Role = {
      ...body,
      id: randomUUID(),
      name: body.name.trim(),
      isDefault: false,
      formerNumbers: [],
    };
    requireOwnRights(viewer, role);
    const problem = findProblem(body);
    if (problem) return fail('fcrd', ...problem);
    scenario.roles.set(role.id, role);
    return json({ status: 'crd', data: toRecord(scenario, role, viewer) });
  });

  addRoute(service, 'PUT', `${base}/:id`, (request, viewer) => {
    const id = request.params['id'] ?? '';
    const existing = scenario.roles.get(id);
    const body = readBody(request, roleBody);
    // The id in the body must match the path, because the new role takes its id from the body and
    // is stored under the one from the path.
    if (!existing || body.id !== id) return fail('fupd', 'RoleNotFound', 'Role not found');
    if (existing.isDefault) {
      return fail('fupd', 'DefaultRoleEditionProhibited', 'Default roles stay as they are');
    }
    refuseUnknownRights(body, [existing]);
    // Remembers numbers that the role has lost. If it had A and B with C as a former number, and
    // the body now selects B and C, then A becomes the one former number and C is current again.
    const formerAndCurrentNumbers = new Set([...existing.calls.numbers, ...existing.formerNumbers]);
    const role: Role = {
      ...body,
      name: body.name.trim(),
      isDefault: false,
      formerNumbers: [...formerAndCurrentNumbers].filter(
        (number) => !body.calls.numbers.includes(number),
      ),
    };
    // Both versions are checked. Checking just the new one would let viewers cut down a role that
    // has more rights than their own, and checking just the old one would let them raise it.
    requireOwnRights(viewer, existing, role);
    const problem = findProblem(body, id);
    if (problem) return fail('fupd', ...problem);
    // The order of array items counts, so the same numbers in another order are saved as a change.
    if (isDeepStrictEqual(role, existing)) return json({ status: 'nochanges', id });
    scenario.roles.set(id, role);
    const members = [...scenario.users.values()].filter(
      (user) => user.roleId === id && !user.isDeleted,
    );
    // The users event is needed just for a new name, but the rights event goes to the members
    // after every saved change.
    if (role.name !== existing.name) scenario.events.emit('users', { updated: members });
    for (const { guid } of members) scenario.events.emit('rights', guid);
    return json({ status: 'upd', id, data: toRecord(scenario, role, viewer) });
  });

  addRoute(service, 'DELETE', `${base}/:id`, ({ params }, viewer) => {
    const id = params['id'] ?? '';
    const role = scenario.roles.get(id);
    // Covers two cases at once: an unknown id gives undefined and a default role gives true, and
    // neither is false.
    if (role?.isDefault !== false) {
      return fail('fdel', 'RoleNotFound', 'This role cannot be deleted');
    }
    requireOwnRights(viewer, role);
    // Deleted users keep their role id in the map, so they're skipped here and don't block the
    // deletion.
    const isUsed = [...scenario.users.values()].some(
      (user) => user.roleId === id && !user.isDeleted,
    );
    if (isUsed) return fail('fdel', 'OperationInvalid', 'Members still hold this role');
    scenario.roles.delete(id);
    return json({ status: 'del', id });
  });
}
