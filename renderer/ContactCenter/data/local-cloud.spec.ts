/*
 * Runs the real queries and services of the data layer against the local cloud over HTTP. Before
 * each test the cloud is seeded, Angular's providers are set up to point at it, and a manager is
 * signed in. The tests then load data through a query, change it through a service or controller,
 * and check what has reached the stores.
 */
import { HTTP_INTERCEPTORS, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { AuthInterceptor } from '@core/auth/auth.interceptor';
import { AuthService } from '@core/auth/auth.service';
import { WINDOW_CONFIG } from '@core/platform/window';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { firstValueFrom, NEVER } from 'rxjs';
import { commands } from 'vitest/browser';
import { CampaignsQuery } from './campaigns/campaigns.query';
import { CampaignsService } from './campaigns/campaigns.service';
import { dataProviders } from './data.providers';
import { RecordListsController } from './record-lists/record-lists.controller';
import { RecordListsQuery } from './record-lists/record-lists.query';
import { RolesQuery } from './roles/roles.query';
import { RolesService } from './roles/roles.service';
import { UserDetailsQuery } from './user-details/user-details.query';
import { UserDetailsService } from './user-details/user-details.service';
import { UsersQuery } from './users/users.query';
import { UsersService } from './users/users.service';

// Checks requests that no end-to-end test covers yet. The local cloud is a fake backend that
// refuses requests that the real service wouldn't understand.

declare module 'vitest/browser' {
  // This only declares the type. The command itself has to be registered in the Vitest
  // configuration, and it runs outside the browser.
  interface BrowserCommands {
    dataCloudAddress(): Promise<string>;
  }
}
let cloud: string;
beforeAll(async () => {
  cloud = await commands.dataCloudAddress();
});

/**
 * Posts the argument as JSON and returns the parsed answer, such as a token for `issueToken`. An
 * answer that isn't valid JSON rejects and fails the hook that called it.
 */
async function control(operation: string, argument: unknown): Promise<string> {
  const body = JSON.stringify(argument);
  return (await fetch(`${cloud}/_control/${operation}`, { method: 'POST', body })).json();
}

beforeEach(async () => {
  // All tests share one cloud, and resetting `TestBed` doesn't undo what they have changed there.
  await control('seed', 'company');
  // `AuthInterceptor` is a class provided through `HTTP_INTERCEPTORS`, so it runs only because of
  // `withInterceptorsFromDi()`. The realtime stub never emits, so the tests can't depend on pushed
  // events.
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptorsFromDi()),
      { provide: HTTP_INTERCEPTORS, useExisting: AuthInterceptor, multi: true },
      {
        provide: RealtimeEventsService,
        useValue: { missedEvents$: NEVER, subscribeForContactUpdates: () => NEVER },
      },
      {
        provide: WINDOW_CONFIG,
        useValue: {
          configUrl: `${cloud}/v4/tenantservice/api/contactcenter/config`,
          endpoints: { tokenAuthUrl: `${cloud}/v4/auth/token` },
          accessTokenName: 'access-token',
          refreshTokenName: 'refresh-token',
          webTokenName: 'web-token',
          refreshTokenExpirationDays: 30,
        },
      },
      dataProviders,
    ],
  });
  const manager = { email: 'nora.whitfield@cedarfinch.example', kind: 'web' };
  TestBed.inject(AuthService).updateWebToken(await control('issueToken', manager));
  TestBed.inject(AuthService).setLoaded();
});

it(
  'saves and starts a campaign, and polls it until it is running',
  { timeout: 30_000 },
  async () => {
    const query = TestBed.inject(CampaignsQuery);
    const service = TestBed.inject(CampaignsService);
    // Waits for the campaigns to load, because the later `getEntity` calls read from the store.
    const campaigns = await firstValueFrom(query.withLoading(query.selectAll()));
    const campaign = campaigns.find(({ state }) => state === 'Ready');
    if (!campaign) throw new Error('No campaign is ready');
    const { id } = campaign;
    await service.update(id, (stored) => ({ ...stored, name: 'Autumn calls' }));
    await service.setState(id, 'Run');
    expect(query.getEntity(id)).toMatchObject({ name: 'Autumn calls', state: 'Preparing' });
    // With realtime events stubbed, the change from Preparing to Running has to come from polling.
    // The 20-second limit stays below the test's own 30 seconds, so a campaign that gets stuck
    // fails on this expectation.
    await vi.waitFor(() => expect(query.getEntity(id)?.state).toBe('Running'), { timeout: 20_000 });
    expect(query.getValue().error).toBeNull();
  },
);

it('creates a record list from a file, and undoes the import', async () => {
  vi.spyOn(console, 'log').mockReturnValue();
  const query = TestBed.inject(RecordListsQuery);
  const controller = TestBed.inject(RecordListsController);
  const initialLists = await firstValueFrom(query.withLoading.selectRecordLists());
  // Ann's row is valid and has a quoted field. Bob's number, 12, is too short to be a phone
  // number, so one valid line is expected and Bob must appear in the file of rejected rows.
  const file = new File(['First Name,Phone,Notes\nAnn,5125550100,"a;b"\nBob,12,'], 'people.csv');
  const columns = await firstValueFrom(controller.parseRecords(file));
  // Keeps the suggested mapping of each column. Returning an empty array makes `flatMap` drop a
  // column without a suggestion.
  const matches = columns.flatMap(({ clientColumnIndex, mapToColumnCode: columnCode }) =>
    columnCode ? { columnIndex: clientColumnIndex, columnCode } : [],
  );
  const result = await firstValueFrom(controller.uploadRecords(file, matches));
  expect(await result.errors?.partlyImported?.resultingFile.blob.text()).toContain('Bob');
  await vi.waitFor(() => expect(query.getActive()).toMatchObject({ validLines: 1 }));
  const { blob } = await controller.getListFile(result.createdId ?? '');
  // The exported number has gained the country code: 5125550100 has become +15125550100.
  expect(await blob.text()).toContain('Ann,,,a;b,+15125550100');

  expect(await controller.undoImportRecords(result.xTag ?? '')).toBe(true);
  // Compares with the lists read before the import, so a leftover list would fail the test.
  expect(query.getAll()).toEqual(initialLists);
});

it('changes the name, the business numbers and the role of a member', async () => {
  const users = TestBed.inject(UsersQuery);
  const details = TestBed.inject(UserDetailsQuery);
  const members = await firstValueFrom(users.selectByRole('TenantAgent'));
  const guid = members[0]?.userGuid ?? '';
  const initialDetails = await firstValueFrom(details.selectWithLoading(guid));
  const number = initialDetails.access_settings?.calls[0]?.number ?? '';
  // The request takes the numbers as plain strings, while the stored details hold objects with a
  // `number`, as the expectation below shows.
  await TestBed.inject(UserDetailsService).putDetails(guid, () => ({
    avatar_base64: null,
    profile: { first_name: 'Anna' },
    emergency_address: null,
    access_settings: { all: false, calls: [number], messages: [] },
  }));
  // The name is read from the users' store, so the change must reach that store as well as the
  // details.
  expect(users.getEntity(guid)?.first_name).toBe('Anna');
  expect(details.getEntity(guid)?.access_settings).toMatchObject({
    calls: [{ number }],
    messages: [],
  });

  const copy = await firstValueFrom(TestBed.inject(RolesQuery).selectCopyFrom('TenantAgent'));
  if (!copy) throw new Error('There is no role to copy');
  // Separates the two flags from the rights, so that they aren't sent when the role is created.
  const { isCovered, isDefault, ...rights } = copy;
  expect([isCovered, isDefault]).toEqual([true, false]);
  const { data: role } = await TestBed.inject(RolesService).create({
    ...rights,
    calls: { ...copy.calls, numbers: [] },
  });
  await TestBed.inject(UsersService).changeRole([guid], role?.id ?? '');
  expect(users.getEntity(guid)?.roleName).toBe('Agent (copy)');
});
