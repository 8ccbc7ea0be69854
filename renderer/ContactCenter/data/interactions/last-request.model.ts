/*
 * Turns backend records of calls and messages into the fields that describe an interaction's
 * latest request, and decides which of two requests is newer. The mapping is in two parts: the
 * basic fields and call state come from one function, and the campaign, realtime status and
 * voicemail details from another. Some checks need both results on one object, such as the one for
 * missed campaign calls. The functions keep no state, so access rights, campaign modes and the
 * current user come in through a context argument.
 */
import type { CampaignMode } from '../campaigns/campaign.model';
import { isSystemDispositionId } from '../dispositions/disposition.model';
import {
  type DynamicRequestState,
  type EventRequestState,
  type EventRequestType,
  type InteractionEventKind,
  isUserConnected,
  type RequestEventRecord,
} from '@core/realtime/interaction-event.model';
import { isDefined } from '@core/utils/value-utils.model';
import type { Interaction, LastRequest } from './interaction.model';
import {
  AttachmentType,
  type CallState,
  type CallStatus,
  type RequestDirection,
  type RequestType,
} from './request.model';

export type LastRequestContext = {
  /**
   * Needed only for internal calls, where it tells whether the user is the caller or the one being
   * called.
   */
  currentUserGuid: string | undefined;
  /** Whether the user may see the content of a call or message with these scopes. */
  hasRequestAccess: (scopes: string[]) => boolean;
  /** Returns undefined until the campaigns are loaded. */
  findCampaignMode: (campaignId: string) => CampaignMode | undefined;
};

/**
 * Whether the campaign calls clients before an agent is free. In these campaigns, a call that no
 * agent takes counts as abandoned.
 */
export function dialsBeforeAgentIsFree(mode: CampaignMode | undefined): boolean {
  // An undefined mode gives false, so calls don't count as abandoned while the campaigns are still
  // loading.
  return mode === 'Progressive' || mode === 'Predictive';
}

/**
 * If the last request is a missed campaign call, returns the campaign's id. The campaign's mode
 * decides whether the call counts as missed or abandoned.
 */
export function getMissedCampaignId(request: LastRequest): string | undefined {
  const { lastRequestDirection, lastCallState, isVoicemail, hasConnectedUsers } = request;
  // A completed call that went to voicemail also gets the state `Missed`, so `isVoicemail` is
  // needed to keep it out. An `Abandoned` call doesn't match either.
  const isMissed = lastCallState === 'Missed' && !isVoicemail && !hasConnectedUsers;
  return lastRequestDirection === 'Outcamp' && isMissed ? request.campaign?.id : undefined;
}

/** Maps the basic fields of the last call or message. Every event and response contains them. */
export function mapLastRequest(
  record: RequestEventRecord,
  context: LastRequestContext,
): LastRequest {
  const { attachmentFileNames, timestamp } = record;
  const accessedByCurrentUser = context.hasRequestAccess(record.scopes ?? []);
  const isMessage = record.requestType === 'message';
  // The file names and their count are hidden without access, but the attachment type isn't. For
  // `a.png` and `b.pdf`, a user with access gets type `File`, count 2 and name `a.png`, while
  // others get only `File`.
  const visibleFileNames = isMessage && accessedByCurrentUser ? attachmentFileNames : undefined;
  // Computed before the other fields, because the call state depends on it.
  const lastRequestDirection = mapDirection(record, context.currentUserGuid);
  // Apart from `unanswered`, a missing value is stored as an explicit undefined. Spreading this
  // object over an older request therefore clears the old value instead of keeping it.
  const lastRequest: LastRequest = {
    lastRequestType: mapRequestType(record.requestType),
    lastRequestDirection,
    lastMessageAttachmentType: isMessage ? mapAttachmentType(attachmentFileNames) : undefined,
    lastMessageAttachmentCount: visibleFileNames?.length,
    lastMessageAttachmentName: visibleFileNames?.[0],
    lastMessageText: accessedByCurrentUser ? record.text : undefined,
    lastCallState: mapCallState(record, lastRequestDirection, context),
    lastRequestTime: timestamp ? new Date(timestamp) : undefined,
    hasServiceTime: !!timestamp,
    accessedByCurrentUser,
  };
  // A missing value must not overwrite the previous one.
  if (isDefined(record.unanswered)) lastRequest.unanswered = record.unanswered;
  return lastRequest;
}

/** Maps further details of the last call or message. Events about contacts lack most details. */
export function mapRequestDetails(record: RequestEventRecord, { isRealtime = false } = {}) {
  const { campaignId, agentDispositionId, users } = record;
  // A missing id becomes the text "undefined" here, so the check below decides whether the value
  // is kept.
  const systemDispositionId = String(record.systemDispositionId);
  return {
    campaign: campaignId ? { id: campaignId, agentDispositionId } : undefined,
    lastCallRealtimeStatus: mapCallStatus(record.evt, { isRealtime }),
    isLastRequestRead: record.read,
    isVoicemail: record.requestState === 'voiceMail',
    hasConnectedUsers: users?.some(isUserConnected),
    systemDispositionId: isSystemDispositionId(systemDispositionId)
      ? systemDispositionId
      : undefined,
  } satisfies LastRequest;
}

/** Maps the backend's types. Requests whose type is mapped to undefined aren't shown in lists. */
const requestTypes: Record<EventRequestType, RequestType | undefined> = {
  call: 'Call',
  voiceMail: 'Call',
  message: 'Message',
  undefined: undefined,
  task: undefined,
  callbackRequest: undefined,
  serviceCall: undefined,
  messageThread: undefined,
};

function mapRequestType(type?: EventRequestType): RequestType | undefined {
  if (!type) return undefined;
  // Separates unknown types, which throw, from known types that are deliberately mapped to
  // undefined. `hasOwn` also rejects inherited names such as `toString`.
  if (!Object.hasOwn(requestTypes, type)) throw new Error('unknown type');
  return requestTypes[type];
}

function mapDirection(
  { requestType, callOrigin, messageOrigin, users }: RequestEventRecord,
  currentUserGuid?: string,
): RequestDirection | undefined {
  if (requestType === 'message') {
    if (messageOrigin === 'inbound') return 'Inbound';
    return messageOrigin === 'outbound' ? 'Outbound' : undefined;
  }
  if (requestType !== 'call') return undefined;
  // The first user in the list is taken as the caller. For an internal call with users A and B, A
  // sees `Outbound` and B sees `Inbound`.
  const caller = users?.[0];
  switch (callOrigin) {
    case 'incoming':
      return 'Inbound';
    case 'outgoing':
      return 'Outbound';
    case 'outcamp':
      return 'Outcamp';
    case 'internal':
      if (!caller) return undefined;
      return caller.guid === currentUserGuid ? 'Outbound' : 'Inbound';
    default:
      return undefined;
  }
}

function mapAttachmentType(fileNames: string[] = []): AttachmentType | undefined {
  // `every` returns true for an empty list, so without this check a message without files would
  // get the type `Image`.
  if (!fileNames.length) return undefined;
  return fileNames.every((name) => /\.(jpeg|jpg|gif|png)$/.test(name))
    ? AttachmentType.Image
    : AttachmentType.File;
}

/**
 * States that aren't listed give no call state while the call is in progress.
 */
const liveStates: Partial<Record<DynamicRequestState, CallState>> = {
  connected: 'Connected',
  transfer: 'Connected',
  voiceMail: 'Dropped',
};

function mapCallState(
  record: RequestEventRecord,
  direction: RequestDirection | undefined,
  context: LastRequestContext,
): CallState | undefined {
  const { evt, callOrigin, requestState, dynamicRequestState } = record;
  // Comes before the check for the end of the call, so a missed campaign call can become
  // `Abandoned` before its `completed` event. If the mode is unknown, the completed call becomes
  // `Missed`, and `getMissedCampaignId` can still find it.
  if (direction === 'Outcamp' && isAbandonedCampaignCall(record, context)) return 'Abandoned';
  const isCallToColleague = callOrigin === 'internal' && direction === 'Outbound';
  // Must be handled before the final states, which would turn the caller's voicemail call into
  // `Missed`.
  const hasReachedVoicemail = isCallToColleague && requestState === 'voiceMail';
  if (hasReachedVoicemail) return 'Connected';
  const hasEnded = evt === 'completed';
  if (!hasEnded) return dynamicRequestState && liveStates[dynamicRequestState];
  // The user is the caller here, so the colleague's missed call is `Unanswered` for the user, not
  // `Missed`.
  const hasColleagueMissedCall = isCallToColleague && requestState === 'missed';
  return hasColleagueMissedCall ? 'Unanswered' : mapFinalCallState(requestState, direction);
}

function isAbandonedCampaignCall(
  { campaignId, requestState, users }: RequestEventRecord,
  { findCampaignMode }: LastRequestContext,
): boolean {
  if (!campaignId || requestState !== 'missed') return false;
  // Without a user list this is undefined, which counts as no agent.
  const hasAgent = users?.some(isUserConnected);
  return !hasAgent && dialsBeforeAgentIsFree(findCampaignMode(campaignId));
}

function mapFinalCallState(
  requestState: EventRequestState | undefined,
  direction: RequestDirection | undefined,
): CallState | undefined {
  switch (requestState) {
    case 'connected':
      // Campaign calls and calls without a direction also become `Accepted`.
      return direction === 'Outbound' ? 'Connected' : 'Accepted';
    case 'dropped':
      return 'Dropped';
    case 'voiceMail':
    case 'missed':
      return 'Missed';
    case 'noAnswer':
      return 'Unanswered';
    default:
      return undefined;
  }
}

export function mapCallStatus(
  eventKind: InteractionEventKind | undefined,
  { isRealtime }: { isRealtime: boolean },
): CallStatus | undefined {
  // Kinds such as `completed` give undefined. `isNewerRequest` relies on this, because it treats
  // any status as a sign of a call in progress.
  switch (eventKind) {
    case 'initial':
      return isRealtime ? 'Ringing' : 'Ongoing';
    case 'dialing':
      return 'Ringing';
    case 'connected':
    case 'unhold':
      return 'Ongoing';
    case 'hold':
      return 'Hold';
    default:
      return undefined;
  }
}

/**
 * `satisfies` makes compilation fail if a field is added to `LastRequest` but not listed here, so
 * copying can't silently skip it.
 */
const lastRequestFields = Object.keys({
  requestGuid: true,
  lastRequestType: true,
  lastRequestDirection: true,
  lastRequestTime: true,
  hasServiceTime: true,
  lastCallState: true,
  lastCallRealtimeStatus: true,
  lastMessageText: true,
  lastMessageAttachmentType: true,
  lastMessageAttachmentCount: true,
  lastMessageAttachmentName: true,
  isLastRequestRead: true,
  lastInteractedNumber: true,
  businessNumber: true,
  campaign: true,
  systemDispositionId: true,
  unanswered: true,
  accessedByCurrentUser: true,
  hasConnectedUsers: true,
  isVoicemail: true,
  isInternal: true,
  isWidget: true,
  widgetAddress: true,
  recentAgents: true,
  informationTime: true,
} satisfies Record<keyof LastRequest, true>) as (keyof LastRequest)[];
const lastRequestFieldNames = new Set<string>(lastRequestFields);

export function isLastRequestField(field: string): field is keyof LastRequest {
  return lastRequestFieldNames.has(field);
}

export function pickLastRequest(interaction: Interaction): LastRequest {
  // Fields that the interaction lacks are still present in the result, with the value undefined.
  return Object.fromEntries(lastRequestFields.map((field) => [field, interaction[field]]));
}

/**
 * Whether `request` is newer than `other`: either a later call or message, or a later update of the
 * same one.
 */
export function isNewerRequest(request: LastRequest, other: LastRequest): boolean {
  // Two requests without a guid aren't considered the same, so they are compared by time.
  const isSameRequest =
    request.requestGuid !== undefined && request.requestGuid === other.requestGuid;
  // Equal times give false, so an update isn't newer than itself. A missing time counts as 0.
  if (isSameRequest) return (request.informationTime ?? 0) > (other.informationTime ?? 0);
  // Converted to numbers because `!==` on two `Date` objects compares identity, not time. A
  // request without a time counts as 0 and loses to any later one.
  const requestTime = Number(request.lastRequestTime ?? 0);
  const otherTime = Number(other.lastRequestTime ?? 0);
  if (requestTime !== otherTime) return requestTime > otherTime;
  // Until an incoming call ends, it has the time of the previous call or message. So if both times
  // are equal, the call in progress is newer.
  const isCallWithPreviousTime = !!request.lastCallRealtimeStatus;
  return isCallWithPreviousTime;
}
