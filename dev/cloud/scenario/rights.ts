import { type Communication, participantsOf } from './journal.ts';
import { toScopes } from './roles.ts';
import { type Scenario } from './scenario.ts';
import { type User } from './users.ts';

export function scopesOf({ roles }: Scenario, user: User): string {
  const role = roles.get(user.roleId);
  return role ? toScopes(role, user.access) : '';
}

/** Tells whether an action on a resource is allowed. "full" grants every action on the resource and below it. */
export type Rights = (action: string, resource: string) => boolean;

export function rightsOf(scenario: Scenario, user: User): Rights {
  const items = new Set(scopesOf(scenario, user).split(' '));
  const isAllowed: Rights = (action, resource) => {
    if (items.has(`${resource}.${action}`) || items.has(`${resource}.full`)) return true;
    const parent = resource.slice(0, Math.max(0, resource.lastIndexOf(':')));
    return parent !== '' && isAllowed(action, parent);
  };
  return isAllowed;
}

/** Lists the owners of a communication. A right on one of them is enough to read it. */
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
