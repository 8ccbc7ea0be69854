/*
 * Turns a call into an entry for the communication history, both while it runs and after it has
 * ended. The call supplies the times, state and origin, and the context supplies the user, the
 * business number and the lookup for other agents. A running call gets a realtime status and no
 * duration, and an ended call gets the reverse. The entry is a snapshot, so a later change to the
 * call needs a new one.
 */
import { secondsBetween } from '@core/utils/date-utils.model';
import { formatClock } from '@core/utils/duration-format.model';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import {
  type CommunicationRequest,
  mapRequestAgent,
  type RequestAgent,
  type RequestOrigin,
} from '@data/communications/communication-request.model';
import { noCallOutcomeId } from '@data/dispositions/disposition.model';
import type { User } from '@data/users/user.model';
import { toCallStatus } from './call-interaction.model';
import {
  isConsultativeCall,
  isIncomingCall,
  isInternalCall,
  wasAnswered,
} from './call-rules.model';
import type { WebphoneCall } from './webphone-call.model';

type Context = {
  currentUser: User;
  businessNumber: BusinessNumber;
  businessNumbersCount: number;
  findUser: (guid: string) => User | undefined;
};

/**
 * Creates a temporary history entry for a call, shown until the service sends the final one.
 * Returns null for calls that don't appear in the history.
 */
export function createCallRequest(
  call: WebphoneCall,
  { currentUser, businessNumber, businessNumbersCount, findUser }: Context,
): CommunicationRequest | null {
  const { guid, startedParty, startDate, connectedDate, idleDate } = call;
  // A consultation carries the guid of its main call, so an entry for it would repeat the main
  // call's `requestGuid`.
  if (!guid || !startedParty || isConsultativeCall(call) || !currentUser.extension) return null;
  // Stays null while the call runs. The time counts from the start, not from the answer. A call
  // that ends at once gives 0, which is why the duration below is tested against null and not for
  // truthiness.
  const seconds = idleDate && secondsBetween(startDate, idleDate);
  return {
    requestGuid: guid,
    agent: mapRequestAgent(currentUser),
    businessNumber,
    businessNumbersCount,
    campaign: toRequestCampaign(call),
    client: { address: startedParty.number, callerKind: 'default', type: 'phoneNumber' },
    created: startDate.toISOString(),
    favorite: false,
    origin: toOrigin(call),
    read: false,
    respondedAt: connectedDate?.toISOString(),
    state: getRequestState(call),
    tags: [],
    type: 'call',
    wfstate: { state: 'open' },
    duration: seconds === null ? undefined : formatClock(seconds, { full: true }),
    users: listAgents(call, currentUser, findUser),
    availability: 'available',
    realtimeCallStatus: idleDate ? undefined : toCallStatus(call),
  };
}

/**
 * A campaign call without a chosen disposition gets `noCallOutcomeId`, so the id is filled in even
 * before the agent decides.
 */
export const toRequestCampaign = ({ campaign }: WebphoneCall) =>
  campaign
    ? { id: campaign.id, agentDispositionId: campaign.dispositionId ?? noCallOutcomeId }
    : undefined;

function getRequestState(call: WebphoneCall): CommunicationRequest['state'] {
  // An answered call stays 'connected' after it ends. An unanswered one counts as 'missed' or
  // 'noAnswer' even while it is still ringing.
  if (wasAnswered(call)) return 'connected';
  return isIncomingCall(call) ? 'missed' : 'noAnswer';
}

function toOrigin(call: WebphoneCall): RequestOrigin {
  // Checked first, because an internal call also has a direction and would otherwise be listed as
  // inbound or outbound.
  if (isInternalCall(call)) return 'internal';
  const origins = { Incoming: 'inbound', Outgoing: 'outbound', Outcamp: 'outcamp' } as const;
  return origins[call.direction];
}

/** Lists the users on the call, with the caller first. */
function listAgents(
  call: WebphoneCall,
  currentUser: User,
  findUser: Context['findUser'],
): RequestAgent[] | undefined {
  if (call.parties.length === 0) return undefined;
  const currentAgent = mapRequestAgent(currentUser);
  const otherAgents: RequestAgent[] = [];
  for (const { user } of call.parties) {
    if (user) otherAgents.push(findAgent(user.userGuid, findUser));
  }
  // On an incoming call, the first party that is a user is taken as the caller. With users A and B
  // the order is A, the current user, B. If no party is a user, only the current user is listed.
  if (!isIncomingCall(call)) return [currentAgent, ...otherAgents];
  const [caller, ...agentsAfterCaller] = otherAgents;
  return caller ? [caller, currentAgent, ...agentsAfterCaller] : [currentAgent];
}

/**
 * The party supplies only the guid, and the user is looked up again. An unknown user or one
 * without an extension throws, which makes the whole `createCallRequest` fail and not just drop
 * that agent.
 */
function findAgent(userGuid: string, findUser: Context['findUser']): RequestAgent {
  const user = findUser(userGuid);
  if (!user) throw new Error('call refers unknown user');
  if (!user.extension) throw new Error(`Unknown user extension ${userGuid}`);
  return mapRequestAgent(user);
}
