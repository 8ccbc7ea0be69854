import { UserTexts } from '../user-details/user-details.model';
import {
  accountActions,
  type OfferedUserAction,
  offeredUserActions,
  userActionLabels,
  type UserActions,
} from '../users/user-actions.model';

export type UserCardItem = {
  action: OfferedUserAction;
  label: string;
  tooltip: string | null;
  disabled: boolean;
  /** Whether there is a divider above the item. */
  startsGroup: boolean;
};

const menuLabels: Partial<Record<OfferedUserAction, string>> = {
  copy: 'Duplicate',
  delete: 'Delete user',
};

const NO_OWN_PASSWORD =
  'You cannot change your password. Please contact your administrator for assistance.';

function toItem(action: OfferedUserAction, actions: UserActions): UserCardItem {
  const isLockedForOwnProfile = !!actions.get(action)?.restrictedByManage;
  return {
    action,
    label: menuLabels[action] ?? userActionLabels[action],
    tooltip: isLockedForOwnProfile
      ? UserTexts.RESTRICTED_FOR_OWIN_PROFILE
      : userActionLabels[action],
    disabled: isLockedForOwnProfile || !actions.has(action),
    startsGroup: false,
  };
}

export function listMenuItems(actions: UserActions): UserCardItem[] {
  const isAllowed = (action: OfferedUserAction) => actions.has(action);
  const actionBelowDivider = accountActions.find(isAllowed);
  const hasDivider =
    isAllowed('delete') &&
    (isAllowed('reset-password') || isAllowed('copy') || isAllowed('supervise'));
  return offeredUserActions.filter(isAllowed).map((action) => {
    const item = toItem(action, actions);
    return {
      ...item,
      tooltip: action === 'copy' ? null : item.tooltip,
      startsGroup: hasDivider && action === actionBelowDivider,
    };
  });
}

/** Returns the menu items that replace a card's buttons in a narrow window. */
export function listAccountItems(actions: UserActions): UserCardItem[] {
  return accountActions
    .filter((action) => actions.has(action))
    .map((action) => {
      const item = toItem(action, actions);
      const isTooltipRedundant = action === 'delete' && !item.disabled;
      return isTooltipRedundant ? { ...item, tooltip: null } : item;
    });
}

/** Returns a card's buttons. The buttons of actions that aren't allowed are disabled. */
export function listButtons(actions: UserActions, isMe: boolean): UserCardItem[] {
  const mayChangePassword = actions.has('change-password');
  if (isMe) {
    const passwordButton = toItem('change-password', actions);
    return [mayChangePassword ? passwordButton : { ...passwordButton, tooltip: NO_OWN_PASSWORD }];
  }
  const passwordAction = mayChangePassword ? 'change-password' : 'reset-password';
  return [toItem(passwordAction, actions), toItem('delete', actions)];
}
