import type { User } from '@data/users/user.model';
import { getFullUserName } from '@data/users/user-rules.model';
import type { WebphoneCall } from '../../calls/webphone-call.model';

/** Each notice contains the name of the supervisor, or the number of supervisors if there are several. */
export type SupervisionNotices = {
  barge?: string;
  coach?: string;
  intercept?: string;
};

const nameSupervisor = (user: User | null | undefined) => getFullUserName(user) || 'Supervisor';

/** Returns who is supervising the user's call, or nothing if the user is the one supervising. */
export function getSupervisionNotices({ supervision }: WebphoneCall): SupervisionNotices {
  const { command, parties, interceptorParty } = supervision;
  const isUserSupervising = !!command && command !== 'Intercept';
  return {
    barge: isUserSupervising ? undefined : nameOrCountSupervisors(parties.BargeIn),
    coach: isUserSupervising ? undefined : nameOrCountSupervisors(parties.Whisper),
    intercept: interceptorParty ? nameSupervisor(interceptorParty) : undefined,
  };
}

function nameOrCountSupervisors(supervisors: readonly { user: User }[] = []): string | undefined {
  const [supervisor] = supervisors;
  if (!supervisor) return undefined;
  return supervisors.length > 1
    ? `${supervisors.length}Supervisors`
    : nameSupervisor(supervisor.user);
}
