import { superviseModeToEvent, userActionToEvent } from './analytics-names.model';

it('names events after what was done', () => {
  expect(superviseModeToEvent('Intercept')).toBe('Intercept_Mode');
  expect(superviseModeToEvent('toString')).toBeUndefined();
  expect(userActionToEvent('reset-password', 'List')).toBe('Reset_Password_User_List');
  expect(userActionToEvent('change-password', 'List')).toBe('');
  expect(userActionToEvent('edit', '')).toBe('');
});
