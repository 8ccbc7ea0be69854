/*
 * Chooses the note for one step from the campaign's settings and the counts of its chosen items.
 * Each step has its own case and gets at most one note, with null meaning that there is nothing to
 * warn about.
 */
import type { Campaign } from '@data/campaigns/campaign.model';
import { CampaignEditorStepType, type ChosenCounts } from '../state/campaign-editor-steps.model';

type ChosenCountsAndCoverage = ChosenCounts & {
  /** Whether the campaign's phone numbers leave some area codes of the record list uncovered. */
  isCoverageIncomplete: boolean;
};

/**
 * Both limits are exclusive: 4 calls per agent and 5 agents give no note, but 5 calls or 4 agents
 * do. The texts below repeat the numbers, so change them together.
 */
const MANY_CALLS_PER_AGENT = 4;
const FEW_AGENTS = 5;

/** Returns a warning, as HTML, if the step's settings are likely to cause problems. */
export function findStepNote(
  step: CampaignEditorStepType,
  { mode, generalSettings, dialerSettings }: Campaign,
  { numbers: numberCount, agents: agentCount, isCoverageIncomplete }: ChosenCountsAndCoverage,
): string | null {
  // Without a fixed rate, 0 keeps the dialer step below the limit, so it gets no note.
  const { fixedDialingRate = 0 } = dialerSettings.predictiveDialingSettings ?? {};
  switch (step) {
    case CampaignEditorStepType.general:
      // Advice about local presence is pointless before any number is chosen, so this check comes
      // first.
      if (numberCount === 0) return null;
      if (!generalSettings.localPresence) {
        return 'Enable <i>Local presence</i> for better connection rates';
      }
      return isCoverageIncomplete
        ? '<i>Local presence</i> may be less effective as some client area codes aren’t covered by your selected numbers. Consider adding more matching ones.'
        : null;
    case CampaignEditorStepType.dialer:
      return mode === 'Predictive' && fixedDialingRate > MANY_CALLS_PER_AGENT
        ? 'For campaigns where the <b>Calls per agent</b> exceed 4, it might lead to a higher Abandon rate'
        : null;
    case CampaignEditorStepType.agents:
      // Having no agents isn't "few agents": `getStepMarks` reports that case as an error.
      return mode === 'Predictive' && agentCount > 0 && agentCount < FEW_AGENTS
        ? 'For campaigns with fewer than 5 agents, Predictive dialing mode tends to call unstably'
        : null;
    case CampaignEditorStepType.lists:
      return null;
  }
}
