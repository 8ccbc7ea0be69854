import { EMPTY_GUID } from '../interactions/request.model';

/** The call outcomes that the dialer sets itself. */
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

/** The outcome of a call. */
export type Disposition = {
  /** A `SystemDispositionId`, or the guid of a disposition that the tenant has defined. */
  id: string;
  name: string;
  type: DispositionType;
  /** Whether campaigns can set a retry rule for this system disposition. */
  configurable?: boolean;
  /** The same value as `id`, under the name that the backend uses for agent dispositions. */
  guid?: string;
};

export type DispositionResultCode =
  /** The client isn't called again. */
  | 'Final'
  /** The client is called again, with the campaign's retry settings. */
  | 'Retry'
  /** The client is called again, with the assignment's own retry settings. */
  | 'RetryCustom';

export type CustomRetryConfig = {
  /** The minimum time before the next attempt. */
  retryPeriodSec?: number;
  maxAttemptsPerRecord?: number;
};

/** A campaign's retry rule for one disposition: whether and when the client is called again. */
export type DispositionAssignment = {
  resultCode: DispositionResultCode;
  customRetryConfig?: CustomRetryConfig;
};

/** The keys are disposition ids. */
export type DispositionAssignments = Record<string, DispositionAssignment>;

/** Sent as the outcome of a campaign call if the agent hasn't chosen an outcome. */
export const noCallOutcomeId = EMPTY_GUID;
export const noCallOutcomeDisposition: Disposition = {
  id: noCallOutcomeId,
  name: 'No call outcome selected',
  type: 'Agent',
  configurable: true,
};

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

/** The backend sends the ids as numbers or strings. */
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

/** Whether campaigns can set a retry rule for the disposition. */
export function isConfigurableDisposition(disposition: Disposition): boolean {
  return isAgentDisposition(disposition) || !!disposition.configurable;
}

/**
 * Whether users can choose the number of attempts after this disposition. After agent dispositions,
 * the campaign's default number applies.
 */
export const areAttemptsConfigurable = isSystemDisposition;

export function dispositionName(id?: string | null, disposition?: Disposition): string | null {
  if (!id) return null;
  return id === noCallOutcomeId ? noCallOutcomeDisposition.name : (disposition?.name ?? null);
}
