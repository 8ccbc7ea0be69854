import type { Campaign } from '@data/campaigns/campaign.model';
import type { CoverageView } from '../../local-presence/local-presence.model';

/** Returns the campaign's coverage score, or null if the score or the record list is missing. */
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
