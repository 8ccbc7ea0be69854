/*
 * Works out who is shown as the sender and the receiver of a call or message, and who accepted the
 * call or deleted the voicemail. Client calls pair a client party with an agent party and order
 * them by origin, while internal calls have two users and no client. Users are looked up only
 * through the context's `findUser`. The request mapper wraps that function to record which users
 * an item depends on, so a user obtained in another way would not cause the item to be refreshed.
 */
import { resolveContactNumberIndex } from '@core/utils/phone-utils.model';
import { getInteractionDisplayName, isPhoneChannel } from '../interactions/interaction-rules.model';
import type { Interaction } from '../interactions/interaction.model';
import { type CallAction, GENERAL_VOICEMAIL_BOX_ID } from '../interactions/request.model';
import { getFullUserName } from '../users/user-rules.model';
import type { User } from '../users/user.model';
import type {
  CommunicationActor,
  CommunicationItem,
  CommunicationParty,
} from './communication-item.model';
import type { CommunicationRequest, RequestAgent } from './communication-request.model';

export type RequestMapperContext = {
  /** The client or colleague whose history is shown. */
  interaction?: Interaction;
  /**
   * Should return the same object as long as the user is unchanged. The mapper compares users by
   * reference, and a new object on each call would rebuild the items each time.
   */
  findUser: (guid: string) => User | undefined;
  currentUserGuid: string;
};

/**
 * Returns undefined if nobody can be named, for example if a deleted voicemail has only the date
 * of its removal.
 */
export function mapRequestActors(
  request: CommunicationRequest,
  action: CallAction | undefined,
  context: RequestMapperContext,
): CommunicationActor[] | undefined {
  const { removedByUserGuid, whoRemovedName } = request.voicemail ?? {};
  // An incoming message may not have an agent yet.
  if (action === 'CallAccepted' && request.agent) {
    return [createCallAcceptedActor(request, request.agent, context)];
  }
  if (action === 'Delete' && (removedByUserGuid || whoRemovedName)) {
    return [createDeleteVoicemailActor(request, context)];
  }
  return undefined;
}

function createCallAcceptedActor(
  request: CommunicationRequest,
  agent: RequestAgent,
  { findUser }: RequestMapperContext,
): CommunicationActor {
  // Falls back to the call owner among the request's users if the agent has no id. Such an actor
  // is never the main one, because `isMain` requires the agent's own id as well as a known user.
  const userGuid = agent.id || findCallOwner(request)?.id;
  const user = userGuid ? findUser(userGuid) : undefined;
  return {
    isClient: false,
    name: buildUserName(user, buildAgentName(agent)),
    avatarUrl: user?.avatars?.small_url,
    isMain: !!agent.id && !!user,
  };
}

/**
 * An entry of type 'user' wins over one with the role 'callOwner', even if it comes later in the
 * list.
 */
function findCallOwner({ users = [] }: CommunicationRequest): RequestAgent | undefined {
  return (
    users.find(({ type }) => type === 'user') ??
    users.find(({ agentRole }) => agentRole === 'callOwner')
  );
}

function createDeleteVoicemailActor(
  { agent, voicemail }: CommunicationRequest,
  { findUser }: RequestMapperContext,
): CommunicationActor {
  // A known user's full name wins over the stored name. If 'ann' removed the voicemail and the
  // stored name is 'Ann', the result is 'Ann Lee'. She is the main actor only if she is also the
  // request's agent.
  const { removedByUserGuid, whoRemovedName } = voicemail ?? {};
  const user = removedByUserGuid ? findUser(removedByUserGuid) : undefined;
  return {
    isClient: false,
    name: buildUserName(user, whoRemovedName || 'Unknown'),
    avatarUrl: user?.avatars?.small_url,
    isMain: !!removedByUserGuid && removedByUserGuid === agent?.id,
  };
}

function buildUserName(user: User | undefined, fallback: string): string {
  return user ? getFullUserName(user) : fallback;
}

/**
 * Uses `||` so that empty strings are skipped as well as missing values.
 */
function buildAgentName({ name, phone, forwardingNumber }: RequestAgent): string {
  return name || phone || forwardingNumber || 'unknown';
}

export function mapRequestParties(
  request: CommunicationRequest,
  context: RequestMapperContext,
): Pick<CommunicationItem, 'partyFrom' | 'partyTo'> {
  // Must come first, because the client and agent parties below make no sense for a call between
  // two users.
  if (request.origin === 'internal') return mapInternalParties(request, context);
  const client = mapClientParty(request, context);
  const agent = mapAgentParty(request, context);
  return isFromClient(request)
    ? { partyFrom: client, partyTo: agent }
    : { partyFrom: agent, partyTo: client };
}

/**
 * A callback counts as coming from the client. With any other origin, such as 'outcamp', the agent
 * becomes the sender.
 */
function isFromClient({ origin }: CommunicationRequest): boolean {
  return origin === 'inbound' || origin === 'callback';
}

function mapClientParty(
  { client, businessNumber }: CommunicationRequest,
  { interaction }: RequestMapperContext,
): CommunicationParty {
  const address = client?.address;
  // The name of the open client wins. Without one, the address is shown, and the widget's name
  // only if there is no address.
  const name = interaction ? getInteractionDisplayName(interaction) : address || client?.widgetName;
  // Ignores e-mail addresses, so that `numberIndex` is the same as on the client's card.
  const phoneChannels = interaction?.channels?.filter(isPhoneChannel);
  return {
    isClient: true,
    isMe: false,
    name,
    number: address,
    numberIndex: resolveContactNumberIndex(phoneChannels, address ?? ''),
    label: businessNumber?.label,
  };
}

function mapAgentParty(
  request: CommunicationRequest,
  { findUser, currentUserGuid }: RequestMapperContext,
): CommunicationParty {
  const { agent, businessNumber } = request;
  // A call to the general voicemail box is shown as a call to the current user.
  const isCallToGeneralVoicemailBox =
    agent?.id === GENERAL_VOICEMAIL_BOX_ID && isFromClient(request);
  // Only the avatar and `isMe` follow this guid. The name still comes from the agent, so a call to
  // a general box named 'General' keeps that name next to the current user's avatar.
  const userGuid = isCallToGeneralVoicemailBox ? currentUserGuid : agent?.id;
  const user = userGuid ? findUser(userGuid) : undefined;
  return {
    isClient: false,
    isMe: user?.userGuid === currentUserGuid,
    name: agent?.name,
    number: businessNumber?.number,
    label: businessNumber?.label,
    avatarUrl: user?.avatars?.small_url,
  };
}

function mapInternalParties(
  { agent: callingAgent, users = [] }: CommunicationRequest,
  { findUser, currentUserGuid }: RequestMapperContext,
): Pick<CommunicationItem, 'partyFrom' | 'partyTo'> {
  // The order of `users` carries meaning: the first is the caller and the second the callee. An
  // unknown user stays in the list as undefined, so that the other one keeps its place.
  const [caller, callee] = users.map(({ id }) => (id ? findUser(id) : undefined));
  // In an internal call, `agent` is the caller.
  const callerName = caller ? callingAgent?.name : undefined;
  // The name is a parameter because the two sides get it from different sources: the caller's from
  // the request's agent, the callee's from the user. The number is the internal extension.
  const createParty = (user: User | undefined, name?: string): CommunicationParty => ({
    isClient: false,
    isMe: user?.userGuid === currentUserGuid,
    name,
    number: user?.extension,
    avatarUrl: user?.avatars?.small_url,
  });
  return {
    partyFrom: createParty(caller, callerName),
    partyTo: createParty(callee, getFullUserName(callee)),
  };
}
