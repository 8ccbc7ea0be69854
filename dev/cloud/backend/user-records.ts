/*
 * Turns a scenario user into a plain object ready for a JSON answer, seen from the viewer: `is_me`
 * depends on who asks.
 */
import { type Scenario, type User } from '../scenario/scenario.ts';

type Reader = { origin: string; viewer: User };

/** A user as the REST answers carry it. */
export function toUserRecord(scenario: Scenario, user: User, { viewer }: Reader): unknown {
  // The role may be missing from the map. Then `roleName` is undefined, which JSON leaves out, and
  // `is_supervisor` falls back to false.
  const role = scenario.roles.get(user.roleId);
  return {
    id: user.id,
    userGuid: user.guid,
    login: user.email,
    email: user.email,
    first_name: user.firstName,
    last_name: user.lastName,
    extension: user.extension,
    phones: user.phones,
    role: user.roleId,
    roleName: role?.name,
    timezone_id: user.timezone,
    is_me: user.guid === viewer.guid,
    is_supervisor: role?.supervisorWorkplace.includes('full') ?? false,
    is_legacy: false,
    is_deleted: user.isDeleted,
    created_at: user.createdAt.toISOString(),
    last_login: user.lastLogin?.toISOString(),
    non_us_country: false,
    disableSelfResetPassword: false,
    managerResetsPasswordMode: 'SetPassword',
  };
}
