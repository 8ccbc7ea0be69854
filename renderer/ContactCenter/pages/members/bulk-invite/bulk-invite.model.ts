import type { BulkInviteAgent } from '@data/users/bulk-invite.model';
import { UserRole } from '@data/users/user.model';
import { generateEmail, splitFullName } from '../validation/invitation.model';

export type BulkInviteValue = {
  /** The part of all logins after the @. */
  domain: string;
  /** The first password of all agents. */
  password: string;
  /** The full names. Some may still be empty. */
  users: readonly string[];
};

export const DefaultPasswordLength = 20;
export const MaxInvitesPerBulk = 50;

export const toAgents = ({ domain, password, users }: BulkInviteValue): BulkInviteAgent[] =>
  users
    .filter((name) => name.trim())
    .map((name) => ({
      ...splitFullName(name),
      login: generateEmail(name, domain),
      password,
      roleId: UserRole.TenantAgent,
    }));
