import type { CampaignOperationType, CampaignState } from '@data/campaigns/campaign.model';

export type CampaignAction = {
  icon: 'play' | 'resume' | 'pause';
  tooltip: string;
  /** What a click on the button does. Undefined if the button is disabled. */
  operation?: CampaignOperationType;
};

/** Returns what a campaign's button does in the given state, or null if there is no button. */
export function findCampaignAction(state: CampaignState): CampaignAction | null {
  switch (state) {
    case 'Draft':
    case 'Incomplete':
    case 'Scheduled':
    case 'Completed':
    case 'Expired':
      return null;
    case 'Ready':
      return { icon: 'play', tooltip: 'Run', operation: 'Run' };
    case 'Preparing':
      return {
        icon: 'play',
        tooltip: 'Campaign will automatically initiate after preparation',
      };
    case 'Paused':
      return { icon: 'resume', tooltip: 'Resume', operation: 'Run' };
    default:
      return { icon: 'pause', tooltip: 'Pause', operation: 'Pause' };
  }
}

export const isCampaignEditOffered = (state: CampaignState): boolean =>
  state !== 'Completed' && state !== 'Preparing';

/** Returns false if the campaign is running, or if a colleague has just started it. */
export const isDeletable = (currentState: CampaignState, seenState: CampaignState): boolean =>
  currentState !== 'Running' && (currentState !== 'Preparing' || seenState === 'Preparing');
