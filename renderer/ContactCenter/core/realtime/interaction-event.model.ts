import type { IsoText } from '../utils/iso-text.model';

export type InteractionEventKind =
  | 'unknown'
  | 'initial'
  | 'dialing'
  | 'connected'
  | 'hold'
  | 'unhold'
  | 'transfer'
  | 'completed'
  | 'voicemailTranscribed'
  | 'smsMms'
  | 'crmResolved'
  | 'tooManySmsMmsRequests'
  | 'supervisorsChanged'
  | 'clientRead';

export type EventRequestState =
  'missed' | 'connected' | 'replied' | 'voiceMail' | 'dropped' | 'noAnswer' | 'message';

export type DynamicRequestState =
  | 'initial'
  | 'dialing'
  | 'notDialing'
  | 'connected'
  | 'completed'
  | 'hold'
  | 'transfer'
  | 'voiceMail'
  | 'queued'
  | 'wrappedUp';

export type EventRequestType =
  | 'undefined'
  | 'call'
  | 'voiceMail'
  | 'message'
  | 'task'
  | 'callbackRequest'
  | 'serviceCall'
  | 'messageThread';

export type CallOrigin =
  'undefined' | 'incoming' | 'outgoing' | 'callback' | 'internal' | 'outcamp';

export type MessageOrigin = 'undefined' | 'inbound' | 'outbound';

export type SessionSupervisionMode = 'Spy' | 'Whisper' | 'BargeIn' | 'Intercept';

/** `Connected`, or the reason why a party didn't take part in the call. */
export const CallEndReason = {
  None: 0,
  Connected: 1,
  AgentNoResponse: 2,
  AgentBusy: 3,
  AgentDnd: 4,
  AgentUnreachable: 5,
  InsufficientFunds: 6,
  WrongNumber: 7,
  ServerFailure: 8,
  AccessDenied: 11,
  ClientNoResponse: 12,
  ClientBusy: 13,
  AgentAbandoned: 14,
  AgentDeclined: 15,
  AbandonedQueue: 16,
  CallbackRequested: 17,
  BlockedByDNC: 19,
  BlockedByFDNC: 20,
  ClientAbandoned: 21,
  DroppedByContact: 22,
  OtherReason: 23,
} as const;
export type CallEndReason = (typeof CallEndReason)[keyof typeof CallEndReason];

export type RequestUser = {
  guid?: string;
  /** Set only for parties that are not users. */
  name?: string;
  /** Empty if the party is a user. */
  phone?: string;
  callState?: CallEndReason;
  wasDisconnected?: boolean;
};

/** The state of a call or message. */
export type RequestEventRecord = {
  requestGuid?: string;
  evt?: InteractionEventKind;
  requestType?: EventRequestType;
  requestState?: EventRequestState;
  dynamicRequestState?: DynamicRequestState;
  callOrigin?: CallOrigin;
  messageOrigin?: MessageOrigin;
  /** The time of the call or message. For a live call, the time when it started. */
  timestamp?: IsoText;
  /** The client's phone number, or the id of a website visitor. */
  clientAddress?: string;
  businessNumber?: string;
  isWidget?: boolean;
  widgetAddress?: string;
  /** The first user is the owner of the request, or the caller of an internal call. */
  users?: RequestUser[];
  internalCallUsers?: { guid: string }[];
  /**
   * The request's kind, "call" or "msg", and its owners, such as "uid:GUID". An owner is a business
   * number ("bn"), a user ("uid") or a workgroup ("grid"). Users see a request only if they have
   * access to one of its owners.
   */
  scopes?: string[];
  text?: string;
  read?: boolean;
  unanswered?: boolean;
  attachmentFileNames?: string[];
  campaignId?: string;
  agentDispositionId?: string;
  systemDispositionId?: number | string;
  /** The telephony node that handles the call. Supervisors need its id to join the call. */
  telNodeId?: string;
};

export type CrmResolvedContact = {
  /** Set only for contacts from our own address book. */
  contactId?: string;
  /** The name of a `CrmSystem`, in upper, lower or mixed case. */
  system: string;
  fullName: string;
  properties?: { link?: string };
  systemConnectedDate?: IsoText;
};

/** The content of a "requests_resolved_event". Live calls are loaded in the same format. */
export type InteractionDataEvent = {
  requestGuid: string;
  /**
   * When the realtime service received the event, in ms since 1970. After a lost connection, the
   * page may receive the event much later.
   */
  publishedAt?: number;
  interaction?: RequestEventRecord;
  crmResolvedContacts?: { number?: string; contacts?: CrmResolvedContact[] };
  /** Empty or null if the client is not waiting in a queue. */
  clientWaitingStartTime?: IsoText | null;
  supervisorInfos?: { guid: string; role: SessionSupervisionMode }[];
  applicationContainers?: { name: string }[];
  /** When the user may send messages again. Set only for "tooManySmsMmsRequests". */
  rateLimiting?: { retryAfter: string };
};

export function isUserConnected({ callState }: RequestUser): boolean {
  return callState === CallEndReason.Connected;
}

export function isUserStillConnected(user: RequestUser): boolean {
  return isUserConnected(user) && !user.wasDisconnected;
}

/**
 * Returns whether the event is about a text message. Throws if the message has no origin, or has
 * the origin of a call.
 */
export function isSmsMmsEvent({ evt, messageOrigin, callOrigin }: RequestEventRecord): boolean {
  if (evt !== 'smsMms') return false;
  const noCallOrigin: CallOrigin = 'undefined';
  const hasCallOrigin = Boolean(callOrigin) && callOrigin !== noCallOrigin;
  if (!messageOrigin || hasCallOrigin) {
    throw new Error('incomplete message interaction model');
  }
  return true;
}

export function hasMessageAttachments(record: RequestEventRecord): boolean {
  return isSmsMmsEvent(record) && !!record.attachmentFileNames?.length;
}
