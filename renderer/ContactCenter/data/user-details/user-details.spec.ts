/*
 * These tests run the real query, service and stores against faked HTTP services, so each one
 * covers the path from a public call, through the request, to what is stored or shown. `setUp`
 * builds the injector from the API methods that a test needs. Tests of saving load the details
 * first if they compare the stored entity afterwards, because a save merges its answer into that
 * entity.
 */
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { firstValueFrom, of } from 'rxjs';
import type { User } from '../users/user.model';
import { UsersApiService } from '../users/users-api.service';
import { UsersStore } from '../users/users.store';
import { UserDetailsApiService } from './user-details-api.service';
import type { UserAccess, UserDetailsAnswer, UserDetailsUpdate } from './user-details.model';
import { UserDetailsQuery } from './user-details.query';
import { UserDetailsService } from './user-details.service';

/**
 * The guid is the one that the faked `ConfigStateQuery` emits, so Ann is the signed-in user.
 */
const ann = { id: 12, userGuid: 'ann', first_name: 'Ann' } as User;
const access = { all: true, calls: [], messages: [] };
const address = { city: 'Boston' } as UserDetailsAnswer['emergency_address'];
const details = { profile: ann, access_settings: access, emergency_address: address };

/**
 * The faked user list has Ann with id 12 and Bob with id 3, because the service looks up ids by
 * guid before it sends requests. `openDefaultError` is returned so that tests can count the error
 * toasts.
 */
function setUp(api: Partial<UserDetailsApiService>) {
  const openDefaultError = vi.fn();
  const providers = [
    fake(UserDetailsApiService, api),
    fake(UsersApiService, { getAll: async () => [ann, { ...ann, userGuid: 'bob', id: 3 }] }),
    fake(ConfigStateQuery, { $userGuid: of('ann') }),
    fake(ToastNotificationsService, { openDefaultError }),
  ];
  TestBed.configureTestingModule({ providers });
  return {
    userDetailsQuery: TestBed.inject(UserDetailsQuery),
    userDetailsService: TestBed.inject(UserDetailsService),
    openDefaultError,
  };
}

it('loads the details of a user when only the access settings are loaded', async () => {
  const loadDetails = vi.fn(async () => details);
  // The answer has no profile, so the stored entity has access settings but doesn't count as
  // complete.
  const loadAssociations = async () => [{ userGuid: 'ann', access_settings: access }];
  const { userDetailsQuery } = setUp({ loadDetails, loadAssociations });
  const associations = await firstValueFrom(userDetailsQuery.selectAccessAssociations(['ann']));
  expect(associations).toMatchObject([{ userGuid: 'ann', access_settings: access }]);
  // The first pass has to load the details. The second finds a profile in the store and sends
  // nothing, which is why a single call is expected below.
  for (let time = 0; time < 2; time++) {
    expect(await firstValueFrom(userDetailsQuery.selectWithLoading('ann'))).toMatchObject(details);
  }
  // The API gets the id as a string, not the guid.
  expect(loadDetails.mock.calls).toEqual([['12']]);
});

it('fails after a single request when the backend does not know a user', async () => {
  // Bob is requested but missing from the answer, so he is still without access settings after the
  // load, and the error names him alone.
  const loadAssociations = vi.fn(async (): Promise<UserAccess[]> => [
    { userGuid: 'ann', access_settings: access },
  ]);
  const { userDetailsQuery } = setUp({ loadAssociations });
  await expect(
    firstValueFrom(userDetailsQuery.selectAccessAssociations(['ann', 'bob'])),
  ).rejects.toThrow('Could not load settings for bob');
  expect(loadAssociations).toHaveBeenCalledOnce();
});

it('saving a user who moved abroad removes the address and updates the user list', async () => {
  // The answer has just a profile, so the test shows what a merge does with the rest: access
  // settings stay, while the address becomes null.
  const profile = { ...ann, first_name: 'Anna', non_us_country: true };
  const { userDetailsQuery, userDetailsService } = setUp({
    loadDetails: async () => details,
    putDetails: async () => ({ status: 'pupd', data: { profile } }),
  });
  await userDetailsService.loadDetails('ann');
  await userDetailsService.putDetails('ann', () => ({}) as UserDetailsUpdate);
  expect(userDetailsQuery.getEntity('ann')).toMatchObject({
    profile,
    access_settings: access,
    emergency_address: null,
  });
  // The list of users has its own store, which a save has to update too.
  expect(TestBed.inject(UsersStore).getEntity('ann')?.first_name).toBe('Anna');
});

it('sends nothing when the current details cannot be loaded', async () => {
  const putDetails = vi.fn();
  // `putDetails` loads the current details before it applies changes, so this rejection ends the
  // save before the PUT request.
  const loadDetails = () => Promise.reject(new Error('gone'));
  const { userDetailsService, openDefaultError } = setUp({ loadDetails, putDetails });
  const applyChanges = () => ({}) as UserDetailsUpdate;
  await expect(userDetailsService.putDetails('ann', applyChanges)).rejects.toThrow('gone');
  expect(putDetails).not.toHaveBeenCalled();
  expect(openDefaultError).toHaveBeenCalledOnce();
});

it('changes nothing when the backend refuses', async () => {
  const { userDetailsQuery, userDetailsService, openDefaultError } = setUp({
    loadDetails: async () => details,
    // The refused answer still carries a changed name, so the comparison below would fail if the
    // data were stored despite the status.
    putDetails: async () => ({ status: 'fupd', data: { profile: { ...ann, first_name: 'X' } } }),
  });
  const loaded = await userDetailsService.loadDetails('ann');
  // A refusal resolves with the answer instead of rejecting, so no `catch` is needed here.
  await userDetailsService.putDetails('ann', () => ({}) as UserDetailsUpdate);
  expect(userDetailsQuery.getEntity('ann')).toEqual(loaded);
  expect(openDefaultError).toHaveBeenCalledOnce();
});

it.each([
  ['finds the new user', 'bob@a.example', 'crd'],
  ['fails if an earlier user has the same email address', 'ann@a.example', undefined],
])('after a lost response to a creation, %s', async (_, email, expected) => {
  const bob = { ...ann, id: 3, userGuid: 'bob', email: 'Bob@a.example' };
  const { userDetailsService } = setUp({
    createUser: () => Promise.reject(new Error('lost')),
    loadDetails: async () => ({ ...details, profile: bob }),
  });
  const annWithEmail = { ...ann, email: 'ann@a.example' };
  // Ann has to be stored before `createUser` runs, because it notes the existing guids at the
  // start.
  TestBed.inject(UsersStore).add(annWithEmail);
  vi.spyOn(TestBed.inject(UsersApiService), 'getAll').mockResolvedValue([annWithEmail, bob]);
  const update = { profile: { email } } as UserDetailsUpdate;
  const answer = await userDetailsService.createUser(update).catch(() => undefined);
  expect(answer?.status).toBe(expected);
});
