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

/** Calls without a campaign id stay, since nobody knows where they belong. */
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

/** Selections of what no longer exists restrict nothing. */
export function getFilteredUserGuids(filter: AgentsFilter): string[] {
  const campaignAgents = collect(
    filter.runningCampaigns.filter(({ id }) => filter.selectedCampaigns.includes(id)),
    ({ agents }) => agents,
  );
  const groupMembers = collect(
    filter.workgroups.filter(({ guid }) => filter.selectedWorkgroups.guids.includes(guid)),
    ({ members }) => members.map(({ userGuid }) => userGuid),
  );
  const existing = new Set(filter.users.map(({ userGuid }) => userGuid));
  const selected = filter.selectedEmployees.guids.filter((guid) => existing.has(guid));
  const candidates = selected.length ? selected : [...existing];
  return candidates.filter(
    (guid) => campaignAgents?.has(guid) !== false && groupMembers?.has(guid) !== false,
  );
}

/** Returns null if nothing is selected, which differs from a selected group without members. */
function collect<Item>(
  items: readonly Item[],
  listGuids: (item: Item) => readonly string[],
): Set<string> | null {
  return items.length ? new Set(items.flatMap(listGuids)) : null;
}
