import { TWO_FACTOR_CODE } from './console/console.ts';
import { teamLeadRoleId } from './scenario/company/custom-roles.ts';
import { type Scenario } from './scenario/scenario.ts';
import { type User } from './scenario/users.ts';

const remarksOn = ({ hasTwoFactor, onboardingState, access, roleId }: User): string =>
  [
    hasTwoFactor && `, then the code ${TWO_FACTOR_CODE}`,
    onboardingState === 1 && ', on the first day',
    roleId === teamLeadRoleId && ', changes roles, but can give few rights',
    !access.all && access.calls.length === 0 && ', without a business number',
  ]
    .filter(Boolean)
    .join('');

/**
 * Lists logins for developers, one per line: an administrator, an agent, a manager, and all users
 * with special settings.
 */
export function describeLogins({ users, roles }: Scenario): string {
  const toRoleName = ({ roleId }: User) => {
    const role = roles.get(roleId);
    const hasReadableId = role?.isDefault; // "TenantAgent", for example. Other ids are guids.
    return hasReadableId ? roleId : role?.name;
  };
  const allUsers = [...users.values()];
  const mainUsers = allUsers.slice(0, 3);
  const unusualUsers = allUsers
    .slice(3)
    .filter((user) => !user.isDeleted && remarksOn(user) !== '');
  return [...mainUsers, ...unusualUsers]
    .map((user) => `  ${user.email}  (${toRoleName(user)}${remarksOn(user)})`)
    .join('\n');
}
