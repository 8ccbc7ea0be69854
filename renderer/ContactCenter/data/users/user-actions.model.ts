/** The actions in the rows and cards of users, in menu order. */
export const offeredUserActions = [
  'edit',
  'copy',
  'supervise',
  'reset-password',
  'change-password',
  'delete',
] as const;

export type OfferedUserAction = (typeof offeredUserActions)[number];
/** The actions that concern a user's account. A divider separates them from the other actions. */
export const accountActions: readonly OfferedUserAction[] = [
  'reset-password',
  'change-password',
  'delete',
];

/** "view" is triggered by a click on the row itself. */
export type UserAction = OfferedUserAction | 'view';

/**
 * The actions that are shown for a user. `restrictedByManage` disables an action, because managers
 * can't use it on their own profile in manage mode. "copy" is never disabled, so its value is
 * undefined.
 */
export type UserActions = Map<UserAction, { restrictedByManage: boolean } | undefined>;

/** Emitted when the user chooses an action. The parent component performs it. */
export type UserActionEvent = { guid: string; action: UserAction; isMe: boolean };

export const userActionLabels: Readonly<Record<UserAction, string>> = {
  copy: 'Duplicate settings and invite a new user',
  delete: 'Delete',
  edit: 'Edit',
  supervise: 'Supervise',
  view: 'View',
  'change-password': 'Change password',
  'reset-password': 'Reset password',
};
