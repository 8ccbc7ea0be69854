/*
 * Narrows campaign calls and agents to what is selected in the filters. An empty selection leaves
 * its filter without effect. Different filters must all match, while within one filter a match
 * with one of the selected entries is enough. The functions only read their arguments, so they can
 * run again on each change of the data.
 */
import type { InteractionDataEvent } from '@core/realtime/interaction-event.model';
import type { Campaign } from '@data/campaigns/campaign.model';
import type { UsersGroup } from '@data/users-groups/users-group.model';
import type { User } from '@data/users/user.model';

export type GuidSelection = { guids: readonly string[] };

export type AgentsFilter = {
  users: readonly User[];
  runningCampaigns: readonly Campaign[];
  workgroups: readonly UsersGroup[];
  selectedCampaigns: readonly string[];
  selectedEmployees: GuidSelection;
  selectedWorkgroups: GuidSelection;
};

/**
 * Returns the calls of the selected campaigns. Includes calls without a campaign id, because they
 * may belong to one of these campaigns.
 */
export function filterCampaignCalls(
  calls: readonly InteractionDataEvent[],
  selectedCampaigns: readonly string[],
): readonly InteractionDataEvent[] {
  if (!selectedCampaigns.length) return calls;
  return calls.filter(({ interaction }) => {
    const campaignId = interaction?.campaignId;
    return !campaignId || selectedCampaigns.includes(campaignId);
  });
}

/** Returns the users who match all filters. Ignores selected entries that no longer exist. */
export function getFilteredUserGuids(filter: AgentsFilter): string[] {
  const { selectedEmployees, selectedCampaigns, selectedWorkgroups } = filter;
  const existingGuids = new Set(filter.users.map(({ userGuid }) => userGuid));
  const selectedGuids = selectedEmployees.guids.filter((guid) => existingGuids.has(guid));
  // Without a selected employee who still exists, the search starts from all users, in their
  // original order.
  let matchingGuids = selectedGuids.length > 0 ? selectedGuids : [...existingGuids];

  const campaigns = filter.runningCampaigns.filter(({ id }) => selectedCampaigns.includes(id));
  // Tests the campaigns that were found, not the ids that were selected. A stopped campaign
  // therefore has no effect, while a running one without agents matches nobody. The workgroups
  // below follow the same rule.
  if (campaigns.length > 0) {
    const campaignAgents = new Set(campaigns.flatMap(({ agents }) => agents));
    matchingGuids = matchingGuids.filter((guid) => campaignAgents.has(guid));
  }

  const groups = filter.workgroups.filter(({ guid }) => selectedWorkgroups.guids.includes(guid));
  if (groups.length > 0) {
    const members = groups.flatMap((group) => group.members);
    const memberGuids = new Set(members.map(({ userGuid }) => userGuid));
    matchingGuids = matchingGuids.filter((guid) => memberGuids.has(guid));
  }
  return matchingGuids;
}
