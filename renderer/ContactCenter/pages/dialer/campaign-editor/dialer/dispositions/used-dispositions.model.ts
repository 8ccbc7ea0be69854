import type { Campaign } from '@data/campaigns/campaign.model';

/** Returns the ids of dispositions that other campaigns use. Ignores completed campaigns. */
export function listUsedDispositionIds(
  campaigns: readonly Campaign[],
  editedId: string,
): ReadonlySet<string> {
  const ids = new Set<string>();
  for (const { id, state, dialerSettings } of campaigns) {
    if (id === editedId || state === 'Completed') continue;
    for (const used of Object.keys(dialerSettings.dispositionAssignments ?? {})) ids.add(used);
  }
  return ids;
}
