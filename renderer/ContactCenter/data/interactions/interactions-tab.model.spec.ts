/*
 * Checks on which tabs an interaction appears, how a manual refresh holds back newer ones, and how
 * tabs are sorted. The clock is frozen at `now`, so that ages given in hours stay exact against
 * the period in days.
 */
import type { Interaction } from './interaction.model';
import {
  compareInteractionsByTab,
  filterHiddenUntilRefresh,
  filterInteractionByTab,
  type InteractionsTab,
  interactionsTabs,
} from './interactions-tab.model';

const now = new Date('2026-03-08T12:00:00Z');
const hoursAgo = (hours: number) => new Date(now.getTime() - hours * 3_600_000);
const phone = '+15550100000';

beforeEach(() => void vi.useFakeTimers({ now }));
afterEach(() => void vi.useRealTimers());

function listTabs(interaction: Partial<Interaction>): InteractionsTab[] {
  const context = {
    currentUserGuid: 'me',
    activeClientsPhones: [phone],
    periodInDays: 7,
    manualUpdate: { enabled: false, lastUpdate: null },
  };
  // The result follows the order of `interactionsTabs`, so the expected lists must use that order
  // too. A row may replace the default id, as 'new_sms' does.
  return interactionsTabs.filter((tab) =>
    filterInteractionByTab(tab, context)({ id: '1', ...interaction }),
  );
}

const lastCall: Partial<Interaction> = { lastRequestType: 'Call', lastRequestTime: hoursAgo(1) };
/**
 * The period is 7 days, or 168 hours. `within` is 167 hours old and `before` is 169, one hour to
 * either side of the limit.
 */
const within = { me: hoursAgo(6 * 24 + 23).toISOString() };
const before = { me: hoursAgo(7 * 24 + 1).toISOString() };
const recent: InteractionsTab[] = ['Recent', 'RecentWithInternal'];

// In the first two rows the last call is equally recent, and only the user's own time in
// `recentAgents` differs. So this time, not that of the call, puts a client on the recent tabs.
// The caller without a contact has no such time, but the number is in `activeClientsPhones`.
it.each<[string, Partial<Interaction>, InteractionsTab[]]>([
  ['a client of this week', { ...lastCall, recentAgents: within }, [...recent, 'Clients']],
  ['a client of last week', { ...lastCall, recentAgents: before }, ['Clients']],
  ['a caller without a contact', { ...lastCall, isAutomatic: true, channels: [{ phone }] }, recent],
  ['a number without calls', { isAutomatic: true }, []],
  [
    'a colleague of this week',
    { ...lastCall, userGuid: 'ann', recentAgents: within },
    ['Internal', 'RecentWithInternal', 'Colleagues'],
  ],
  ['the user', { ...lastCall, userGuid: 'me', recentAgents: within }, []],
  [
    'an unanswered call',
    { ...lastCall, unanswered: true, accessedByCurrentUser: true },
    ['Clients', 'Unanswered'],
  ],
  [
    'an unanswered call that the user may not access',
    { ...lastCall, unanswered: true },
    ['Clients'],
  ],
  ['a new message', { id: 'new_sms' }, recent],
  [
    'an unsent message to an unsaved number',
    { id: 'synthetic_1', isAutomatic: true, draft: { message: 'Hello', number: '', date: now } },
    recent,
  ],
  ['a client being added', { id: 'new_contact' }, ['Clients']],
])('shows %s on the right tabs', (_, interaction, tabs) => {
  expect(listTabs(interaction)).toEqual(tabs);
});

it.each([
  ['shows everything before the first refresh', null, true, false],
  ['shows interactions from before the last refresh', hoursAgo(1).toISOString(), true, false],
  [
    'hides interactions that are newer than the last refresh',
    hoursAgo(2).toISOString(),
    false,
    true,
  ],
])('a tab with manual refresh %s', (_, lastUpdate, isShown, isHidden) => {
  const manualUpdate = { enabled: true, lastUpdate };
  const context = { currentUserGuid: 'me', periodInDays: 14, manualUpdate };
  // The call is one hour old. A refresh at that same moment still shows it, while a refresh two
  // hours ago is older than the call and hides it.
  const call: Interaction = { id: '1', ...lastCall, unanswered: true, accessedByCurrentUser: true };
  expect(filterInteractionByTab('Unanswered', context)(call)).toBe(isShown);
  expect(filterHiddenUntilRefresh(context)(call)).toBe(isHidden);
});

// Each list is written in its expected order. Names ignore case, so 'lee, Ann' precedes 'Lee,
// Bob', and clients without a name come before those with one. On the recent tab `created` stands
// in for a missing `lastRequestTime`.
it.each<[InteractionsTab, Partial<Interaction>[]]>([
  [
    'Clients',
    [
      { id: 'new_contact' },
      { channels: [{ email: 'a@b' }] },
      { channels: [{ email: 'a@b' }, { phone: '+1555' }] },
      { channels: [{ phone: '+1666' }] },
      { first_name: 'Zoe' },
      { last_name: 'lee', first_name: 'Ann' },
      { last_name: 'Lee', first_name: 'Bob' },
      { last_name: 'Leeds' },
      { last_name: 'Leeds' },
    ],
  ],
  ['Colleagues', [{ last_name: 'Zola' }, { last_name: 'adams' }, { last_name: 'adams' }]],
  [
    'Recent',
    [
      { id: 'new_sms', created: hoursAgo(9) },
      { lastRequestTime: hoursAgo(1) },
      { created: hoursAgo(2) },
      {},
    ],
  ],
  ['Unanswered', [{ lastRequestTime: hoursAgo(1) }, { lastRequestTime: hoursAgo(2) }]],
])('sorts the %s tab', (tab, expected) => {
  const interactions = expected.map((entry, index) => ({ id: `${index}`, ...entry }));
  // Sorting starts from the reverse order, so entries with equal names only come out right if the
  // comparison falls back to the id. `toReversed` copies the array, which leaves the expected
  // order intact.
  expect(interactions.toReversed().sort(compareInteractionsByTab(tab))).toEqual(interactions);
});
