import type { UserAction, UserActions } from '../users/user-actions.model';
import { listButtons, listMenuItems } from './user-card.model';

const allow = (allowed: UserAction[], restrictedByManage = false): UserActions =>
  new Map(
    allowed.map((action) => [action, action === 'copy' ? undefined : { restrictedByManage }]),
  );

it.each<[UserAction[], string[]]>([
  [
    ['copy', 'edit', 'reset-password', 'supervise', 'delete'],
    ['Edit', 'Duplicate', 'Supervise', '|', 'Reset password', 'Delete user'],
  ],
  [
    ['copy', 'edit', 'change-password'],
    ['Edit', 'Duplicate', 'Change password'],
  ],
  [
    ['copy', 'delete'],
    ['Duplicate', '|', 'Delete user'],
  ],
  [['delete'], ['Delete user']],
])('shows a menu for the allowed actions %o', (allowed, labels) => {
  const items = listMenuItems(allow(allowed));
  expect(items.flatMap(({ label, startsGroup }) => (startsGroup ? ['|', label] : label))).toEqual(
    labels,
  );
});

it('in manage mode, managers can only duplicate their own card', () => {
  const items = listMenuItems(allow(['copy', 'edit', 'reset-password', 'delete'], true));
  expect(items.filter(({ disabled }) => !disabled).map(({ action }) => action)).toEqual(['copy']);
  expect(items[0]?.tooltip).toBe('Unavailable for your own profile');
});

it.each<[string, boolean, UserAction[], string[]]>([
  ['a user who may only be deleted', false, ['delete'], ['(Reset password)', 'Delete']],
  [
    'a user whose password is set by managers',
    false,
    ['change-password'],
    ['Change password', '(Delete)'],
  ],
  [
    'a user who may not change their own password',
    true,
    ['copy'],
    ['(You cannot change your password. Please contact your administrator for assistance.)'],
  ],
])('shows the buttons of %s', (_, isMe, allowed, tooltips) => {
  const buttons = listButtons(allow(allowed), isMe);
  expect(buttons.map(({ disabled, tooltip }) => (disabled ? `(${tooltip})` : tooltip))).toEqual(
    tooltips,
  );
});
