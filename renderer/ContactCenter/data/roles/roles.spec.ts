/*
 * Checks the role query and the role service together with the real stores, while the backend
 * APIs, the configuration and the realtime events are faked. Reading a stream of the query starts
 * the first load, so tests that need a filled store await one before they act. The service then
 * changes the same store that the query reads, which lets a test call one and check the other.
 * Tests count the calls of the fake API to prove that a reload happened, or that it did not
 * happen.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { fake } from '@core/testing/fake';
import { ToastNotificationsQuery } from '@core/toasts/toast-notifications.query';
import { firstValueFrom, NEVER, of } from 'rxjs';
import type { User } from '../users/user.model';
import { UsersApiService } from '../users/users-api.service';
import { UsersService } from '../users/users.service';
import { UsersStore } from '../users/users.store';
import { defaultRestrictive } from './role-utils.model';
import type { Role } from './role.model';
import { RolesApiService } from './roles-api.service';
import { RolesQuery } from './roles.query';
import { RolesService } from './roles.service';

const createRole = (id: string, name: string, isDefault = false) => ({
  ...defaultRestrictive(name),
  id,
  isDefault,
});
/**
 * The order and the letter case are mixed on purpose, so that sorting and the name checks have
 * something to do. "New role" and "new ROLE (1)" occupy the first two default names, and "Sales
 * (copy)" occupies the first name for a copy of "sales".
 */
const roles = [
  createRole('2', 'sales'),
  createRole('1', 'New role'),
  createRole('TenantAgent', 'Agent', true),
  createRole('3', 'Sales (copy)'),
  createRole('TenantAdmin', 'Administrator', true),
  createRole('4', 'new ROLE (1)'),
];

/**
 * `api` is spread last, so a test can replace `load` as well as add other methods. Configure the
 * `TestBed` through this function before any `inject`, because providers cannot be changed
 * afterwards.
 */
function setUp(api: Partial<RolesApiService> = {}, managerRole?: string) {
  const managerInfo = managerRole
    ? { managerRole, managerUserId: '1', managerName: '' }
    : undefined;
  TestBed.configureTestingModule({
    providers: [
      fake(RolesApiService, { load: async () => roles, ...api }),
      fake(UsersApiService, {}),
      fake(ConfigStateQuery, { $managerInfo: of(managerInfo) }),
      fake(RealtimeEventsService, { missedEvents$: NEVER }),
    ],
  });
  return { rolesQuery: TestBed.inject(RolesQuery), rolesService: TestBed.inject(RolesService) };
}

it('lists the default roles first, and then the custom roles by name', async () => {
  const all = await firstValueFrom(setUp().rolesQuery.all$);
  // Upper and lower case do not separate the names: "New role", "new ROLE (1)", "sales", "Sales
  // (copy)".
  expect(all.map(({ id }) => id)).toEqual(['TenantAdmin', 'TenantAgent', '1', '4', '2', '3']);
});

it('finds names that no role has yet', async () => {
  const { rolesQuery } = setUp();
  // In lower case, both "new role" and "new role (1)" are taken, so the counter stops at 2.
  expect(await firstValueFrom(rolesQuery.selectNewDefaultName())).toBe('New role (2)');
  // The first candidate, "sales (copy)", belongs to role 3 when case is ignored. The name for a
  // copy is then derived again from the candidate, which gives "copy 2".
  expect((await firstValueFrom(rolesQuery.selectCopyFrom('2')))?.name).toBe('sales (copy 2)');
  expect(await firstValueFrom(rolesQuery.selectCopyFrom('gone'))).toBeUndefined();
});

// `TenantManager` is not in the list of roles, so its name can only come from the built-in names.
// The id "2" is looked up among the loaded roles.
it.each([
  [undefined, undefined],
  ['TenantManager', 'Manager'],
  ['2', 'sales'],
])('the role %s of a manager is called "%s"', async (managerRole, name) => {
  const { rolesQuery } = setUp({}, managerRole);
  expect(await firstValueFrom(rolesQuery.selectManagerRoleName())).toBe(name);
});

it('reloads the roles when a user has an unknown one, but does not repeat this for a deleted role', async () => {
  const load = vi.fn(async () => roles);
  const { rolesQuery } = setUp({ load });
  const usersStore = TestBed.inject(UsersStore);
  const give = async (role: string) => {
    usersStore.upsert('ann', { role });
    // Gives work that was queued by this change a turn before the next change follows.
    await Promise.resolve();
  };
  await firstValueFrom(rolesQuery.all$);
  // Role 2 is loaded, and `SuperAdmin` counts as a reseller role, which the list never contains.
  // Neither may cause a reload.
  for (const role of ['2', 'SuperAdmin']) await give(role);
  expect(load).toHaveBeenCalledTimes(1);
  load.mockResolvedValue([...roles, createRole('new', 'Night shift')]);
  await give('new');
  await vi.waitFor(() => expect(rolesQuery.getEntity('new')?.name).toBe('Night shift'));
  usersStore.add({ userGuid: 'bob', role: 'gone' } as User);
  for (const role of ['new', 'gone', '2', 'gone']) await give(role);
  // One first load, one for "new" and two for "gone". The response to the third load still lacks
  // "gone", so the id is remembered and the roles are read one last time. Later events with "gone"
  // are then ignored.
  expect(load).toHaveBeenCalledTimes(4);
});

it('finds a role that was created and assigned during a reload', async () => {
  const load = vi.fn(async () => [...roles, createRole('new', 'Night shift')]);
  const running = Promise.withResolvers<Role[]>();
  // One-time results are used up before the default implementation applies. The new role therefore
  // appears only after all the queued responses have been consumed.
  load.mockResolvedValueOnce(roles);
  const { rolesQuery } = setUp({ load });
  await firstValueFrom(rolesQuery.all$);
  // `load` returns the same response twice, because the second call starts while the first request
  // is still running.
  load.mockReturnValueOnce(running.promise).mockReturnValueOnce(running.promise);
  void rolesQuery.refresh();
  TestBed.inject(UsersStore).upsert('ann', { role: 'new' });
  await Promise.resolve();
  // Both running calls now end with the old list. The user event has already passed, so only the
  // check after `set` can notice that Ann's role is missing and start the load that finds it.
  running.resolve(roles);
  await vi.waitFor(() => expect(rolesQuery.getEntity('new')?.name).toBe('Night shift'));
});

it('a role that was deleted during a reload does not reappear', async () => {
  const load = vi.fn(async () => roles);
  const { rolesQuery, rolesService } = setUp({
    load,
    delete: async (id) => ({ status: 'del', id }),
  });
  await firstValueFrom(rolesQuery.all$);
  const running = Promise.withResolvers<Role[]>();
  load.mockReturnValueOnce(running.promise);
  const reading = rolesQuery.refresh();
  await rolesService.delete('2');
  // Must be in place before the old response arrives. The deletion changed the store during the
  // request, so `loadAgainIfStoreChanged` discards the response that still contains role 2 and
  // asks again.
  load.mockResolvedValue(roles.filter(({ id }) => id !== '2'));
  running.resolve(roles);
  await reading;
  expect(rolesQuery.hasEntity('2')).toBe(false);
});

it('reloads the roles when a user got a new one during the first load', async () => {
  const load = vi.fn(async () => [...roles, createRole('new', 'Night shift')]);
  const { rolesQuery } = setUp({ load: load.mockResolvedValueOnce(roles) });
  // The roles are not loaded yet, so the query ignores this user event. The check after the first
  // load finds the missing role instead.
  TestBed.inject(UsersStore).upsert('ann', { role: 'new' });
  await firstValueFrom(rolesQuery.all$);
  await vi.waitFor(() => expect(rolesQuery.getEntity('new')?.name).toBe('Night shift'));
});

it('reloads the roles when assigning one fails because a colleague has deleted it', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const load = vi.fn(async () => roles);
  const { rolesQuery } = setUp({ load });
  await firstValueFrom(rolesQuery.all$);
  // Ann's current role is in the list, so adding her causes no reload that would distort the count
  // below.
  TestBed.inject(UsersStore).add({ userGuid: 'ann', id: 12, role: 'TenantAgent' } as User);
  const error = { status: 'fupd', errors: [{ error_code: 'RoleNotFound', message: 'Gone' }] };
  const refusal = new HttpErrorResponse({ status: 400, error });
  TestBed.inject(UsersApiService).changeRole = () => Promise.reject(refusal);
  await expect(TestBed.inject(UsersService).changeRole(['ann'], '2')).rejects.toBe(refusal);
  // The second load comes from `missingRole$`, which the query answers with a refresh.
  expect(load).toHaveBeenCalledTimes(2);
});

it('updates a role from the answer, but only if the backend has changed it', async () => {
  // `put` returns this same object each time, so changing `status` below changes the next answer.
  // The name is present even with "nochanges", which proves that the status decides about the
  // update.
  const answer = { status: 'nochanges' as 'nochanges' | 'upd', id: '2', data: { name: 'Sellers' } };
  const loadAnew = async () => roles;
  const { rolesQuery, rolesService } = setUp({ loadAnew, put: async () => answer });
  await firstValueFrom(rolesQuery.customRoles$);
  const role = { ...createRole('2', 'Sellers'), calls: { scope: 'all' as const, numbers: [] } };
  await rolesService.put('2', () => role);
  expect(rolesQuery.getEntity('2')?.name).toBe('sales');
  answer.status = 'upd';
  await rolesService.put('2', () => role);
  // The answer contains only a name. `media` still has its earlier value, so the answer is merged
  // into the stored role and does not replace it.
  expect(rolesQuery.getEntity('2')).toMatchObject({ name: 'Sellers', media: ['viewPersonal'] });
});

it('after a lost answer, the second attempt updates the created role with its own rights', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const lost = new HttpErrorResponse({ status: 504 });
  const calls = { scope: 'all' as const, numbers: [] };
  const created = { ...createRole('new', 'Night shift'), calls };
  const put = vi.fn(async () => ({ status: 'upd' as const, id: 'new' }));
  const create = vi.fn(() => Promise.reject(lost));
  const loadAnew = vi.fn(async () => [...roles, created]);
  // Reading the roles fails once too, so the first attempt ends without learning that the role
  // exists.
  loadAnew.mockRejectedValueOnce(lost);
  const { rolesQuery, rolesService } = setUp({ create, put, loadAnew });
  await firstValueFrom(rolesQuery.customRoles$);
  const draft = { ...created, id: 'NEW_ROLE' };
  await expect(rolesService.create(draft)).rejects.toBe(lost);
  // The rights differ from those of the first attempt. The created role is recognized by comparing
  // it with the draft that was sent earlier, not with this one.
  expect(await rolesService.create({ ...draft, reports: ['viewAll'] })).toMatchObject({
    status: 'crd',
    data: { id: 'new' },
  });
  expect(create).toHaveBeenCalledOnce();
  // The draft's temporary id is replaced by the id of the created role. The caller still sees
  // "crd", although the backend answered this update with "upd".
  expect(put).toHaveBeenCalledWith({ ...draft, id: 'new', reports: ['viewAll'] });
});

it('after a lost answer, a colleague’s role with the same name is not changed', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const lost = new HttpErrorResponse({ status: 504 });
  const refused = { status: 'fcrd' as const, message: 'Another role has this name' };
  // The first request gets no answer, and the second is refused because of the name.
  const create = vi.fn(async () => refused).mockRejectedValueOnce(lost);
  const put = vi.fn();
  const loadAnew = vi.fn(async () => roles);
  const { rolesQuery, rolesService } = setUp({ create, put, loadAnew });
  await firstValueFrom(rolesQuery.customRoles$);
  const calls = { scope: 'all' as const, numbers: [] };
  const draft = { ...createRole('NEW_ROLE', 'Night shift'), calls };
  await expect(rolesService.create(draft)).rejects.toBe(lost);
  // The name is the same, but the rights differ from the draft that was sent. The service
  // concludes that someone else created this role, and sends the draft again instead of
  // overwriting the role.
  loadAnew.mockResolvedValue([
    ...roles,
    { ...createRole('new', 'Night shift'), reports: ['viewAll'] },
  ]);
  expect(await rolesService.create(draft)).toBe(refused);
  expect(create).toHaveBeenCalledTimes(2);
  expect(put).not.toHaveBeenCalled();
});

it('saving a deleted role shows an error, sends nothing and updates the list', async () => {
  const put = vi.fn();
  const loadAnew = async () => roles.filter(({ id }) => id !== '2');
  const { rolesQuery, rolesService } = setUp({ loadAnew, put });
  await firstValueFrom(rolesQuery.customRoles$);
  // The callback is never reached, because the role is missing from the fresh list.
  const { status } = await rolesService.put('2', vi.fn());
  expect(status).toBe('fupd');
  expect(put).not.toHaveBeenCalled();
  const messages = TestBed.inject(ToastNotificationsQuery).getAll();
  expect(messages.map(({ message }) => message)).toEqual(['Could not find the target role']);
  // The list shrinks although saving failed, because `loadAnew` stores the fresh roles before the
  // role is looked up.
  expect(rolesQuery.getAll()).toHaveLength(roles.length - 1);
});

it('deleting a role that a colleague has already deleted succeeds', async () => {
  const error = { error_code: 'RoleNotFound' as const, message: 'Gone' };
  const { rolesQuery, rolesService } = setUp({
    delete: async () => ({ status: 'fdel', errors: [error] }),
  });
  await firstValueFrom(rolesQuery.customRoles$);
  // The service turns the refusal into a "del" answer with the id. This removes the role from the
  // store and keeps the error handler from showing a message.
  expect(await rolesService.delete('2')).toMatchObject({ status: 'del' });
  expect(rolesQuery.hasEntity('2')).toBe(false);
  expect(TestBed.inject(ToastNotificationsQuery).getAll()).toEqual([]);
});
