import { UserTexts } from '../../user-details/user-details.model';
import {
  accountActions,
  type OfferedUserAction,
  offeredUserActions,
  userActionLabels,
  type UserActions,
} from '../../users/user-actions.model';

export type RowButton = {
  action: OfferedUserAction;
  tooltip: string;
  disabled: boolean;
  /** Whether there is a divider before the button. */
  startsGroup: boolean;
};

/**
 * The disabled buttons for members whom the signed-in user can't change. "change-password" is left
 * out, because a row never shows both "reset-password" and "change-password".
 */
const lockedActions = offeredUserActions.filter((action) => action !== 'change-password');

function addDivider(buttons: Omit<RowButton, 'startsGroup'>[]): RowButton[] {
  const firstAccountIndex = buttons.findIndex(({ action }) => accountActions.includes(action));
  return buttons.map((button, index) => ({
    ...button,
    startsGroup: index > 0 && index === firstAccountIndex,
  }));
}

export function listRowButtons(actions: UserActions): RowButton[] {
  if (actions.size === 0) {
    const tooltip = 'Insufficient permissions to access the controls for this role';
    return addDivider(lockedActions.map((action) => ({ action, tooltip, disabled: true })));
  }
  const allowedActions = offeredUserActions.filter((action) => actions.has(action));
  return addDivider(
    allowedActions.map((action) => {
      const isLockedForOwnProfile = !!actions.get(action)?.restrictedByManage;
      const tooltip = isLockedForOwnProfile
        ? UserTexts.RESTRICTED_FOR_OWIN_PROFILE
        : userActionLabels[action];
      return { action, tooltip, disabled: isLockedForOwnProfile };
    }),
  );
}
