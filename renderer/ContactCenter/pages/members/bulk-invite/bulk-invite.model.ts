import type { BulkInviteAgent } from '@data/users/bulk-invite.model';
import { UserRole } from '@data/users/user.model';
import { generateEmail, splitFullName } from '../validation/invitation.model';

/** What is typed for an invitation. */
export type BulkInviteValue = {
  /** All logins end with it. */
  domain: string;
  /** Shared by all. */
  password: string;
  /** Names, of which some may still be empty. */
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
