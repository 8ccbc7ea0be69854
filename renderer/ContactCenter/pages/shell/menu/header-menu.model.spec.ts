/*
 * Checks the main menu as plain data, without rendering a component. One table covers which
 * entries each set of rights yields, and the other covers which entry a URL marks as selected.
 */
import { type HeaderEntry, type HeaderRights, listHeaderEntries } from './header-menu.model';

const noRights: HeaderRights = {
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
/**
 * Derived from the keys of `noRights`, so a new right is included automatically. The cast is
 * needed because `Object.fromEntries` loses the names of the keys.
 */
const allRights = Object.fromEntries(
  Object.keys(noRights).map((right) => [right, true]),
) as HeaderRights;

/**
 * Fills in a user with all rights in the browser, so a test names only what it varies.
 */
const list = (state: Partial<Parameters<typeof listHeaderEntries>[0]>) =>
  listHeaderEntries({
    url: '/agent',
    rights: allRights,
    isDesktop: false,
    hasHint: () => false,
    ...state,
  });
/**
 * Turns an entry and its submenu into one string, such as "Team (Workgroups, Roles)". This lets a
 * single comparison cover labels, nesting and order.
 */
const describeEntry = ({ label, rows }: HeaderEntry): string =>
  rows ? `${label} (${rows.map(describeEntry).join(', ')})` : label;

it.each<[string, Partial<HeaderRights>, string]>([
  ["only the agent's page", {}, 'Workspace, Team (Workgroups)'],
  [
    "the supervisor's page and the roles",
    { supervisor: true, roles: true },
    'Workspace (Agent, Supervisor), Team (Workgroups, Roles)',
  ],
  ['one of the integrations', { crm: true }, 'Workspace, Team (Workgroups), Integrations (CRM)'],
  [
    'everything',
    allRights,
    'Workspace (Agent, Supervisor), Reports, Auto dialer (Campaigns, Lists), Call flow, Numbers, ' +
      'Team (Members, Workgroups, Roles, Statuses), Integrations (API, CRM), Account',
  ],
])('shows the right entries to users who may view %s', (_, rights, expected) => {
  // Starts from no rights, so each row of the table lists only the granted ones.
  const entries = list({ rights: { ...noRights, ...rights } });
  expect(entries.map(describeEntry).join(', ')).toBe(expected);
});

it.each([
  ['/agent/recents?guid=7', 'Workspace'],
  ['/dialer/campaigns', 'Auto dialer'],
  ['/legacy/team/groups', 'Team'],
  ['/statuses', 'Team'],
  ['/legacy/crm-integrations/my/integrations?tab=1', 'Integrations'],
  ['/legacy/numbers', undefined],
])('marks the right entry on the page %s', (url, expected) => {
  // Looks only at `isSelected` from the model. Numbers expects `undefined` because that entry
  // leaves its highlighting to the active router link.
  expect(list({ url }).find(({ isSelected }) => isSelected)?.label).toBe(expected);
});
