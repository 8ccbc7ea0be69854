/*
 * Exercises a store, its indexes and its query together on three users, two agents and an admin.
 * Each test starts with a fresh store whose list counts as loaded. It changes the store, then
 * compares the data or the notifications, which arrive synchronously, so no test waits before it
 * checks.
 */
import { BaseEntityStore } from './base-entity-store';
import { BaseQueryEntity } from './base-query-entity';
import { transaction } from './transaction';

type User = { guid: string; name: string; role: string; phones?: string[] };

class UsersStore extends BaseEntityStore<User, { selectedRole: string }> {
  readonly byRole = this.index((user) => user.role);
  /**
   * A user is filed under each phone: Ann under 101 and 555, but Eve, who has none, under no key.
   */
  readonly byPhone = this.index((user) => user.phones);

  constructor() {
    super({ selectedRole: 'agent' }, { name: 'users', idKey: 'guid' });
  }
}
class UsersQuery extends BaseQueryEntity<User, { selectedRole: string }> {}

const ann: User = { guid: 'a', name: 'Ann', role: 'agent', phones: ['101', '555'] };
const bob: User = { guid: 'b', name: 'Bob', role: 'agent', phones: ['102'] };
const eve: User = { guid: 'e', name: 'Eve', role: 'admin' };

let store: UsersStore;
let query: UsersQuery;
/**
 * Joins the names in list order, so that one string shows both content and order.
 */
const names = (users: readonly User[]) => users.map(({ name }) => name).join(' ');

beforeEach(async () => {
  store = new UsersStore();
  store.set([ann, bob, eve]);
  query = new UsersQuery(store, () => true);
  query.selectLoading().subscribe();
  await Promise.resolve(); // After the loader has finished, selections emit immediately.
});

it('notifies the subscriber of an entity only when that entity changes', () => {
  const subscriber = vi.fn();
  query.selectEntity('a').subscribe(subscriber);
  store.update('b', { name: 'Bobby' });
  store.update({ selectedRole: 'admin' });
  store.update('a', { name: 'Ann' }); // Her name is already Ann.
  expect(subscriber.mock.calls).toEqual([[ann]]);
  expect(query.getEntity('e')).toBe(eve);
  // One transaction covers all ids, so Ann's subscriber gets just one more call. The unknown id is
  // skipped.
  store.update(['a', 'b', 'nobody'], ({ name }) => ({ name: `${name} Lee` }));
  expect(subscriber).toHaveBeenCalledTimes(2);
  expect(names(query.getAll())).toBe('Ann Lee Bobby Lee Eve');
});

it("doesn't notify subscribers when a reloaded list is the same", () => {
  const subscriber = vi.fn();
  query.selectAll().subscribe(subscriber);
  // The copies are new objects with equal contents, so only a deep comparison can tell that
  // nothing has changed.
  store.setIfChanged([ann, bob, eve].map((user) => ({ ...user })));
  expect(subscriber).toHaveBeenCalledOnce();
  store.setIfChanged([ann, eve]);
  expect(names(query.getAll())).toBe('Ann Eve');
});

it('adds, merges and removes entities without changing their order', () => {
  // Ann's id exists, so `Another` is ignored and Finn is appended. Later, Bob is renamed in place,
  // Gil and Hal are appended, Zoe goes to the front and Eve leaves.
  store.add([
    { ...ann, name: 'Another' },
    { guid: 'f', name: 'Finn', role: 'agent' },
  ]);
  store.upsertMany([
    { guid: 'g', name: 'Gil', role: 'agent' },
    { ...bob, name: 'Bert' },
  ]);
  store.upsert('h', { name: 'Hal' });
  store.add({ guid: 'z', name: 'Zoe', role: 'admin' }, { atFront: true });
  store.remove(['e', 'nobody']);
  expect(names(query.getAll())).toBe('Zoe Ann Bert Finn Gil Hal');
  expect(query.getEntity('h')).toEqual({ guid: 'h', name: 'Hal' });
});

it('keeps the order while many entities are added and removed', () => {
  for (let call = 0; call < 3000; call += 1) {
    store.add({ guid: `call-${call}`, name: String(call), role: 'call' });
    // Each call leaves two rounds after it was added. The last round, 2999, removes `call-2997`,
    // so 2998 and 2999 remain.
    if (call >= 2) store.remove(`call-${call - 2}`);
  }
  expect(names(query.getAll())).toBe('Ann Bob Eve 2998 2999');
  expect(names(store.byRole.get('call'))).toBe('2998 2999');
});

it('keeps an entity active when its id changes', () => {
  store.setActive('a');
  // The new id takes over the position, the index entries and the active mark of the old one.
  store.update('a', { guid: 'a2' });
  expect(query.getActive()?.guid).toBe('a2');
  expect(query.getEntity('a')).toBeUndefined();
  expect(names(query.getAll())).toBe('Ann Bob Eve');
  expect(names(store.byPhone.get('101'))).toBe('Ann');
  store.remove('a2');
  expect(query.getActiveId()).toBeNull();
});

it('finds entities by each of their keys in an index, also after the keys have changed', () => {
  const agents = vi.fn();
  query.selectBy(store.byRole, 'agent').subscribe((users) => agents(names(users)));
  expect(names(store.byPhone.get('555'))).toBe('Ann');
  store.update('a', { phones: ['777'] });
  store.update('e', { name: 'Eva' });
  expect(names(store.byPhone.get('555'))).toBe('');
  expect(names(store.byPhone.get('777'))).toBe('Ann');
  store.update('e', { role: 'agent' });
  store.set([bob]);
  expect(names(store.byPhone.get('777'))).toBe('');
  // Ann's new phone emits the same names again, because her object is new. Eva's new name emits
  // nothing, as she isn't an agent yet.
  expect(agents.mock.calls.flat()).toEqual(['Ann Bob', 'Ann Bob', 'Ann Bob Eva', 'Bob']);
});

it('notifies each subscriber once after a transaction, even if it throws', () => {
  const lists = vi.fn();
  const actions = vi.fn();
  query.selectAll().subscribe((users) => lists(names(users)));
  query.selectEntityAction('add', 'remove').subscribe(actions);
  const work = () =>
    transaction(() => {
      store.remove('a');
      transaction(() => store.add({ guid: 'f', name: 'Finn', role: 'agent' }));
      store.update('b', { name: 'Bert' });
      store.add({ guid: 'g', name: 'Gil', role: 'agent' });
      // Reads inside a transaction see its changes at once: 3 users, minus Ann, plus Finn and Gil.
      expect(query.getCount()).toBe(4);
      throw new Error('late');
    });
  expect(work).toThrow('late');
  // The error undoes nothing: the changes made before it are kept and reported in one list.
  expect(lists.mock.calls.flat()).toEqual(['Ann Bob Eve', 'Bert Eve Finn Gil']);
  // The additions stay separate, because the store joins only consecutive actions of the same type
  // and Bob's update came between them.
  expect(actions.mock.calls.flat()).toEqual([
    { type: 'remove', ids: ['a'] },
    { type: 'add', ids: ['f'] },
    { type: 'add', ids: ['g'] },
  ]);
});

it('passes the last state to all subscribers when one of them changes the store', () => {
  const seen: string[] = [];
  query.selectActiveId().subscribe((id) => {
    if (id === 'a') store.setActive('b');
  });
  // Subscribed second, so the change to `b` starts while `a` is still being passed on. An outdated
  // `a` must not arrive last.
  query.selectActiveId().subscribe((id) => seen.push(String(id)));
  store.setActive('a');
  expect(seen.at(-1)).toBe('b');
});

it("doesn't change a state that it has already returned", () => {
  const oldState = query.getValue();
  store.update('a', { name: 'Anna' });
  store.remove('b');
  store.add({ guid: 'f', name: 'Finn', role: 'agent' });
  // `ids` is a getter, but it reads the lists that were current when `getValue` ran.
  expect(oldState.ids).toEqual(['a', 'b', 'e']);
  expect(oldState.entities['a']).toBe(ann);
  expect(query.getValue().ids).toEqual(['a', 'e', 'f']);
});

it('filters, sorts and limits a list, and emits it only when it has changed', () => {
  const agents = vi.fn();
  const options = {
    filterBy: ({ role }: User) => role === 'agent',
    sortBy: (left: User, right: User) => right.name.localeCompare(left.name),
    limitTo: 2,
  };
  query.selectAll(options).subscribe((users) => agents(names(users)));
  store.update('e', { name: 'Eva' });
  store.add({ guid: 'f', name: 'Finn', role: 'agent' });
  store.add({ guid: 'z', name: 'Aaron', role: 'agent' });
  // Finn makes the order Finn, Bob, Ann, which is cut to two. Eva isn't an agent and Aaron sorts
  // last, so neither changes the result.
  expect(agents.mock.calls.flat()).toEqual(['Bob Ann', 'Finn Bob']);
});
