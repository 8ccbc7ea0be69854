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
  type RecordOf,
  type Shaped,
  text,
} from '../http/shape.ts';
import { dispositions, type SystemDisposition } from './dispositions.ts';

export const campaignMode = oneOf('Preview', 'Progressive', 'Predictive', 'Automatic');
export type CampaignMode = Shaped<typeof campaignMode>;

/** In the order in which reports sort them. */
export const campaignStates = [
  'Draft',
  'Incomplete',
  'Preparing',
  'Scheduled',
  'Ready',
  'Running',
  'Paused',
  'Completed',
  'Expired',
  'Archived',
] as const;
const campaignState = oneOf(...campaignStates);
export type CampaignState = Shaped<typeof campaignState>;

const owner = record({ userGuid: text });
const businessDay = record({ isFullDay: flag, isEnabled: flag, start: text, end: text });
const generalSettings = record({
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
export type DispositionResult = Shaped<typeof dispositionResult>;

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
export type DialingSettings = Shaped<typeof dialingSettings>;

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
export type CampaignDialerSettings = Shaped<typeof dialerSettings>;

const localPresenceCoverage = record({
  coveredTotal: number,
  uncoveredTotal: number,
  coveredPercent: number,
  uncoveredPercent: number,
});
export type LocalPresenceCoverage = Shaped<typeof localPresenceCoverage>;

const campaign = {
  campaignId: text,
  uniqueName: text,
  campaignMode,
  state: campaignState,
  createdBy: owner,
  updatedBy: optional(owner),
  created: dateText,
  updated: dateText,
  generalSettings,
  dialerSettings: optional(dialerSettings),
  recordLists: listOf(text),
  localPresenceCoverage: optional(localPresenceCoverage),
  recordListNameOnRun: optional(text),
  sessionsCountOnRun: optional(number),
  backendErrors: optional(listOf(record({ code: text }))),
};
/** Campaigns are kept as the service's API writes them: their editor sends back every field that it got. */
export type Campaign = RecordOf<typeof campaign>;

/** An update brings the client's own names for some fields along, and leaves its time to the service. */
export const campaignBody = record({
  ...campaign,
  updated: optional(dateText),
  id: ignored,
  name: ignored,
  mode: ignored,
  agents: ignored,
});

export const newCampaign = record({ campaignMode, state: oneOf('Draft'), generalSettings });

export type ArchivedCampaign = {
  id: string;
  name: string;
  dialingMode: CampaignMode;
  whenArchived: string;
};

/** In preview calls agents recognise answering machines themselves. Agentless campaigns have no dispositions to set. */
export const isOfferedIn = (
  mode: CampaignMode,
  { id, isConfigurable }: SystemDisposition,
): boolean =>
  isConfigurable &&
  mode !== 'Automatic' &&
  (id !== dispositions.answeringMachine.id || mode !== 'Preview');

export type AgentDisposition = { guid: string; name: string };

/** A list of people to call, or of numbers never to call. */
export type RecordList = {
  id: string;
  name: string;
  createdAt: Date;
  createdBy: string;
  rows: ListRow[];
  /** Campaigns that were running at the time go on with it. */
  isDeleted?: boolean;
};

export type ListRow = {
  firstName: string;
  middleName: string;
  lastName: string;
  notes: string[];
  phones: string[];
  /** The import that the row came with. */
  importTag: string;
};

export type Dialer = {
  campaigns: Map<string, Campaign>;
  archived: Map<string, ArchivedCampaign>;
  agentDispositions: AgentDisposition[];
  recordLists: Map<string, RecordList>;
  /** A company has one at most. */
  doNotCallLists: Map<string, RecordList>;
  /** Numbers that agents added to a campaign's own do-not-call items, by campaign id. */
  campaignDoNotCall: Map<string, string[]>;
  nationalCheck: { mode: 'Disabled' | 'Enabled' | 'Forced'; updatedAt: Date };
};
