/*
 * Tests the query and the service for live calls, and in one case the consistency checker, with
 * Angular's injector and faked sources. `setUp` takes the snapshots to hand out and returns the
 * subjects through which a test sends events, connection states and supervisions. The clock is
 * faked too, so tests advance it to let timers and pending promises run before they look at the
 * collected values.
 */
import { TestBed } from '@angular/core/testing';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { fake } from '@core/testing/fake';
import { BehaviorSubject, NEVER, Subject } from 'rxjs';
import { CampaignsQuery } from '../campaigns/campaigns.query';
import type {
  InteractionDataEvent,
  RequestEventRecord,
} from '@core/realtime/interaction-event.model';
import type { LiveCallsSnapshot } from './live-call.model';
import { RealtimeConsistencyChecker } from './realtime-consistency-checker';
import { RealtimeInteractionsQuery } from './realtime-interactions.query';
import { RealtimeInteractionsService } from './realtime-interactions.service';
import { RealtimeSnapshotApiService } from './realtime-snapshot-api.service';
import { SoftphoneCalls, type Supervision } from './softphone-calls';

/**
 * `interaction` can override the default state. A call created with only `evt: 'completed'` still
 * has the state "connected", so it counts as completed through `evt` alone.
 */
const createCall = (requestGuid: string, interaction: RequestEventRecord = {}) => ({
  requestGuid,
  interaction: { dynamicRequestState: 'connected' as const, ...interaction },
});

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-01T10:00:00Z') }));
afterEach(() => void vi.useRealTimers());

function setUp(...snapshots: (InteractionDataEvent[] | 'failure')[]) {
  const events$ = new Subject<InteractionDataEvent>();
  const connectionState$ = new Subject<{ state: 'ok' | 'failed'; message: string }>();
  const supervision$ = new BehaviorSubject<Supervision | null>(null);
  const loadSnapshot = vi.fn(async (): Promise<LiveCallsSnapshot> => {
    // Snapshots are used up in order, and the last one is repeated for every further load.
    // `setUp('failure', [])` therefore fails once and then returns empty snapshots.
    const callRequests = snapshots.length > 1 ? snapshots.shift() : snapshots[0];
    if (!callRequests || callRequests === 'failure') throw new Error('offline');
    // One minute behind the faked start time of 10:00:00. Request and answer have the same clock
    // time, so both bounds of the offset are equal, and a first snapshot at the start gives
    // exactly 60 seconds.
    const currentServerTime = '2026-03-01T09:59:00Z';
    const times = {
      requestedAt: performance.now(),
      clockAtRequest: Date.now(),
      clockAtAnswer: Date.now(),
    };
    return { callRequests, currentServerTime, ...times };
  });
  // Campaigns count as loading until a test emits false.
  const campaignsLoading$ = new BehaviorSubject(true);
  const providers = [
    { provide: CampaignsQuery, useValue: { select: () => campaignsLoading$ } },
    fake(RealtimeSnapshotApiService, { loadSnapshot }),
    fake(RealtimeEventsService, {
      subscribeForInteractionData: () => events$,
      connectionState$,
      missedEvents$: NEVER,
    }),
    fake(SoftphoneCalls, { supervision$ }),
  ];
  TestBed.configureTestingModule({ providers });
  return {
    callsQuery: TestBed.inject(RealtimeInteractionsQuery),
    callsService: TestBed.inject(RealtimeInteractionsService),
    campaignsLoading$,
    loadSnapshot,
    events$,
    connectionState$,
    supervision$,
  };
}

/** Returns an array that collects all values of the stream. */
function collectValues<Value>(stream$: {
  subscribe(next: (value: Value) => void): unknown;
}): Value[] {
  // The array keeps growing after it is returned, so tests use its length or its last element to
  // tell new values from earlier ones.
  const values: Value[] = [];
  stream$.subscribe((value) => values.push(value));
  return values;
}

it('events update the calls after the first snapshot, and a burst of events causes one update', async () => {
  vi.spyOn(console, 'log').mockReturnValue();
  const ended = createCall('ended', { evt: 'completed' });
  const internal = createCall('internal', { callOrigin: 'internal' });
  const { callsQuery, events$ } = setUp([createCall('a'), ended, internal]);
  const connected = collectValues(callsQuery.connectedCallsWithoutInternal$);
  const waiting = collectValues(callsQuery.waitingCalls$);
  const completed = collectValues(callsQuery.completeCall$);
  await vi.advanceTimersByTimeAsync(500);
  expect(connected.at(-1)?.map(({ requestGuid }) => requestGuid)).toEqual(['a']);
  expect(callsQuery.getValue().deltaInSeconds).toBe(60);

  const emittedCount = connected.length;
  const wait = { clientWaitingStartTime: '2026-03-01T10:00:00Z' };
  events$.next({ ...createCall('b', { dynamicRequestState: 'queued' }), ...wait });
  events$.next(createCall('c', { callOrigin: 'outcamp' }));
  events$.next(createCall('a', { evt: 'completed' }));
  await vi.advanceTimersByTimeAsync(500);
  // Three events arrive within one burst, so the list goes straight from "a" to "c", without a
  // step in between. "b" is queued and appears among the waiting calls instead.
  expect(
    connected.slice(emittedCount).map((calls) => calls.map((call) => call.requestGuid)),
  ).toEqual([['c']]);
  expect(waiting.at(-1)).toHaveLength(1);
  // "ended" was already completed in the snapshot, so only the call that ended through an event is
  // announced.
  expect(completed.map(({ requestGuid }) => requestGuid)).toEqual(['a']);

  // This event has no `clientWaitingStartTime`. "b" must leave the waiting calls, so the earlier
  // start time must not survive the update.
  events$.next(createCall('b'));
  await vi.advanceTimersByTimeAsync(500);
  expect(waiting.at(-1)).toEqual([]);
});

it('is loading until both the calls and the campaigns are loaded', async () => {
  const { callsQuery, campaignsLoading$ } = setUp([createCall('a')]);
  const loading = collectValues(callsQuery.selectLoading());
  // Advancing by 0 ms lets the snapshot's promise settle without moving the clock.
  await vi.advanceTimersByTimeAsync(0);
  expect(loading).toEqual([true]);
  campaignsLoading$.next(false);
  expect(loading).toEqual([true, false]);
});

it('a new snapshot keeps the order of the calls, and does not undo newer events', async () => {
  const { callsQuery, callsService, events$, loadSnapshot } = setUp([]);
  const snapshot = Promise.withResolvers<LiveCallsSnapshot>();
  // The first load stays pending until the test resolves it, so that events can arrive while the
  // request is under way.
  loadSnapshot.mockReturnValueOnce(snapshot.promise);
  callsQuery.select().subscribe();
  const requestedAt = performance.now();
  await vi.advanceTimersByTimeAsync(10);
  events$.next(createCall('new'));
  events$.next(createCall('ended', { evt: 'completed' }));
  events$.next(createCall('ended', { evt: 'connected' })); // This event is late
  // The snapshot still contains "ended" and lacks "new", because it was requested before both
  // events.
  const callRequests = [createCall('ended'), createCall('old')];
  const [clockAtRequest, clockAtAnswer] = [Date.now(), Date.now()];
  const times = {
    currentServerTime: '2026-03-01T10:00:00Z',
    requestedAt,
    clockAtRequest,
    clockAtAnswer,
  };
  snapshot.resolve({ callRequests, ...times });
  await vi.advanceTimersByTimeAsync(0);
  const listGuids = () => callsQuery.getAll().map(({ requestGuid }) => requestGuid);
  // "new" stays although the snapshot lacks it, and neither the snapshot nor the late event brings
  // "ended" back.
  expect(listGuids()).toEqual(['new', 'old']);

  const turned = [createCall('newest'), createCall('old'), createCall('new')];
  loadSnapshot.mockResolvedValueOnce({ callRequests: turned, ...times });
  await callsService.reloadSnapshot();
  // Known calls keep their places although the snapshot lists them in another order; "newest" goes
  // to the end.
  expect(listGuids()).toEqual(['new', 'old', 'newest']);
});

it('emits no lists before the first snapshot', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { callsQuery, callsService, events$ } = setUp('failure', []);
  const connected = collectValues(callsQuery.connectedCallsWithoutInternal$);
  events$.next(createCall('a'));
  await vi.advanceTimersByTimeAsync(1000);
  expect(connected).toEqual([]);
  // The event for "a" is older than this snapshot, which doesn't contain the call, so the first
  // list to be emitted is empty.
  await callsService.reloadSnapshot();
  await vi.advanceTimersByTimeAsync(500);
  expect(connected).toEqual([[]]);
});

it('loads snapshots only while a screen needs them', async () => {
  const { callsService, loadSnapshot } = setUp([]);
  // Two starts and one exit leave one screen that still needs snapshots, so loading must go on
  // until the second exit. The count of 2 also shows that a second start doesn't double the loads.
  callsService.initPeriodicSync();
  callsService.initPeriodicSync();
  callsService.exitPeriodicSync();
  await vi.advanceTimersByTimeAsync(40_000);
  expect(loadSnapshot).toHaveBeenCalledTimes(2);
  callsService.exitPeriodicSync();
  await vi.advanceTimersByTimeAsync(40_000);
  expect(loadSnapshot).toHaveBeenCalledTimes(2);
});

it('a supervised call stays active until the supervision ends, even if its mode changes', async () => {
  const { callsQuery, callsService, supervision$ } = setUp([createCall('a'), createCall('b')]);
  const activated = collectValues(callsQuery.activatedCall$);
  await vi.advanceTimersByTimeAsync(0);
  callsService.activateCall('a', 'Spy');
  supervision$.next({ guid: 'a', command: 'Spy' });
  // A change of mode must not look like the end of the supervision.
  supervision$.next({ guid: 'a', command: 'Whisper' });
  expect(activated.at(-1)).toEqual({ guid: 'a', command: 'Whisper' });
  supervision$.next(null);
  expect(activated.at(-1)).toEqual({ guid: null, command: null });

  // The next call is activated before the softphone has ended the previous supervision.
  supervision$.next({ guid: 'a', command: 'Spy' });
  callsService.activateCall('b', 'Spy');
  // This ends the supervision of "a". "b" is already active by now and must not be cleared with
  // it.
  supervision$.next(null);
  expect(activated.at(-1)).toEqual({ guid: 'b', command: 'Spy' });
});

it('reports an error while events do not arrive', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  // The first two snapshots are equal. The third and the fourth each replace the only call,
  // although no event has announced a change.
  const { callsQuery, callsService, events$, connectionState$ } = setUp(
    [createCall('a')],
    [createCall('a')],
    [createCall('b')],
    [createCall('c')],
  );
  const errors = collectValues(callsQuery.realtimeError$);
  TestBed.inject(RealtimeConsistencyChecker).init();
  // The second call must not alter the sequence of errors expected below.
  TestBed.inject(RealtimeConsistencyChecker).init();
  callsService.initPeriodicSync();
  await vi.advanceTimersByTimeAsync(41_000);
  expect(errors).toEqual([false]);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(errors).toEqual([false, true]);

  // A single event is enough to clear the error at once, without waiting for the next snapshot.
  events$.next(createCall('c'));
  expect(errors).toEqual([false, true, false]);
  // A failed connection is reported immediately, without comparing snapshots.
  connectionState$.next({ state: 'failed', message: '' });
  expect(errors.at(-1)).toBe(true);
});
