/** Campaigns are kept as the service's API writes them: their editor sends back every field that it got. */
export type Campaign = {
  campaignId: string;
  uniqueName: string;
  campaignMode: CampaignMode;
  state: CampaignState;
  createdBy: { userGuid: string };
  updatedBy?: { userGuid: string };
  created: string;
  updated: string;
  generalSettings: CampaignGeneralSettings;
  dialerSettings?: CampaignDialerSettings;
  recordLists: string[];
  localPresenceCoverage?: LocalPresenceCoverage;
  recordListNameOnRun?: string;
  sessionsCountOnRun?: number;
  backendErrors?: { code: string }[];
};

export type CampaignMode = 'Preview' | 'Progressive' | 'Predictive' | 'Automatic';
export type CampaignState =
  | 'Draft'
  | 'Incomplete'
  | 'Scheduled'
  | 'Ready'
  | 'Running'
  | 'Paused'
  | 'Completed'
  | 'Expired'
  | 'Preparing'
  | 'Archived';

export type CampaignGeneralSettings = {
  description?: string;
  businessNumbers?: { number: string }[];
  agents?: { userGuid: string }[];
  localPresence?: boolean;
  start?: string;
  end?: string;
  businessHours?: { timezone: string; weekSchedule: BusinessDay[] };
};

export type BusinessDay = { isFullDay: boolean; isEnabled: boolean; start: string; end: string };

export type CampaignDialerSettings = {
  answeringMachineDetection?: boolean;
  previewDialingSettings?: DialingSettings;
  progressiveDialingSettings?: DialingSettings;
  predictiveDialingSettings?: DialingSettings;
  agentDispositionAssignments?: { dispositionGuid: string; dispositionResult: DispositionResult }[];
  systemDispositionAssignments?: { dispositionId: number; dispositionResult: DispositionResult }[];
};

export type DialingSettings = {
  previewTimeSecs?: number;
  ringingAgentTimeSecs?: number;
  wrapUpTimeSecs?: number;
  maxRingTimeSecs?: number;
  defaultRetryPeriodSecs?: number;
  maxAttemptsPerRecord?: number;
  autoAnswerTimeSecs?: number;
  abandonRate?: number;
  fixedDialingRate?: number;
};

export type DispositionResult = {
  resultCode: 'Final' | 'Retry' | 'RetryCustom';
  customRetryConfig?: { retryPeriodSec: number; maxAttemptsPerRecord?: number };
};

export type LocalPresenceCoverage = {
  coveredTotal: number;
  uncoveredTotal: number;
  coveredPercent: number;
  uncoveredPercent: number;
};

export type ArchivedCampaign = {
  id: string;
  name: string;
  dialingMode: CampaignMode;
  whenArchived: string;
};

export type SystemDisposition = { id: number; name: string; isConfigurable: boolean };
export type AgentDisposition = { guid: string; name: string };

/** A list of people to call, or of numbers never to call. */
export type RecordList = {
  id: string;
  name: string;
  createdAt: Date;
  createdBy: string;
  rows: ListRow[];
};

export type ListRow = {
  firstName: string;
  middleName: string;
  lastName: string;
  notes: string[];
  phones: string[];
  /** Names the import that brought the row. */
  importTag: string;
};

export type Dialer = {
  campaigns: Map<string, Campaign>;
  archived: Map<string, ArchivedCampaign>;
  systemDispositions: SystemDisposition[];
  agentDispositions: AgentDisposition[];
  recordLists: Map<string, RecordList>;
  /** At most one per company. */
  doNotCallLists: Map<string, RecordList>;
  /** Numbers that agents added to a campaign's own do-not-call items, by campaign id. */
  campaignDoNotCall: Map<string, string[]>;
  nationalCheck: { mode: 'Disabled' | 'Enabled' | 'Forced'; updatedAt: Date };
};
