import {
  type InteractionDataEvent,
  isUserStillConnected,
  type RequestUser,
  type SessionSupervisionMode,
} from '@core/realtime/interaction-event.model';
import { isCoachedByOther } from '@data/live-calls/live-call.model';
import { getFullUserName } from '@data/users/user-rules.model';
import type { User } from '@data/users/user.model';

export type SuperviseRequest = {
  command: SessionSupervisionMode;
  /** The guid of the live call. */
  guid: string;
  telNodeId: string;
};

export type CallPerson = {
  name: string;
  avatar: string;
  phone: string;
  isSupervisor: boolean;
  role?: string;
  roleName?: string;
  /** The supervision mode, if the person is a supervisor. */
  supervisorRole?: SessionSupervisionMode;
};

/** Returns undefined for deleted users, and while the users are loading. */
type FindUser = (guid: string) => User | undefined;

export const getConnectedUsers = ({ interaction }: InteractionDataEvent): RequestUser[] =>
  interaction?.users?.filter(isUserStillConnected) ?? [];

const toColleague = (user: User): CallPerson => ({
  name: getFullUserName(user),
  avatar: user.avatars?.default_url ?? '',
  phone: '',
  isSupervisor: user.is_supervisor,
  role: user.role,
  roleName: user.roleName,
});

const toOutsider = ({ name = '', phone = '' }: Partial<RequestUser>): CallPerson => ({
  name,
  avatar: '',
  phone,
  isSupervisor: false,
});

export function describeAgent(call: InteractionDataEvent, findUser: FindUser): CallPerson {
  const connectedUsers = getConnectedUsers(call);
  const connectedColleague = connectedUsers.find(({ phone }) => !phone);
  const user = findUser(connectedColleague?.guid ?? '');
  return user ? toColleague(user) : toOutsider(connectedUsers[0] ?? {});
}

/** Takes the client's name from the CRM system that has been connected the longest. */
export function describeClient({
  interaction,
  crmResolvedContacts,
}: InteractionDataEvent): CallPerson {
  const [contact] = (crmResolvedContacts?.contacts ?? []).toSorted((a, b) =>
    a.systemConnectedDate && b.systemConnectedDate
      ? Date.parse(a.systemConnectedDate) - Date.parse(b.systemConnectedDate)
      : 0,
  );
  return toOutsider({ name: contact?.fullName, phone: interaction?.clientAddress });
}

export function describeSupervisors(
  { supervisorInfos }: InteractionDataEvent,
  findUser: FindUser,
): CallPerson[] {
  const supervisors: CallPerson[] = [];
  for (const { guid, role } of supervisorInfos ?? []) {
    const user = findUser(guid);
    if (user) supervisors.push({ ...toColleague(user), supervisorRole: role });
  }
  return supervisors;
}

/**
 * Returns the client, the supervisors who have barged in, and the agents. Returns an empty list if
 * only two people are on the call.
 */
export function describeConference(call: InteractionDataEvent, findUser: FindUser): CallPerson[] {
  const connectedUsers = getConnectedUsers(call);
  const bargingInfos = (call.supervisorInfos ?? []).filter(({ role }) => role === 'BargeIn');
  const hasAgent = connectedUsers.length > 0;
  const clientCount = 1;
  const participantCount = clientCount + connectedUsers.length + bargingInfos.length;
  const isConference = hasAgent && participantCount > 2;
  if (!isConference) return [];
  const supervisors = describeSupervisors({ ...call, supervisorInfos: bargingInfos }, findUser);
  const agents = connectedUsers
    .map((connectedUser) => describeConnectedUser(connectedUser, findUser))
    .filter((agent) => agent !== null);
  return [describeClient(call), ...supervisors, ...agents];
}

function describeConnectedUser(connectedUser: RequestUser, findUser: FindUser): CallPerson | null {
  if (connectedUser.phone) return toOutsider(connectedUser);
  const user = findUser(connectedUser.guid ?? '');
  return user ? toColleague(user) : null;
}

/**
 * Returns whether the call is on hold or being transferred. The last event isn't enough to tell,
 * because other events can follow while the call is still on hold.
 */
export function getHoldEvent({ interaction }: InteractionDataEvent): 'hold' | 'transfer' | null {
  const { evt, dynamicRequestState } = interaction ?? {};
  if (evt === 'transfer') return 'transfer';
  return evt === 'hold' || dynamicRequestState === 'hold' ? 'hold' : null;
}

export type SuperviseRules = {
  /** True while the call is on hold or being transferred, and for the user's own call. */
  isBlocked: boolean;
  /** True if another supervisor is coaching the agent. */
  isWhisperBusy: boolean;
};

export function getSuperviseRules(
  call: InteractionDataEvent,
  currentUserGuid: string,
): SuperviseRules {
  const isOwnCall = getConnectedUsers(call).some(({ guid }) => !!guid && guid === currentUserGuid);
  return {
    isBlocked: getHoldEvent(call) !== null || isOwnCall,
    isWhisperBusy: isCoachedByOther(call, currentUserGuid),
  };
}
