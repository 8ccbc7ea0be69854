import type { Campaign } from '@data/campaigns/campaign.model';

/** The editor's steps. Each value is also the index of the step. */
export const CampaignEditorStepType = { general: 0, dialer: 1, agents: 2, lists: 3 } as const;
export type CampaignEditorStepType =
  (typeof CampaignEditorStepType)[keyof typeof CampaignEditorStepType];

export type CampaignEditorStep = {
  title: string;
  type: CampaignEditorStepType;
  /** Whether the step can't be opened while the campaign is running or paused. */
  disableOnRunningCampaign: (campaign: Campaign) => boolean;
  /** Whether the user has visited the step and left it. */
  touched: boolean;
  /** Returns a message about what is missing, or undefined if the step is complete. */
  checkError: (campaign: Campaign, chosen: ChosenCounts) => string | undefined;
};

/** How many of the campaign's phone numbers, agents and record lists still exist. */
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

/**
 * Returns the step's error or check mark. In a draft, steps show no errors, and a check mark only
 * after the user has left the step.
 */
export function getStepMarks(
  { checkError, touched }: CampaignEditorStep,
  campaign: Campaign,
  chosenCounts: ChosenCounts,
): StepMarks {
  const error = checkError(campaign, chosenCounts);
  if (campaign.state === 'Draft') return { error: undefined, completed: !error && touched };
  return { error, completed: !error };
}
