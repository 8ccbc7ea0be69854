import { TestBed } from '@angular/core/testing';
import { BaseEntityStore } from './base-entity-store';
import { runLoad } from './run-load';

class NamesStore extends BaseEntityStore<{ id: string }> {
  constructor() {
    super({}, { name: 'names', idKey: 'id' });
  }
}

it('keeps what a store holds when a load fails, and clears the error with the next one', async () => {
  const store = TestBed.runInInjectionContext(() => new NamesStore());
  const load = (answer: Promise<{ id: string }[]>) =>
    runLoad(
      store,
      () => answer,
      (names) => store.set(names),
    );
  await load(Promise.resolve([{ id: 'ann' }]));
  const states: unknown[] = [];
  store.changes$.subscribe(() => {
    const { loading, error, ids } = store.getValue();
    states.push([loading, error, ids]);
  });
  expect(await load(Promise.reject('offline'))).toBe(false);
  expect(await load(Promise.resolve([{ id: 'bob' }]))).toBe(true);
  expect(states).toEqual([
    [true, null, ['ann']],
    [false, 'offline', ['ann']],
    [true, 'offline', ['ann']],
    [false, null, ['bob']],
  ]);
});
