import type { CampaignMode } from '../campaigns/campaign.model';
import { isSystemDispositionId } from '../dispositions/disposition.model';
import {
  type DynamicRequestState,
  type EventRequestType,
  type InteractionEventKind,
  isUserConnected,
  type RequestEventRecord,
} from '@core/realtime/interaction-event.model';
import type { Interaction, LastRequest } from './interaction.model';
import {
  AttachmentType,
  type CallState,
  type CallStatus,
  type RequestDirection,
  type RequestType,
} from './request.model';

export type LastRequestContext = {
  currentUserGuid: string | undefined;
  /** Whether the user may see a request with these scopes. */
  hasRequestAccess: (scopes: string[]) => boolean;
  /** Undefined as long as the campaigns are not loaded. */
  findCampaignMode: (campaignId: string) => CampaignMode | undefined;
};

/**
 * Whether clients are dialled before an agent is free, so that a missed call is an abandoned one.
 */
export function dialsAhead(mode: CampaignMode | undefined): boolean {
  return mode === 'Progressive' || mode === 'Predictive';
}

/**
 * The campaign of a missed call, if the call counts as abandoned once that is known to dial ahead.
 */
export function getMissedCampaignId(request: LastRequest): string | undefined {
  const { lastRequestDirection, lastCallState, isVoicemail, hasConnectedUsers } = request;
  const isMissed = lastCallState === 'Missed' && !isVoicemail && !hasConnectedUsers;
  return lastRequestDirection === 'Outcamp' && isMissed ? request.campaign?.id : undefined;
}

/** Returns the fields that lists show, from a record of any source. */
export function mapLastRequest(record: RequestEventRecord, context: LastRequestContext) {
  const { attachmentFileNames, timestamp, unanswered } = record;
  const accessedByCurrentUser = context.hasRequestAccess(record.scopes ?? []);
  const isMessage = record.requestType === 'message';
  const files = isMessage && accessedByCurrentUser ? attachmentFileNames : undefined;
  const lastRequestDirection = mapDirection(record, context.currentUserGuid);
  return {
    lastRequestType: mapRequestType(record.requestType),
    lastRequestDirection,
    lastMessageAttachmentType: isMessage ? mapAttachmentType(attachmentFileNames) : undefined,
    lastMessageAttachmentCount: files?.length,
    lastMessageAttachmentName: files?.[0],
    lastMessageText: accessedByCurrentUser ? record.text : undefined,
    lastCallState: mapCallState(record, lastRequestDirection, context),
    lastRequestTime: timestamp ? new Date(timestamp) : undefined,
    hasServiceTime: !!timestamp,
    accessedByCurrentUser,
    // Without a value, the previous one stays.
    ...(unanswered == null ? {} : { unanswered }),
  } satisfies LastRequest;
}

/** Returns the fields that are missing in events about contacts. */
export function mapRequestDetails(record: RequestEventRecord, { isRealtime = false } = {}) {
  const { campaignId, agentDispositionId, users } = record;
  const systemDispositionId = String(record.systemDispositionId);
  return {
    campaign: campaignId ? { id: campaignId, agentDispositionId } : undefined,
    lastCallRealtimeStatus: mapCallStatus(record.evt, isRealtime),
    isLastRequestRead: record.read,
    isVoicemail: record.requestState === 'voiceMail',
    hasConnectedUsers: users?.some(isUserConnected),
    systemDispositionId: isSystemDispositionId(systemDispositionId)
      ? systemDispositionId
      : undefined,
  } satisfies LastRequest;
}

/** All request types. Those without a value are not shown. */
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
  switch (callOrigin) {
    case 'incoming':
      return 'Inbound';
    case 'outgoing':
      return 'Outbound';
    case 'outcamp':
      return 'Outcamp';
    case 'internal':
      if (!users?.[0]) return undefined;
      return users[0].guid === currentUserGuid ? 'Outbound' : 'Inbound';
    default:
      return undefined;
  }
}

function mapAttachmentType(fileNames: string[] = []): AttachmentType | undefined {
  if (!fileNames.length) return undefined;
  return fileNames.every((name) => /\.(jpeg|jpg|gif|png)$/.test(name))
    ? AttachmentType.Image
    : AttachmentType.File;
}

const liveStates: Partial<Record<DynamicRequestState, CallState>> = {
  connected: 'Connected',
  transfer: 'Connected',
  voiceMail: 'Dropped',
};

function mapCallState(
  record: RequestEventRecord,
  direction: RequestDirection | undefined,
  { findCampaignMode }: LastRequestContext,
): CallState | undefined {
  const { campaignId, requestState, dynamicRequestState } = record;
  const isCompleted = record.evt === 'completed';
  const isOutbound = direction === 'Outbound';

  if (direction === 'Outcamp' && campaignId && requestState === 'missed') {
    const hasAgent = record.users?.some(isUserConnected);
    if (!hasAgent && dialsAhead(findCampaignMode(campaignId))) return 'Abandoned';
  }
  if (record.callOrigin === 'internal' && isOutbound) {
    if (requestState === 'voiceMail') return 'Connected';
    if (isCompleted && requestState === 'missed') return 'Unanswered';
  }
  if (!isCompleted) return dynamicRequestState && liveStates[dynamicRequestState];
  switch (requestState) {
    case 'connected':
      return isOutbound ? 'Connected' : 'Accepted';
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
  kind?: InteractionEventKind,
  isRealtime = false,
): CallStatus | undefined {
  switch (kind) {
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
  toldAt: true,
} satisfies Record<keyof LastRequest, true>) as (keyof LastRequest)[];
const lastRequestFieldNames = new Set<string>(lastRequestFields);

export function isLastRequestField(field: string): field is keyof LastRequest {
  return lastRequestFieldNames.has(field);
}

export function pickLastRequest(interaction: Interaction): LastRequest {
  return Object.fromEntries(lastRequestFields.map((field) => [field, interaction[field]]));
}

/**
 * Compares two last requests by their time, or by the time of the information if they are the same.
 */
export function isNewerRequest(a: LastRequest, b: LastRequest): boolean {
  const isSame = a.requestGuid !== undefined && a.requestGuid === b.requestGuid;
  if (isSame) return (a.toldAt ?? 0) > (b.toldAt ?? 0);
  const [time, otherTime] = [Number(a.lastRequestTime ?? 0), Number(b.lastRequestTime ?? 0)];
  // A call in progress bears the time of the request before it.
  return time === otherTime ? !!a.lastCallRealtimeStatus : time > otherTime;
}
