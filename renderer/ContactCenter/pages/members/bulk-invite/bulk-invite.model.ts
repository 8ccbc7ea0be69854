import type { BulkInviteAgent } from '@data/users/bulk-invite.model';
import { UserRole } from '@data/users/user.model';
import { generateEmail, splitFullName } from '../validation/invitation.model';

export type BulkInviteValue = {
  /** The part after the @, which is the same for all logins. */
  domain: string;
  /** The initial password of all agents. */
  password: string;
  /** The agents' full names. */
  users: readonly string[];
};

export const DefaultPasswordLength = 20;
export const MaxInvitesPerBulk = 50;

export const toAgents = ({ domain, password, users }: BulkInviteValue): BulkInviteAgent[] =>
  users.map((name) => ({
    ...splitFullName(name),
    login: generateEmail(name, domain),
    password,
    roleId: UserRole.TenantAgent,
  }));
