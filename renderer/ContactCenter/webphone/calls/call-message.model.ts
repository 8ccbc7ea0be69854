import { isPlainObject, type PlainObject } from '@core/utils/object-utils.model';
import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import type { SipDirection, SipHeaders } from '../sip/sip.model';

// Messages that the platform sends about calls, as JSON in a header of INVITE requests and in the
// body of INFO requests. The platform defines the field names.

export type WebphoneCallDirection =
  | 'Incoming'
  | 'Outgoing'
  /** Placed by a campaign's dialer. */
  | 'Outcamp';

/** "cc" means click-to-call on a website, and "cbk" means a callback widget. */
export type CallerType = 'cc' | 'cbk' | 'other';
export type CallDetailsType = 'internal' | 'consult' | 'transfer';

export const CallDataCampaignMode = {
  Progressive: 0,
  Preview: 1,
  Predictive: 2,
  Automatic: 3,
} as const;

export type CallDataDetails = {
  /** The supervision mode, if this call supervises another call. */
  crole?: SessionSupervisionMode;
  campid?: string;
  campname?: string;
  /** The id of the campaign's dialing session. */
  sessid?: string;
  /** One of `CallDataCampaignMode`. */
  campmode?: number;
  /** The client's phone number. */
  client?: string;
  caller?: { type: CallerType; validated: boolean };
  type?: CallDetailsType;
  /** Seconds after which the call is answered automatically. */
  aa?: number;
  widget_name?: string;
};

export type CallData = {
  /** The platform's guid of the call. It is not the id of the SIP session. */
  callid: string;
  origin: string;
  /** An ISO date and time. */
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
  /** Whether hold, transfer, consultation and switching are allowed. */
  ctrl_enabled: boolean;
  consultant_call_enabled: boolean;
  wrap_up_required?: boolean;
  parties: InfoParty[];
  /** The phone number of the person being consulted. */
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
  reason?: 'InterceptedBySv';
  /** The guid of the supervisor who took over the call. */
  interceptor_guid?: string;
};

export type CallFailureReason =
  'YouAreBusy' | 'NumberUnreachable' | 'CallToSelf' | 'SupervisorIntercept' | 'Transfer';

export type InfoParty = {
  /** A phone number or an extension. */
  party: string;
  contacts: InfoContact[];
  /** Set if the party is a supervisor. */
  crole?: SessionSupervisionMode;
};

export type InfoContact = {
  /** The name of the CRM system. */
  crm: string;
  fullname: string;
  properties?: { link?: string };
  /** An ISO date and time. */
  integrationEnabledDate?: string;
};

/**
 * If a message contains `cfreport`, all other parts are ignored. If it contains `cevent`, `cdata`
 * and `cstate` are ignored.
 */
export type CallInfoMessage = {
  /** The id of the SIP session. */
  callid: string;
  cfreport?: { reason: CallFailureReason };
  cevent?: CallEventInfo;
  cdata?: CallData;
  cstate?: CallStateInfo;
};

const failureEvents: readonly CallEventName[] = [
  'CommandFailed',
  'DialFailed',
  'NumberUnreachable',
];

/** Whether the platform reports that a command failed or that a number could not be reached. */
export function isFailureMessage({ cfreport, cevent, cstate }: CallInfoMessage): boolean {
  if (cfreport) return true;
  if (cevent) return failureEvents.includes(cevent.event_name);
  const reason = cstate?.state_change_reason_name;
  return reason === 'NumberUnreachable' || reason === 'CallToSelf';
}

/** Parses the body of an INFO request. Throws if it is not a JSON object. */
export function parseCallInfoMessage(body: string, callid: string): CallInfoMessage {
  const parsedBody = parseObject(body);
  const { cdata, cevent, cstate } = parsedBody;
  const message: CallInfoMessage = { ...parsedBody, callid };
  if (isPlainObject(cdata)) message.cdata = toCallData(cdata);
  if (isPlainObject(cevent)) message.cevent = addMissingLists(cevent);
  if (isPlainObject(cstate)) message.cstate = addMissingLists(cstate);
  return message;
}

/** Returns null if the request has no call data. Throws if the data is not a JSON object. */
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

/** The platform may omit the list of parties, or the contacts of a party. */
function addMissingLists<Info extends { parties: InfoParty[] }>(info: PlainObject): Info {
  const parties = Array.isArray(info['parties']) ? info['parties'].filter(isPlainObject) : [];
  const partiesWithContacts = parties.map((party) => ({
    ...party,
    contacts: Array.isArray(party['contacts']) ? party['contacts'] : [],
  }));
  return { ...info, parties: partiesWithContacts } as unknown as Info;
}
