import { type HeaderEntry, type HeaderRights, listHeaderEntries } from './header-menu.model';

const none: HeaderRights = {
  supervisor: false,
  reports: false,
  powerDialer: false,
  callFlow: false,
  numbers: false,
  members: false,
  roles: false,
  statuses: false,
  api: false,
  crm: false,
  account: false,
};
const all = Object.fromEntries(Object.keys(none).map((right) => [right, true])) as HeaderRights;

const list = (state: Partial<Parameters<typeof listHeaderEntries>[0]>) =>
  listHeaderEntries({
    url: '/agent',
    rights: all,
    isDesktop: false,
    hasHint: () => false,
    ...state,
  });
const describeEntry = ({ label, rows }: HeaderEntry): string =>
  rows ? `${label} (${rows.map(describeEntry).join(', ')})` : label;

it.each<[string, Partial<HeaderRights>, string]>([
  ['nothing but the own workplace', {}, 'Workspace, Team (Workgroups)'],
  [
    'the supervisor page and the roles',
    { supervisor: true, roles: true },
    'Workspace (Agent, Supervisor), Team (Workgroups, Roles)',
  ],
  ['one kind of integration', { crm: true }, 'Workspace, Team (Workgroups), Integrations (CRM)'],
  [
    'everything',
    all,
    'Workspace (Agent, Supervisor), Reports, Auto dialer (Campaigns, Lists), Call flow, Numbers, ' +
      'Team (Members, Workgroups, Roles, Statuses), Integrations (API, CRM), Account',
  ],
])('offers users who may see %s their pages', (_, rights, expected) => {
  const entries = list({ rights: { ...none, ...rights } });
  expect(entries.map(describeEntry).join(', ')).toBe(expected);
});

it.each([
  ['/agent/recents?guid=7', 'Workspace'],
  ['/dialer/campaigns', 'Auto dialer'],
  ['/legacy/team/groups', 'Team'],
  ['/statuses', 'Team'],
  ['/legacy/crm-integrations/my/integrations?tab=1', 'Integrations'],
  ['/legacy/numbers', undefined],
])('marks the area of %s', (url, expected) => {
  expect(list({ url }).find(({ isSelected }) => isSelected)?.label).toBe(expected);
});
