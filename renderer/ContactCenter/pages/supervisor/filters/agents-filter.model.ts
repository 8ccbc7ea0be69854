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

/** Also returns calls without a campaign id, because they may belong to one of the selected campaigns. */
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
  const campaignAgents = collectGuids(
    filter.runningCampaigns.filter(({ id }) => filter.selectedCampaigns.includes(id)),
    ({ agents }) => agents,
  );
  const groupMembers = collectGuids(
    filter.workgroups.filter(({ guid }) => filter.selectedWorkgroups.guids.includes(guid)),
    ({ members }) => members.map(({ userGuid }) => userGuid),
  );
  const existingGuids = new Set(filter.users.map(({ userGuid }) => userGuid));
  const selectedGuids = filter.selectedEmployees.guids.filter((guid) => existingGuids.has(guid));
  const candidates = selectedGuids.length ? selectedGuids : [...existingGuids];
  return candidates.filter(
    (guid) => campaignAgents?.has(guid) !== false && groupMembers?.has(guid) !== false,
  );
}

/** Returns null if nothing is selected, but an empty set if the selected group has no members. */
function collectGuids<Item>(
  items: readonly Item[],
  listGuids: (item: Item) => readonly string[],
): Set<string> | null {
  return items.length ? new Set(items.flatMap(listGuids)) : null;
}
