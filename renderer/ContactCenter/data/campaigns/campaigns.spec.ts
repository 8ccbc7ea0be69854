/*
 * Tests how campaigns are loaded, changed, polled and deleted, with the service, store and queries
 * wired together and only the API and settings classes faked. `setUp` builds this wiring with the
 * API answers that a test cares about. A test then acts through `CampaignsService` and checks what
 * `CampaignsQuery` shows or which requests were sent. Time is faked, so polling, retries and the
 * pause before a reload pass only when a test advances the timers. Most tests first await
 * `query.selectAll()`, so that later requests aren't mixed up with the first load.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import { sleep } from '@core/utils/async-utils.model';
import { firstValueFrom, type Observable, of } from 'rxjs';
import type { Disposition } from '../dispositions/disposition.model';
import { DispositionsApiService } from '../dispositions/dispositions-api.service';
import { CampaignNotesService } from './campaign-notes.service';
import type { ArchivedCampaign, Campaign, CampaignState } from './campaign.model';
import { CampaignsApiService } from './campaigns-api.service';
import { CampaignsQuery } from './campaigns.query';
import { CampaignsService } from './campaigns.service';

/**
 * The name defaults to the id, so tests can recognize a campaign by either. The cast is needed
 * because only some of the fields are filled in.
 */
const createCampaign = (id: string, fields: Partial<Campaign> = {}) =>
  ({ id, name: id, state: 'Ready', agents: [], dialerSettings: {}, ...fields }) as Campaign;
const always = () => true;
const agentDisposition: Disposition = { id: 'sold', name: 'Sold', type: 'Agent' };

// Has to run before `setUp`, so that the timers that the services start are already the fake ones.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Call it once per test, before anything is injected, because `TestBed` can't be configured after
 * that.
 */
function setUp(
  api: Partial<CampaignsApiService> = {},
  getDispositions = async () => [agentDisposition],
) {
  const settings = { bulkInviteAgentsMode: '', campaignNotesEnabled: true };
  // The defaults describe an account with one campaign, `a`. `api` is spread after them, so a
  // test's own method replaces the default of the same name.
  const providers = [
    fake(CampaignsApiService, {
      getAll: async () => [createCampaign('a')],
      getArchived: async () => [],
      getDispositionsByMode: async () => [],
      getDefaultAssignments: async () => ({}),
      ...api,
    }),
    fake(DispositionsApiService, { getAll: getDispositions }),
    fake(ConfigStateQuery, { selectInstanceSettings: () => of(settings) }),
  ];
  TestBed.configureTestingModule({ providers });
  return {
    query: TestBed.inject(CampaignsQuery),
    service: TestBed.inject(CampaignsService),
    notesService: TestBed.inject(CampaignNotesService),
  };
}

/**
 * Returns the array at once and keeps filling it while the stream emits, so a test can start
 * collecting, act, and compare at the end. Values emitted during the subscription are already in
 * it.
 */
function collectValues<Value>(stream$: Observable<Value>): Value[] {
  const values: Value[] = [];
  stream$.subscribe((value) => values.push(value));
  return values;
}

describe('a campaign that is started', () => {
  const setState = async () => {};
  /**
   * Creates a fake `getOne`. Each call returns a campaign with the next state. When no states are
   * left, the last one is repeated.
   */
  const returnStates = (...states: CampaignState[]) =>
    vi.fn(async (id: string) =>
      createCampaign(id, { state: states.length > 1 ? states.shift() : states[0] }),
    );

  // The reload at the end of `setState` makes the first `getOne` call and polling makes the other
  // two. The two equal `Preparing` answers show up as one value in `states`. The rest of the
  // minute proves that polling ends at `Running`, since a fourth call would break the count.
  it('is polled until it is running', async () => {
    const getOne = returnStates('Preparing', 'Preparing', 'Running');
    const { query, service } = setUp({ setState, getOne });
    const states = collectValues(query.selectEntity('a', ({ state }) => state));
    await vi.advanceTimersByTimeAsync(0);
    await service.setState('a', 'Run');
    await vi.advanceTimersByTimeAsync(60_000);
    expect(states).toEqual(['Ready', 'Preparing', 'Running']);
    expect(getOne).toHaveBeenCalledTimes(3);
  });

  // Both calls start in the same tick. The first one sets the loading flag before its first
  // `await`, so the second one finds the flag and returns without a request. Setting the flag
  // after an `await` would break this.
  it('is started only once by a double click', async () => {
    const run = vi.fn(setState);
    const { service } = setUp({ setState: run, getOne: returnStates('Running') });
    await Promise.all([service.setState('a', 'Run'), service.setState('a', 'Run')]);
    expect(run).toHaveBeenCalledOnce();
  });

  // With a single state, `returnStates` repeats `Preparing` forever, so the campaign never gets
  // started on its own.
  it('is reported by name when it takes too long to start, and is still polled', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const getOne = returnStates('Preparing');
    const { query, service } = setUp({ setState, getOne });
    await firstValueFrom(query.selectAll());
    await service.setState('a', 'Run');
    await vi.advanceTimersByTimeAsync(200_000);
    expect(query.getValue().error).toBe('Campaign a is stuck in Preparing state');
    // Changes the answer only after the error was reported. The campaign can then become `Running`
    // only if polling went on after the report.
    getOne.mockImplementation(returnStates('Running'));
    await vi.advanceTimersByTimeAsync(30_000);
    expect(query.getEntity('a')?.state).toBe('Running');
  });

  // The `getOne` answers are handed out in order: the reload after `setState` gets `preparing`,
  // the poll gets the pending `reading` promise, and the reload inside `delete` gets the second
  // `preparing`.
  it('does not reappear when it is deleted while a request for it is running', async () => {
    const reading = Promise.withResolvers<Campaign>();
    const getOne = vi.fn(() => reading.promise);
    const preparing = createCampaign('a', { state: 'Preparing' });
    getOne.mockResolvedValueOnce(preparing);
    const { query, service } = setUp({
      setState,
      getOne,
      delete: async (id) => ({ id, mode: 'Preview' }),
    });
    await firstValueFrom(query.selectAll());
    await service.setState('a', 'Run');
    await vi.advanceTimersByTimeAsync(3000);
    // Queued only now, after the poll had its chance to take the pending promise. Queued earlier,
    // this answer would go to the poll, and `delete` would wait for `reading`.
    getOne.mockResolvedValueOnce(preparing);
    expect(await service.delete('a', always)).toBe('deleted');
    // The old answer arrives after the deletion. `CampaignsStore.put` skips ids that are in
    // `archived`, which keeps such an answer from bringing the campaign back.
    reading.resolve(preparing);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(query.getAll()).toEqual([]);
    expect(await firstValueFrom(query.selectArchivedEntity('a'))).toMatchObject({ id: 'a' });
  });
});

// In this group `getOne` decides what happens next: `setState` reloads the campaign even though
// the API refused the change. `console.error` is silenced because `runAction` logs each refusal.
describe('after a refused action', () => {
  const refusal = new HttpErrorResponse({ status: 409 });
  const refuse = () => Promise.reject(refusal);
  beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

  it('retries until the campaign is reloaded, and reports only the refused action', async () => {
    const getOne = vi.fn<CampaignsApiService['getOne']>(async (id) =>
      createCampaign(id, { state: 'Running' }),
    );
    const isBusy = new HttpErrorResponse({ status: 429 });
    // These two rejections are used up first, then the implementation above answers. The third
    // request is therefore the first one to succeed.
    getOne.mockRejectedValueOnce(new Error('offline')).mockRejectedValueOnce(isBusy);
    const { query, service } = setUp({ setState: refuse, getOne });
    await firstValueFrom(query.selectAll());
    const failures = collectValues(service.failures$);
    // Resolves despite the refusal, because `runAction` catches the error and emits it on
    // `failures$` instead.
    await service.setState('a', 'Run');
    await vi.advanceTimersByTimeAsync(3000);
    // Three seconds in, the reload hasn't succeeded yet, so the old state is still shown.
    expect(query.getEntity('a')?.state).toBe('Ready');
    await vi.advanceTimersByTimeAsync(20_000);
    expect(query.getEntity('a')?.state).toBe('Running');
    expect(getOne).toHaveBeenCalledTimes(3);
    // The failed reloads appear neither in `failures$` nor in the store's `error`, as the user
    // only needs to hear about the refused click.
    expect([failures, query.getValue().error]).toEqual([[refusal], null]);
  });

  // The first request fails with `offline`, which is worth a retry. The second gets a 403, which
  // another attempt wouldn't change, so the count stays at two for the whole minute.
  it('stops retrying when the user may not read the campaign', async () => {
    const getOne = vi.fn<CampaignsApiService['getOne']>();
    getOne.mockRejectedValue(new HttpErrorResponse({ status: 403 }));
    getOne.mockRejectedValueOnce(new Error('offline'));
    const { query, service } = setUp({ setState: refuse, getOne });
    await firstValueFrom(query.selectAll());
    await service.setState('a', 'Run');
    await vi.advanceTimersByTimeAsync(60_000);
    expect(getOne).toHaveBeenCalledTimes(2);
  });

  // No timers are advanced here: the first 404 is enough, and the campaign is gone by the time
  // `setState` resolves.
  it('removes a campaign that no longer exists', async () => {
    const getOne = () => Promise.reject(new HttpErrorResponse({ status: 404 }));
    const { query, service } = setUp({ setState: refuse, getOne });
    await firstValueFrom(query.selectAll());
    await service.setState('a', 'Run');
    expect(query.getAll()).toEqual([]);
  });

  // `update` reads the current campaign before it applies the change. When that read fails, there
  // is nothing to apply the change to, so no save request is sent and the result is false.
  it('saves nothing when the current campaign cannot be loaded', async () => {
    const update = vi.fn<CampaignsApiService['update']>();
    const { query, service } = setUp({ update, getOne: refuse });
    await firstValueFrom(query.selectAll());
    const failures = collectValues(service.failures$);
    expect(await service.update('a', (campaign) => campaign)).toBe(false);
    expect([update.mock.calls, failures]).toEqual([[], [refusal]]);
  });
});

it('deletes a campaign only if its current state allows it, which a colleague may have changed', async () => {
  const remove = vi.fn(async (id: string) => ({ id, mode: 'Preview' as const }));
  // Each reload takes the next state: the first `delete` sees `Running`, the second sees `Draft`.
  // The stored `Ready` from the first load is never what `mayDelete` gets.
  const stored: CampaignState[] = ['Running', 'Draft'];
  const getOne = async (id: string) => createCampaign(id, { state: stored.shift() });
  const { query, service } = setUp({ delete: remove, getOne });
  await firstValueFrom(query.selectAll());
  const deleteDraft = () => service.delete('a', (state) => state === 'Draft');
  expect(await deleteDraft()).toBe('kept');
  // A refused deletion still updates the store, so the user sees the state that prevented it.
  expect(query.getAll()).toMatchObject([{ state: 'Running' }]);
  expect(remove).not.toHaveBeenCalled();
  expect(await deleteDraft()).toBe('deleted');
  expect(query.getAll()).toEqual([]);
});

it('a campaign counts as deleted when only the answer was lost', async () => {
  const stored = new Set(['a']);
  const getOne = async (id: string) => {
    if (stored.has(id)) return createCampaign(id);
    throw new HttpErrorResponse({ status: 404 });
  };
  // Deletes the campaign on the fake server first and only then fails, as when a gateway times out
  // after the work was done.
  const loseAnswer = (id: string) => {
    stored.delete(id);
    return Promise.reject(new HttpErrorResponse({ status: 504 }));
  };
  const { query, service } = setUp({ delete: loseAnswer, getOne });
  await firstValueFrom(query.selectAll());
  const failures = collectValues(service.failures$);
  // `getOne` still finds the campaign before the delete request. After the 504 it answers 404, so
  // the campaign leaves the store and the deletion counts as successful, with nothing on
  // `failures$`.
  expect(await service.delete('a', always)).toBe('deleted');
  expect(query.getAll()).toEqual([]);
  expect(failures).toEqual([]);
});

// Between the failure and the retry, the store holds the error while `loading` stays true, and
// `withLoading` holds back the list. Otherwise an empty list could be mistaken for an account
// without campaigns. The successful retry clears the error.
it('retries when the first load fails', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const getAll = vi.fn(async () => [createCampaign('a')]);
  getAll.mockRejectedValueOnce(new Error('offline'));
  const { query } = setUp({ getAll });
  const emittedCampaigns = collectValues(query.withLoading(query.selectAll()));
  await vi.advanceTimersByTimeAsync(0);
  expect(query.getValue()).toMatchObject({ loading: true, error: new Error('offline') });
  expect(emittedCampaigns).toEqual([]);
  await vi.advanceTimersByTimeAsync(1000);
  expect(emittedCampaigns).toEqual([[createCampaign('a')]]);
  expect(query.getValue().error).toBeNull();
});

it('the error stays visible while the campaigns are reloaded automatically', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const getAll = async () => {
    // Gives each attempt a loading phase of its own. If a retry reset the error when it started,
    // `errors` would also contain a null.
    await sleep(100);
    throw new Error('offline');
  };
  const { query } = setUp({ getAll });
  const errors = collectValues(query.selectError());
  await vi.advanceTimersByTimeAsync(10_000);
  expect(errors).toEqual([new Error('offline')]);
});

// Only ids that are neither in the list nor archived lead to a `getOne` request. `a` comes from
// the list and `old` is known to be deleted, so just `new` and `unknown` are requested. A failed
// request gives undefined instead of an error.
it('requests a missing campaign once', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const getOne = vi.fn<CampaignsApiService['getOne']>(async (id) => {
    if (id === 'new') return createCampaign(id);
    throw new Error('not found');
  });
  const { query } = setUp({ getOne, getArchived: async () => [{ id: 'old', mode: 'Preview' }] });
  const find = (id: string, preventReload = false) =>
    firstValueFrom(query.selectEntity(id, { preventReload }));
  // The second call starts while the first one is still loading the campaigns.
  expect(await Promise.all([find('a', true), find('a', true)])).toHaveLength(2);
  expect(await find('new')).toMatchObject({ id: 'new' });
  expect(await find('unknown')).toBeUndefined();
  expect(await find('old')).toBeUndefined();
  expect(await find('')).toBeUndefined();
  expect(getOne.mock.calls).toEqual([['new'], ['unknown']]);
});

// `getAll` keeps returning `b` even after its deletion, like a server whose list lags behind.
// `put` leaves it out because its id is archived.
it('reloads all campaigns once no change is in progress, and leaves out deleted ones', async () => {
  const update = Promise.withResolvers<'Ready'>();
  const getAll = vi.fn(async () => [createCampaign('a'), createCampaign('b')]);
  const { query, service } = setUp({
    getAll,
    getOne: async (id) => createCampaign(id),
    update: () => update.promise,
    delete: async (id) => ({ id, mode: 'Preview' }),
  });
  await firstValueFrom(query.selectAll());
  await service.delete('b', always);
  // Not awaited, because it hangs until `update` is resolved. Meanwhile the loading flag of `a` is
  // set, so `refresh` can't start its request, not even after five seconds.
  void service.update('a', (campaign) => ({ ...campaign, name: 'Spring' }));
  void service.refresh();
  await vi.advanceTimersByTimeAsync(5000);
  expect(getAll).toHaveBeenCalledTimes(1);
  update.resolve('Ready');
  // Equals `STABLE_PERIOD_MS`, which starts to run when the flag of `a` is cleared.
  await vi.advanceTimersByTimeAsync(500);
  expect(getAll).toHaveBeenCalledTimes(2);
  expect(query.getAll().map(({ id }) => id)).toEqual(['a']);
});

// `reloadAll` remembers the stored objects before its request and afterwards replaces only those
// that are still the same object. Pausing `a` replaces its object, so the outdated `Running`
// answer is dropped for `a` but applied to `b`, which gets its new name.
it('a campaign that was paused during a reload stays paused', async () => {
  const answer = Promise.withResolvers<Campaign[]>();
  const running = ['a', 'b'].map((id) => createCampaign(id, { state: 'Running' }));
  const getAll = vi.fn(async () => running);
  const getOne = async (id: string) => createCampaign(id, { state: 'Paused' });
  const { query, service } = setUp({ getAll, getOne, setState: async () => {} });
  await firstValueFrom(query.selectAll());
  getAll.mockReturnValueOnce(answer.promise);
  const refreshing = service.refresh();
  // Lets the stable period pass, so that the list request is already running when the campaign is
  // paused.
  await vi.advanceTimersByTimeAsync(500);
  await service.setState('a', 'Pause');
  answer.resolve(running.map((campaign) => ({ ...campaign, name: 'Spring' })));
  await refreshing;
  expect(query.getAll()).toMatchObject([{ state: 'Paused' }, { name: 'Spring' }]);
});

// The second list contains only `a`, so `b` and `c` are requested by id. This shows that `b` still
// exists, so it stays and gets its new state, while `c` is archived and disappears.
it('removes campaigns that colleagues have deleted', async () => {
  const getAll = vi.fn(async () => ['a', 'b', 'c'].map((id) => createCampaign(id)));
  const getByIds = vi.fn<CampaignsApiService['getByIds']>(async () => ({
    general: [createCampaign('b', { state: 'Running' })],
    archived: [{ id: 'c', mode: 'Preview' }],
  }));
  const { query, service } = setUp({ getAll, getByIds });
  await firstValueFrom(query.selectAll());
  getAll.mockResolvedValueOnce([createCampaign('a')]);
  void service.refreshQuietly();
  await vi.advanceTimersByTimeAsync(500);
  expect(getByIds).toHaveBeenCalledExactlyOnceWith(['b', 'c']);
  expect(query.getAll().map(({ id, state }) => [id, state])).toEqual([
    ['a', 'Ready'],
    ['b', 'Running'],
  ]);
});

// The store has `a` and `c` for this user, the server reports `a` and `b`. Only the difference is
// requested: `b` was added and `c` removed. `a` is in both, so it just takes over the new name.
it('updates the campaigns of a user', async () => {
  const getByIds = vi.fn<CampaignsApiService['getByIds']>(async () => ({
    general: [createCampaign('b')],
    archived: [{ id: 'c', mode: 'Preview' } as ArchivedCampaign],
  }));
  const agents = ['ann'];
  const { query, service } = setUp({
    getAll: async () => [createCampaign('a', { agents }), createCampaign('c', { agents })],
    getCampaignsForUser: async () => [
      { id: 'a', name: 'Spring' },
      { id: 'b', name: 'b' },
    ],
    getByIds,
  });
  await firstValueFrom(query.selectAll());
  await service.refreshByUser('ann');
  expect(getByIds).toHaveBeenCalledWith(['b', 'c']);
  expect(query.getAll().map(({ name }) => name)).toEqual(['Spring', 'b']);
});

// The system dispositions are given as 21, 13, 7 but expected as 13, 21, so their order doesn't
// come from that list. `7` is missing from the result because it isn't configurable, although the
// API names it for the mode.
it('lists the dispositions for a mode, with the system dispositions last and in a fixed order', async () => {
  const system = ['21', '13', '7'].map((id) => ({
    id,
    name: id,
    type: 'System' as const,
    configurable: id !== '7',
  }));
  const { query } = setUp({ getDispositionsByMode: async () => ['7', '13', '21'] }, async () => [
    ...system,
    agentDisposition,
  ]);
  const dispositions = await firstValueFrom(query.selectDispositionsByMode('Preview'));
  expect(dispositions.map(({ id }) => id)).toEqual(['sold', '13', '21']);
});

it('reloads the dispositions when a campaign uses a new one, but only once if it does not exist', async () => {
  const error = vi.spyOn(console, 'error').mockReturnValue();
  const getDispositions = vi.fn(async () => [agentDisposition]);
  const assign = (...ids: string[]) => ({
    dialerSettings: {
      dispositionAssignments: Object.fromEntries(
        ids.map((id) => [id, { resultCode: 'Final' as const }]),
      ),
    },
  });
  // Returns a campaign without assignments each time, so every update below starts afresh and uses
  // exactly the ids of its round.
  const getOne = async (id: string) => createCampaign(id);
  const { query, service } = setUp({ getOne, update: async () => 'Ready' }, getDispositions);
  await firstValueFrom(query.selectAll());
  expect(getDispositions).toHaveBeenCalledTimes(1);
  // `sold` is known, so the first round requests nothing. `lost` is unknown, so the second round
  // reloads the dispositions, doesn't find it and logs an error. The third round must not ask for
  // it again.
  for (const ids of [['sold'], ['sold', 'lost'], ['lost']]) {
    await service.update('a', (campaign) => ({ ...campaign, ...assign(...ids) }));
    // Lets a reload that `update` doesn't wait for finish before the next round.
    await vi.advanceTimersByTimeAsync(0);
  }
  expect(getDispositions).toHaveBeenCalledTimes(2);
  expect(error).toHaveBeenCalledOnce();
});

// The three spellings of the number share the same digits, and the store's keys have no
// punctuation, so all of them reach the same note.
it('finds the notes about a phone number in any format', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const getAttributes = vi.fn<CampaignsApiService['getAttributes']>(async () => [
    { date: '2026-03-01T10:00:00Z', campaignNotes: 'older' },
    { date: '2026-03-02T10:00:00Z', campaignNotes: 'newer' },
  ]);
  const { query, notesService } = setUp({ getAttributes });
  const notes = collectValues(query.selectNotes(['15550100001']));
  await vi.advanceTimersByTimeAsync(0);
  // This note replaces `newer` despite its earlier date: what the user types wins over the loaded
  // notes.
  notesService.saveNotes('+1 (555) 010-0001', 'on the phone', '2026-03-01T10:00:00Z');
  // Must be queued before `resetNotes`, which triggers the next request.
  getAttributes.mockRejectedValueOnce(new HttpErrorResponse({ error: 'no access', status: 403 }));
  notesService.resetNotes(['+15550100001']);
  await vi.advanceTimersByTimeAsync(0);
  // The failure arrives as an ordinary value, so the stream doesn't end with it. The extra quotes
  // come from the text body being turned into JSON.
  expect(notes).toEqual(['newer', 'on the phone', new Error('"no access"')]);
});
