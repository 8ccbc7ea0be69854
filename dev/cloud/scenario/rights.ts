import { type Communication, participantsOf } from './journal.ts';
import { type Role, toScopes } from './roles.ts';
import { type Scenario } from './scenario.ts';
import { noNumbers, type User } from './users.ts';

export function scopesOf({ roles }: Scenario, user: User): string {
  const role = roles.get(user.roleId);
  return role ? toScopes(role, user.access) : '';
}

/**
 * Whether the user may perform the action on the resource. For example, "user.full" allows every
 * action on "user" and on "user:admin".
 */
export type Rights = (action: string, resource: string) => boolean;

export const rightsOf = (scenario: Scenario, user: User): Rights =>
  toRights(new Set(scopesOf(scenario, user).split(' ')));

function toRights(scopes: ReadonlySet<string>): Rights {
  const isAllowed: Rights = (action, resource) => {
    if (scopes.has(`${resource}.${action}`) || scopes.has(`${resource}.full`)) return true;
    const parentResource = resource.slice(0, Math.max(0, resource.lastIndexOf(':')));
    return parentResource !== '' && isAllowed(action, parentResource);
  };
  return isAllowed;
}

/** The rights to see calls, from widest to narrowest. Each right includes those after it. */
const callScopes = ['specificnumbers', 'callinggroup', 'personal'].map(
  (scope) => `journal:calls:${scope}.full`,
);

/** Whether the viewer has all the rights that the role grants. */
export const isCovered = (scenario: Scenario, role: Role, viewer: User): boolean => {
  const viewerScopes = new Set(scopesOf(scenario, viewer).split(' '));
  const widestIndex = callScopes.findIndex((scope) => viewerScopes.has(scope));
  if (widestIndex >= 0) callScopes.slice(widestIndex).forEach((scope) => viewerScopes.add(scope));
  const hasRight = toRights(viewerScopes);
  return toScopes(role, noNumbers)
    .split(' ')
    .every((scope) => {
      const [resource = '', action = ''] = scope.split('.');
      return hasRight(action, resource);
    });
};

/**
 * Returns the kind of a call or message, its business number and its users. The page uses them to
 * decide who may see the entry.
 */
export function readerScopesOf(entry: Communication): string[] {
  return [
    entry.kind === 'call' ? 'call' : 'msg',
    ...(entry.businessNumber ? [`bn:${entry.businessNumber}`] : []),
    ...participantsOf(entry).map((guid) => `uid:${guid}`),
  ];
}

/**
 * Users can read their own calls and messages, and those of business numbers they have access to.
 */
export function mayRead(rights: Rights, user: User, entry: Communication): boolean {
  if (participantsOf(entry).includes(user.guid)) return true;
  const { kind, businessNumber } = entry;
  const journal = kind === 'call' ? 'journal:calls' : 'journal:messages';
  return businessNumber !== '' && rights('full', `${journal}:bn${businessNumber}`);
}
