/*
 * Runs the queries, services and controller of the statuses together against a mocked API and
 * mocked event streams. Each test calls `setUp`, subscribes to a query and lets the first catalog
 * load finish by advancing the fake clock. It then pushes events or API answers and checks what
 * the subscribers have collected. Several tests depend on times, because an older catalog or
 * status must not replace a newer one.
 */
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { type MissedEvents, RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { ToastNotificationsStore } from '@core/toasts/toast-notifications.store';
import { BehaviorSubject, type Observable, of, Subject } from 'rxjs';
import { ActiveStatusesApiService } from './active-statuses-api.service';
import { ActiveStatusesQuery } from './active-statuses.query';
import { ActiveStatusesService } from './active-statuses.service';
import type { MainStatus } from './main-status.model';
import { MainStatusesApiService } from './main-statuses-api.service';
import { MainStatusesController } from './main-statuses.controller';
import { MainStatusesQuery } from './main-statuses.query';
import { type ActiveWrapUp, SoftphoneCalls } from '../live-calls/softphone-calls';
import { UsersQuery } from '../users/users.query';
import type { ActiveStatusesEvent, CatalogEvent } from '@core/realtime/status-events.model';

/**
 * Events send system ids as short numbers, and '2' is decoded to the same GUID as `idOf('2')`.
 * This lets events and catalog entries refer to the same status.
 */
const idOf = (digit: string) => `00000000-0000-0000-0000-00000000000${digit}`;
const [ann, bob] = [idOf('a'), idOf('b')];
const createStatus = (digit: string, fields: Partial<MainStatus> = {}): MainStatus => ({
  id: idOf(digit),
  name: 'Break',
  description: 'Away from the desk',
  systemPresence: 'dnd',
  selectable: 'selectable',
  isSystem: false,
  isDeleted: false,
  orderIndex: 0,
  ...fields,
});
const lunch = createStatus('2');
const wrapUp = createStatus('4', { systemPresence: 'wrapUp' });
const gone = createStatus('5', { isDeleted: true });

function setUp() {
  const events$ = new Subject<ActiveStatusesEvent>();
  const missedEvents$ = new Subject<MissedEvents>();
  const catalogs$ = new Subject<CatalogEvent>();
  // Starts with null, so there is no wrap-up until a test emits one.
  const wrapUp$ = new BehaviorSubject<ActiveWrapUp | null>(null);
  // Catalog events are accepted or ignored by comparing their `upd` with this time.
  const catalog = { updated: '2026-03-01T10:00:00Z', statuses: [lunch, wrapUp, gone] };
  const getAll = vi.fn(async () => catalog);
  const update = vi.fn(async () => ({ ...catalog, operationStatus: 'upd' }));
  const updateMain = vi.fn<ActiveStatusesApiService['updateMain']>();
  const provide = [
    [MainStatusesApiService, { getAll, update }],
    [ActiveStatusesApiService, { updateMain }],
    [ConfigStateQuery, { $userGuid: of(ann) }],
    [SoftphoneCalls, { wrapUp$ }],
    [UsersQuery, { currentUserGuid$: of(ann) }],
    [
      RealtimeEventsService,
      {
        missedEvents$,
        subscribeForActiveStatuses: () => events$,
        subscribeForMainStatuses: () => catalogs$,
      },
    ],
  ] as const;
  TestBed.configureTestingModule({
    providers: provide.map(([token, useValue]) => ({ provide: token, useValue })),
  });
  return {
    activeStatuses: TestBed.inject(ActiveStatusesQuery),
    statuses: TestBed.inject(MainStatusesQuery),
    events$,
    missedEvents$,
    catalogs$,
    wrapUp$,
    getAll,
    update,
    updateMain,
  };
}

/** Returns an array that collects all values of the stream. */
function collectValues<Value>(stream$: Observable<Value>): Value[] {
  // The array keeps growing after it is returned, so a test can read it again after each step.
  const values: Value[] = [];
  stream$.subscribe((value) => values.push(value));
  return values;
}
const agent = (guid: string, s: string) => ({ id: guid, s, lc: '2026-03-01T10:00:00Z' });

// The clock is replaced before `setUp` runs, so that timers started by the services are fake too.
// Advancing it by 0 ms asynchronously also lets resolved promises such as `getAll` continue.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('emits the active statuses after the first event', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { activeStatuses, events$ } = setUp();
  const main = collectValues(activeStatuses.selectMain(bob));
  const inner = collectValues(activeStatuses.selectInnerPresence(bob));
  await vi.advanceTimersByTimeAsync(0);
  expect([main, inner]).toEqual([[], []]);

  // The agent has no `p`, so the inner presence is emitted as undefined, which differs from
  // emitting nothing.
  events$.next({ agents: [agent(bob, '2')] });
  expect([main, inner]).toEqual([[lunch.id], [undefined]]);
  // The invalid id of the second agent makes the decoding of the whole event fail, so Bob's valid
  // change to status 4 is dropped with it and one error is logged.
  events$.next({ agents: [agent(bob, '4'), agent('nonsense', '4')] });
  // The stream must survive the failed event. This change concerns Ann, so when Bob's stream emits
  // again within five seconds, it still has lunch.
  events$.next({ agents: [agent(ann, '4')] });
  expect(main).toEqual([lunch.id]);
  expect(console.error).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(5000);
  expect(main).toEqual([lunch.id, lunch.id]);
});

it('the wrap-up of a campaign call replaces the stored status of the user', async () => {
  const { activeStatuses, events$, wrapUp$ } = setUp();
  const main = collectValues(activeStatuses.selectMain(ann));
  const until = collectValues(activeStatuses.selectUntilTime(ann));
  await vi.advanceTimersByTimeAsync(0);
  events$.next({ agents: [agent(ann, '2')] });
  // The end is the start plus the duration: 10:00:00 plus 90 seconds gives 10:01:30.
  wrapUp$.next({ start: '2026-03-01T10:00:00.000Z', timeInSec: 90 });
  expect(main).toEqual([lunch.id, wrapUp.id]);
  expect(until).toEqual([null, '2026-03-01T10:01:30.000Z']);
  // The stored status was only covered by the wrap-up, so it comes back without a new event.
  wrapUp$.next(null);
  expect(main.at(-1)).toBe(lunch.id);
});

it('a late answer to an earlier choice does not replace a newer status', async () => {
  const { activeStatuses, events$, updateMain } = setUp();
  const main = collectValues(activeStatuses.selectMain(ann));
  await vi.advanceTimersByTimeAsync(0);
  events$.next({ agents: [agent(ann, '2')] });
  const service = TestBed.inject(ActiveStatusesService);
  // Answers the request with the given time of change and returns the status that is shown
  // afterwards.
  const choose = async (digit: string, lastChange: string) => {
    updateMain.mockResolvedValueOnce({ id: idOf(digit), lastChange });
    await service.toggleMain(idOf(digit));
    return main.at(-1);
  };
  // Two seconds later than the event at 10:00:00, so the answer is accepted.
  expect(await choose('6', '2026-03-01T10:00:02Z')).toBe(idOf('6'));
  // This time is earlier than the previous one, but would be later if both were compared as text.
  expect(await choose('7', '2026-03-01T11:00:01+01:00')).toBe(idOf('6'));
  // Half a second later than status 6. Compared as text it would seem earlier, because "." sorts
  // before "Z".
  expect(await choose('8', '2026-03-01T10:00:02.5Z')).toBe(idOf('8'));
});

it('sends choices one after the other, so that the last choice wins on a slow connection', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { updateMain } = setUp();
  // The three requests end differently: the first waits until the test rejects it, the second
  // never settles, and the third succeeds at once.
  const { promise, reject } = Promise.withResolvers<null>();
  const silence = new Promise<null>(() => undefined);
  updateMain.mockReturnValueOnce(promise).mockReturnValueOnce(silence).mockResolvedValue(null);
  const service = TestBed.inject(ActiveStatusesService);
  const getSent = () => updateMain.mock.calls.map(([, id]) => id);
  const choices = ['6', '7', '8'].map((digit) => service.toggleMain(idOf(digit)));
  await vi.advanceTimersByTimeAsync(4000);
  // Four seconds have passed, but the second choice still waits for the first request to end.
  expect(getSent()).toEqual([idOf('6')]);
  reject(new Error('The line is cut'));
  await vi.advanceTimersByTimeAsync(4000);
  expect(getSent()).toEqual([idOf('6'), idOf('7')]);
  await vi.advanceTimersByTimeAsync(6000); // Ten seconds without a response
  // `Promise.all` would reject if one of the choices did, so this also checks that a failed or
  // silent request doesn't make `toggleMain` reject.
  await Promise.all(choices);
  expect(getSent()).toEqual([idOf('6'), idOf('7'), idOf('8')]);
});

// The stored status is lunch in each case. A failed request for lunch therefore counts as a lost
// answer, while one for the wrap-up status means that the change didn't happen.
it.each([
  ['the user’s own status was not changed', ann, wrapUp.id, 1],
  ['only the answer was lost', ann, lunch.id, 0],
  ['the status of a colleague was not changed', bob, wrapUp.id, 0],
])('shows an error only for the user’s own status: %s', async (_, userGuid, statusId, count) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { activeStatuses, events$, updateMain } = setUp();
  collectValues(activeStatuses.selectMain(ann));
  await vi.advanceTimersByTimeAsync(0);
  events$.next({ agents: [agent(ann, '2')] });
  updateMain.mockRejectedValue(new Error('refused'));
  await TestBed.inject(ActiveStatusesService).toggleMain(userGuid, statusId);
  expect(TestBed.inject(ToastNotificationsStore).getAll()).toHaveLength(count);
});

it('takes the newest catalog, and keeps the descriptions that events leave out', async () => {
  const { statuses, catalogs$ } = setUp();
  const names = collectValues(statuses.selectStatuses({ withLoading: true }));
  await vi.advanceTimersByTimeAsync(0);
  // The deleted status `gone` is in the loaded catalog but is left out of the selection.
  expect(names.at(-1)).toEqual([lunch, wrapUp]);
  const renamed = { id: '2', n: 'Lunch', p: 1, f: 0, se: 2, o: 0 };
  // One second older than the loaded catalog, so its empty list must not clear the statuses.
  catalogs$.next({ upd: '2026-03-01T09:59:59Z', st: [] });
  // An equal time is accepted. The event replaces the whole list, which removes the wrap-up
  // status, but the description of lunch is carried over because the event has none.
  catalogs$.next({ upd: '2026-03-01T10:00:00Z', st: [renamed] });
  expect(names.at(-1)).toEqual([{ ...lunch, name: 'Lunch' }]);
});

it('finds a status that was created before the first event', async () => {
  const { statuses, missedEvents$, getAll } = setUp();
  const catalogs = collectValues(statuses.selectStatuses({ withLoading: true }));
  await vi.advanceTimersByTimeAsync(0);
  const siesta = createStatus('9', { name: 'Siesta' });
  getAll.mockResolvedValue({ updated: '2026-03-01T10:00:01Z', statuses: [lunch, siesta] });
  // This signal makes the catalog load again. The answer is one second newer than the first, so it
  // replaces it.
  missedEvents$.next('start');
  await vi.advanceTimersByTimeAsync(0);
  expect(catalogs.at(-1)).toEqual([lunch, siesta]);
});

it('saves only the edited statuses, and does not undo changes by colleagues', async () => {
  const { update, getAll, catalogs$ } = setUp();
  const controller = TestBed.inject(MainStatusesController);
  const edited = await controller.getCatalog();
  const statusOfColleague = { id: '8', n: 'Training', p: 1, f: 0, se: 2, o: 0 };
  // Arrives after `edited` was taken, and its list contains only the colleague's status.
  catalogs$.next({ upd: '2026-03-01T10:00:01Z', st: [statusOfColleague] });
  const renamed = { ...lunch, name: 'Lunch' };
  const added = createStatus('7');
  await controller.update(edited, [added, renamed]);
  // The changes are measured against `edited`, not against the current catalog. Only the wrap-up
  // status was removed by the user, so neither status 8 nor the already deleted `gone` is in
  // `delete`.
  expect(update).toHaveBeenCalledWith({ add: [added], replace: [renamed], delete: [wrapUp.id] });

  // A failed load of the catalog must not make a successful save look like a failure.
  getAll.mockRejectedValueOnce(new Error('offline'));
  vi.spyOn(console, 'error').mockReturnValue();
  await expect(controller.update(edited, [])).resolves.toMatchObject({ operationStatus: 'upd' });
  // The inner call to `update` runs before the new answer is queued, so it returns the usual one
  // and doesn't use up the 'fupd' answer.
  update.mockResolvedValueOnce({ ...(await update()), operationStatus: 'fupd' });
  await expect(controller.update(edited, [])).rejects.toThrow('refused');
});
