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
  const connected = getConnectedUsers(call);
  const user = findUser(connected.find(({ phone }) => !phone)?.guid ?? '');
  return user ? toColleague(user) : toOutsider(connected[0] ?? {});
}

/** Takes the client's name from the CRM system that was connected first. */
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
  return (supervisorInfos ?? []).flatMap(({ guid, role }) => {
    const user = findUser(guid);
    return user ? { ...toColleague(user), supervisorRole: role } : [];
  });
}

/**
 * Returns the client, the supervisors who have barged in, and the agents. Returns an empty list for a
 * call between only two people, because that isn't a conference.
 */
export function describeConference(call: InteractionDataEvent, findUser: FindUser): CallPerson[] {
  const connected = getConnectedUsers(call);
  const bargingInfos = (call.supervisorInfos ?? []).filter(({ role }) => role === 'BargeIn');
  if (!connected.length || connected.length + bargingInfos.length < 2) return [];
  const agents = connected.flatMap((party) => {
    if (party.phone) return toOutsider(party);
    const user = findUser(party.guid ?? '');
    return user ? toColleague(user) : [];
  });
  const supervisors = describeSupervisors({ ...call, supervisorInfos: bargingInfos }, findUser);
  return [describeClient(call), ...supervisors, ...agents];
}

/** Checks the call's state as well as its last event, because a held call can have a later event. */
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

export function getSuperviseRules(call: InteractionDataEvent, userGuid: string): SuperviseRules {
  const isUser = ({ guid }: { guid?: string }) => !!guid && guid === userGuid;
  return {
    isBlocked: getHoldEvent(call) !== null || getConnectedUsers(call).some(isUser),
    isWhisperBusy: isCoachedByOther(call, userGuid),
  };
}
