/*
 * Checks how the agent filters combine, using small fake users, campaigns and workgroups. Each
 * case overrides part of a base filter that selects nothing, and expects the exact guids in order.
 */
import type { Campaign } from '@data/campaigns/campaign.model';
import type { UsersGroup } from '@data/users-groups/users-group.model';
import type { User } from '@data/users/user.model';
import { type AgentsFilter, getFilteredUserGuids } from './agents-filter.model';

const user = (userGuid: string) => ({ userGuid }) as User;
const campaign = (id: string, agents: string[]) => ({ id, agents }) as Campaign;
/**
 * Members are user objects, unlike the agents of a campaign, which are plain guids.
 */
const group = (guid: string, members: string[]) =>
  ({ guid, members: members.map(user) }) as unknown as UsersGroup;

/**
 * The agent 'gone' belongs to a campaign but isn't a user, so this guid must not appear in a
 * result. Only bob is in both 'sale' and 'night', which makes him the one match when both are
 * selected.
 */
const everybody: AgentsFilter = {
  users: ['ann', 'bob', 'cid'].map(user),
  runningCampaigns: [campaign('sale', ['ann', 'bob', 'gone']), campaign('idle', [])],
  workgroups: [group('night', ['bob', 'cid']), group('empty', [])],
  selectedCampaigns: [],
  selectedEmployees: { guids: [] },
  selectedWorkgroups: { guids: [] },
};

it.each<[string, Partial<AgentsFilter>, string[]]>([
  ['without a selection, all agents are shown', {}, ['ann', 'bob', 'cid']],
  [
    'agents have to match all filters',
    { selectedCampaigns: ['sale'], selectedWorkgroups: { guids: ['night'] } },
    ['bob'],
  ],
  ['a campaign without agents shows nobody', { selectedCampaigns: ['idle'] }, []],
  ['a workgroup without members shows nobody', { selectedWorkgroups: { guids: ['empty'] } }, []],
  [
    'selections that no longer exist are ignored',
    {
      selectedCampaigns: ['stopped'],
      selectedWorkgroups: { guids: ['deleted'] },
      selectedEmployees: { guids: ['gone'] },
    },
    ['ann', 'bob', 'cid'],
  ],
])('%s', (_, selection, guids) => {
  expect(getFilteredUserGuids({ ...everybody, ...selection })).toEqual(guids);
});
