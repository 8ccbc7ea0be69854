/*
 * Checks that a view updated entity by entity ends with the same list as filtering and sorting the
 * whole store. Fake timers control when the view emits.
 */
import { BaseEntityStore } from './base-entity-store';
import { BaseQueryEntity } from './base-query-entity';

type Call = { id: string; time: number; isLive: boolean };

class CallsStore extends BaseEntityStore<Call> {
  constructor() {
    super({}, { name: 'calls', idKey: 'id' });
  }
}
class CallsQuery extends BaseQueryEntity<Call> {}

const createCalls = (count: number): Call[] =>
  Array.from({ length: count }, (_, time) => ({ id: `call-${time}`, time, isLive: true }));

afterEach(() => void vi.useRealTimers());

it.each([
  ['few', 10],
  ['many', 1000],
])('keeps the list filtered and sorted while %s entities change', async (_, count) => {
  vi.useFakeTimers();
  const store = new CallsStore();
  store.set(createCalls(count));
  const lists: (readonly Call[])[] = [];
  const view$ = new CallsQuery(store, () => true).selectView(
    { filterBy: ({ isLive }) => isLive, sortBy: (a, b) => b.time - a.time },
    300,
  );
  const subscription = view$.subscribe((list) => lists.push(list));
  await vi.advanceTimersByTimeAsync(300);

  const ids = createCalls(count).map(({ id }) => id);
  // With 10 calls, this hides `call-0` to `call-4`. The next line brings `call-0` back with time
  // 11, which puts it first.
  store.update(ids.slice(0, count / 2), { isLive: false });
  store.update('call-0', { isLive: true, time: count + 1 });
  // With 10 calls, 7.5 belongs between `call-8` and `call-7`. With 1000, those are hidden and the
  // new call goes last.
  store.add({ id: 'new', time: 7.5, isLive: true });
  store.remove(`call-${count - 1}`);
  await vi.advanceTimersByTimeAsync(300);
  // `call-1` is hidden at this point, so its new time must not lead to another list.
  store.update('call-1', { time: 0.5 });
  await vi.advanceTimersByTimeAsync(300);

  const arrange = () =>
    store
      .getAll()
      .filter(({ isLive }) => isLive)
      .sort((a, b) => b.time - a.time);
  expect(lists[0]).toHaveLength(count);
  expect(lists.at(-1)).toEqual(arrange());
  // One list at the start, one after the first change, and one for all the other changes together.
  expect(lists).toHaveLength(3);

  subscription.unsubscribe();
  // Reverses the order while nobody is subscribed. The next subscriber must get the current list
  // at once, without the timers advancing.
  store.update(ids, ({ time }) => ({ time: -time, isLive: true }));
  view$.subscribe((list) => lists.push(list));
  expect(lists.slice(3)).toEqual([arrange()]);
});
