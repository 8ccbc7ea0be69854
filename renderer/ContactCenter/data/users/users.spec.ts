/*
 * Runs the users store, query and service together against a faked API, a faked event stream and a
 * faked configuration. The path under test starts at a query subscription, which loads the users,
 * and goes on through realtime events and service operations that change the same store. Each test
 * calls `setUp` for its own injector, so no store state passes from one test to the next. The two
 * fixture users are shared, so tests that need other values spread them into copies.
 */
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import type { ContactOperationEvent } from '@core/realtime/contact-operation-event.model';
import { type MissedEvents, RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { fake } from '@core/testing/fake';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { firstValueFrom, of, Subject } from 'rxjs';
import type { User } from './user.model';
import { UsersApiService } from './users-api.service';
import { UsersQuery } from './users.query';
import { UsersService } from './users.service';

/**
 * `fields` comes last and so overrides the defaults. The cast lets a test leave out fields of
 * `User` that it doesn't need.
 */
const createUser = (userGuid: string, fields: Partial<User> = {}) =>
  ({ userGuid, id: 7, email: '', login: '', phones: [], role: 'TenantAgent', ...fields }) as User;
/**
 * The id differs from the default 7, so a test can tell whether the guid was translated into this
 * user's own id.
 */
const ann = createUser('ann', { id: 12, extension: '101', avatars: { small_url: 'a' } });
/**
 * Has the same extension and role as `ann`, so a lookup or count that included deleted users would
 * give a different result.
 */
const gone = createUser('gone', { is_deleted: true, extension: '101' });

/**
 * `api` is spread after the default `getAll`, so a test can replace it or add the one operation it
 * calls.
 */
function setUp(api: Partial<UsersApiService> = {}) {
  const events$ = new Subject<{ ContactOperationEvent: ContactOperationEvent }>();
  const missedEvents$ = new Subject<MissedEvents>();
  const openDefaultError = vi.fn();
  const providers = [
    fake(UsersApiService, { getAll: async () => [gone, ann], ...api }),
    fake(RealtimeEventsService, { subscribeForContactUpdates: () => events$, missedEvents$ }),
    fake(ConfigStateQuery, { $userGuid: of('ann'), $usersBatchLimit: of(1) }),
    fake(ToastNotificationsService, { openDefaultError }),
  ];
  // The fakes must be registered before the first `inject`, because the real store and service
  // take their dependencies when they are created.
  TestBed.configureTestingModule({ providers });
  return {
    usersQuery: TestBed.inject(UsersQuery),
    usersService: TestBed.inject(UsersService),
    publish: (event: ContactOperationEvent) => events$.next({ ContactOperationEvent: event }),
    missedEvents$,
    openDefaultError,
  };
}

it('finds users by extension, except deleted ones', async () => {
  const { usersQuery } = setUp();
  // Nothing has called for a load before this line; subscribing to the query is enough. A lookup
  // by extension ignores the plus sign, whereas `selectByNumber` finds the extension only without
  // it.
  expect(await firstValueFrom(usersQuery.selectByExtension('+101'))).toBe(ann);
  expect(await firstValueFrom(usersQuery.selectByNumber('+101'))).toBeUndefined();
  expect(await firstValueFrom(usersQuery.selectByNumber('101'))).toBe(ann);
  expect(await firstValueFrom(usersQuery.selectAllDeletedUsers())).toEqual([gone]);
  expect(await firstValueFrom(usersQuery.selectCountByRole())).toEqual({ TenantAgent: 1 });
});

it('updates the users from events', async () => {
  const { usersQuery, usersService, publish } = setUp();
  await firstValueFrom(usersQuery.selectAllExistingUsers());
  const record = { UserGuid: 'bob', Id: 8, FirstName: 'Bob', Phones: ['1'], Role: 'TenantAgent' };
  const bob = record as NonNullable<ContactOperationEvent['createdUsers']>[number];

  // Bob is created and updated in one event, and the result needs both parts: id 8 from the
  // creation and the last name from the update. Ann is already stored, so a creation event for her
  // must leave the very same object in place.
  publish({
    createdUsers: [bob, { ...bob, UserGuid: 'ann' }],
    updatedUsers: [{ ...bob, LastName: 'Lee' }],
  });
  expect(usersQuery.getEntity('bob')).toMatchObject({ id: 8, last_name: 'Lee', is_me: false });
  expect(usersQuery.getEntity('ann')).toBe(ann);

  usersService.setActive('ann');
  // Deleting the active user also clears the active id. A guid that isn't in the store is skipped
  // and doesn't create an entry.
  publish({ deletedUserGuids: ['ann', 'unknown'] });
  expect(usersQuery.getEntity('ann')).toMatchObject({ is_deleted: true, avatars: undefined });
  expect(usersQuery.getActiveId()).toBeNull();
  expect(usersQuery.hasEntity('unknown')).toBe(false);
});

it('applies events that arrive during the load after it', async () => {
  // Holds the load open, so that the deletion is published while the store is still empty. The
  // answer then still lists Ann as existing; applied too early, the deletion would find nobody to
  // mark and be lost.
  const answer = Promise.withResolvers<User[]>();
  const { usersQuery, publish } = setUp({ getAll: () => answer.promise });
  const loading = firstValueFrom(usersQuery.selectAllExistingUsers());
  publish({ deletedUserGuids: ['ann'] });
  answer.resolve([ann, createUser('bob')]);
  await loading;
  await vi.waitFor(() => expect(usersQuery.getExistingUser('ann')).toBeUndefined());
  expect(usersQuery.getExistingUser('bob')).toBeDefined();
});

it('reloads the users after events were missed', async () => {
  const getAll = vi.fn(async () => [ann]);
  const { usersQuery, missedEvents$ } = setUp({ getAll });
  await firstValueFrom(usersQuery.selectAllExistingUsers());
  // The new answer holds for one call only, so the first load has to be finished before it is set.
  getAll.mockResolvedValueOnce([{ ...ann, extension: '102' }, createUser('bob')]);
  missedEvents$.next('break');
  await vi.waitFor(() => expect(usersQuery.hasEntity('bob')).toBe(true));
  expect(usersQuery.getEntity('ann')?.extension).toBe('102');
});

describe('an operation on a user', () => {
  it('loads the users first if there are none, and marks the user as in progress', async () => {
    const changeRole = vi.fn(async () => ({
      status: 'upd' as const,
      data: [{ ...ann, role: 'sales' }],
    }));
    const { usersQuery, usersService } = setUp({ changeRole });
    const marks: boolean[] = [];
    usersQuery.selectUserInProgress('ann').subscribe((mark) => marks.push(mark));
    // No load precedes this call, yet the API expects the numeric id as text: the service must
    // load the users to turn guid 'ann' into '12'. The role in the store then comes from the
    // answer's `data`.
    await usersService.changeRole(['ann'], 'sales');
    expect(changeRole).toHaveBeenCalledWith(['12'], 'sales');
    expect(usersQuery.getEntity('ann')?.role).toBe('sales');
    expect(marks.slice(-2)).toEqual([true, false]);
  });

  it('keeps deleted users in the store, but marks them as deleted', async () => {
    const { usersQuery, usersService } = setUp({
      getAll: async () => [{ ...ann, is_legacy: true }],
      // The answer carries no users, so the service itself has to mark them in the store. Deleted
      // users no longer count for `hasLegacy$`.
      deleteManyUsers: async () => ({ status: 'del' }),
    });
    await firstValueFrom(usersQuery.selectAllExistingUsers());
    usersService.setActive('ann');
    expect(await firstValueFrom(usersQuery.hasLegacy$)).toBe(true);
    await usersService.deleteManyUsers(['ann']);
    expect(usersQuery.getEntity('ann')).toMatchObject({ is_deleted: true });
    expect(usersQuery.getActiveId()).toBeNull();
    expect(await firstValueFrom(usersQuery.hasLegacy$)).toBe(false);
  });

  it('changes nothing and shows an error when the backend refuses', async () => {
    const { usersQuery, usersService, openDefaultError } = setUp({
      deleteUser: async () => ({ status: 'fdel' }),
    });
    // A refusal is an ordinary result: the promise resolves with the status, and the toast tells
    // the user.
    expect(await usersService.deleteUser('ann')).toEqual({ status: 'fdel' });
    expect(usersQuery.hasEntity('ann')).toBe(true);
    expect(openDefaultError).toHaveBeenCalledOnce();
  });

  it('fails for an unknown user', async () => {
    // Keeps the expected error out of the test output.
    vi.spyOn(console, 'error').mockReturnValue();
    const deleteUser = vi.fn();
    const { usersService, openDefaultError } = setUp({ deleteUser });
    // The guid can't be resolved, so the call rejects before any request is sent, and the toast is
    // shown as well.
    await expect(usersService.deleteUser('eve')).rejects.toThrow('user not found by guid eve');
    expect(deleteUser).not.toHaveBeenCalled();
    expect(openDefaultError).toHaveBeenCalledOnce();
  });
});
