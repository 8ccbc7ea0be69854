import {
  dateText,
  flag,
  ignored,
  listOf,
  number,
  oneOf,
  optional,
  phone,
  record,
  text,
} from '../http/shape.ts';

export const campaignMode = oneOf('Preview', 'Progressive', 'Predictive', 'Automatic');
const campaignState = oneOf(
  'Draft',
  'Incomplete',
  'Scheduled',
  'Ready',
  'Running',
  'Paused',
  'Completed',
  'Expired',
  'Preparing',
  'Archived',
);
const owner = record({ userGuid: text });

const businessDay = record({ isFullDay: flag, isEnabled: flag, start: text, end: text });
export const generalSettings = record({
  description: optional(text),
  businessNumbers: optional(listOf(record({ number: phone }))),
  agents: optional(listOf(owner)),
  localPresence: optional(flag),
  start: optional(dateText),
  end: optional(dateText),
  businessHours: optional(record({ timezone: text, weekSchedule: listOf(businessDay) })),
});

const dispositionResult = record({
  resultCode: oneOf('Final', 'Retry', 'RetryCustom'),
  customRetryConfig: optional(
    record({ retryPeriodSec: number, maxAttemptsPerRecord: optional(number) }),
  ),
});
const dialingSettings = record({
  previewTimeSecs: optional(number),
  ringingAgentTimeSecs: optional(number),
  wrapUpTimeSecs: optional(number),
  maxRingTimeSecs: optional(number),
  defaultRetryPeriodSecs: optional(number),
  maxAttemptsPerRecord: optional(number),
  autoAnswerTimeSecs: optional(number),
  abandonRate: optional(number),
  fixedDialingRate: optional(number),
});
const dialerSettings = record({
  answeringMachineDetection: optional(flag),
  previewDialingSettings: optional(dialingSettings),
  progressiveDialingSettings: optional(dialingSettings),
  predictiveDialingSettings: optional(dialingSettings),
  agentDispositionAssignments: optional(
    listOf(record({ dispositionGuid: text, dispositionResult })),
  ),
  systemDispositionAssignments: optional(
    listOf(record({ dispositionId: number, dispositionResult })),
  ),
  // The editor's own map comes along beside the lists made from it.
  dispositionAssignments: ignored,
});

/** An update brings the whole record back, the client's own names for some fields included. */
export const campaignBody = record({
  campaignId: text,
  uniqueName: text,
  campaignMode,
  state: campaignState,
  createdBy: owner,
  created: dateText,
  generalSettings,
  dialerSettings: optional(dialerSettings),
  recordLists: listOf(text),
  localPresenceCoverage: optional(
    record({
      coveredTotal: number,
      uncoveredTotal: number,
      coveredPercent: number,
      uncoveredPercent: number,
    }),
  ),
  recordListNameOnRun: optional(text),
  sessionsCountOnRun: optional(number),
  backendErrors: ignored,
  updated: ignored,
  updatedBy: ignored,
  id: ignored,
  name: ignored,
  mode: ignored,
  agents: ignored,
});

export const newCampaign = record({
  campaignMode,
  state: oneOf('Draft'),
  generalSettings,
});
