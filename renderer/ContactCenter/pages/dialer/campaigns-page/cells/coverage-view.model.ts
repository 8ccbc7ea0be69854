import type { Campaign } from '@data/campaigns/campaign.model';
import type { CoverageView } from '../../local-presence/local-presence.model';

/**
 * Returns the coverage that was saved with the campaign. Null if the campaign was saved without
 * coverage, or if it has no record list.
 */
export function toCoverageView(campaign: Campaign): CoverageView | null {
  const { id, name, localPresenceCoverage, recordLists, generalSettings } = campaign;
  const { businessNumbers, localPresence } = generalSettings;
  const [listId] = recordLists;
  if (!listId || !localPresenceCoverage || !businessNumbers) return null;
  return {
    ...localPresenceCoverage,
    total: localPresenceCoverage.coveredTotal + localPresenceCoverage.uncoveredTotal,
    campaignId: id,
    campaignName: name,
    businessNumbers,
    listId,
    loading: false,
    presenceEnabled: !!localPresence,
  };
}
