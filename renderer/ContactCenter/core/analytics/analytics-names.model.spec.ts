/*
 * Checks the two lookup functions, including inputs without an event: an inherited property name,
 * an action without an entry and an empty suffix.
 */
import { superviseModeToEvent, userActionToEvent } from './analytics-names.model';

it("derives an event's name from the user's action", () => {
  expect(superviseModeToEvent('Intercept')).toBe('Intercept_Mode');
  expect(superviseModeToEvent('toString')).toBeUndefined();
  expect(userActionToEvent('reset-password', 'List')).toBe('Reset_Password_User_List');
  expect(userActionToEvent('change-password', 'List')).toBe('');
  expect(userActionToEvent('edit', '')).toBe('');
});
