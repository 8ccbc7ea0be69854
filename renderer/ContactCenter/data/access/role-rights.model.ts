import type { UserActions } from '../users/user-actions.model';
import type { User } from '../users/user.model';

/** What the signed-in user may do with the members who have a particular role. */
export type RoleRights = {
  /** Whether the signed-in user may see details such as a member's business numbers. */
  mayViewDetails: boolean;
  mayInvite: boolean;
  mayEditProfile: boolean;
  /** Whether the signed-in user may edit a member's business numbers as well as their profile. */
  mayEditFully: boolean;
  mayChangeRole: boolean;
  mayDelete: boolean;
};

export const noRights: RoleRights = {
  mayViewDetails: false,
  mayInvite: false,
  mayEditProfile: false,
  mayEditFully: false,
  mayChangeRole: false,
  mayDelete: false,
};

type Rights = RoleRights & {
  mayEditSelf: boolean;
  isUserInManageMode: boolean;
};

const unrestricted = undefined;

/** Returns the actions in a user's menu, in menu order. */
export function listUserActions(
  user: User,
  { mayInvite, mayEditProfile, mayDelete, mayEditSelf, isUserInManageMode }: Rights,
): UserActions {
  const actions: UserActions = new Map();
  const mayInviteCopy = mayInvite && !user.is_legacy;
  if (mayInviteCopy) actions.set('copy', unrestricted);
  const restriction = { restrictedByManage: isUserInManageMode };
  if (user.is_me) {
    if (!mayEditSelf) return actions;
    actions.set('edit', restriction);
    if (!user.disableSelfResetPassword) actions.set('change-password', restriction);
    return actions;
  }
  if (mayEditProfile) {
    const mayManagerSetPassword = user.managerResetsPasswordMode === 'SetPassword';
    actions.set('edit', restriction);
    actions.set(mayManagerSetPassword ? 'change-password' : 'reset-password', restriction);
    actions.set('supervise', restriction);
  }
  if (mayDelete) actions.set('delete', restriction);
  return actions;
}
