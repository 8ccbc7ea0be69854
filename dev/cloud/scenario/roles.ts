import { flag, listOf, oneOf, phone, record, type RecordOf, text } from '../http/shape.ts';
import { type NumberAccess } from './users.ts';

const editing = listOf(oneOf('none', 'view', 'edit'));
/** Permissions as the service keeps and sends them. */
const role = {
  id: text,
  name: text,
  callflows: editing,
  supervisorWorkplace: listOf(oneOf('none', 'full')),
  calls: record({
    scope: oneOf('none', 'personal', 'callingGroup', 'specificNumbers', 'all'),
    numbers: listOf(phone),
  }),
  media: listOf(oneOf('none', 'viewAll', 'viewPersonal')),
  interactions: listOf(oneOf('none', 'viewPersonal', 'viewAll')),
  isDefault: flag,
  reports: listOf(oneOf('none', 'viewAll', 'viewBasic', 'export')),
  campaigns: editing,
  lists: editing,
  businessNumbers: listOf(oneOf('none', 'view', 'add', 'edit', 'delete')),
  profile: editing,
  users: record({
    forRoles: listOf(oneOf('none', 'agent', 'manager', 'admin', 'custom', 'all')),
    operations: listOf(oneOf('edit', 'invite', 'delete', 'view')),
  }),
  groups: editing,
  roles: editing,
  statuses: editing,
  apiIntegration: listOf(oneOf('none', 'view', 'editApiAndKeys', 'editWebhooks')),
  crmIntegrations: editing,
  contacts: editing,
  account: listOf(oneOf('none', 'view', 'editSubscription', 'refill')),
};
export type Role = RecordOf<typeof role>;

/** The client sends `isCovered` back as it got it. */
export const roleBody = record({ ...role, isCovered: flag });

const administrator: Role = {
  id: 'TenantAdmin',
  name: 'Administrator',
  isDefault: true,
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
    users: { forRoles: [], operations: [] },
    groups: ['view'],
    roles: ['none'],
    statuses: ['none'],
    apiIntegration: ['none'],
    crmIntegrations: ['none'],
    account: ['none'],
  },
];

const kinds = ['admin', 'manager', 'agent', 'custom'];

/** What a "view" or "edit" in a role's list grants on a resource. */
const basic = (values: string[], resource: string): string[] => {
  if (values.includes('edit')) return [`${resource}.full`];
  return values.includes('view') ? [`${resource}.view`] : [];
};

const granted = (values: string[], items: Record<string, string[]>): string[] =>
  values.flatMap((value) => items[value] ?? []);

function callScopes({ calls }: Role): string[] {
  if (calls.scope === 'none') return [];
  if (calls.scope === 'all') return ['journal:calls.full'];
  return [
    `journal:calls:${calls.scope.toLowerCase()}.full`,
    ...calls.numbers.map((number) => `journal:calls:bn${number}.full`),
  ];
}

const numberScopes = ({ all, calls, messages }: NumberAccess): string[] =>
  all
    ? ['telecom.full', 'journal:messages.full']
    : [
        ...calls.map((number) => `telecom:bn${number}.full`),
        ...messages.map((number) => `journal:messages:bn${number}.full`),
      ];

function userScopes({ users }: Role): string[] {
  const forKinds = users.forRoles.includes('all') ? kinds : users.forRoles;
  return [
    ...(users.operations.length > 0 ? ['user.view'] : []),
    ...forKinds.flatMap((kind) =>
      granted(users.operations, {
        invite: [`user:${kind}.create`],
        // Administrators have all numbers, so that nobody changes these.
        edit: [
          kind === 'admin' ? 'user:admin:profile.edit' : `user:${kind}.edit`,
          `user:${kind}.supervise`,
        ],
        delete: [`user:${kind}.delete`],
      }),
    ),
  ];
}

const ownNumberScopes = ({ businessNumbers }: Role): string[] =>
  (['add', 'edit', 'delete'] as const).every((value) => businessNumbers.includes(value))
    ? ['numbers.full']
    : granted(businessNumbers, {
        view: ['numbers.view'],
        add: ['numbers.view', 'numbers.create'],
        edit: ['numbers.view', 'numbers.edit'],
        delete: ['numbers.view', 'numbers.delete'],
      });

/** The rights that the service issues to a user, as one text. */
export function toScopes(role: Role, access: NumberAccess): string {
  const items = [
    'contactcenter:agent.full',
    ...granted(role.supervisorWorkplace, { full: ['contactcenter:supervisor.full'] }),
    ...callScopes(role),
    ...numberScopes(access),
    ...granted(role.media, { viewAll: ['media.full'] }),
    ...granted(role.interactions, { viewAll: ['contact:interactions.full'] }),
    ...granted(role.reports, {
      viewAll: ['reports:advanced.full', 'reports:basic.full'],
      viewBasic: ['reports:basic.full'],
      export: ['reports:exports.full'],
    }),
    ...ownNumberScopes(role),
    ...userScopes(role),
    ...granted(role.apiIntegration, {
      view: ['integrations:api.view'],
      editApiAndKeys: ['integrations:api.view', 'integrations:api:keys.full'],
      editWebhooks: ['integrations:api.view', 'integrations:api:webhooks.full'],
    }),
    ...granted(role.account, {
      view: ['account.view'],
      editSubscription: ['account.view', 'account:subscription.full'],
      refill: ['account.view', 'account:minutes.full'],
    }),
    ...basic(role.callflows, 'callflow'),
    ...basic(role.campaigns, 'autodialer:campaigns'),
    ...basic(role.lists, 'autodialer:lists'),
    ...basic(role.profile, 'profile'),
    ...basic(role.groups, 'group'),
    ...basic(role.roles, 'roles'),
    ...basic(role.statuses, 'statuses'),
    ...basic(role.crmIntegrations, 'integrations:crm'),
    ...basic(role.contacts, 'contact:info'),
  ];
  return [...new Set(items)].join(' ');
}
