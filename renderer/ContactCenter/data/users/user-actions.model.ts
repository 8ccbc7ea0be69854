/** What rows and cards offer to do with a user, in their order. */
export const offeredUserActions = [
  'edit',
  'copy',
  'supervise',
  'reset-password',
  'change-password',
  'delete',
] as const;

export type OfferedUserAction = (typeof offeredUserActions)[number];
/** Set off from the others. */
export const accountActions: readonly OfferedUserAction[] = [
  'reset-password',
  'change-password',
  'delete',
];

/** "view" is a click on the row itself. */
export type UserAction = OfferedUserAction | 'view';

/** By action that may be taken on a user. "copy" is never restricted and has no value. */
export type UserActions = Map<UserAction, { restrictedByManage: boolean } | undefined>;

/** An action that was chosen. Whoever shows the user carries it out. */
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
