/*
 * Drives CommunicationsService and CommunicationsQuery together through one store, while the API,
 * the realtime events, the users' source and the toasts are fakes. Each test calls `setUp`, opens
 * a history, and then changes it through the service, published events or queued API answers. The
 * result is read from what the query last emitted or from the state of the store. Time stands
 * still until a test advances the fake clock, so even an answer that is ready at once needs an
 * advance of 0 ms. An API answer must be queued before the step that sends the request, or the
 * default answer is used instead.
 */
import { TestBed } from '@angular/core/testing';
import { AccessControlService } from '@core/access-control/access-control.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { type MissedEvents, RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { fake } from '@core/testing/fake';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { BehaviorSubject, of, Subject } from 'rxjs';
import { RequestsControlService } from '../access/requests-control.service';
import { BusinessNumbersApiService } from '../business-numbers/business-numbers-api.service';
import type {
  InteractionDataEvent,
  RequestEventRecord,
} from '@core/realtime/interaction-event.model';
import { InteractionsQuery } from '../interactions/interactions.query';
import { UserDetailsQuery } from '../user-details/user-details.query';
import { UsersApiService } from '../users/users-api.service';
import type { CommunicationItem } from './communication-item.model';
import { type CommunicationRequest, mapRequestFromApi } from './communication-request.model';
import { CommunicationsApiService } from './communications-api.service';
import { CommunicationsQuery } from './communications.query';
import { CommunicationsService } from './communications.service';

/**
 * `client` is the other party in the default messages and events, and `sales` is the company's own
 * number. Events from `otherClient` must stay out of the history of `client`, so the two have to
 * differ.
 */
const client = '+15550100001';
const otherClient = '+15550100002';
const sales = '+15550199999';

/**
 * Uses the guid as the second of the creation time, so that guid '4' is created at 10:00:04 and
 * comes before '5'. Where the order or the time matters, the guid has to be a number from 0 to 59.
 * `fields` is spread last and can replace any default.
 */
const createMessage = (guid: string, fields: Partial<CommunicationRequest> = {}) =>
  ({
    requestGuid: guid,
    type: 'message',
    origin: 'inbound',
    state: 'connected',
    created: `2026-03-01T10:00:${guid.padStart(2, '0')}Z`,
    client: { address: client },
    ...fields,
  }) as CommunicationRequest;

/**
 * The guid is the same as in `$userGuid` below, which makes this the current user. The two names
 * become "Ann Lee" in the test of the deleted voicemail.
 */
const user = { userGuid: 'me', first_name: 'Ann', last_name: 'Lee', phones: [] };

// The clock starts at noon, two hours after the messages and one minute after the start of `call`.
// The expected duration of the call depends on this distance.
beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-01T12:00:00Z') }));
afterEach(() => void vi.useRealTimers());

/**
 * Call this once per test, before anything is injected, because TestBed can't be configured after
 * its first injection. `getUsers` is a function, so that a test can let the loading of the users
 * fail.
 */
function setUp(
  api: Partial<CommunicationsApiService> = {},
  getUsers: () => Promise<object[]> = async () => [user],
) {
  const events$ = new Subject<InteractionDataEvent>();
  const missedEvents$ = new Subject<MissedEvents>();
  // Has a value from the start, because the query combines the active interaction with the
  // requests and shows nothing until there is one. The query drops `undefined`, which means that
  // no interaction is active.
  const active$ = new BehaviorSubject<{ id: string } | undefined>({ id: 'client' });
  // Answers a request for certain guids with one message for each, and a request for a page with
  // an empty page. Answers queued with the `Once` methods are used up first, and then this default
  // applies again.
  const getClientCommunications = vi.fn<CommunicationsApiService['getClientCommunications']>(
    async ({ guids = [] }) => guids.map((guid) => createMessage(guid)),
  );
  const toast = {
    openDefaultError: vi.fn(),
    openDefaultChangesError: vi.fn(),
    openWarning: vi.fn(),
  };
  const phoneNumbers = [{ number: sales, label: 'Sales' }];
  // `api` is spread last, so a test can replace `getClientCommunications` too. In that case, the
  // mock that `setUp` returns is not the one being called.
  const providers = [
    fake(CommunicationsApiService, { getClientCommunications, ...api }),
    {
      provide: BusinessNumbersApiService,
      useValue: {
        getAll: async () => ({ isSuccess: true, data: { phoneNumbers, deletedPhoneNumbers: [] } }),
      },
    },
    fake(UserDetailsQuery, {}),
    { provide: UsersApiService, useValue: { getAll: getUsers } },
    fake(InteractionsQuery, { selectActive: () => active$, getActiveTab: () => 'Recent' }),
    fake(RequestsControlService, { hasRequestAccess: () => true, isPersonalRecent: () => false }),
    fake(RealtimeEventsService, {
      missedEvents$,
      // Returns the same stream whatever is subscribed to, so events of other clients arrive as
      // well and have to be filtered out by the tested code.
      subscribeForInteractionData: () => events$,
      subscribeForContactUpdates: () => of(),
    }),
    {
      provide: ConfigStateQuery,
      useValue: {
        $userGuid: of('me'),
        getValue: () => ({ profile: user }),
        $usersBatchLimit: of(1),
      },
    },
    fake(ToastNotificationsService, toast),
  ];
  TestBed.configureTestingModule({ providers });
  const query = TestBed.inject(CommunicationsQuery);
  const shown: (readonly CommunicationItem[] | null)[] = [];
  // Subscribes before the test opens a history, so that `shown` also records the emissions on
  // opening and closing.
  query.selectCommunication$().subscribe((items) => shown.push(items));
  return {
    query,
    service: TestBed.inject(CommunicationsService),
    getClientCommunications,
    missedEvents$,
    active$,
    toast,
    // Turns null into an empty list for tests that look at single items. `getShown` keeps the
    // null, which the query emits for an empty history, so tests can expect it.
    getShownItems: () => shown.at(-1) ?? [],
    /** The guids of the visible calls and messages. */
    getShown: () => shown.at(-1)?.map(({ requestGuid }) => requestGuid) ?? null,
    // `publishedAt` is the time at which the event was sent. Pass an earlier time to simulate an
    // event that arrives late. The fields of `interaction` win over the two default addresses.
    publish: (requestGuid: string, interaction: RequestEventRecord, publishedAt = Date.now()) =>
      events$.next({
        requestGuid,
        publishedAt,
        interaction: { businessNumber: sales, clientAddress: client, ...interaction },
      }),
  };
}

const text: RequestEventRecord = {
  evt: 'smsMms',
  messageOrigin: 'inbound',
  requestType: 'message',
  requestState: 'message',
};
/** Events contain only the names of files, so this message has to be loaded. */
const picture: RequestEventRecord = { ...text, attachmentFileNames: ['a.png'] };
/**
 * Starts one minute before the fake clock, so a call that ends without any advance of the clock
 * has lasted 00:01:00.
 */
const call: RequestEventRecord = {
  evt: 'connected',
  callOrigin: 'incoming',
  requestType: 'call',
  requestState: 'connected',
  timestamp: '2026-03-01T11:59:00Z',
};

it('loads the history page by page until there are no older requests', async () => {
  const { service, getClientCommunications, getShown } = setUp();
  // The service answers with the newest message first, while the history is shown with the oldest
  // first.
  getClientCommunications.mockResolvedValueOnce([createMessage('5'), createMessage('4')]);
  getClientCommunications.mockResolvedValueOnce([createMessage('3')]);
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(1000);
  expect(getShown()).toEqual(['4', '5']);
  // With the two calls further down, `load` is called six times but leads to only two requests.
  // The first gets message 3, and the second gets an empty page, which marks the end of the
  // history.
  for (let scrolls = 0; scrolls < 4; scrolls++) {
    service.load();
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(getShown()).toEqual(['3', '4', '5']);
  service.load();
  await vi.advanceTimersByTimeAsync(2000);
  service.load();
  // Each older page is requested by the creation time of the oldest message so far: nothing on
  // opening, then that of message 4, then that of message 3.
  expect(getClientCommunications.mock.calls.map(([{ latest }]) => latest)).toEqual([
    undefined,
    '2026-03-01T10:00:04Z',
    '2026-03-01T10:00:03Z',
  ]);
});

// The query combines the requests with the loading of the users, so the history would stay empty
// if a failure kept that stream from emitting.
it('shows the history even if the users cannot be loaded', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { service, getShown } = setUp(
    { getClientCommunications: async () => [createMessage('1')] },
    () => Promise.reject(new Error('offline')),
  );
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(0);
  expect(getShown()).toEqual(['1']);
});

it('reloads the newest page after a lost connection, and continues from there', async () => {
  const { service, getClientCommunications, getShown, missedEvents$ } = setUp();
  missedEvents$.next('break'); // Without an open client, there is nothing to load
  getClientCommunications.mockResolvedValueOnce([createMessage('1')]);
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(1000);
  getClientCommunications.mockResolvedValueOnce([createMessage('3'), createMessage('2')]);
  missedEvents$.next('break');
  await vi.advanceTimersByTimeAsync(3000);
  expect(getShown()).toEqual(['1', '2', '3']);
  service.load();
  // Continues below message 2, although the older message 1 is already known. Messages between the
  // two may have been missed while the connection was lost, and continuing below message 1 would
  // skip them.
  expect(getClientCommunications.mock.lastCall?.[0].latest).toBe('2026-03-01T10:00:02Z');
});

it('removes a note that a colleague has deleted while the connection was lost', async () => {
  const answers = [{ comment: 'Two units' }, {}].map((fields) => createMessage('1', fields));
  // Hands out one record per call and removes it from `answers`. The records go through the real
  // mapper, so the test also covers how a record without a note is mapped before it reaches the
  // store.
  const getClientCommunications = async () =>
    answers.splice(0, 1).map((record) => mapRequestFromApi({ ...record, campaign: undefined }));
  const { service, query, missedEvents$ } = setUp({ getClientCommunications });
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(0);
  expect(query.getEntity('1')?.comment).toBe('Two units');
  missedEvents$.next('break');
  await vi.advanceTimersByTimeAsync(2000);
  // An empty list shows that the reload has fetched the second record, the one without a note.
  expect(answers).toEqual([]);
  expect(query.getEntity('1')?.comment).toBeUndefined();
});

// The times are counted in milliseconds from the opening of the history. The guid is asked for at
// 500 ms, and an answer takes 300 ms.
it.each([
  ['has not been requested yet', 1000],
  ['has been requested', 2100],
])('loads the request of a link that %s when the history is reloaded', async (_, breakAt) => {
  const { query, service, getClientCommunications, getShown, missedEvents$ } = setUp();
  // A request for a page gets message 9, so the final list shows that both the page and the single
  // message have been loaded.
  getClientCommunications.mockImplementation(async ({ guids = ['9'] }) => {
    await new Promise((resolve) => setTimeout(resolve, 300));
    return guids.map((guid) => createMessage(guid));
  });
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(500);
  service.load(['1']);
  await vi.advanceTimersByTimeAsync(breakAt - 500);
  missedEvents$.next('start');
  await vi.advanceTimersByTimeAsync(1000);
  // In the second case, the request sent before the reload would have been answered by 2400 ms at
  // the latest, and this check runs at 3100 ms. The guid is still wanted, so that answer must not
  // count.
  expect(query.getValue().wantedGuids).toEqual(['1']);
  await vi.advanceTimersByTimeAsync(2000);
  expect(query.getValue().wantedGuids).toEqual([]);
  expect(getShown()).toEqual(['1', '9']);
});

it('removes requests that the user may no longer see', async () => {
  const { service, getClientCommunications, getShown } = setUp();
  const accessControlService = TestBed.inject(AccessControlService);
  accessControlService.updateScope('journal:messages.full');
  getClientCommunications.mockResolvedValueOnce([createMessage('1'), createMessage('2')]);
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(0);
  getClientCommunications.mockResolvedValueOnce([createMessage('2')]);
  accessControlService.updateScope('journal:messages.view');
  // Checked without advancing the clock: the messages have to disappear together with the
  // permission, not only when the reload has finished.
  expect(getShown()).toBeNull();
  await vi.advanceTimersByTimeAsync(0);
  expect(getShown()).toEqual(['2']);
});

it('shows text messages without loading them, and loads several pictures with one request', async () => {
  const { service, getClientCommunications, getShown, publish } = setUp();
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(0);
  publish('0', { ...text, timestamp: '2026-03-01T10:00:00Z' });
  await vi.advanceTimersByTimeAsync(0);
  expect(getShown()).toEqual(['0']);
  // The four pictures arrive within 1.2 seconds and share one request. Each is followed by a
  // picture from another client, '10' to '40'. The fake would answer those guids with messages
  // from `client`, so they would appear in the list if they were ever requested.
  for (const guid of ['1', '2', '3', '4']) {
    publish(guid, picture);
    publish(`${guid}0`, { ...picture, clientAddress: otherClient });
    await vi.advanceTimersByTimeAsync(300);
  }
  await vi.advanceTimersByTimeAsync(2000);
  expect(getShown()).toEqual(['0', '1', '2', '3', '4']);
  // One request for the first page and one for the four pictures. The text message needs none.
  expect(getClientCommunications).toHaveBeenCalledTimes(2);
});

it("shows the user's message from another device, but waits for messages that this page is sending", async () => {
  const { service, getShown, publish } = setUp();
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(0);
  // The first message is still being sent until the test resolves it. The second one never
  // finishes, to test how long its event is held back.
  const sending = Promise.withResolvers<void>();
  service.trackSending(sending.promise, 'Hello');
  service.trackSending(new Promise(() => {}), 'Anybody there?');
  const own: RequestEventRecord = { ...text, messageOrigin: 'outbound', users: [{ guid: 'me' }] };
  publish('1', { ...own, text: 'Hello' });
  publish('2', { ...own, text: 'Good morning' });
  publish('3', { ...own, text: 'Anybody there?' });
  await vi.advanceTimersByTimeAsync(0);
  // Only 'Good morning' matches no text that this page is sending, so it must come from another
  // device and is shown at once.
  expect(getShown()).toEqual(['2']);
  // Adds the message before the sending resolves, which is the order that `trackSending` requires.
  service.upsertRequest(createMessage('1', { read: true }));
  sending.resolve();
  await vi.advanceTimersByTimeAsync(0);
  expect(getShown()).toEqual(['1', '2']);
  // An event isn't held back forever: after this time, message 3 appears although its sending has
  // never finished.
  await vi.advanceTimersByTimeAsync(3000);
  expect(getShown()).toEqual(['1', '2', '3']);
});

it('updates a call until it ends, and then loads its recording', async () => {
  const { service, getClientCommunications, query, publish } = setUp();
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(0);
  publish('call', call);
  await vi.advanceTimersByTimeAsync(0);
  expect(query.getEntity('call')).toMatchObject({ realtimeCallStatus: 'Ongoing' });
  publish('call', { ...call, evt: 'supervisorsChanged' });
  // Keeps the real end of the call. From 11:59:00 to 12:00:00 it lasted one minute, while the time
  // of arrival would give 00:01:44.
  const endedAt = Date.now();
  await vi.advanceTimersByTimeAsync(44_000); // The event is delayed by a lost connection
  publish('call', { ...call, evt: 'completed' }, endedAt);
  publish('call', call); // Was sent before the end of the call, but arrives late
  await vi.advanceTimersByTimeAsync(0);
  expect(query.getEntity('call')).toMatchObject({
    realtimeCallStatus: undefined,
    duration: '00:01:00',
  });
  const asked = expect.objectContaining({ guids: ['call'] });
  expect(getClientCommunications).toHaveBeenLastCalledWith(asked);
});

it('does not reopen an ended call because of an older answer', async () => {
  const { service, getClientCommunications, query, publish } = setUp();
  // Holds back the first page, which was requested before the call ended and therefore still
  // describes it as ongoing.
  const answer = Promise.withResolvers<CommunicationRequest[]>();
  getClientCommunications.mockReturnValueOnce(answer.promise);
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(0);
  publish('call', { ...call, evt: 'completed' });
  await vi.advanceTimersByTimeAsync(0);
  // Occurs only in the late answer. The old status in that answer must be ignored, but its other
  // fields must still reach the store.
  const campaign = { id: 'spring' };
  answer.resolve([createMessage('call', { realtimeCallStatus: 'Ongoing', campaign })]);
  await vi.advanceTimersByTimeAsync(0);
  expect(query.getEntity('call')).toMatchObject({ realtimeCallStatus: undefined, campaign });
});

it('reloads the history of a client who is opened again, and ignores events while it is closed', async () => {
  const { service, getClientCommunications, getShown, publish, active$ } = setUp();
  getClientCommunications.mockResolvedValue([createMessage('1')]);
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(0);
  active$.next(undefined);
  service.setActiveClient(null);
  publish('call', call);
  await vi.advanceTimersByTimeAsync(0);
  expect(getShown()).toBeNull();
  active$.next({ id: 'client' });
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(0);
  // The call that was published while the history was closed must not appear now either.
  expect(getShown()).toEqual(['1']);
});

it('ignores a late answer for a history that is no longer open', async () => {
  const { service, getClientCommunications, query } = setUp();
  let answerLate = (_: CommunicationRequest[]) => {};
  getClientCommunications.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)));
  // The second history never gets its answer, so it must still be loading at the end. If the late
  // empty page of the first history were accepted, it would set `isFull` or end the loading.
  getClientCommunications.mockReturnValueOnce(new Promise(() => {}));
  service.setActiveClient([otherClient]);
  service.setActiveClient([client]);
  answerLate([]);
  await vi.advanceTimersByTimeAsync(0);
  expect(query.getValue()).toMatchObject({ isFull: false, loading: true });
});

it("finds a colleague's calls by the user id, even without an extension", async () => {
  // The service also returns a call between Eve and the current user, which has to be filtered
  // out. Bob isn't in the fake list of users, so only the id in the request can identify him.
  const getColleagueCommunications = async () => [
    createMessage('1', {
      origin: 'internal',
      users: [{ id: 'me' }, { id: 'bob', extension: '7' }],
    }),
    createMessage('2', { origin: 'internal', users: [{ id: 'eve' }, { id: 'me' }] }),
  ];
  const { service, getShown } = setUp({ getColleagueCommunications });
  service.setActiveUser('bob');
  await vi.advanceTimersByTimeAsync(0);
  expect(getShown()).toEqual(['1']);
});

it('retries a failed page automatically, and at once when the user asks for it', async () => {
  const error = vi.spyOn(console, 'error').mockReturnValue();
  const { service, getClientCommunications, getShown, query, publish } = setUp();
  getClientCommunications.mockRejectedValue(new Error('offline'));
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(2500);
  expect(query.getValue()).toMatchObject({ loading: false, error: new Error('offline') });
  // A new message is shown even while the page can't be loaded, but it must not clear the error,
  // because the rest of the history is still missing.
  publish('2', text);
  await vi.advanceTimersByTimeAsync(0);
  expect(getShown()).toEqual(['2']);
  expect(query.getValue().error).toEqual(new Error('offline'));
  getClientCommunications.mockResolvedValue([createMessage('1')]);
  // No one calls `retry` here: the next automatic attempt falls into this second and clears the
  // error.
  await vi.advanceTimersByTimeAsync(1000);
  expect(getShown()).toEqual(['1', '2']);
  expect(query.getValue().error).toBeNull();
  expect(error).toHaveBeenCalledOnce();

  getClientCommunications.mockRejectedValueOnce(new Error('offline'));
  // A different list of numbers counts as a different contact, so the history is cleared and
  // loaded anew. With the same list, `open` would return early.
  service.setActiveClient([client, otherClient]);
  await vi.advanceTimersByTimeAsync(0);
  expect(getShown()).toBeNull();
  service.retry();
  // The clock stays where it is, so the page can only come from `retry` and not from an automatic
  // attempt.
  await vi.advanceTimersByTimeAsync(0);
  expect(getShown()).toEqual(['1']);
});

it('loads the newest page if a single message could not be loaded', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { service, getClientCommunications, getShown, publish } = setUp();
  getClientCommunications.mockResolvedValueOnce([createMessage('1')]);
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(2000);
  getClientCommunications.mockRejectedValueOnce(new Error('offline'));
  publish('2', picture);
  await vi.advanceTimersByTimeAsync(0);
  getClientCommunications.mockResolvedValueOnce([createMessage('2'), createMessage('1')]);
  service.retry();
  await vi.advanceTimersByTimeAsync(0);
  expect(getShown()).toEqual(['1', '2']);
  // Without `latest`, the newest page is requested. An older page would start below message 1 and
  // miss the failed message 2.
  expect(getClientCommunications.mock.lastCall?.[0].latest).toBeUndefined();
});

it('keeps the old note if the service refuses the new one', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const saveRequestComment = vi.fn<CommunicationsApiService['saveRequestComment']>();
  const { service, getClientCommunications, query, toast } = setUp({ saveRequestComment });
  getClientCommunications.mockResolvedValueOnce([createMessage('1', { comment: 'old' })]);
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(0);

  // A refusal arrives as a normal answer with an error code, and a lost connection as a rejected
  // promise. Both must lead to a toast, the result false and an unchanged note.
  saveRequestComment.mockResolvedValueOnce({ errorCode: 'TooLong' });
  expect(await service.saveRequestComment('1', () => 'new')).toBe(false);
  expect(toast.openDefaultChangesError).toHaveBeenCalledOnce();
  saveRequestComment.mockRejectedValueOnce(new Error('offline'));
  expect(await service.saveRequestComment('1', () => 'new')).toBe(false);
  expect(toast.openDefaultChangesError).toHaveBeenCalledTimes(2);
  expect(query.getEntity('1')?.comment).toBe('old');

  saveRequestComment.mockResolvedValueOnce({});
  const saving = service.saveRequestComment('1', () => 'new');
  // Checked before the promise is awaited, because the loading state is set synchronously and is
  // removed again once the change has finished.
  expect(query.getValue().loadingByRequests['1']?.note).toBe(true);
  expect(await saving).toBe(true);
  expect(query.getEntity('1')?.comment).toBe('new');
});

it('merges a note with the latest one from the service, and saves nothing if that cannot be loaded', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const saveRequestComment = vi.fn<CommunicationsApiService['saveRequestComment']>();
  const { service, getClientCommunications, toast } = setUp({ saveRequestComment });
  getClientCommunications.mockResolvedValueOnce([createMessage('1')]);
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(0);
  const save = () => service.saveRequestComment('1', (stored) => `${stored}, mine`);

  // This rejects the loading of the latest note. Saving without that text could overwrite a
  // colleague's note, so nothing may be sent.
  getClientCommunications.mockRejectedValueOnce(new Error('offline'));
  expect(await save()).toBe(false);
  expect(toast.openDefaultChangesError).toHaveBeenCalledOnce();
  expect(saveRequestComment).not.toHaveBeenCalled();

  // The store has no note for this message, so 'theirs' can only come from the request that is
  // made just before saving.
  getClientCommunications.mockResolvedValueOnce([createMessage('1', { comment: 'theirs' })]);
  saveRequestComment.mockResolvedValueOnce({});
  expect(await save()).toBe(true);
  expect(saveRequestComment).toHaveBeenCalledWith('1', 'theirs, mine');
});

it('does not delete a note that a colleague has changed since it was loaded', async () => {
  const deleteRequestComment = vi.fn<CommunicationsApiService['deleteRequestComment']>();
  const { service, getClientCommunications, query, toast } = setUp({ deleteRequestComment });
  getClientCommunications.mockResolvedValueOnce([createMessage('1', { comment: 'old' })]);
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(0);

  const changed = [createMessage('1', { comment: 'old, and new' })];
  getClientCommunications.mockResolvedValue(changed);
  // The shown 'old' differs from the loaded 'old, and new', so the note is kept and the store
  // takes over the new text. The second attempt compares the new text with itself and therefore
  // deletes the note.
  expect(await service.deleteRequestComment('1')).toBe(false);
  expect(deleteRequestComment).not.toHaveBeenCalled();
  expect(toast.openWarning).toHaveBeenCalledOnce();
  expect(query.getEntity('1')?.comment).toBe('old, and new');

  deleteRequestComment.mockResolvedValueOnce({});
  expect(await service.deleteRequestComment('1')).toBe(true);
  expect(query.getEntity('1')?.comment).toBeUndefined();
});

it("reports that a note wasn't deleted, even if the user has closed the history", async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const answer = Promise.withResolvers<never>();
  const { service, getClientCommunications, toast } = setUp({
    deleteRequestComment: () => answer.promise,
  });
  getClientCommunications.mockResolvedValue([createMessage('1', { comment: 'old' })]);
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(0);
  const deletion = service.deleteRequestComment('1');
  await vi.advanceTimersByTimeAsync(0);
  // Closes the history while the deletion is still waiting for its answer, so the request can't be
  // fetched to check the result. If a missing request were treated as one with an empty note, the
  // failed deletion would look successful.
  service.setActiveClient(null);
  answer.reject(new Error('offline'));
  expect(await deletion).toBe(false);
  expect(toast.openDefaultChangesError).toHaveBeenCalledOnce();
});

it('shows a voicemail as deleted only after the service has deleted it', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const deleteRequestRecord = vi.fn<CommunicationsApiService['deleteRequestRecord']>();
  const { service, getClientCommunications, getShownItems, toast } = setUp({ deleteRequestRecord });
  const recording = { link: 'https://files.example/1.wav' };
  const voicemail = createMessage('1', {
    type: 'voiceMail',
    state: 'voiceMail',
    voicemail: { recording },
  });
  getClientCommunications.mockResolvedValueOnce([voicemail]);
  service.setActiveClient([client]);
  await vi.advanceTimersByTimeAsync(0);

  deleteRequestRecord.mockResolvedValueOnce({ errorCode: 'Locked' });
  expect(await service.deleteRequestRecord('1')).toBe(false);
  expect(toast.openDefaultChangesError).toHaveBeenCalledOnce();
  // After the refusal, the recording must still be available, because the store is changed only
  // once the service has accepted the deletion.
  expect(getShownItems()[0]?.callRecord).toMatchObject({ url: recording.link });

  deleteRequestRecord.mockResolvedValueOnce({});
  expect(await service.deleteRequestRecord('1')).toBe(true);
  // The clock has not moved since the start of the test, so `new Date()` equals the time at which
  // the voicemail was marked as removed.
  expect(getShownItems()[0]).toMatchObject({
    callRecord: { voicemailDeleted: new Date() },
    actors: [{ name: 'Ann Lee' }],
  });
});

it('blocks only requests to which the service refuses access', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const checkRequestAccess = vi.fn(async (guid: string) => {
    if (guid === 'broken') throw new Error('offline');
    return guid !== 'refused';
  });
  const { service, query, toast } = setUp({ checkRequestAccess });
  for (const guid of ['allowed', 'refused']) await service.updateRequestAccessState(guid);
  // Unlike the changes of notes and voicemails, a failed check is thrown to the caller in addition
  // to the toast.
  await expect(service.updateRequestAccessState('broken')).rejects.toThrow('offline');
  // A failed check says nothing about the permission, so 'broken' must not be blocked. An allowed
  // request gets no entry at all.
  expect(query.getValue().blockedRequests).toEqual({ refused: true });
  expect(toast.openDefaultError).toHaveBeenCalledOnce();
});

it('in a large company, delays only the changes of other people', async () => {
  const { service, query, publish, getClientCommunications } = setUp();
  let count = 0;
  query.selectCommunication$({ auditing: true }).subscribe((items) => (count = items?.length ?? 0));
  // The default of 100 ms is shorter than the delay for large tenants, so a change that is held
  // back isn't counted yet.
  const countAfter = async (change: () => void, ms = 100) => {
    change();
    await vi.advanceTimersByTimeAsync(ms);
    return count;
  };
  await countAfter(() => service.setActiveClient([client]));
  // The list was empty before, and an empty list starts no delay, so the first message appears at
  // once and starts the first real delay.
  expect(await countAfter(() => publish('1', text))).toBe(1);
  expect(await countAfter(() => publish('2', text))).toBe(1);
  // The user's own change ends the delay and also brings out message 2, which makes three. This
  // emission starts a new delay, which then holds back message 4.
  expect(await countAfter(() => service.upsertRequest(createMessage('3')))).toBe(3);
  expect(await countAfter(() => publish('4', text))).toBe(3);
  expect(await countAfter(() => {}, 5000)).toBe(4);

  const accessControlService = TestBed.inject(AccessControlService);
  accessControlService.updateScope('journal:messages.full');
  // The reload never finishes, so the count can only fall to 0 because the messages are removed
  // when the permission changes.
  getClientCommunications.mockReturnValueOnce(new Promise(() => {}));
  expect(await countAfter(() => accessControlService.updateScope('journal:messages.view'))).toBe(0);
});
