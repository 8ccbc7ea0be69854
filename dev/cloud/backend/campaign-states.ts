/*
 * Works out a campaign's state from its settings and the current time, while states reached by
 * dialing are kept.
 */
import { type Campaign, type CampaignState } from '../scenario/campaigns.ts';

const isComplete = ({
  uniqueName,
  generalSettings,
  dialerSettings,
  recordLists,
}: Campaign): boolean =>
  uniqueName.trim() !== '' &&
  (generalSettings.agents ?? []).length > 0 &&
  (generalSettings.businessNumbers ?? []).length > 0 &&
  dialerSettings !== undefined &&
  recordLists.length > 0;

export const isUnderWay = ({ state }: Campaign): boolean =>
  state === 'Running' || state === 'Paused' || state === 'Preparing';

/** Returns the state that a campaign has after it was edited. */
export function stateOf(campaign: Campaign): CampaignState {
  const { start, end } = campaign.generalSettings;
  if (isUnderWay(campaign) || campaign.state === 'Completed') return campaign.state;
  // Completeness comes before the dates, so a campaign without agents is 'Incomplete' even when
  // its end has passed.
  if (!isComplete(campaign)) return 'Incomplete';
  if (end && new Date(end) < new Date()) return 'Expired';
  // A start that has passed gives 'Ready', just like no start.
  return start && new Date(start) > new Date() ? 'Scheduled' : 'Ready';
}
