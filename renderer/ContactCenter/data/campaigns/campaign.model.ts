import type { IsoText } from '@core/utils/iso-text.model';
import type {
  DispositionAssignment,
  DispositionAssignments,
} from '../dispositions/disposition.model';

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

/** How a campaign calls the clients on its record list. "Automatic" is shown as "Agentless". */
export const campaignModes = ['Preview', 'Progressive', 'Predictive', 'Automatic'] as const;
export type CampaignMode = (typeof campaignModes)[number];

export type CampaignOperationType = 'Run' | 'Pause' | 'Edit' | 'Delete' | 'Stop';

export type Campaign = {
  id: string;
  name: string;
  mode: CampaignMode;
  state: CampaignState;
  /** User guids, like `createdBy` and `updatedBy`. */
  agents: string[];
  createdBy: string;
  updatedBy?: string;
  created: IsoText;
  updated?: IsoText;
  generalSettings: CampaignGeneralSettings;
  dialerSettings: DialerSettings;
  /** The ids of the record lists. The campaign only calls the clients on the first list. */
  recordLists: string[];
  localPresenceCoverage?: LocalPresenceCoverage;
  /**
   * The record list's name and size when the campaign was started. They are shown instead of the
   * current name and size.
   */
  recordListNameOnRun?: string;
  sessionsCountOnRun?: number;
  backendErrors?: { code: string }[];
};

export type CampaignGeneralSettings = {
  description?: string;
  /** The numbers that the campaign calls from. */
  businessNumbers?: string[];
  /** Whether the dialer prefers business numbers with the client's area code. */
  localPresence?: boolean;
  start?: IsoText;
  end?: IsoText;
  businessHours: BusinessHours;
};

export type BusinessHours = {
  timezone: string;
  /** One entry for each day, starting with Sunday. */
  weekSchedule: BusinessDay[];
};

export type BusinessDay = {
  isFullDay: boolean;
  isEnabled: boolean;
  /** Both times have the format "HH:MM:SS". */
  start: string;
  end: string;
};

/** The index of each day in `weekSchedule`. */
export const WeekDay = {
  Sunday: 0,
  Monday: 1,
  Tuesday: 2,
  Wednesday: 3,
  Thursday: 4,
  Friday: 5,
  Saturday: 6,
} as const;
export type WeekDay = (typeof WeekDay)[keyof typeof WeekDay];

/** Of the dialing settings for the three modes, a campaign uses only those for its own mode. */
export type DialerSettings = {
  answeringMachineDetection?: boolean;
  dispositionAssignments?: DispositionAssignments;
  previewDialingSettings?: PreviewDialingSettings;
  progressiveDialingSettings?: ProgressiveDialingSettings;
  predictiveDialingSettings?: PredictiveDialingSettings;
};

type DialingSettings = {
  /** How much time agents have to wrap up after a call. */
  wrapUpTimeSecs?: number;
  /** How long the client's phone rings before the dialer gives up. */
  maxRingTimeSecs?: number;
  /** The minimum time before a client is called again. */
  defaultRetryPeriodSecs?: number;
  maxAttemptsPerRecord?: number;
};

export type PreviewDialingSettings = DialingSettings & {
  /** How long the agent sees the client's data before the call. */
  previewTimeSecs?: number;
};

export type ProgressiveDialingSettings = DialingSettings & {
  ringingAgentTimeSecs?: number;
  /** Present only when auto answer is on. */
  autoAnswerTimeSecs?: number;
};

export type PredictiveDialingSettings = ProgressiveDialingSettings & {
  /** The acceptable percentage of abandoned calls. */
  abandonRate?: number;
  /** How many calls the dialer places per agent. Without a value, the dialer decides. */
  fixedDialingRate?: number;
};

export type LocalPresenceCoverage = {
  coveredTotal: number;
  uncoveredTotal: number;
  coveredPercent: number;
  uncoveredPercent: number;
};

/** A deleted campaign. */
export type ArchivedCampaign = {
  id: string;
  name?: string;
  mode: CampaignMode;
  whenArchived?: IsoText;
};

/** A campaign in the backend's format. `mapCampaignFromApi` converts it to a `Campaign`. */
export type CampaignApiRecord = Omit<
  Campaign,
  | 'id'
  | 'name'
  | 'mode'
  | 'agents'
  | 'createdBy'
  | 'updatedBy'
  | 'generalSettings'
  | 'dialerSettings'
  | 'recordLists'
> & {
  campaignId: string;
  uniqueName?: string;
  campaignMode?: CampaignMode | null;
  createdBy: UserReference;
  updatedBy?: UserReference;
  generalSettings?: Omit<CampaignGeneralSettings, 'businessNumbers' | 'businessHours'> & {
    businessNumbers?: { number: string }[];
    businessHours?: Partial<BusinessHours>;
    agents?: UserReference[];
  };
  dialerSettings?: Omit<DialerSettings, 'dispositionAssignments'> & DispositionAssignmentLists;
  recordLists?: string[];
};

export type UserReference = { userGuid: string };

export type DispositionAssignmentLists = {
  agentDispositionAssignments?: {
    dispositionGuid: string;
    dispositionResult: DispositionAssignment;
  }[];
  systemDispositionAssignments?: {
    dispositionId: number;
    dispositionResult: DispositionAssignment;
  }[];
};

export type ArchivedCampaignApiRecord = Omit<ArchivedCampaign, 'mode'> & {
  dialingMode?: CampaignMode | null;
};
