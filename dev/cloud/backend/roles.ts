import { randomUUID } from 'node:crypto';
import { json, Refusal } from '../http/router.ts';
import { readBody } from '../http/shape.ts';
import { scopesOf } from '../scenario/rights.ts';
import { type Role, roleBody, toScopes } from '../scenario/roles.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { type User } from '../scenario/users.ts';
import { offer, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

const base = endpoints.getRolesUrl;

/** A role is covered by whoever holds every right that it gives. */
export const isCovered = (scenario: Scenario, role: Role, viewer: User): boolean => {
  const own = new Set(scopesOf(scenario, viewer).split(' '));
  const nobody = { all: false, calls: [], messages: [] };
  const includes = (item: string): boolean => {
    const [resource = '', action = ''] = item.split('.');
    if (own.has(item) || own.has(`${resource}.full`)) return true;
    const end = resource.lastIndexOf(':');
    return end > 0 && includes(`${resource.slice(0, end)}.${action}`);
  };
  return toScopes(role, nobody).split(' ').every(includes);
};

const toRecord = (scenario: Scenario, role: Role, viewer: User) => ({
  ...role,
  isCovered: isCovered(scenario, role, viewer),
  calls: {
    ...role.calls,
    numbers: role.calls.numbers.map((number) => ({ number, accessType: 'selected' })),
  },
});

/** The permissions that the company gives its members. */
export function offerRoles(service: Service): void {
  const { scenario } = service;

  const fail = (status: string, code: string, message: string) =>
    json({ status, errors: [{ error_code: code, message }] });

  const findProblem = ({ name }: Pick<Role, 'name'>, id?: string): [string, string] | null => {
    const isTaken = [...scenario.roles.values()].some(
      (role) => role.id !== id && role.name.toLowerCase() === name.trim().toLowerCase(),
    );
    if (name.trim() === '') return ['RoleNameRequired', 'A role needs a name'];
    return isTaken ? ['RoleNameInvalid', 'Another role has this name'] : null;
  };

  offer(service, 'GET', base, (_, viewer) =>
    json([...scenario.roles.values()].map((role) => toRecord(scenario, role, viewer))),
  );

  offer(service, 'POST', base, (request, viewer) => {
    const body = readBody(request, roleBody);
    if (body.id !== 'NEW_ROLE') throw new Refusal(400, { message: 'A new role has no id yet' });
    const problem = findProblem(body);
    if (problem) return fail('fcrd', ...problem);
    const role: Role = { ...body, id: randomUUID(), name: body.name.trim(), isDefault: false };
    scenario.roles.set(role.id, role);
    return json({ status: 'crd', data: toRecord(scenario, role, viewer) });
  });

  offer(service, 'PUT', `${base}/:id`, (request, viewer) => {
    const id = request.params['id'] ?? '';
    const existing = scenario.roles.get(id);
    const body = readBody(request, roleBody);
    if (!existing || body.id !== id) return fail('fupd', 'RoleNotFound', 'Role not found');
    if (existing.isDefault) {
      return fail('fupd', 'DefaultRoleEditionProhibited', 'Default roles stay as they are');
    }
    const problem = findProblem(body, id);
    if (problem) return fail('fupd', ...problem);
    const role: Role = { ...body, name: body.name.trim(), isDefault: false };
    scenario.roles.set(id, role);
    for (const user of scenario.users.values()) {
      if (user.roleId === id && !user.isDeleted) scenario.events.emit('rights', user.guid);
    }
    return json({ status: 'upd', id, data: toRecord(scenario, role, viewer) });
  });

  offer(service, 'DELETE', `${base}/:id`, ({ params }) => {
    const id = params['id'] ?? '';
    const isUsed = [...scenario.users.values()].some(
      (user) => user.roleId === id && !user.isDeleted,
    );
    if (scenario.roles.get(id)?.isDefault !== false) {
      return fail('fdel', 'RoleNotFound', 'This role cannot be deleted');
    }
    if (isUsed) return fail('fdel', 'OperationInvalid', 'Members still hold this role');
    scenario.roles.delete(id);
    return json({ status: 'del', id });
  });
}
