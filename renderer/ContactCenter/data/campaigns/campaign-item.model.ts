/*
 * Reduces the three kinds of campaign items to one flat description for display. The checks run
 * from the item with the least data to the one with the most, since each kind lacks fields that
 * the next step reads.
 */
import type { IsoText } from '@core/utils/iso-text.model';
import { campaignModeLabel, isArchivedCampaign } from './campaign-rules.model';
import type { ArchivedCampaign, Campaign, CampaignState } from './campaign.model';

/**
 * A campaign that the backend no longer has. Its name is still known, for example from a report.
 */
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

/**
 * Tests for the presence of the field, not its value.
 */
const isKnownOnlyByName = (item: CampaignItem): item is RestoredCampaign => 'isRestored' in item;

export function describeCampaignItem(item: CampaignItem): CampaignItemDescription {
  // Must come first: a restored campaign has no mode, and `campaignModeLabel` throws for an
  // unknown one.
  if (isKnownOnlyByName(item)) {
    return { ...deletedState, name: item.name, mode: 'Unknown', shortMode: 'Unknown' };
  }
  const texts = {
    name: item.name ?? '',
    mode: campaignModeLabel(item.mode),
    shortMode: campaignModeLabel(item.mode, { short: true }),
  };
  // `whenArchived` outweighs the state, so a campaign that still says "Running" is described as
  // "Archived".
  if (isArchivedCampaign(item)) return { ...deletedState, ...texts, date: item.whenArchived };
  return { ...texts, isDeleted: false, state: item.state, event: 'Created', date: item.created };
}

const deletedState = { isDeleted: true, state: 'Archived', event: 'Deleted' } as const;
