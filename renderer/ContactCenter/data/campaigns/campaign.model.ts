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

/** How records are dialled; "Automatic" shows as "Agentless". */
export const campaignModes = ['Preview', 'Progressive', 'Predictive', 'Automatic'] as const;
export type CampaignMode = (typeof campaignModes)[number];

export type CampaignOperationType = 'Run' | 'Pause' | 'Edit' | 'Delete' | 'Stop';

export type Campaign = {
  id: string;
  name: string;
  mode: CampaignMode;
  state: CampaignState;
  /** User guids, as `createdBy` and `updatedBy`. */
  agents: string[];
  createdBy: string;
  updatedBy?: string;
  created: IsoText;
  updated?: IsoText;
  generalSettings: CampaignGeneralSettings;
  dialerSettings: DialerSettings;
  /** Ids; the first is the list that the campaign dials. */
  recordLists: string[];
  localPresenceCoverage?: LocalPresenceCoverage;
  /** The state at the start of the campaign, which overrides that of the list. */
  recordListNameOnRun?: string;
  sessionsCountOnRun?: number;
  backendErrors?: { code: string }[];
};

export type CampaignGeneralSettings = {
  description?: string;
  /** The numbers that the campaign calls from. */
  businessNumbers?: string[];
  /** Call each record from a number that matches its area code. */
  localPresence?: boolean;
  start?: IsoText;
  end?: IsoText;
  businessHours: BusinessHours;
};

export type BusinessHours = {
  timezone: string;
  /** Seven days, Sunday first. */
  weekSchedule: BusinessDay[];
};

export type BusinessDay = {
  isFullDay: boolean;
  isEnabled: boolean;
  /** Clocks "HH:MM:SS". */
  start: string;
  end: string;
};

/** Index into a week's schedule. */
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

/** Only the settings of the campaign's own mode are used. */
export type DialerSettings = {
  answeringMachineDetection?: boolean;
  dispositionAssignments?: DispositionAssignments;
  previewDialingSettings?: PreviewDialingSettings;
  progressiveDialingSettings?: ProgressiveDialingSettings;
  predictiveDialingSettings?: PredictiveDialingSettings;
};

type DialingSettings = {
  /** After-call work. */
  wrapUpTimeSecs?: number;
  /** How long the contact's phone rings. */
  maxRingTimeSecs?: number;
  /** Least time before a record is called again. */
  defaultRetryPeriodSecs?: number;
  maxAttemptsPerRecord?: number;
};

export type PreviewDialingSettings = DialingSettings & {
  /** How long the agent sees the record before the call. */
  previewTimeSecs?: number;
};

export type ProgressiveDialingSettings = DialingSettings & {
  ringingAgentTimeSecs?: number;
  /** Present only when auto answer is on. */
  autoAnswerTimeSecs?: number;
};

export type PredictiveDialingSettings = ProgressiveDialingSettings & {
  /** Accepted abandoned calls, in percent. */
  abandonRate?: number;
  /** Calls placed for each agent; absent means that the dialer decides. */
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

/** A campaign as the backend sends it. */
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
