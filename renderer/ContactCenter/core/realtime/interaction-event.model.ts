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

/** How one party's part in a call ended. */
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
  /** Of a party that is not a user. */
  name?: string;
  /** Empty for a user of the system. */
  phone?: string;
  callState?: CallEndReason;
  wasDisconnected?: boolean;
};

/** The state of one call or message, as events carry it and as a contact's last request. */
export type RequestEventRecord = {
  requestGuid?: string;
  evt?: InteractionEventKind;
  requestType?: EventRequestType;
  requestState?: EventRequestState;
  dynamicRequestState?: DynamicRequestState;
  callOrigin?: CallOrigin;
  messageOrigin?: MessageOrigin;
  /** The start, in the case of a live call. */
  timestamp?: IsoText;
  /** The client's number, or the address of a web-site visitor. */
  clientAddress?: string;
  businessNumber?: string;
  isWidget?: boolean;
  widgetAddress?: string;
  /** The first is the owner; of an internal call the caller. */
  users?: RequestUser[];
  internalCallUsers?: { guid: string }[];
  /** "call" or "msg", and the owners that a user needs rights to: "bn:", "uid:" and "grid:" items. */
  scopes?: string[];
  text?: string;
  read?: boolean;
  unanswered?: boolean;
  attachmentFileNames?: string[];
  campaignId?: string;
  agentDispositionId?: string;
  systemDispositionId?: number | string;
  /** The telephony node that carries the call; supervising needs it. */
  telNodeId?: string;
};

export type CrmResolvedContact = {
  /** Set when the contact is one of our own. */
  contactId?: string;
  /** Names a `CrmSystem`, in any letter case. */
  system: string;
  fullName: string;
  properties?: { link?: string };
  systemConnectedDate?: IsoText;
};

/** One "requests_resolved_event", and one live call of the supervisors' lists. */
export type InteractionDataEvent = {
  requestGuid: string;
  /** When the realtime service took the event, in ms since 1970. After a break it may come much later. */
  publishedAt?: number;
  interaction?: RequestEventRecord;
  crmResolvedContacts?: { number?: string; contacts?: CrmResolvedContact[] };
  /** Empty or null while the client does not wait in a queue. */
  clientWaitingStartTime?: IsoText | null;
  supervisorInfos?: { guid: string; role: SessionSupervisionMode }[];
  applicationContainers?: { name: string }[];
  /** Until when sending is refused, with "tooManySmsMmsRequests". */
  rateLimiting?: { retryAfter: string };
};

export function isUserConnected({ callState }: RequestUser): boolean {
  return callState === CallEndReason.Connected;
}

export function isUserStillConnected(user: RequestUser): boolean {
  return isUserConnected(user) && !user.wasDisconnected;
}

export function isSmsMmsEvent({ evt, messageOrigin, callOrigin }: RequestEventRecord): boolean {
  if (evt !== 'smsMms') return false;
  if (!messageOrigin || (callOrigin && callOrigin !== 'undefined')) {
    throw new Error('incomplete message interaction model');
  }
  return true;
}

export function hasMessageAttachments(record: RequestEventRecord): boolean {
  return isSmsMmsEvent(record) && !!record.attachmentFileNames?.length;
}
