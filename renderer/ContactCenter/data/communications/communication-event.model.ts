/*
 * Converts realtime events about calls and messages to the request model of the history.
 * `isRequestEvent` tells which events matter, `mapRequestEvent` builds the request, and
 * `hasAllRequestDetails` then tells whether the result can be shown or has to be loaded instead.
 * The tables at the end translate the event's values: a state or type without an entry becomes
 * undefined and makes the request incomplete, whereas an origin without an entry throws.
 */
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

/**
 * Lists the kinds to ignore, so a kind that is not listed here, or an event without a kind, counts
 * as a call or message. `undefined` is part of the element type so that `includes` accepts the
 * optional `evt`.
 */
const otherEventKinds: readonly (InteractionEventKind | undefined)[] = [
  'clientRead',
  'crmResolved',
  'supervisorsChanged',
  'tooManySmsMmsRequests',
];

/** Whether the event adds or changes a call or message in the history. */
export function isRequestEvent({ evt }: RequestEventRecord): boolean {
  return !otherEventKinds.includes(evt);
}

/**
 * Only the first user of an SMS or MMS event is compared. The check of `currentUserGuid` is needed
 * because two missing guids would otherwise be equal.
 */
export function isSentByUser({ evt, users }: RequestEventRecord, currentUserGuid?: string) {
  return evt === 'smsMms' && !!currentUserGuid && users?.[0]?.guid === currentUserGuid;
}

/**
 * Leaves out users that `findUser` doesn't know, so `users` can be shorter than the event's list.
 * Throws if the event has no supported origin.
 */
export function mapRequestParties(
  record: RequestEventRecord,
  findUser: RequestEventContext['findUser'],
) {
  const users = (record.internalCallUsers ?? [])
    .map(({ guid }) => findUser(guid))
    .filter((user) => user !== undefined);
  return {
    origin: mapOrigin(record),
    client: {
      address: record.clientAddress ?? '',
      callerKind: 'default',
      type: record.isWidget ? 'widget' : 'phoneNumber',
    },
    users: users.map(mapRequestAgent),
  } as const satisfies Partial<CommunicationRequest>;
}

/** Some events lack the type, state or agent. Check the result with `hasAllRequestDetails`. */
export function mapRequestEvent(
  { requestGuid, publishedAt = Date.now() }: InteractionDataEvent,
  record: RequestEventRecord,
  { findUser, businessNumber, businessNumbersCount, isAllowed }: RequestEventContext,
): CommunicationRequest {
  const { evt, timestamp, text, requestState, requestType, users } = record;
  const owner = findUser(users?.[0]?.guid ?? '');
  const availability = isAllowed ? 'available' : 'notAvailable';
  // An event without a timestamp gets the current time, which also becomes `respondedAt`.
  const created = timestamp ?? new Date().toISOString();
  const request: CommunicationRequest = {
    requestGuid,
    businessNumber,
    businessNumbersCount,
    created,
    respondedAt: created,
    availability,
    ...mapRequestParties(record, findUser),
    state: requestState && requestStates[requestState],
    type: requestType && requestTypes[requestType],
    favorite: false,
    read: !!record.read,
    tags: [],
    wfstate: { state: 'open' },
    realtimeCallStatus: mapCallStatus(evt, { isRealtime: true }),
  };
  // The agent stays unset if the user is unknown. `hasAllRequestDetails` relies on this to detect
  // that the agent is missing.
  if (owner) request.agent = mapRequestAgent(owner);
  // Uses the event's own timestamp and not `created`, because the fallback to the current time
  // says nothing about when the call started.
  if (evt === 'completed' && timestamp) request.duration = formatDuration(timestamp, publishedAt);
  // Without permission the text is blanked, but the model is still set, so that the history can
  // tell a hidden text from a message that has none.
  if (text) request.textModel = { text: isAllowed ? text : '', availability };
  return request;
}

/**
 * A start at 10:00:00Z and an end 65,000 ms later give 65 seconds. The two times can come from
 * different clocks, so a negative difference is raised to 0.
 */
function formatDuration(startTime: string, endTimeInMs: number): string {
  const durationInSec = (endTimeInMs - Date.parse(startTime)) / MS_IN_SECOND;
  return formatClock(Math.max(0, durationInSec), { full: true });
}

/**
 * Whether the event contains enough details to show the call or message. If not, load the call or
 * message by its guid. Events never contain voicemails and attachments.
 */
export function hasAllRequestDetails(
  { state, type, agent }: CommunicationRequest,
  record: RequestEventRecord,
): boolean {
  // An agent is missing only if the event names a user that could not be found. An event without
  // users, such as a message that nobody has taken yet, is complete without an agent.
  const isAgentMissing = !agent && !!record.users?.length;
  const areFilesMissing = state === 'voiceMail' || hasMessageAttachments(record);
  return !!state && !!type && !isAgentMissing && !areFilesMissing;
}

/**
 * A message has no call state of its own and counts as connected, which later gives an incoming
 * one the action 'CallAccepted'.
 */
const requestStates: Partial<Record<EventRequestState, CommunicationRequestState>> = {
  connected: 'connected',
  dropped: 'dropped',
  missed: 'missed',
  noAnswer: 'noAnswer',
  voiceMail: 'voiceMail',
  message: 'connected',
};

const requestTypes: Partial<Record<EventRequestType, CommunicationRequestType>> = {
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

/**
 * The origin is in a different field for SMS and MMS events than for the others, so the kind of
 * event has to be checked first.
 */
function mapOrigin(record: RequestEventRecord): RequestOrigin {
  return isSmsMmsEvent(record)
    ? mapMessageOrigin(record.messageOrigin)
    : mapCallOrigin(record.callOrigin);
}

/**
 * The default is the string 'undefined', which is itself a member of the type. It has no entry in
 * the table, so a missing origin throws just like an unsupported one.
 */
function mapMessageOrigin(messageOrigin: MessageOrigin = 'undefined'): RequestOrigin {
  const requestOrigin = messageOrigins[messageOrigin];
  if (!requestOrigin) throw new Error(`unknown message origin: ${messageOrigin}`);
  return requestOrigin;
}

function mapCallOrigin(callOrigin: CallOrigin = 'undefined'): RequestOrigin {
  const requestOrigin = callOrigins[callOrigin];
  if (!requestOrigin) throw new Error(`unknown call origin: ${callOrigin}`);
  return requestOrigin;
}
