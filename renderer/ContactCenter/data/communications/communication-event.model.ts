import { MS_IN_SECOND } from '@core/utils/time-units.model';
import { formatClock } from '@core/utils/duration-format.model';
import type { BusinessNumber } from '../business-numbers/business-number.model';
import {
  type CallOrigin,
  type EventRequestState,
  type EventRequestType,
  hasMessageAttachments,
  type InteractionDataEvent,
  type InteractionEventKind,
  isSmsMmsEvent,
  type MessageOrigin,
  type RequestEventRecord,
} from '@core/realtime/interaction-event.model';
import { mapCallStatus } from '../interactions/last-request.model';
import type { User } from '../users/user.model';
import {
  type CommunicationRequest,
  type CommunicationRequestState,
  type CommunicationRequestType,
  mapRequestAgent,
  type RequestOrigin,
} from './communication-request.model';

export type RequestEventContext = {
  findUser: (guid: string) => User | undefined;
  businessNumber: BusinessNumber;
  businessNumbersCount: number;
  /** Whether the user may see the text and files of the call or message. */
  isAllowed: boolean;
};

const kindsThatChangeNoRequest: readonly (InteractionEventKind | undefined)[] = [
  'clientRead',
  'crmResolved',
  'supervisorsChanged',
  'tooManySmsMmsRequests',
];

/**
 * Returns false for events that don't change any call or message in the history, for example when a
 * client is marked as read.
 */
export function isRequestEvent({ evt }: RequestEventRecord): boolean {
  return !kindsThatChangeNoRequest.includes(evt);
}

export function isOwnMessage({ evt, users }: RequestEventRecord, currentUserGuid?: string) {
  return evt === 'smsMms' && !!currentUserGuid && users?.[0]?.guid === currentUserGuid;
}

export function mapRequestParties(
  record: RequestEventRecord,
  findUser: RequestEventContext['findUser'],
) {
  return {
    origin: mapOrigin(record),
    client: {
      address: record.clientAddress ?? '',
      callerKind: 'default',
      type: record.isWidget ? 'widget' : 'phoneNumber',
    },
    users: (record.internalCallUsers ?? []).flatMap(({ guid }) => {
      const user = findUser(guid);
      return user ? mapRequestAgent(user) : [];
    }),
  } as const satisfies Partial<CommunicationRequest>;
}

/** Maps only the fields that the event contains. Some events lack the type, state or agent. */
export function mapRequestEvent(
  { requestGuid, publishedAt = Date.now() }: InteractionDataEvent,
  record: RequestEventRecord,
  { findUser, businessNumber, businessNumbersCount, isAllowed }: RequestEventContext,
): CommunicationRequest {
  const { evt, timestamp, text, requestState, requestType, users } = record;
  const owner = findUser(users?.[0]?.guid ?? '');
  const availability = isAllowed ? 'available' : 'notAvailable';
  const created = timestamp ?? new Date().toISOString();
  const lengthInMs = publishedAt - Date.parse(created);
  return {
    requestGuid,
    businessNumber,
    businessNumbersCount,
    created,
    respondedAt: created,
    availability,
    ...mapRequestParties(record, findUser),
    state: requestState && states[requestState],
    type: requestType && types[requestType],
    favorite: false,
    read: !!record.read,
    tags: [],
    wfstate: { state: 'open' },
    realtimeCallStatus: mapCallStatus(evt, true),
    ...(owner && { agent: mapRequestAgent(owner) }),
    ...(evt === 'completed' &&
      timestamp && {
        duration: formatClock(Math.max(0, lengthInMs / MS_IN_SECOND), { full: true }),
      }),
    ...(text && { textModel: { text: isAllowed ? text : '', availability } }),
  };
}

/** Whether the event describes the whole call or message. If not, load the request by its guid. */
export function isWholeRequest(
  { state, type, agent }: CommunicationRequest,
  record: RequestEventRecord,
): boolean {
  const isAgentKnown = !!agent || !record.users?.length;
  return (
    !!state && state !== 'voiceMail' && !!type && isAgentKnown && !hasMessageAttachments(record)
  );
}

const states: Partial<Record<EventRequestState, CommunicationRequestState>> = {
  connected: 'connected',
  dropped: 'dropped',
  missed: 'missed',
  noAnswer: 'noAnswer',
  voiceMail: 'voiceMail',
  message: 'connected',
};

const types: Partial<Record<EventRequestType, CommunicationRequestType>> = {
  call: 'call',
  callbackRequest: 'callbackRequest',
  voiceMail: 'voiceMail',
  message: 'message',
  messageThread: 'messageThread',
  task: 'task',
};

const callOrigins: Partial<Record<CallOrigin, RequestOrigin>> = {
  outgoing: 'outbound',
  incoming: 'inbound',
  callback: 'callback',
  internal: 'internal',
  outcamp: 'outcamp',
};

const messageOrigins: Partial<Record<MessageOrigin, RequestOrigin>> = {
  inbound: 'inbound',
  outbound: 'outbound',
};

function mapOrigin(record: RequestEventRecord): RequestOrigin {
  const { callOrigin = 'undefined', messageOrigin = 'undefined' } = record;
  const isMessage = isSmsMmsEvent(record);
  const origin = isMessage ? messageOrigins[messageOrigin] : callOrigins[callOrigin];
  if (origin) return origin;
  throw new Error(
    isMessage ? `unknown message origin: ${messageOrigin}` : `unknown call origin: ${callOrigin}`,
  );
}
