import {
  type Disposition,
  isSystemDispositionId,
  systemDispositionOrder,
} from '../dispositions/disposition.model';
import type {
  ArchivedCampaign,
  BusinessDay,
  Campaign,
  CampaignMode,
  CampaignState,
  DialerSettings,
} from './campaign.model';

/** All states except those of draft, completed and deleted campaigns. */
export const activeCampaignStates: readonly CampaignState[] = [
  'Incomplete',
  'Scheduled',
  'Ready',
  'Running',
  'Paused',
  'Expired',
  'Preparing',
];

/** The campaign modes, in the order of the campaign editor. */
export const campaignModeOptions: readonly {
  mode: CampaignMode;
  enabled: boolean;
  name: string;
  description: string;
}[] = [
  {
    mode: 'Preview',
    enabled: true,
    name: 'Preview',
    description: 'For small teams, manual review',
  },
  {
    mode: 'Progressive',
    enabled: true,
    name: 'Progressive',
    description: 'For small to medium teams, steady flow',
  },
  {
    mode: 'Predictive',
    enabled: true,
    name: 'Predictive',
    description: 'For large teams, max. efficiency, min. idle time',
  },
  {
    mode: 'Automatic',
    enabled: false,
    name: 'Agentless',
    description: 'No agents, great for automation',
  },
];

export const defaultBusinessDay: BusinessDay = {
  isFullDay: false,
  isEnabled: false,
  start: '08:00:00',
  end: '21:00:00',
};

/** Starts with Sunday. By default, the business is open from Monday to Friday. */
export const defaultWeekSchedule: readonly BusinessDay[] = Array.from({ length: 7 }, (_, day) => ({
  ...defaultBusinessDay,
  isEnabled: day > 0 && day < 6,
}));

export class CampaignNotFoundError extends Error {
  constructor(id: string) {
    super(`Campaign not found: ${id}`);
  }
}

export function isCampaignInProgress(state: CampaignState): boolean {
  return state === 'Running' || state === 'Paused';
}

export function isArchivedCampaign(
  campaign: Campaign | ArchivedCampaign,
): campaign is ArchivedCampaign {
  return 'whenArchived' in campaign && !!campaign.whenArchived;
}

export function isCampaignNameValid({ name }: Campaign): boolean {
  return name.trim() !== '';
}

export function campaignModeLabel(mode: CampaignMode, { short = false } = {}): string {
  const option = campaignModeOptions.find((candidate) => candidate.mode === mode);
  if (!option) throw new Error(`unknown campaign mode: ${mode}`);
  return short ? option.name : `${option.name} dialing`;
}

export function getMaxAttemptsPerRecord(campaign: Campaign): number | undefined {
  return findDialingSettings(campaign)?.maxAttemptsPerRecord;
}

export function getDefaultRetryPeriodSecs(campaign: Campaign): number | undefined {
  return findDialingSettings(campaign)?.defaultRetryPeriodSecs;
}

export function getWrapUpTimeSecs({ mode, dialerSettings }: Campaign): number {
  const block = settingsByMode[mode];
  if (!block) throw new Error(`getWrapUpTimeSecs: ${mode} not implemented`);
  return dialerSettings[block]?.wrapUpTimeSecs ?? 0;
}

/** Counts the campaign's retry rules. */
export function countDispositionAssignments(
  { dialerSettings }: Campaign,
  { onlyAgentDispositions = false } = {},
): number {
  const ids = Object.keys(dialerSettings.dispositionAssignments ?? {});
  return onlyAgentDispositions ? ids.filter((id) => !isSystemDispositionId(id)).length : ids.length;
}

/** Splits a client's notes, which the backend sends as one string with semicolons between them. */
export function splitCampaignNotes(text: string): string[] {
  return text.split(';').filter((note) => note.trim() !== '');
}

/** Maps each mode to the field of `DialerSettings` that contains its settings. */
export const settingsByMode = {
  Preview: 'previewDialingSettings',
  Progressive: 'progressiveDialingSettings',
  Predictive: 'predictiveDialingSettings',
  Automatic: null,
} as const satisfies Record<CampaignMode, keyof DialerSettings | null>;

function findDialingSettings({ mode, dialerSettings }: Campaign) {
  const block = settingsByMode[mode];
  if (!block) console.warn('[Campaign.findDialingSettings]: no dialing settings for mode', mode);
  return block && dialerSettings[block];
}

export function listPreparingIds(campaigns: readonly Campaign[]): string[] {
  return campaigns.filter(({ state }) => state === 'Preparing').map(({ id }) => id);
}

/** Returns the ids of the dispositions that have a retry rule in at least one of the campaigns. */
export function listActiveDispositionIds(campaigns: readonly Campaign[]): string[] {
  const assignments = campaigns.map(({ dialerSettings }) => dialerSettings.dispositionAssignments);
  return [...new Set(assignments.flatMap((entries) => Object.keys(entries ?? {})))];
}

/** Puts the system dispositions last, in the order of `systemDispositionOrder`. */
export function sortDispositions(dispositions: readonly Disposition[]): readonly Disposition[] {
  const places = new Map<string, number>(systemDispositionOrder.map((id, place) => [id, place]));
  const placeOf = ({ id }: Disposition) => places.get(id) ?? -1;
  return dispositions.toSorted((a, b) => placeOf(a) - placeOf(b));
}
