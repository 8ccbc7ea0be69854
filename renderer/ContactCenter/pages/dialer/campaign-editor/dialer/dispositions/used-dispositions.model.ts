import type { Campaign } from '@data/campaigns/campaign.model';

/** Returns the ids of dispositions that other campaigns use. Ignores completed campaigns. */
export function listUsedDispositionIds(
  campaigns: readonly Campaign[],
  editedCampaignId: string,
): ReadonlySet<string> {
  const dispositionIds = new Set<string>();
  for (const { id, state, dialerSettings } of campaigns) {
    if (id === editedCampaignId || state === 'Completed') continue;
    const { dispositionAssignments = {} } = dialerSettings;
    for (const dispositionId of Object.keys(dispositionAssignments)) {
      dispositionIds.add(dispositionId);
    }
  }
  return dispositionIds;
}
