/*
 * Runs the status mocks together with the real queries, controller and services, and checks that
 * the invented data behaves like server data. One test walks through loading, saving a catalog,
 * choosing a status and waiting for random changes. The steps build on each other and share one
 * fake clock, so their order matters.
 */
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { fake } from '@core/testing/fake';
import { firstValueFrom, NEVER, of } from 'rxjs';
import { SoftphoneCalls } from '../../live-calls/softphone-calls';
import { UsersQuery } from '../../users/users.query';
import { ActiveStatusesQuery } from '../active-statuses.query';
import { ActiveStatusesService } from '../active-statuses.service';
import { MainStatusesController } from '../main-statuses.controller';
import { createStatusMocks } from './status-mocks.providers';

// The clock must be faked before the services are created, since the mock starts its timers in its
// constructor.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('invented statuses can be chosen and edited, and change from time to time', async () => {
  vi.spyOn(console, 'info').mockReturnValue();
  // `ann` is the signed-in user and `bob` is another user, whose status is changed later in the
  // test.
  const [ann, bob] = ['a', 'b'].map((digit) => `00000000-0000-0000-0000-00000000000${digit}`);
  const users = [{ userGuid: ann }, { userGuid: bob }];
  TestBed.configureTestingModule({
    providers: [
      fake(RealtimeEventsService, { missedEvents$: NEVER }),
      { provide: ConfigStateQuery, useValue: { $userGuid: of(ann) } },
      fake(SoftphoneCalls, { wrapUp$: of(null) }),
      { provide: UsersQuery, useValue: { selectAllExistingUsers: () => of(users) } },
      createStatusMocks({
        useMockStatuses: true,
        useMockRealtimeMainStatuses: true,
        useMockRealtimeActiveStatuses: true,
        addMockUsers: 0,
      }),
    ],
  });
  const statuses = TestBed.inject(ActiveStatusesQuery);
  const emittedStatuses: unknown[] = [];
  statuses.selectAllUserStatuses().subscribe((value) => emittedStatuses.push(value));
  // Two seconds leave room for the mock's 700 ms answers before the first check.
  await vi.advanceTimersByTimeAsync(2000);
  expect(Object.keys(emittedStatuses.at(-1) ?? {})).toEqual([ann, bob]);

  const controller = TestBed.inject(MainStatusesController);
  const catalog = await controller.getCatalog();
  const [available] = catalog.statuses;
  // Narrows both values for the type checker, because destructured array items may be undefined.
  if (!available || !bob) throw new Error('The catalog is empty');
  // The copy carries the id '1', which the catalog does not contain. The mock gives each added
  // status its own id, so '1' must be absent from the answer.
  const saving = controller.update(catalog, [...catalog.statuses, { ...available, id: '1' }]);
  // 1400 ms is room for two mock answers of 700 ms one after the other. The promise is awaited
  // only afterwards, since the fake clock would otherwise stand still.
  await vi.advanceTimersByTimeAsync(1400);
  expect((await saving).statuses.some(({ id }) => id === '1')).toBe(false);

  void TestBed.inject(ActiveStatusesService).toggleMain(bob, available.id);
  await vi.advanceTimersByTimeAsync(700);
  expect(await firstValueFrom(statuses.selectStoredMain(bob))).toBe(available.id);
  // Random waits last at most about a minute, so at least one timed change falls within these two
  // minutes.
  await vi.advanceTimersByTimeAsync(120_000);
  expect(console.info).toHaveBeenCalledWith(
    expect.stringContaining('Generated realtime statuses'),
    expect.anything(),
  );
});
