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

/** Reports sort campaigns by state in this order. */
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
  // Contains the same assignments as the two fields above.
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
/** Stored in the API's format, because the editor sends back every field that it received. */
export type Campaign = RecordOf<typeof campaign>;

/** The request that updates a campaign. The service ignores four fields that the page adds. */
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

/**
 * Whether the disposition can be configured in campaigns with this mode. In preview campaigns,
 * answering machines need no configuration, because agents recognise them.
 */
export const isOfferedIn = (
  mode: CampaignMode,
  { id, isConfigurable }: SystemDisposition,
): boolean =>
  isConfigurable &&
  mode !== 'Automatic' &&
  (id !== dispositions.answeringMachine.id || mode !== 'Preview');

export type AgentDisposition = { guid: string; name: string };

/** A list of people to call, or of numbers that must never be called. */
export type RecordList = {
  id: string;
  name: string;
  createdAt: Date;
  createdBy: string;
  rows: ListRow[];
  /** Deleted lists are kept, because running campaigns continue to use them. */
  isDeleted?: boolean;
};

export type ListRow = {
  firstName: string;
  middleName: string;
  lastName: string;
  notes: string[];
  phones: string[];
  /** Identifies the import that added the row, so that the import can be undone. */
  importTag: string;
};

export type Dialer = {
  campaigns: Map<string, Campaign>;
  archived: Map<string, ArchivedCampaign>;
  agentDispositions: AgentDisposition[];
  recordLists: Map<string, RecordList>;
  /** Contains the company's do-not-call list, if there is one. The key is the list's id. */
  doNotCallLists: Map<string, RecordList>;
  /** The numbers that agents excluded from a campaign, by campaign id. */
  campaignDoNotCall: Map<string, string[]>;
  nationalCheck: { mode: 'Disabled' | 'Enabled' | 'Forced'; updatedAt: Date };
};
