import { TWO_FACTOR_CODE } from './console/console.ts';
import { type Scenario } from './scenario/scenario.ts';
import { type User } from './scenario/users.ts';

const remarksOn = ({ hasTwoFactor, onboardingState, access }: User): string =>
  [
    hasTwoFactor && `, then the code ${TWO_FACTOR_CODE}`,
    onboardingState === 1 && ', on the first day',
    !access.all && access.calls.length === 0 && ', without a business number',
  ]
    .filter(Boolean)
    .join('');

/** Lists the logins, one a line: an administrator, an agent and a manager first. */
export function describeLogins({ users }: Scenario): string {
  return [...users.values()]
    .filter((user, place) => place < 3 || (!user.isDeleted && remarksOn(user) !== ''))
    .map((user) => `  ${user.email}  (${user.roleId}${remarksOn(user)})`)
    .join('\n');
}
