import { type Communication, participantsOf } from './journal.ts';
import { type Role, toScopes } from './roles.ts';
import { type Scenario } from './scenario.ts';
import { type User } from './users.ts';

export function scopesOf({ roles }: Scenario, user: User): string {
  const role = roles.get(user.roleId);
  return role ? toScopes(role, user.access) : '';
}

/**
 * Whether the user may perform the action on the resource. For example, the right "user.full"
 * allows every action on "user" and on the resources below it, such as "user:admin".
 */
export type Rights = (action: string, resource: string) => boolean;

export function rightsOf(scenario: Scenario, user: User): Rights {
  const scopes = new Set(scopesOf(scenario, user).split(' '));
  const isAllowed: Rights = (action, resource) => {
    if (scopes.has(`${resource}.${action}`) || scopes.has(`${resource}.full`)) return true;
    const parentResource = resource.slice(0, Math.max(0, resource.lastIndexOf(':')));
    return parentResource !== '' && isAllowed(action, parentResource);
  };
  return isAllowed;
}

/** The scopes of visible calls, from widest to narrowest. Each scope includes those after it. */
const callScopes = ['specificnumbers', 'callinggroup', 'personal'].map(
  (scope) => `journal:calls:${scope}.full`,
);

/** Whether the viewer has every right of the role. */
export const isCovered = (scenario: Scenario, role: Role, viewer: User): boolean => {
  const own = new Set(scopesOf(scenario, viewer).split(' '));
  const widest = callScopes.findIndex((scope) => own.has(scope));
  if (widest >= 0) callScopes.slice(widest).forEach((scope) => own.add(scope));
  const nobody = { all: false, calls: [], messages: [] };
  const includes = (item: string): boolean => {
    const [resource = '', action = ''] = item.split('.');
    if (own.has(item) || own.has(`${resource}.full`)) return true;
    const end = resource.lastIndexOf(':');
    return end > 0 && includes(`${resource.slice(0, end)}.${action}`);
  };
  return toScopes(role, nobody).split(' ').every(includes);
};

/** Lists the owners of a call or message. Users need a right to at least one of them to read it. */
export function ownersOf(entry: Communication): string[] {
  return [
    entry.kind === 'call' ? 'call' : 'msg',
    ...(entry.businessNumber ? [`bn:${entry.businessNumber}`] : []),
    ...participantsOf(entry).map((guid) => `uid:${guid}`),
  ];
}

export function mayRead(rights: Rights, user: User, owners: string[]): boolean {
  const kind = owners.includes('call') ? 'calls' : 'messages';
  return owners.some(
    (owner) =>
      owner === `uid:${user.guid}` ||
      (owner.startsWith('bn:') && rights('full', `journal:${kind}:bn${owner.slice(3)}`)),
  );
}
