/*
 * Checks which role the panel marks as chosen, which picks it emits, and when it saves and closes.
 * `open` replaces the API services and realtime sources with fakes, but not `UsersService`, the
 * users store or the toasts. A press on "Change" therefore runs from the component through the
 * real service to the fake `changeRole`, whose answer the test supplies. The tests find controls
 * by their visible text and wait after each press before they read the result.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { fake } from '@core/testing/fake';
import { ToastNotificationsQuery } from '@core/toasts/toast-notifications.query';
import type { OperationAnswer } from '@core/utils/operation-status.model';
import { NEVER, of } from 'rxjs';
import { RoleRightsService } from '../access/role-rights.service';
import { UserAccessControlService } from '../access/user-access-control.service';
import { defaultRestrictive } from '../roles/role-utils.model';
import { RolesApiService } from '../roles/roles-api.service';
import { ActiveStatusesQuery } from '../statuses/active-statuses.query';
import type { User } from '../users/user.model';
import { UsersApiService } from '../users/users-api.service';
import { UsersStore } from '../users/users.store';
import { SelectUserRoleComponent } from './select-user-role.component';

const createRole = (id: string, isCovered = true) => ({
  ...defaultRestrictive(`${id} role`),
  id,
  isCovered,
});
/**
 * The boss role is the only one that isn't covered, so outside invitations it is the one that
 * can't be picked.
 */
const roles = [createRole('sales'), createRole('support'), createRole('boss', false)];
const ann = { userGuid: 'ann', id: 7, first_name: 'Ann', role: 'sales', phones: [] };

/**
 * `answer` is what the fake API returns for a role change. Tests that never save can omit it.
 */
async function open(inputs: Record<string, unknown>, answer?: OperationAnswer<User[]>) {
  const changeRole = vi.fn(async () => answer);
  const providers = [
    fake(RolesApiService, { load: async () => roles }),
    fake(UserAccessControlService, {}),
    {
      provide: RoleRightsService,
      useValue: { getRights: (id: string) => ({ mayInvite: id === 'support' }) },
    },
    { provide: UsersApiService, useValue: { getAll: async () => [ann], changeRole } },
    fake(RealtimeEventsService, { missedEvents$: NEVER, subscribeForContactUpdates: () => NEVER }),
    fake(ActiveStatusesQuery, { selectMain: () => NEVER, selectInnerPresence: () => NEVER }),
    {
      provide: ConfigStateQuery,
      useValue: {
        $userGuid: of('me'),
        $managerInfo: of(undefined),
        selectSignal: () => signal(''),
      },
    },
  ];
  TestBed.configureTestingModule({ providers });
  const fixture = TestBed.createComponent(SelectUserRoleComponent);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  const closed = vi.fn();
  fixture.componentInstance.undoChanges.subscribe(closed);
  const element: HTMLElement = fixture.nativeElement;
  // Compares the whole trimmed text, so "Change" can't match a longer label that contains it.
  const find = (text: string) =>
    [...element.querySelectorAll<HTMLElement>('button, mat-radio-button')].find(
      ({ textContent }) => textContent.trim() === text,
    );
  // The roles load asynchronously, and there is no radio button to press before they arrive. Each
  // test's list includes the sales role, even where it can't be selected.
  await vi.waitFor(() => expect(find('sales role')).toBeTruthy());
  await fixture.whenStable();
  return {
    changeRole,
    closed,
    element,
    fixture,
    press: async (text: string) => {
      const target = find(text);
      // A radio button reacts through its inner input, whereas a plain button has none and is
      // clicked itself. If no control has this text, nothing happens, so the test has to assert
      // the effect.
      (target?.querySelector('input') ?? target)?.click();
      await fixture.whenStable();
    },
    chosen: () => element.querySelector('.mat-mdc-radio-checked')?.textContent.trim(),
    toasts: () =>
      TestBed.inject(ToastNotificationsQuery)
        .getAll()
        .map(({ message }) => message),
  };
}

it('saves the selected role even if a colleague changes the role at the same time', async () => {
  const updated = { ...ann, role: 'support' } as unknown as User;
  const panel = await open({ user: 'ann', showButtons: true }, { status: 'upd', data: [updated] });
  expect(panel.chosen()).toBe('sales role');
  // Nothing has been picked yet, so `newRole` is undefined and there is nothing to save, although
  // the current role is shown as chosen.
  await panel.press('Change');
  expect(panel.changeRole).not.toHaveBeenCalled();
  await panel.press('support role');
  // This changes the user's record but neither `user` nor `selectedRole`, the two inputs that
  // reset the pick. So support stays chosen, and still counts as new compared with boss.
  TestBed.inject(UsersStore).update('ann', { role: 'boss' });
  await panel.fixture.whenStable();
  expect(panel.chosen()).toBe('support role');
  await panel.press('Change');
  // The component passes on the guid "ann", but the API receives the id 7 as a string, so the
  // conversion in between is covered too.
  expect(panel.changeRole).toHaveBeenCalledWith(['7'], 'support');
  expect(panel.closed).toHaveBeenCalledWith(false);
  expect(panel.toasts()).toEqual(['Role of Ann has been successfully changed']);
});

it('shows a refusal once, and keeps the selected role', async () => {
  const panel = await open(
    { user: 'ann', showButtons: true },
    { status: 'fupd', message: 'Ann has left' },
  );
  await panel.press('support role');
  await panel.press('Change');
  // Comparing the whole list makes the test fail if the refusal is shown twice. The component
  // itself only opens a toast on success.
  expect(panel.toasts()).toEqual(['Ann has left']);
  expect(panel.closed).not.toHaveBeenCalled();
  expect(panel.chosen()).toBe('support role');
});

it('works as a form field, whose value can be the legacy role', async () => {
  const panel = await open({ selectedRole: 'LEGACY_FAKE_ID', addLegacy: true });
  const selected = vi.fn();
  panel.fixture.componentInstance.selected.subscribe(selected);
  expect(panel.chosen()).toBe('Legacy');
  // Must not emit anything, which the list of calls below confirms by containing support alone.
  await panel.press('boss role'); // The signed-in user may not assign this role
  await panel.press('support role');
  expect(selected.mock.calls).toEqual([['support']]);
  // A new input value discards the earlier pick. Without that reset, support would stay chosen
  // instead of sales.
  panel.fixture.componentRef.setInput('selectedRole', 'sales');
  await panel.fixture.whenStable();
  expect(panel.chosen()).toBe('sales role');
});

it('for an invitation, only roles that new members may have can be selected', async () => {
  const panel = await open({ isInvitation: true });
  const selected = vi.fn();
  panel.fixture.componentInstance.selected.subscribe(selected);
  // Sales is covered, but an invitation goes by `mayInvite`, which the fake rights grant to
  // support alone. So this press must emit nothing.
  await panel.press('sales role');
  await panel.press('support role');
  expect(selected.mock.calls).toEqual([['support']]);
});
