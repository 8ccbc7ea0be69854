/*
 * Runs `runLoad` against a real store, and checks which states subscribers see and which response
 * wins when two loads overlap.
 */
import { TestBed } from '@angular/core/testing';
import { BaseEntityStore } from './base-entity-store';
import { runLoad } from './run-load';

class NamesStore extends BaseEntityStore<{ id: string }> {
  constructor() {
    super({}, { name: 'names', idKey: 'id' });
  }
}

const createStore = () => TestBed.runInInjectionContext(() => new NamesStore());

it('keeps the data when a load fails, and clears the error after the next successful load', async () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue();
  const store = createStore();
  const load = (answer: Promise<{ id: string }[]>) =>
    runLoad(
      store,
      () => answer,
      (names) => store.set(names),
    );
  await load(Promise.resolve([{ id: 'ann' }]));
  const states: unknown[] = [];
  // Subscribes after the first load, so only the failed load and the one after it are recorded.
  store.changes$.subscribe(() => {
    const { loading, error, ids } = store.getValue();
    states.push([loading, error, ids]);
  });
  expect(await load(Promise.reject('offline'))).toBe(false);
  expect(await load(Promise.resolve([{ id: 'bob' }]))).toBe(true);
  // Each load adds two states, one at its start and one at its end, because the transaction groups
  // the data, error and loading changes. The old error stays during the third state, since only a
  // successful load clears it.
  expect(states).toEqual([
    [true, null, ['ann']],
    [false, 'offline', ['ann']],
    [true, 'offline', ['ann']],
    [false, null, ['bob']],
  ]);
  expect(logged.mock.calls).toEqual([['[runLoad]:', 'names', 'offline']]);
});

it("doesn't replace newer data with a late response to an older load", async () => {
  const store = createStore();
  // Starts a load immediately, and returns a function that answers it and waits for its result.
  const start = () => {
    const { promise, resolve } = Promise.withResolvers<{ id: string }[]>();
    const loading = runLoad(
      store,
      () => promise,
      (names) => store.set(names),
    );
    return (id: string) => {
      resolve([{ id }]);
      return loading;
    };
  };
  const [answerFirst, answerSecond] = [start(), start()];
  await answerSecond('new');
  // The first load has the lower number, so its data is skipped. It still returns true, because
  // its request succeeded.
  expect(await answerFirst('old')).toBe(true);
  expect(store.getValue()).toMatchObject({ ids: ['new'], loading: false });
});
