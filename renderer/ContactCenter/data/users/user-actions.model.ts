/** What can be done with a user. "view" is for lists alone. */
export type UserAction =
  'copy' | 'edit' | 'change-password' | 'reset-password' | 'supervise' | 'delete' | 'view';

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
