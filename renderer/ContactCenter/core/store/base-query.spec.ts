/*
 * Exercises when a query starts its load, how it retries and when its streams end, with a store of
 * one field and mocked loaders. Most tests get a connected store and query from one factory, then
 * drive them with subscriptions, signal reads and timers. A loader writes data or errors to the
 * store itself, and its return value only tells the query whether to retry.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { Component, inject, Service } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { BaseQuery, type InitQuery } from './base-query';
import { BaseStore } from './base-store';

type HoursState = { hours: string | null };

@Service()
class HoursStore extends BaseStore<HoursState> {
  constructor() {
    super({ hours: null }, { name: 'hours' });
  }
}

class HoursQuery extends BaseQuery<HoursState> {}

const createQuery = (initQuery: InitQuery) => {
  // No injector owns this store, so a test that leaves a retry pending has to call `destroy`
  // itself.
  const store = new HoursStore();
  return { store, query: new HoursQuery(store, initQuery) };
};

it('loads once, on the first selection, and delays only that selection until then', async () => {
  const load = vi.fn(async () => {
    await Promise.resolve();
    store.update({ hours: 'nine to five' });
    return true;
  });
  const { store, query } = createQuery(load);
  const hours$ = query.select('hours');
  expect(query.getValue().hours).toBeNull();
  expect(load).not.toHaveBeenCalled();

  const [firstSubscriber, secondSubscriber] = [vi.fn(), vi.fn()];
  hours$.subscribe(firstSubscriber);
  query.select(({ hours }) => hours?.length).subscribe(secondSubscriber);
  await vi.waitFor(() => expect(firstSubscriber).toHaveBeenCalled());
  expect(firstSubscriber.mock.calls).toEqual([['nine to five']]);
  // The second selection doesn't wait for the load, so it first sees null hours and emits
  // undefined, then 12, the length of 'nine to five'.
  expect(secondSubscriber.mock.calls).toEqual([[undefined], [12]]);
  await firstValueFrom(query.selectLoading());
  expect(load).toHaveBeenCalledTimes(1);
});

describe('after a failure', () => {
  beforeEach(() => {
    vi.useFakeTimers();
    vi.spyOn(console, 'error').mockReturnValue();
  });
  afterEach(() => void vi.useRealTimers());

  it('retries without a loading indicator, even without subscribers, and logs the error once', async () => {
    const load = vi.fn<InitQuery>().mockRejectedValue(new Error('offline'));
    const { store, query } = createQuery(load);
    expect(await firstValueFrom(query.select('hours'))).toBeNull();
    expect(await firstValueFrom(query.select('hours'))).toBeNull();
    const counts: number[] = [];
    // The async timer calls let each rejected load settle, so that the next retry gets scheduled.
    // The counts fit delays that double from one second up to a minute: the first 60 seconds have
    // room for 8 + 16 + 32 = 56, hence three loads, and later ones for one each.
    for (const seconds of [0, 1, 2, 4, 60, 60, 60]) {
      await vi.advanceTimersByTimeAsync(seconds * 1000);
      counts.push(load.mock.calls.length);
    }
    expect(counts).toEqual([1, 2, 3, 4, 7, 8, 9]);
    expect(load).toHaveBeenLastCalledWith({ skipLoadingIndication: true });
    expect(console.error).toHaveBeenCalledTimes(1);

    load.mockResolvedValue(true);
    await vi.advanceTimersByTimeAsync(600_000);
    expect(load).toHaveBeenCalledTimes(10);
    store.destroy();
  });

  it.each([403, 404])(
    'stops retrying after three responses with status %i, until it is reloaded',
    async (status) => {
      const load = vi.fn<InitQuery>(() => {
        // Returning false without throwing makes the query take the error, and so the status, from
        // the store.
        store.setError(new HttpErrorResponse({ status }));
        return false;
      });
      const { store, query } = createQuery(load);
      query.select('hours').subscribe();
      await vi.advanceTimersByTimeAsync(600_000);
      expect(load).toHaveBeenCalledTimes(3);
      await query.reload();
      expect(load).toHaveBeenCalledTimes(4);
      store.destroy();
      await vi.advanceTimersByTimeAsync(600_000);
      expect(load).toHaveBeenCalledTimes(4);
    },
  );
});

it('returns a signal that loads the data when it is first read', async () => {
  const load = vi.fn(() => true);
  const { store, query } = createQuery(load);
  const isOpen = query.selectSignal((hours) => hours.getValue().hours !== null);
  expect(load).not.toHaveBeenCalled();
  // Reading the signal starts the load but doesn't wait for it, so the value comes from the
  // initial null.
  expect(isOpen()).toBe(false);
  store.update({ hours: 'always' });
  expect(isOpen()).toBe(true);
  expect(load).toHaveBeenCalledTimes(1);
});

it('completes its streams when the component that provides the store is destroyed', () => {
  @Component({ selector: 'app-hours', template: '', providers: [HoursStore] })
  class HoursComponent {
    readonly hours$ = new HoursQuery(inject(HoursStore), () => true).select('hours');
  }
  const fixture = TestBed.createComponent(HoursComponent);
  const complete = vi.fn();
  // Uses up the first load, which would delay its subscriber. The next subscription then reaches
  // the store immediately and can complete synchronously on destruction.
  fixture.componentInstance.hours$.subscribe().unsubscribe();
  fixture.componentInstance.hours$.subscribe({ complete });
  fixture.destroy();
  expect(complete).toHaveBeenCalled();
});
