/** The outcomes that the dialer itself assigns; campaign records carry the same ids as numbers. */
export const SystemDispositionId = {
  noAgentRoute: '0',
  callToSelf: '1',
  agentNoResponse: '2',
  agentBusy: '3',
  agentDND: '4',
  agentNonExistent: '5',
  insufficientFounds: '6',
  invalidNumber: '7',
  serverError: '8',
  timedOut: '9',
  accessDenied: '11',
  contactNoAnswer: '12',
  contactBusy: '13',
  agentAbandoned: '14',
  agentDeclined: '15',
  abandonedQueue: '16',
  callbackRequest: '17',
  connected: '18',
  blockedByDNC: '19',
  blockedByFedDNC: '20',
  contactAbandoned: '21',
  droppedByContact: '22',
  handledByCalledUserAgent: '23',
  answeringMachine: '24',
  antispamBlocked: '26',
} as const;
export type SystemDispositionId = (typeof SystemDispositionId)[keyof typeof SystemDispositionId];

export type DispositionType = 'System' | 'Agent';

/** A call's outcome. */
export type Disposition = {
  /** A `SystemDispositionId`, or the guid of a disposition that the tenant defined. */
  id: string;
  name: string;
  type: DispositionType;
  /** A campaign may assign a result to this system disposition. */
  configurable?: boolean;
  /** As the backend names the id of an agent disposition. */
  guid?: string;
};

export type DispositionResultCode =
  /** The record is done. */
  | 'Final'
  /** Call again, by the campaign's defaults. */
  | 'Retry'
  /** Call again, by the assignment's own policy. */
  | 'RetryCustom';

export type CustomRetryConfig = {
  /** Least time before the next attempt. */
  retryPeriodSec?: number;
  maxAttemptsPerRecord?: number;
};

/** What a campaign does with a record after an outcome. */
export type DispositionAssignment = {
  resultCode: DispositionResultCode;
  customRetryConfig?: CustomRetryConfig;
};

/** From disposition id to what a campaign does after it. */
export type DispositionAssignments = Record<string, DispositionAssignment>;
