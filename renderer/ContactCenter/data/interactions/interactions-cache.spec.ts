/*
 * Checks what a page load takes from the browser's cache and what it still requests. Each call of
 * `start` stands for one page load: it builds new services but leaves the database alone, so a
 * second call finds what the first one cached. Because cached clients also outlive a test, the
 * tests use different user ids. Calls of `getClients` reveal a full load, while `getClientsDiff`
 * supplies the changes.
 */
import { TestBed } from '@angular/core/testing';
import { MS_IN_DAY } from '@core/utils/time-units.model';
import { firstValueFrom } from 'rxjs';
import type { InteractionsApiService } from './interactions-api.service';
import { InteractionsCache } from './interactions-cache';
import { createClient, setUpInteractions, toPage } from './testing/interactions-test-bed';

/**
 * The `Date` shows whether dates come back from the cache as dates and not as text.
 */
const ann = createClient('1', { first_name: 'Ann', created: new Date(0) });
const bob = createClient('2', { first_name: 'Bob' });
const getClients = vi.fn(async () => toPage([ann, bob]));
const getClientsDiff = vi.fn<InteractionsApiService['getClientsDiff']>();

/** Starts the page, and returns the query when the clients are loaded and cached. */
async function start(options: {
  userId: string;
  scope?: string;
  draft?: string;
  activeChannel?: string;
}) {
  // Clears the recorded calls but keeps the implementations that a test has prepared. Call counts
  // therefore refer to the latest start only.
  vi.clearAllMocks();
  vi.spyOn(console, 'log').mockReturnValue();
  vi.spyOn(console, 'warn').mockReturnValue();
  TestBed.resetTestingModule();
  const { query } = setUpInteractions({
    cache: null,
    api: { getClients, getClientsDiff },
    ...options,
  });
  // Cached rows contain no drafts, so a draft has to come from `localStorage`.
  const draft = { id: '1', message: options.draft, date: new Date(), clientNumber: '' };
  if (options.draft) localStorage.setItem('me-interaction-draft-1', JSON.stringify(draft));
  const { activeChannel } = options;
  if (activeChannel) localStorage.setItem('interaction-message-channel-1', activeChannel);
  const set = vi.spyOn(TestBed.inject(InteractionsCache), 'set');
  await firstValueFrom(query.selectActiveId());
  await vi.waitFor(() => expect(set).toHaveBeenCalled());
  // Waits until the write has finished, not just begun. Otherwise the next start could read the
  // database too early.
  await set.mock.results[0]?.value;
  return query;
}

// Set again before each test, so that the changes from one test don't reach the next.
beforeEach(() => getClientsDiff.mockResolvedValue({ updated: [], deleted: [] }));
afterEach(() => void vi.useRealTimers());

it('loads the clients from the cache at the second start, and requests only the changes', async () => {
  await start({ userId: 'a' });
  expect(getClients).toHaveBeenCalledOnce();

  const eve = createClient('3', { first_name: 'Eve' });
  getClientsDiff.mockResolvedValue({ updated: [eve], deleted: ['2'] });
  const query = await start({ userId: 'a', draft: 'Hi' });
  expect(getClients).not.toHaveBeenCalled();
  // Ann comes from the cache and Eve from the changes, which also removed Bob.
  expect(query.getAll()).toMatchObject([
    { first_name: 'Ann', created: new Date(0), draft: { message: 'Hi' } },
    { first_name: 'Eve' },
  ]);
  // Changes are requested from one day earlier, because this computer's clock may be ahead.
  const hoursBack = (Date.now() - Date.parse(getClientsDiff.mock.lastCall?.[0] ?? '')) / 3_600_000;
  // The precision of 1 accepts a deviation of less than 0.05 hours, or 3 minutes.
  expect(hoursBack).toBeCloseTo(24, 1);
});

it('caches the clients even if the browser fails to make its storage persistent', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  // Fails only once, during the first start. `set` catches this error separately and goes on to
  // write the rows.
  vi.spyOn(navigator.storage, 'persisted').mockRejectedValueOnce(new TypeError('not allowed'));
  await start({ userId: 'g' });
  await start({ userId: 'g' });
  expect(getClients).not.toHaveBeenCalled();
});

it('keeps the number that was chosen for messages, even if the cached client lacks it', async () => {
  await start({ userId: 'f' });
  const channels = [{ channelId: 'a' }, { channelId: 'b' }];
  getClientsDiff.mockResolvedValue({ updated: [{ ...ann, channels }], deleted: [] });
  const query = await start({ userId: 'f', activeChannel: 'b' });
  expect(query.getEntity('1')?.channels?.map(({ active }) => active)).toEqual([false, true]);
});

it('loads all clients again if one of them was deleted during the load', async () => {
  // The deletion has moved Ann to a page that was already loaded.
  getClients.mockImplementationOnce(async () => toPage([bob]));
  // Applying this deletion to the first load would leave an empty list, because that load
  // contained only Bob.
  getClientsDiff.mockResolvedValue({ updated: [], deleted: ['2'] });
  const query = await start({ userId: 'e' });
  expect(getClients).toHaveBeenCalledTimes(2);
  // The second load still returns Bob, so the deletion must be applied to it as well.
  expect(query.getAll()).toMatchObject([{ first_name: 'Ann' }]);
});

it.each([
  ['for another user', { userId: 'c', scope: 'b.view' }],
  [
    "if the user's rights have changed, because they decide which messages are readable",
    { userId: 'b', scope: 'a.view b.view' },
  ],
])('loads all clients again %s', async (_, { userId, scope }) => {
  await start({ userId: 'b', scope: 'b.view' });
  await start({ userId, scope });
  expect(getClients).toHaveBeenCalledOnce();
  // The same rights in another order must give the same digest, so the cache stays valid.
  await start({ userId, scope: scope.split(' ').reverse().join(' ') });
  expect(getClients).not.toHaveBeenCalled();
});

it('loads all clients again if the changes cannot be loaded', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  await start({ userId: 'd' });
  // Only the first request for changes fails. The start must then fall back to a full load.
  getClientsDiff.mockRejectedValueOnce(new Error('503'));
  const query = await start({ userId: 'd' });
  expect(getClients).toHaveBeenCalledOnce();
  expect(query.getCount()).toBe(2);
});

it('removes a cached client who was deleted days ago, even if the first request for changes fails', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  await start({ userId: 'h' });
  // Counted from the first start, Bob is deleted on day 1 and the second start takes place on day
  // 7. Changes requested since the cache was written include the deletion, but those since day 6
  // don't. Bob would stay if the retry used the later time.
  const deletedAt = Date.now() + MS_IN_DAY;
  // Fakes only `Date`, so that timers keep running and `vi.waitFor` still works.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 7 * MS_IN_DAY });
  getClients.mockResolvedValueOnce(toPage([ann]));
  getClientsDiff.mockImplementation(async (changedSince) => ({
    updated: [],
    deleted: Date.parse(changedSince) < deletedAt ? ['2'] : [],
  }));
  // Takes precedence over the implementation above for one call, after which the changes load
  // normally.
  getClientsDiff.mockRejectedValueOnce(new Error('503'));
  const query = await start({ userId: 'h' });
  expect(query.getAll()).toMatchObject([{ first_name: 'Ann' }]);
});
