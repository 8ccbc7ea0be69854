import type { Campaign } from '@data/campaigns/campaign.model';

/** The value is also the position of the step. */
export const CampaignEditorStepType = { general: 0, dialer: 1, agents: 2, lists: 3 } as const;
export type CampaignEditorStepType =
  (typeof CampaignEditorStepType)[keyof typeof CampaignEditorStepType];

export type CampaignEditorStep = {
  title: string;
  type: CampaignEditorStepType;
  /** Whether the step can't be opened while the campaign is running or paused. */
  disableOnRunningCampaign: (campaign: Campaign) => boolean;
  /** Whether the user has left the step. */
  touched: boolean;
  /** Returns what is missing. */
  checkError: (campaign: Campaign, chosen: ChosenCounts) => string | undefined;
};

/** How many of the campaign's numbers, agents and record lists the company still has. */
export type ChosenCounts = { numbers: number; agents: number; lists: number };

export type StepMarks = { error: string | undefined; completed: boolean };

export const campaignEditorSteps: readonly CampaignEditorStep[] = [
  {
    title: 'General settings',
    type: CampaignEditorStepType.general,
    disableOnRunningCampaign: () => false,
    touched: false,
    checkError: (_, { numbers }) =>
      numbers > 0 ? undefined : 'Select at least one business number',
  },
  {
    title: 'Dialer settings',
    type: CampaignEditorStepType.dialer,
    disableOnRunningCampaign: ({ mode }) => mode === 'Preview' || mode === 'Automatic',
    touched: false,
    checkError: () => undefined,
  },
  {
    title: 'Agent list',
    type: CampaignEditorStepType.agents,
    disableOnRunningCampaign: () => false,
    touched: false,
    checkError: (_, { agents }) => (agents > 0 ? undefined : 'Select at least one agent'),
  },
  {
    title: 'Record list',
    type: CampaignEditorStepType.lists,
    disableOnRunningCampaign: () => true,
    touched: false,
    checkError: ({ recordListNameOnRun }, { lists }) =>
      lists > 0 || recordListNameOnRun ? undefined : 'Select or create a new record list',
  },
];

/** A draft shows no errors, and a step as complete only once it was left. */
export function markStep(
  { checkError, touched }: CampaignEditorStep,
  campaign: Campaign,
  chosen: ChosenCounts,
): StepMarks {
  const error = checkError(campaign, chosen);
  const isDraft = campaign.state === 'Draft';
  return { error: isDraft ? undefined : error, completed: !error && (touched || !isDraft) };
}
