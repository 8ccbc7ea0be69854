import { EMPTY_GUID } from '../interactions/request.model';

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
  /** The backend's name for the id of an agent disposition. */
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

/** Sent for an agent who chose nothing, in a campaign that assigns results to outcomes. */
export const noCallOutcomeId = EMPTY_GUID;
export const noCallOutcomeDisposition: Disposition = {
  id: noCallOutcomeId,
  name: 'No call outcome selected',
  type: 'Agent',
  configurable: true,
};

/** The order in which configurable system dispositions are listed. */
export const systemDispositionOrder: readonly SystemDispositionId[] = [
  SystemDispositionId.contactBusy,
  SystemDispositionId.contactNoAnswer,
  SystemDispositionId.agentAbandoned,
  SystemDispositionId.contactAbandoned,
  SystemDispositionId.invalidNumber,
  SystemDispositionId.answeringMachine,
  SystemDispositionId.antispamBlocked,
];

const systemDispositionIds = new Set<string>(Object.values(SystemDispositionId));

export function isSystemDispositionId(id: string): id is SystemDispositionId {
  return systemDispositionIds.has(id);
}

/** Reads an id as the backend sends it, a number or its text. */
export function parseSystemDispositionId(id: number | string): SystemDispositionId {
  const text = String(id);
  if (!isSystemDispositionId(text)) throw new Error(`unknown system disposition id: "${text}"`);
  return text;
}

export function isSystemDisposition({ type }: Disposition): boolean {
  return type === 'System';
}

export function isAgentDisposition({ type }: Disposition): boolean {
  return type === 'Agent';
}

/** Whether a campaign may assign a result to the disposition. */
export function isConfigurableDisposition(disposition: Disposition): boolean {
  return isAgentDisposition(disposition) || !!disposition.configurable;
}

/** Agent dispositions use the number of attempts of the campaign. */
export const areAttemptsConfigurable = isSystemDisposition;

export function dispositionName(id?: string | null, disposition?: Disposition): string | null {
  if (!id) return null;
  return id === noCallOutcomeId ? noCallOutcomeDisposition.name : (disposition?.name ?? null);
}
