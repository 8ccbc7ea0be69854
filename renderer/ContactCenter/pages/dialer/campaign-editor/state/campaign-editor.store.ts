import { Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';
import { randomGuid } from '@core/utils/guid-utils.model';
import type { Campaign } from '@data/campaigns/campaign.model';
import type { CampaignDelta } from './campaign-delta.model';
import { type CampaignEditorStep, campaignEditorSteps } from './campaign-editor-steps.model';

export type CampaignEditorState = {
  /** Null until the campaign, and all that its editor needs, have been loaded. */
  editedCampaignId: string | null;
  /** The campaign as it was found at the start of the visit. Null if it doesn't exist. */
  opened: Campaign | null;
  delta: CampaignDelta;
  stepper: { steps: readonly CampaignEditorStep[]; activeStep: number };
  /** A record list was deselected, or its records were changed. */
  isRecordListEdited: boolean;
  /**
   * What happens to a file of people to call: its columns are being matched, or an import makes the
   * list that the campaign is to have. A save would be without it.
   */
  listUpload: 'matching' | 'importing' | null;
};

/** Holds what one visit to the editor has changed. The campaign itself changes with a save. */
@Service({ autoProvided: false })
export class CampaignEditorStore extends BaseStore<CampaignEditorState> {
  constructor() {
    super(
      {
        loading: true,
        editedCampaignId: null,
        opened: null,
        delta: {},
        stepper: { steps: campaignEditorSteps, activeStep: 0 },
        isRecordListEdited: false,
        listUpload: null,
      },
      { name: `campaign-editor__${randomGuid()}` },
    );
  }
}
