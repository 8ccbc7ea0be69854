/*
 * Converts requests to display items and keeps the last result for each request, so that unchanged
 * requests yield the identical item object. A cached item is reused if the current user, the
 * client's name and channels, and the users looked up during the mapping are still the same. The
 * cache is shared by all callers and keyed by the request object: a changed request must arrive as
 * a new object, because a change in place would go unnoticed. Each request has one entry, so
 * callers that alternate between different clients replace each other's items.
 */
import { parseClock } from '@core/utils/duration-format.model';
import { getInteractionDisplayName, isPhoneChannel } from '../interactions/interaction-rules.model';
import type { Interaction } from '../interactions/interaction.model';
import {
  type AccessAvailability,
  AttachmentType,
  type CallAction,
  type CallState,
  type RequestDirection,
  type RequestType,
} from '../interactions/request.model';
import type { User } from '../users/user.model';
import type {
  CommunicationAttachment,
  CommunicationCallRecord,
  CommunicationItem,
} from './communication-item.model';
import {
  mapRequestActors,
  mapRequestParties,
  type RequestMapperContext,
} from './communication-parties.model';
import type { CommunicationRequest, RequestAttachment } from './communication-request.model';

/**
 * Extends the context because the entry also stores the current user and the client that the item
 * was made for, to compare them with the next call.
 */
type CachedItem = RequestMapperContext & {
  /** The users whose names and avatars the item contains. */
  usersByGuid: Map<string, User | undefined>;
  /** Undefined if mapping the request has failed. */
  item?: CommunicationItem;
};
/**
 * Holds its keys weakly, so an entry doesn't keep a request in memory once nothing else refers to
 * it.
 */
const cachedItems = new WeakMap<CommunicationRequest, CachedItem>();

/**
 * Converts requests to items for display. Reuses the previous item if the request, its users and
 * its client are unchanged. Requests that can't be converted are logged once and skipped.
 */
export function mapFromRequestModels(
  requests: readonly CommunicationRequest[],
  context: RequestMapperContext,
): CommunicationItem[] {
  return requests
    .map((request) => getOrCreateItem(request, context))
    .filter((item) => item !== undefined);
}

function getOrCreateItem(
  request: CommunicationRequest,
  context: RequestMapperContext,
): CommunicationItem | undefined {
  const cachedItem = cachedItems.get(request);
  // An entry whose mapping failed can be up to date too. It then returns undefined, without a new
  // attempt or a second log entry.
  if (cachedItem && isUpToDate(cachedItem, context)) return cachedItem.item;
  const newItem = createCachedItem(request, context);
  cachedItems.set(request, newItem);
  return newItem.item;
}

/**
 * Repeats the recorded lookups and compares their results, not the `findUser` functions. A new
 * function that returns the same users therefore keeps the item, while a user who was unknown and
 * has since been loaded leads to a new one.
 */
function isUpToDate(cachedItem: CachedItem, context: RequestMapperContext): boolean {
  return (
    cachedItem.currentUserGuid === context.currentUserGuid &&
    isSameParty(cachedItem.interaction, context.interaction) &&
    [...cachedItem.usersByGuid].every(([guid, user]) => context.findUser(guid) === user)
  );
}

/**
 * Whether both clients have the same name and channels. Ignores the other fields, because they
 * change with every call or message.
 */
export function isSameParty(a?: Interaction, b?: Interaction): boolean {
  if (a === b) return true;
  if (!a || !b) return false;
  // Channels are compared by reference, so a copy of the array counts as a change even if its
  // contents are equal.
  return a.channels === b.channels && getInteractionDisplayName(a) === getInteractionDisplayName(b);
}

function createCachedItem(
  request: CommunicationRequest,
  context: RequestMapperContext,
): CachedItem {
  const usersByGuid = new Map<string, User | undefined>();
  // Notes each lookup, including those that find nothing, so that `isUpToDate` can repeat them
  // later.
  const findAndRecordUser = (guid: string) => {
    const user = context.findUser(guid);
    usersByGuid.set(guid, user);
    return user;
  };
  // Catches errors for each request separately, so that one unsupported request doesn't empty the
  // whole list. The users found before the error are stored as well, and a change to them leads to
  // another attempt.
  try {
    const item = mapOneFromRequestModel(request, { ...context, findUser: findAndRecordUser });
    return { ...context, usersByGuid, item };
  } catch (error) {
    console.error('[CommunicationRequestMapper]: left out', request.requestGuid, error);
    return { ...context, usersByGuid };
  }
}

/**
 * Works without the cache. Throws if the origin is unsupported, or if a call or voicemail has an
 * unsupported state; a message's state is not checked, because it gets no `callState`.
 */
export function mapOneFromRequestModel(
  request: CommunicationRequest,
  context: RequestMapperContext,
): CommunicationItem {
  // Comes first because the call state and the actors depend on it. Only inbound items get actors.
  const direction = mapRequestDirection(request, context.currentUserGuid);
  const type = mapRequestType(request);
  const action = mapAction(request);
  return {
    type,
    direction,
    action,
    requestGuid: request.requestGuid,
    campaign: request.campaign,
    isVoicemail: !!request.voicemail,
    isUnread: !request.read,
    time: request.created,
    callState: type === 'Call' ? mapCallState(request, direction) : undefined,
    ...mapRequestParties(request, context),
    durationString: request.duration,
    callRecord: mapCallRecord(request),
    actors: direction === 'Inbound' ? mapRequestActors(request, action, context) : undefined,
    note: request.comment ? { text: request.comment } : undefined,
    messageText: request.textModel?.text ? [request.textModel.text] : undefined,
    attachments: (request.attachments ?? []).map(mapAttachment),
    businessNumbersCount: request.businessNumbersCount,
    realtimeCallStatus: request.realtimeCallStatus,
    clientNumbersCount: context.interaction?.channels?.filter(isPhoneChannel).length,
    availability: mapAvailability(request),
  };
}

function mapAttachment(attachment: RequestAttachment): CommunicationAttachment {
  return {
    type: attachment.isImage ? AttachmentType.Image : AttachmentType.File,
    fileName: attachment.fileName,
    fileUrl: attachment.link,
    fileSizeBytes: attachment.fileSize,
    isExpired: attachment.isStorageExpired,
  };
}

/**
 * A voicemail is shown as a call. Other types, such as tasks and message threads, have no display
 * type and therefore no call state.
 */
function mapRequestType({ type }: CommunicationRequest): RequestType | undefined {
  if (type === 'call' || type === 'voiceMail') return 'Call';
  return type === 'message' ? 'Message' : undefined;
}

function mapRequestDirection(
  { origin, users }: CommunicationRequest,
  currentUserGuid: string,
): RequestDirection {
  const caller = users?.[0];
  switch (origin) {
    case 'inbound':
    case 'callback':
      return 'Inbound';
    case 'outbound':
      return 'Outbound';
    case 'outcamp':
      return 'Outcamp';
    case 'internal':
      // The first user of an internal call is the caller. If the users are missing, the call
      // counts as inbound.
      return caller?.id === currentUserGuid ? 'Outbound' : 'Inbound';
    default:
      throw new Error(`unsupported request origin='${origin}'`);
  }
}

function mapCallState(
  { origin, state }: CommunicationRequest,
  direction: RequestDirection,
): CallState {
  switch (state) {
    case 'connected':
      // Only outbound calls are 'Connected'. Inbound calls, and also campaign calls, are
      // 'Accepted'.
      return direction === 'Outbound' ? 'Connected' : 'Accepted';
    case 'dropped':
      return 'Dropped';
    // A call that ended in voicemail was not answered, so it counts as missed too.
    case 'missed':
    case 'noAnswer':
    case 'voiceMail':
      return 'Missed';
    default:
      throw new Error(`unsupported request origin='${origin}' request state='${state}'`);
  }
}

function mapAvailability({ availability }: CommunicationRequest): AccessAvailability {
  return availability === 'available' || availability === 'notAvailable' ? availability : 'unknown';
}

/**
 * The check for deletion has to precede the one for acceptance, or else a deleted voicemail with
 * several call owners would be shown as accepted. A voicemail that is not deleted gets no action
 * unless it belongs to a conference.
 */
function mapAction(request: CommunicationRequest): CallAction | undefined {
  if (request.state !== 'connected' && request.state !== 'voiceMail') return undefined;
  if (isDeletedVoicemail(request)) return 'Delete';
  return request.state === 'connected' || isConference(request) ? 'CallAccepted' : undefined;
}

/**
 * Any one of the three fields is enough, because a deletion may be known without its date or
 * without the person.
 */
function isDeletedVoicemail({ voicemail }: CommunicationRequest): boolean {
  return !!(voicemail?.removedByUserGuid || voicemail?.whoRemovedName || voicemail?.whenRemoved);
}

/**
 * A conference has at least two users with the role 'callOwner'. Internal calls are excluded
 * however many they have.
 */
function isConference({ origin, users = [] }: CommunicationRequest): boolean {
  return (
    origin !== 'internal' && users.filter(({ agentRole }) => agentRole === 'callOwner').length > 1
  );
}

function mapCallRecord(request: CommunicationRequest): CommunicationCallRecord | undefined {
  const { recording, voicemail, textModel } = request;
  // The removal date wins over any recording. If only the person who removed the voicemail is
  // known, the code goes on and can still return the playable recording.
  if (voicemail?.whenRemoved) return { voicemailDeleted: new Date(voicemail.whenRemoved) };
  // A call recording is preferred to a voicemail and is never marked as new. Its transcription
  // comes from the request's text, whereas a voicemail has a text of its own.
  if (recording?.link) {
    return {
      new: false,
      voicemail: false,
      transcription: textModel?.text,
      url: recording.link,
      durationSeconds: parseClock(recording.duration ?? ''),
    };
  }
  if (voicemail?.recording?.link) {
    return {
      new: !request.read,
      voicemail: true,
      transcription: voicemail.text,
      url: voicemail.recording.link,
      durationSeconds: parseClock(voicemail.duration ?? ''),
    };
  }
  return undefined;
}
