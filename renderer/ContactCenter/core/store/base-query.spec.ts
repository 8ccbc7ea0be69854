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
  const store = new HoursStore();
  return { store, query: new HoursQuery(store, initQuery) };
};

it('loads once, at the first selection, and lets only its starter wait', async () => {
  const load = vi.fn(async () => {
    await Promise.resolve();
    store.update({ hours: 'nine to five' });
    return true;
  });
  const { store, query } = createQuery(load);
  const hours$ = query.select('hours');
  expect(query.getValue().hours).toBeNull();
  expect(load).not.toHaveBeenCalled();

  const [starter, other] = [vi.fn(), vi.fn()];
  hours$.subscribe(starter);
  query.select(({ hours }) => hours?.length).subscribe(other);
  await vi.waitFor(() => expect(starter).toHaveBeenCalled());
  expect(starter.mock.calls).toEqual([['nine to five']]);
  expect(other.mock.calls).toEqual([[undefined], [12]]);
  await firstValueFrom(query.selectLoading());
  expect(load).toHaveBeenCalledTimes(1);
});

it('tries a failing load three times in all, and goes on with what is there', async () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue();
  const failure = new Error('offline');
  const load = vi.fn<InitQuery>().mockResolvedValueOnce(false).mockRejectedValue(failure);
  const { query } = createQuery(load);
  for (let selection = 0; selection < 5; selection += 1) {
    expect(await firstValueFrom(query.select('hours'))).toBeNull();
  }
  expect(load).toHaveBeenCalledTimes(3);
  expect(logged.mock.calls).toEqual([[failure], [failure]]);
  logged.mockRestore();
});

it('offers its values as a signal, which loads when it is first read', async () => {
  const load = vi.fn(() => true);
  const { store, query } = createQuery(load);
  const isOpen = query.selectSignal((hours) => hours.getValue().hours !== null);
  expect(load).not.toHaveBeenCalled();
  expect(isOpen()).toBe(false);
  store.update({ hours: 'always' });
  expect(isOpen()).toBe(true);
  expect(load).toHaveBeenCalledTimes(1);
});

it('ends its streams with the component that provides the store', () => {
  @Component({ selector: 'app-hours', template: '', providers: [HoursStore] })
  class HoursComponent {
    readonly hours$ = new HoursQuery(inject(HoursStore), () => true).select('hours');
  }
  const fixture = TestBed.createComponent(HoursComponent);
  const ended = vi.fn();
  fixture.componentInstance.hours$.subscribe().unsubscribe();
  fixture.componentInstance.hours$.subscribe({ complete: ended });
  fixture.destroy();
  expect(ended).toHaveBeenCalled();
});
