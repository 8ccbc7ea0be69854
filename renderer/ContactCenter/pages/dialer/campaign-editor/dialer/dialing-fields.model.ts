/*
 * Defines the editable dialing fields with their limits and defaults, groups them by campaign
 * mode, and holds the rules for filling and locking them. Both functions work from the same field
 * objects: `completeDialerSettings` reads the groups of a mode to find missing values, while
 * `findLockReason` judges one field against the mode, the progress of the campaign and its current
 * settings. Nothing here keeps state or changes its input, so a new field in a group gets its
 * default and its start lock from its own definition.
 */
import { settingsByMode } from '@data/campaigns/campaign-rules.model';
import type {
  Campaign,
  CampaignMode,
  DialerSettings,
  PredictiveDialingSettings,
  PreviewDialingSettings,
} from '@data/campaigns/campaign.model';
import type { PeriodUnitLimits } from '@ui-kit/date-time/period/period-unit-input.model';

/**
 * The intersection lets code look up a field's key without first narrowing the mode. A key that
 * the current mode doesn't use is then simply undefined.
 */
export type DialingSettings = PreviewDialingSettings & PredictiveDialingSettings;

/**
 * `kind` decides which limits a field carries: a period has limits per unit, a number has a plain
 * range.
 */
export type DialingField = {
  key: keyof DialingSettings;
  label: string;
  hint: string;
  /** In seconds if `kind` is "period". */
  defaultValue: number;
  /** Whether the value can no longer be changed once the campaign has started. */
  isFixedOnStart: boolean;
} & (
  | { kind: 'period'; maxUnit: 'seconds' | 'days'; limits: PeriodUnitLimits }
  | { kind: 'number'; min: number; max: number; unit?: string }
);

export type FieldGroup = { title: string; fields: readonly DialingField[] };

const MAX_ATTEMPTS_MIN = 1;
const MAX_ATTEMPTS_MAX = 20;
const ABANDON_RATE_MIN = 1;
const ABANDON_RATE_MAX = 100;
// The next four constants are in seconds.
const MIN_RINGING_AGENT_TIME = 15;
const MAX_RINGING_AGENT_TIME = 120;
const MIN_AUTO_ANSWER_TIME = 1;
export const DEFAULT_AUTO_ANSWER_TIME = 2;

/** The shortest period is 15 seconds, so that the dialer doesn't call people back right away. */
export const retryPeriodLimits = {
  seconds: { min: 15, max: 59 },
  days: { min: 1, max: 30 },
} satisfies PeriodUnitLimits;

/**
 * Builds a period field that can only be entered in seconds. Without `max` the field has no upper
 * limit, and without `isFixedOnStart` it stays editable after the start.
 */
const secondsField = (
  key: DialingField['key'],
  label: string,
  hint: string,
  {
    min,
    max,
    defaultValue,
    isFixedOnStart = false,
  }: { min: number; max?: number; defaultValue: number; isFixedOnStart?: boolean },
): DialingField => ({
  kind: 'period',
  key,
  label,
  hint,
  defaultValue,
  isFixedOnStart,
  maxUnit: 'seconds',
  limits: { seconds: { min, max } },
});

const previewTime = secondsField(
  'previewTimeSecs',
  'Preview time',
  'Time limit between 5 and 120 seconds when an agent can view the preliminary information about a campaign record before making a call.',
  { min: 5, max: 120, defaultValue: 20 },
);
/**
 * Exported on its own because it is in none of the `fieldGroups`. This also keeps
 * `completeDialerSettings` from filling it in, which would switch auto answer on, since a stored
 * time is what marks it as on.
 */
export const autoAnswerTime = secondsField(
  'autoAnswerTimeSecs',
  'Timeout',
  `Set a time of ${MIN_AUTO_ANSWER_TIME} second or more for automatic call answering. The Ringing agent time will be disregarded once enabled.`,
  { min: MIN_AUTO_ANSWER_TIME, defaultValue: DEFAULT_AUTO_ANSWER_TIME },
);
const ringingAgentTime = secondsField(
  'ringingAgentTimeSecs',
  'Ringing agent time',
  `Time limit between ${MIN_RINGING_AGENT_TIME} and ${MAX_RINGING_AGENT_TIME} seconds when the campaign dials an agent to attend a call with a contact already on the line`,
  { min: MIN_RINGING_AGENT_TIME, max: MAX_RINGING_AGENT_TIME, defaultValue: 30 },
);
const wrapUpTime = secondsField(
  'wrapUpTimeSecs',
  'Wrap-up time',
  'Time between 5 and 300 seconds when an agent does call wrap-up (e.g., select agent disposition, leave notes, etc.). During this time, the agent is considered busy and will not receive any incoming calls.',
  { min: 5, max: 300, defaultValue: 30, isFixedOnStart: true },
);
const maxRingTime = secondsField(
  'maxRingTimeSecs',
  'Max ring time',
  'Max time between 15 and 60 seconds that the system will wait for a call to ring before it moves on to the next record.',
  { min: 15, max: 60, defaultValue: 25, isFixedOnStart: true },
);
/**
 * The default of 1800 seconds is 30 minutes. This field is written out because `secondsField`
 * would restrict it to seconds.
 */
const defaultRetryPeriod: DialingField = {
  kind: 'period',
  key: 'defaultRetryPeriodSecs',
  label: 'Default retry period',
  hint: 'Minimum time before trying to call a record again. Can be set at these limits: 15-59 seconds, 1-59 minutes, 1-23 hours, or 1-30 days.',
  defaultValue: 1800,
  isFixedOnStart: true,
  maxUnit: 'days',
  limits: retryPeriodLimits,
};
const maxAttempts: DialingField = {
  kind: 'number',
  key: 'maxAttemptsPerRecord',
  label: 'Max att-s per record',
  hint: `A number between ${MAX_ATTEMPTS_MIN} and ${MAX_ATTEMPTS_MAX} for the max number of times the dialer will try to call each record in this campaign.`,
  defaultValue: 3,
  isFixedOnStart: true,
  min: MAX_ATTEMPTS_MIN,
  max: MAX_ATTEMPTS_MAX,
};
const abandonRate: DialingField = {
  kind: 'number',
  key: 'abandonRate',
  label: 'Abandon rate',
  hint: 'The maximum percentage of abandoned calls allowed for the campaign. If the actual rate is higher than predefined, the dialer will slow down',
  defaultValue: 3,
  isFixedOnStart: true,
  min: ABANDON_RATE_MIN,
  max: ABANDON_RATE_MAX,
  unit: '%',
};

const attempts: FieldGroup = {
  title: 'Dialing attempts',
  fields: [defaultRetryPeriod, maxAttempts],
};
/**
 * Both modes share this object, so a change to its fields affects both.
 */
const progressiveAndPredictiveTiming: FieldGroup = {
  title: 'Timing settings',
  fields: [ringingAgentTime, wrapUpTime, maxRingTime],
};

/**
 * The fields for each dialing mode. "Auto answer" and "Calls per agent" are missing here, because
 * they need custom controls.
 */
export const fieldGroups: Record<CampaignMode, readonly FieldGroup[]> = {
  Preview: [{ title: 'Timing settings', fields: [previewTime, wrapUpTime, maxRingTime] }, attempts],
  Progressive: [progressiveAndPredictiveTiming, attempts],
  Predictive: [
    progressiveAndPredictiveTiming,
    attempts,
    { title: 'Performance metrics', fields: [abandonRate] },
  ],
  Automatic: [],
};

/**
 * In both modes, the dialer places the calls itself and connects an agent only after someone has
 * answered.
 */
export const isProgressiveOrPredictive = (mode: CampaignMode): boolean =>
  mode === 'Progressive' || mode === 'Predictive';

/**
 * Adds default values for the settings that the dialing mode needs but the campaign lacks. Returns
 * the original object if nothing is missing.
 */
export function completeDialerSettings({
  mode,
  state,
  dialerSettings,
}: Pick<Campaign, 'mode' | 'state' | 'dialerSettings'>): DialerSettings {
  // A mode without a settings key has nothing to complete, so its settings are returned untouched.
  const settingsKey = settingsByMode[mode];
  if (!settingsKey) return dialerSettings;
  const settings: DialingSettings = dialerSettings[settingsKey] ?? {};
  // Null and undefined both count as missing, whereas a stored 0 is a number and is kept. Values
  // outside a field's limits are not corrected here.
  const missingFields = fieldGroups[mode]
    .flatMap(({ fields }) => fields)
    .filter(({ key }) => typeof settings[key] !== 'number');
  // Only drafts get this default, so opening a campaign in another state doesn't turn detection
  // on. The loose comparison with null keeps an explicit false.
  const isDetectionMissing =
    isProgressiveOrPredictive(mode) &&
    state === 'Draft' &&
    dialerSettings.answeringMachineDetection == null;
  if (missingFields.length === 0 && !isDetectionMissing) return dialerSettings;
  // Pairs each missing key with its default. A progressive campaign that stores only a wrap-up
  // time of 10 gets 30 for the ringing agent time, 25 for the max ring time, 1800 for the retry
  // period and 3 for the attempts.
  const defaults = missingFields.map(({ key, defaultValue }) => [key, defaultValue]);
  // The defaults are spread last so that they replace keys that are present but undefined. They
  // can't overwrite a stored number, because they hold only missing keys. Settings stored for
  // another mode are carried over as they are.
  return {
    ...dialerSettings,
    ...(isDetectionMissing && { answeringMachineDetection: true }),
    [settingsKey]: { ...settings, ...Object.fromEntries(defaults) },
  };
}

export const startedText = 'This option is unavailable for the already launched campaigns';

/** Returns the reason why the field can't be changed, or null if it can be. */
export function findLockReason(
  { key, isFixedOnStart }: DialingField,
  {
    mode,
    isInProgress,
    settings,
  }: { mode: CampaignMode; isInProgress: boolean; settings: DialingSettings },
): string | null {
  // In the other modes no field is ever locked, not even one with `isFixedOnStart` in a started
  // campaign.
  if (!isProgressiveOrPredictive(mode)) return null;
  // The start is checked before the other rules, so its reason wins if several apply. A started
  // predictive campaign with a fixed rate of 5 gives this text for its abandon rate.
  if (isFixedOnStart && isInProgress) return startedText;
  // Auto answer has no flag of its own: any stored time, even 0, means that it is on.
  const isAutoAnswerOn = settings.autoAnswerTimeSecs != null;
  if (key === 'ringingAgentTimeSecs' && isAutoAnswerOn) {
    return 'This option is unavailable when Auto answer is enabled';
  }
  // The timeout isn't fixed on start, so while auto answer is on it can be changed even in a
  // running campaign.
  if (key === 'autoAnswerTimeSecs' && !isAutoAnswerOn) {
    return 'This option is unavailable when Auto answer is disabled';
  }
  if (key === 'abandonRate' && settings.fixedDialingRate != null) {
    return 'This option is only available when Calls per agent is set to Auto';
  }
  return null;
}
