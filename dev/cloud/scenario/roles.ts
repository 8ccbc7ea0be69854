/*
 * Defines what a role is, which rights it may hold and which roles exist by default, and turns a
 * role into the scope string that decides what a user may do. Role bodies from requests are first
 * shaped as lists of text, and `findUnknownRight` then compares their values with the known ones.
 * `toScopes` combines a role with the user's number access into scopes of the form
 * "resource.action". `rights.ts` splits that string again and also accepts a scope on a parent
 * resource, which is why several helpers here emit one broad scope instead of many narrow ones.
 */
import { listOf, phone, record, type RecordOf, text } from '../http/shape.ts';
import { type NumberAccess } from './users.ts';

const editing = ['none', 'view', 'edit'];
/** The rights that a role can have in each area. */
const knownRights = {
  callflows: editing,
  supervisorWorkplace: ['none', 'full'],
  media: ['none', 'viewAll', 'viewPersonal'],
  interactions: ['none', 'viewPersonal', 'viewAll'],
  reports: ['none', 'viewAll', 'viewBasic', 'export'],
  campaigns: editing,
  lists: editing,
  businessNumbers: ['none', 'view', 'add', 'edit', 'delete'],
  profile: editing,
  groups: editing,
  roles: editing,
  statuses: editing,
  apiIntegration: ['none', 'view', 'editApiAndKeys', 'editWebhooks'],
  crmIntegrations: editing,
  contacts: editing,
  account: ['none', 'view', 'editSubscription', 'refill'],
};
type Area = keyof typeof knownRights;
/**
 * This list drives both the request fields and the checks, so an area added to `knownRights` gets
 * both without further changes. `toScopes` names each area by hand, so a new area grants nothing
 * until it is added there too.
 */
const areas = Object.keys(knownRights) as Area[];

/**
 * The shape accepts any text as a right. Whether the value is known is decided later by
 * `findUnknownRight`, which also needs the stored roles.
 */
const rights = listOf(text);
/** The fields of a role in requests. */
const fields = {
  id: text,
  name: text,
  calls: record({ scope: text, numbers: listOf(phone) }),
  users: record({ forRoles: rights, operations: rights }),
  ...(Object.fromEntries(areas.map((area) => [area, rights])) as Record<Area, typeof rights>),
};
export const roleBody = record(fields);
export type RoleBody = RecordOf<typeof fields>;

/**
 * The two extra fields aren't part of the request shape, so they have to be filled in separately
 * when a role is built from a `RoleBody`.
 */
export type Role = RoleBody & {
  isDefault: boolean;
  /** Business numbers that the role had access to in the past. */
  formerNumbers: string[];
};

/**
 * The path is what `findUnknownRight` returns when one of the selected values is unknown.
 */
type CheckedRights = [path: string, knownValues: string[], select: (role: RoleBody) => string[]][];
/**
 * The order decides which path is reported if several rights are invalid: areas come first, then
 * the scope of calls, then users. The single call scope is wrapped in an array so that all entries
 * can be checked alike.
 */
const checkedRights: CheckedRights = [
  ...areas.map((area): CheckedRights[number] => [area, knownRights[area], (role) => role[area]]),
  [
    'calls.scope',
    ['none', 'personal', 'callingGroup', 'specificNumbers', 'all'],
    ({ calls }) => [calls.scope],
  ],
  [
    'users.forRoles',
    ['none', 'agent', 'manager', 'admin', 'custom', 'all'],
    ({ users }) => users.forRoles,
  ],
  ['users.operations', ['edit', 'invite', 'delete', 'view'], ({ users }) => users.operations],
];

/**
 * Returns the path of the first invalid right. Rights that a stored role already has are valid,
 * even if the simulated service doesn't know about them.
 */
export const findUnknownRight = (role: RoleBody, stored: readonly RoleBody[]): string | undefined =>
  checkedRights.find(([, knownValues, select]) =>
    select(role).some(
      (right) =>
        !knownValues.includes(right) && !stored.some((other) => select(other).includes(right)),
    ),
  )?.[0];

const administrator: Role = {
  id: 'TenantAdmin',
  name: 'Administrator',
  isDefault: true,
  formerNumbers: [],
  callflows: ['edit'],
  supervisorWorkplace: ['full'],
  calls: { scope: 'all', numbers: [] },
  media: ['viewAll'],
  interactions: ['viewAll'],
  reports: ['viewAll', 'export'],
  campaigns: ['edit'],
  lists: ['edit'],
  businessNumbers: ['add', 'edit', 'delete'],
  profile: ['edit'],
  users: { forRoles: ['all'], operations: ['view', 'invite', 'edit', 'delete'] },
  groups: ['edit'],
  roles: ['edit'],
  statuses: ['edit'],
  apiIntegration: ['editApiAndKeys', 'editWebhooks'],
  crmIntegrations: ['edit'],
  contacts: ['edit'],
  account: ['editSubscription', 'refill'],
};

/**
 * Manager and Agent start as copies of the administrator, so a right added there also reaches them
 * unless they override it. For example, agents keep "edit" for contacts and for their profile. The
 * copies are shallow: arrays that aren't overridden, such as `formerNumbers`, are shared and must
 * be replaced, not changed in place.
 */
export const defaultRoles: Role[] = [
  administrator,
  {
    ...administrator,
    id: 'TenantManager',
    name: 'Manager',
    businessNumbers: ['view'],
    users: { forRoles: ['agent', 'custom'], operations: ['view', 'invite', 'edit'] },
    roles: ['view'],
    apiIntegration: ['none'],
    crmIntegrations: ['view'],
    account: ['none'],
  },
  {
    ...administrator,
    id: 'TenantAgent',
    name: 'Agent',
    callflows: ['none'],
    supervisorWorkplace: ['none'],
    calls: { scope: 'personal', numbers: [] },
    media: ['viewPersonal'],
    interactions: ['viewPersonal'],
    reports: ['none'],
    campaigns: ['none'],
    lists: ['none'],
    businessNumbers: ['none'],
    users: { forRoles: [], operations: ['view'] },
    groups: ['view'],
    roles: ['none'],
    statuses: ['none'],
    apiIntegration: ['none'],
    crmIntegrations: ['none'],
    account: ['none'],
  },
];

/**
 * The kinds of users that "all" in `users.forRoles` stands for.
 */
const kinds = ['admin', 'manager', 'agent', 'custom'];

/** A role with "edit" gets all rights on the resource. A role with only "view" can't change it. */
const toBasicScopes = (values: string[], resource: string): string[] => {
  // "edit" is tested first, so `['view', 'edit']` gives only the full scope, which already
  // includes viewing. An empty list or `['none']` gives no scope.
  if (values.includes('edit')) return [`${resource}.full`];
  return values.includes('view') ? [`${resource}.view`] : [];
};

/**
 * Values without an entry are dropped silently. That is how "none" and narrow values such as
 * "viewPersonal" end up granting nothing.
 */
const collectScopes = (values: string[], items: Record<string, string[]>): string[] =>
  values.flatMap((value) => items[value] ?? []);

function callScopes({ calls }: Role): string[] {
  if (calls.scope === 'none') return [];
  if (calls.scope === 'all') return ['journal:calls.full'];
  // The scope is written in lower case to match the list in `rights.ts`: "callingGroup" becomes
  // "journal:calls:callinggroup.full". Each number adds a scope such as
  // "journal:calls:bn+15125550100.full", which `mayRead` compares with the entry's business number
  // character by character.
  return [
    `journal:calls:${calls.scope.toLowerCase()}.full`,
    ...calls.numbers.map((number) => `journal:calls:bn${number}.full`),
  ];
}

/**
 * With access to all numbers, the two parent scopes cover every "bn" resource below them. The
 * `calls` numbers lead to "telecom" scopes only; the right to read the calls in the journal comes
 * from the role, through `callScopes`.
 */
const numberScopes = ({ all, calls, messages }: NumberAccess): string[] =>
  all
    ? ['telecom.full', 'journal:messages.full']
    : [
        ...calls.map((number) => `telecom:bn${number}.full`),
        ...messages.map((number) => `journal:messages:bn${number}.full`),
      ];

function userScopes({ users }: Role): string[] {
  const memberKinds = users.forRoles.includes('all') ? kinds : users.forRoles;
  // Any operation brings "user.view", so "view" needs no entry of its own below. For the default
  // manager, "agent" yields "user:agent.create", "user:agent.edit" and "user:agent.supervise", and
  // "custom" yields the same three. Without any `forRoles`, as for the default agent, only
  // "user.view" remains.
  return [
    ...(users.operations.length > 0 ? ['user.view'] : []),
    ...memberKinds.flatMap((kind) =>
      collectScopes(users.operations, {
        invite: [`user:${kind}.create`],
        // Administrators always have access to all numbers, so only their profile can be edited.
        edit: [
          kind === 'admin' ? 'user:admin:profile.edit' : `user:${kind}.edit`,
          `user:${kind}.supervise`,
        ],
        delete: [`user:${kind}.delete`],
      }),
    ),
  ];
}

/**
 * All three changing rights together become "numbers.full", which includes viewing. Otherwise each
 * of them brings "numbers.view" along, so a role with only "add" can also see the numbers.
 */
const ownNumberScopes = ({ businessNumbers }: Role): string[] =>
  (['add', 'edit', 'delete'] as const).every((value) => businessNumbers.includes(value))
    ? ['numbers.full']
    : collectScopes(businessNumbers, {
        view: ['numbers.view'],
        add: ['numbers.view', 'numbers.create'],
        edit: ['numbers.view', 'numbers.edit'],
        delete: ['numbers.view', 'numbers.delete'],
      });

/** Returns all of a user's rights as one string, separated by spaces. */
export function toScopes(role: Role, access: NumberAccess): string {
  // Every user gets the agent scope, whatever the role. Each scope needs exactly one dot and no
  // spaces, because `rights.ts` splits the string at spaces and each scope at the dot.
  const items = [
    'contactcenter:agent.full',
    ...collectScopes(role.supervisorWorkplace, { full: ['contactcenter:supervisor.full'] }),
    ...callScopes(role),
    ...numberScopes(access),
    ...collectScopes(role.media, { viewAll: ['media.full'] }),
    ...collectScopes(role.interactions, { viewAll: ['contact:interactions.full'] }),
    ...collectScopes(role.reports, {
      viewAll: ['reports:advanced.full', 'reports:basic.full'],
      viewBasic: ['reports:basic.full'],
      export: ['reports:exports.full'],
    }),
    ...ownNumberScopes(role),
    ...userScopes(role),
    ...collectScopes(role.apiIntegration, {
      view: ['integrations:api.view'],
      editApiAndKeys: ['integrations:api.view', 'integrations:api:keys.full'],
      editWebhooks: ['integrations:api.view', 'integrations:api:webhooks.full'],
    }),
    ...collectScopes(role.account, {
      view: ['account.view'],
      editSubscription: ['account.view', 'account:subscription.full'],
      refill: ['account.view', 'account:minutes.full'],
    }),
    ...toBasicScopes(role.callflows, 'callflow'),
    ...toBasicScopes(role.campaigns, 'autodialer:campaigns'),
    ...toBasicScopes(role.lists, 'autodialer:lists'),
    ...toBasicScopes(role.profile, 'profile'),
    ...toBasicScopes(role.groups, 'group'),
    ...toBasicScopes(role.roles, 'roles'),
    ...toBasicScopes(role.statuses, 'statuses'),
    ...toBasicScopes(role.crmIntegrations, 'integrations:crm'),
    ...toBasicScopes(role.contacts, 'contact:info'),
  ];
  // Several rights can bring the same scope: "editSubscription" and "refill" both add
  // "account.view". The set keeps the first of each.
  return [...new Set(items)].join(' ');
}
