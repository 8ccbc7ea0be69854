import type { User } from '@data/users/user.model';
import { getFullUserName } from '@data/users/user-rules.model';
import { WebphoneSupervisionCallUtils } from '../../calls/call-rules.model';
import type { WebphoneCall } from '../../calls/webphone-call.model';

/**
 * Each notice contains the name of the supervisor, or the number of supervisors if there are
 * several.
 */
export type SupervisionNotices = {
  barge?: string;
  coach?: string;
  intercept?: string;
};

const nameSupervisor = (user: User | null | undefined) => getFullUserName(user) || 'Supervisor';

/**
 * Returns who has intercepted the call and who is supervising it. The result leaves out the people
 * who are supervising the call if the user is one of them.
 */
export function getSupervisionNotices(call: WebphoneCall): SupervisionNotices {
  const { parties, interceptorParty } = call.supervision;
  const intercept = interceptorParty ? nameSupervisor(interceptorParty) : undefined;
  const isUserSupervising = WebphoneSupervisionCallUtils.isSupervisionCall(call);
  if (isUserSupervising) return { intercept };
  return {
    barge: nameOrCountSupervisors(parties.BargeIn),
    coach: nameOrCountSupervisors(parties.Whisper),
    intercept,
  };
}

function nameOrCountSupervisors(supervisors: readonly { user: User }[] = []): string | undefined {
  const [supervisor] = supervisors;
  if (!supervisor) return undefined;
  return supervisors.length > 1
    ? `${supervisors.length}Supervisors`
    : nameSupervisor(supervisor.user);
}
