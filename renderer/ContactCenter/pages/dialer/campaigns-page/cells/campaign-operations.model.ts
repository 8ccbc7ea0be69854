import type { CampaignOperationType, CampaignState } from '@data/campaigns/campaign.model';

export type CampaignAction = {
  icon: 'play' | 'resume' | 'pause';
  tooltip: string;
  /** Absent while nothing can be done. */
  operation?: CampaignOperationType;
};

/** Returns what the button of a campaign in that state does; without an action there is no button. */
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

/** A campaign that has been started since the user saw it is not deleted. */
export const isDeletable = (state: CampaignState, seen: CampaignState): boolean =>
  state !== 'Running' && (state !== 'Preparing' || seen === 'Preparing');
