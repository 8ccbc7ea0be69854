import { isPlainObject, type PlainObject } from '@core/utils/object-utils.model';
import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import type { SipDirection, SipHeaders } from '../sip/sip.model';

// What the telephone platform says about calls, besides the call signalling itself: JSON in a header
// of its INVITEs and in the bodies of its INFO requests. The field names are the platform's.

export type WebphoneCallDirection =
  | 'Incoming'
  | 'Outgoing'
  /** Brought by the dialer of a campaign. */
  | 'Outcamp';

/** Web-site click-to-call, callback widget, and everybody else. */
export type CallerType = 'cc' | 'cbk' | 'other';
export type CallDetailsType = 'internal' | 'consult' | 'transfer';

export const CallDataCampaignMode = {
  Progressive: 0,
  Preview: 1,
  Predictive: 2,
  Automatic: 3,
} as const;

export type CallDataDetails = {
  /** Set when this call supervises another. */
  crole?: SessionSupervisionMode;
  campid?: string;
  campname?: string;
  /** Of the campaign's dialing session. */
  sessid?: string;
  /** A `CallDataCampaignMode`. */
  campmode?: number;
  /** The client's number. */
  client?: string;
  caller?: { type: CallerType; validated: boolean };
  type?: CallDetailsType;
  /** Seconds after which the call is answered by itself. */
  aa?: number;
  widget_name?: string;
};

export type CallData = {
  /** The platform's guid of the call, not the id of the session. */
  callid: string;
  origin: string;
  /** A date-time text. */
  starttime?: string;
  details: CallDataDetails;
};

export type CallStateName =
  | 'MainCallActive'
  | 'MainCallOnHold'
  | 'Menu1CallActivated'
  | 'Menu2CallActivated'
  | 'DialingConsultativeContact'
  | 'ConsultativeContactIsConnected'
  | 'AllOnHold'
  | 'MainCallActiveWithConsultant'
  | 'OutgoingCallInProgress';
export type CallStateChangeReason = 'NumberUnreachable' | 'CallToSelf' | 'SupervisorIntercept';

export type CallStateInfo = {
  state_name: CallStateName;
  state_change_reason_name?: CallStateChangeReason;
  /** Hold, transfer, consultation and switching are allowed. */
  ctrl_enabled: boolean;
  consultant_call_enabled: boolean;
  wrap_up_required?: boolean;
  parties: InfoParty[];
  /** The consultant's number. */
  state_info?: { number: string };
};

export type CallEventName =
  | 'MainCallDisconnected'
  | 'MainCallPartiesChanged'
  | 'ControlEnabled'
  | 'ControlDisabled'
  | 'CommandFailed'
  | 'NumberUnreachable'
  | 'AddedToMainCall'
  | 'ConsultantDisconnected'
  | 'CallerChanged'
  | 'DialFailed'
  | 'Terminated';

export type CallEventInfo = {
  event_name: CallEventName;
  consultant_call_enabled?: boolean;
  parties: InfoParty[];
  /** Why the call was terminated. */
  reason?: 'InterceptedBySv';
  /** The user who took it over. */
  interceptor_guid?: string;
};

export type CallFailureReason =
  'YouAreBusy' | 'NumberUnreachable' | 'CallToSelf' | 'SupervisorIntercept' | 'Transfer';

export type InfoParty = {
  /** A phone number or an extension. */
  party: string;
  contacts: InfoContact[];
  /** Set for a supervisor. */
  crole?: SessionSupervisionMode;
};

export type InfoContact = {
  /** Name of the CRM system. */
  crm: string;
  fullname: string;
  properties?: { link?: string };
  /** A date-time text. */
  integrationEnabledDate?: string;
};

/** Only the first of failure, event and state is read; call data come with a state or alone. */
export type CallInfoMessage = {
  /** The session's id. */
  callid: string;
  cfreport?: { reason: CallFailureReason };
  cevent?: CallEventInfo;
  cdata?: CallData;
  cstate?: CallStateInfo;
};

/** Reads an INFO body; fails for one that is no JSON object. */
export function parseCallInfoMessage(body: string, callid: string): CallInfoMessage {
  const message = parseObject(body);
  return {
    ...message,
    callid,
    ...(isPlainObject(message['cdata']) && { cdata: toCallData(message['cdata']) }),
    ...(isPlainObject(message['cevent']) && { cevent: withParties(message['cevent']) }),
    ...(isPlainObject(message['cstate']) && { cstate: withParties(message['cstate']) }),
  };
}

/** Null for a call that came without call data; fails for data that are no JSON object. */
export function parseCallInfoHeader(request: SipHeaders): CallData | null {
  const text = request.getHeader('X-BV-CallInfo');
  return text ? toCallData(parseObject(text)) : null;
}

export function getSessionDirection(
  callData: CallData | null,
  direction: SipDirection,
): WebphoneCallDirection {
  if (callData?.details.campid) return 'Outcamp';
  if (direction === 'incoming') return 'Incoming';
  if (direction === 'outgoing') return 'Outgoing';
  throw new Error(`getSessionDirection: Unknown direction ${direction}`);
}

function parseObject(text: string): PlainObject {
  const value: unknown = JSON.parse(text);
  if (!isPlainObject(value)) throw new Error('The platform sent no JSON object');
  return value;
}

const toCallData = (data: PlainObject) =>
  ({ ...data, details: isPlainObject(data['details']) ? data['details'] : {} }) as CallData;

function withParties<Info extends { parties: InfoParty[] }>(info: PlainObject): Info {
  const parties = Array.isArray(info['parties']) ? info['parties'].filter(isPlainObject) : [];
  const complete = parties.map((party) => ({
    ...party,
    contacts: Array.isArray(party['contacts']) ? party['contacts'] : [],
  }));
  return { ...info, parties: complete } as unknown as Info;
}
