import { Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';
import { randomGuid } from '@core/utils/guid-utils.model';
import type { Campaign } from '@data/campaigns/campaign.model';
import type { CampaignDelta } from './campaign-delta.model';
import { type CampaignEditorStep, campaignEditorSteps } from './campaign-editor-steps.model';

export type CampaignEditorState = {
  /** Null until the campaign and everything else that the editor needs have been loaded. */
  editedCampaignId: string | null;
  /**
   * The campaign as it was when the user opened the editor. Null until it has been loaded, and if
   * it doesn't exist.
   */
  campaignBeforeEdit: Campaign | null;
  delta: CampaignDelta;
  stepper: { steps: readonly CampaignEditorStep[]; activeStep: number };
  /** Whether the user has deselected a record list or changed its records. */
  isRecordListEdited: boolean;
  /** The step of a record list upload that prevents saving, or null if no upload prevents it. */
  listUpload: 'matching' | 'importing' | null;
};

/** Holds the unsaved changes of one campaign editor. */
@Service({ autoProvided: false })
export class CampaignEditorStore extends BaseStore<CampaignEditorState> {
  constructor() {
    super(
      {
        loading: true,
        editedCampaignId: null,
        campaignBeforeEdit: null,
        delta: {},
        stepper: { steps: campaignEditorSteps, activeStep: 0 },
        isRecordListEdited: false,
        listUpload: null,
      },
      { name: `campaign-editor__${randomGuid()}` },
    );
  }
}
