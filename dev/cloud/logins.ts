import { TWO_FACTOR_CODE } from './console/console.ts';
import { type Scenario } from './scenario/scenario.ts';

/** Whom to sign in as, one a line: an administrator, an agent and a manager. */
export function describeLogins({ users }: Scenario): string {
  return [...users.values()]
    .slice(0, 3)
    .map(({ email, roleId, hasTwoFactor }) => {
      const code = hasTwoFactor ? `, then the code ${TWO_FACTOR_CODE}` : '';
      return `  ${email}  (${roleId}${code})`;
    })
    .join('\n');
}
