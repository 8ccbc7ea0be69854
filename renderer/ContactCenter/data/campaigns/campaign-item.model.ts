import type { IsoText } from '@core/utils/iso-text.model';
import { campaignModeLabel, isArchivedCampaign } from './campaign-rules.model';
import type { ArchivedCampaign, Campaign, CampaignState } from './campaign.model';

/** A campaign that the backend no longer has. Its name is still known, for example from a report. */
export type RestoredCampaign = { id: string; name: string; isRestored: true };
export type CampaignItem = Campaign | ArchivedCampaign | RestoredCampaign;

export type CampaignItemDescription = {
  name: string;
  isDeleted: boolean;
  state: CampaignState;
  mode: string;
  shortMode: string;
  event: 'Created' | 'Deleted';
  /** Unknown for a `RestoredCampaign`. */
  date?: IsoText;
};

export function describeCampaignItem(item: CampaignItem): CampaignItemDescription {
  if ('isRestored' in item) {
    const mode = 'Unknown';
    return { ...deleted, name: item.name, mode, shortMode: mode };
  }
  const texts = {
    name: item.name ?? '',
    mode: campaignModeLabel(item.mode),
    shortMode: campaignModeLabel(item.mode, { short: true }),
  };
  return isArchivedCampaign(item)
    ? { ...deleted, ...texts, date: item.whenArchived }
    : { ...texts, isDeleted: false, state: item.state, event: 'Created', date: item.created };
}

const deleted = { isDeleted: true, state: 'Archived', event: 'Deleted' } as const;
