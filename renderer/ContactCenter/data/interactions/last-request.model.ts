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
  /** Whether the user may see the content of a call or message with these scopes. */
  hasRequestAccess: (scopes: string[]) => boolean;
  /** Returns undefined until the campaigns are loaded. */
  findCampaignMode: (campaignId: string) => CampaignMode | undefined;
};

/**
 * Whether the campaign calls clients before an agent is free. If no agent takes the call, it counts
 * as abandoned.
 */
export function dialsAhead(mode: CampaignMode | undefined): boolean {
  return mode === 'Progressive' || mode === 'Predictive';
}

/**
 * Returns the id of the campaign if the last request is a missed campaign call, otherwise
 * undefined. The campaign's mode decides whether the call counts as missed or abandoned.
 */
export function getMissedCampaignId(request: LastRequest): string | undefined {
  const { lastRequestDirection, lastCallState, isVoicemail, hasConnectedUsers } = request;
  const isMissed = lastCallState === 'Missed' && !isVoicemail && !hasConnectedUsers;
  return lastRequestDirection === 'Outcamp' && isMissed ? request.campaign?.id : undefined;
}

/** Maps the fields that the backend always sends for the last call or message. */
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
    // A missing value must not overwrite the previous one.
    ...(unanswered == null ? {} : { unanswered }),
  } satisfies LastRequest;
}

/** Maps the fields that the backend leaves out in events about contacts. */
export function mapRequestDetails(record: RequestEventRecord, { isRealtime = false } = {}) {
  const { campaignId, agentDispositionId, users } = record;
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

/** The `RequestType` for each type from the backend. Requests without one aren't shown in lists. */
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
  eventKind: InteractionEventKind | undefined,
  { isRealtime }: { isRealtime: boolean },
): CallStatus | undefined {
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
  return Object.fromEntries(lastRequestFields.map((field) => [field, interaction[field]]));
}

/**
 * Whether `a` is a later call or message than `b`. If both describe the same one, whether the
 * values of `a` are more recent.
 */
export function isNewerRequest(a: LastRequest, b: LastRequest): boolean {
  const isSame = a.requestGuid !== undefined && a.requestGuid === b.requestGuid;
  if (isSame) return (a.informationTime ?? 0) > (b.informationTime ?? 0);
  const [time, otherTime] = [Number(a.lastRequestTime ?? 0), Number(b.lastRequestTime ?? 0)];
  // While an incoming call is in progress, it has the time of the previous call or message. So if
  // the times are equal, the call in progress is the later one.
  return time === otherTime ? !!a.lastCallRealtimeStatus : time > otherTime;
}
