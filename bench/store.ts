import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { BaseEntityStore } from '../renderer/ContactCenter/core/store/base-entity-store';
import { BaseQueryEntity } from '../renderer/ContactCenter/core/store/base-query-entity';
import { transaction } from '../renderer/ContactCenter/core/store/transaction';
import { measure, type Figure } from '../tools/figures.ts';

type Contact = { id: string; name: string; phones: string[]; changes: number };

class ContactsStore extends BaseEntityStore<Contact> {
  readonly byPhone = this.index((contact) => contact.phones);

  constructor() {
    super({}, { name: 'contacts', idKey: 'id' });
  }
}

class ContactsQuery extends BaseQueryEntity<Contact> {}

const phoneOf = (position: number): string => String(15550000000 + position);

/**
 * Creates a store with `count` contacts. One subscriber observes the number of contacts, and
 * another observes a single contact.
 */
function createStore(count: number): ContactsStore {
  const store = new ContactsStore();
  store.set(
    Array.from({ length: count }, (_, position) => ({
      id: `contact-${position}`,
      name: `Contact ${position}`,
      phones: [phoneOf(position)],
      changes: 0,
    })),
  );
  const query = new ContactsQuery(store, () => true);
  query.selectCount().subscribe();
  query.selectEntity('contact-1').subscribe();
  return store;
}

/**
 * Returns the position of the contact to update in this run. The 1,000 different positions are
 * spread over the whole store.
 */
const pickPosition = (count: number, run: number): number => ((run % 1000) * 7919) % count;

setFlagsFromString('--expose-gc');
const collectGarbage: () => void = runInNewContext('gc');

/** Returns the time of a single update in ms. */
function measureUpdate(store: ContactsStore): number {
  // Creating the store has left garbage. Collecting it during the updates would slow them down.
  collectGarbage();
  const count = store.getCount();
  const update = (run: number) =>
    store.update(`contact-${pickPosition(count, run)}`, { changes: run + 1 });
  // Returns the fastest time, because the engine still optimises the code in the first rounds.
  const times = Array.from({ length: 5 }, () => measure(update, { repeat: 200 }));
  return Math.min(...times);
}

const measureBatch = (store: ContactsStore): number =>
  measure((run) =>
    transaction(() => {
      for (let position = 0; position < 1000; position += 1) {
        store.upsert(`contact-${position * 3}`, { changes: run + 1 });
      }
    }),
  );

const measureLookup = (store: ContactsStore): number => {
  const phones = Array.from({ length: 1000 }, (_, run) =>
    phoneOf(pickPosition(store.getCount(), run)),
  );
  return measure((run) => store.byPhone.get(phones[run % 1000] ?? ''), { repeat: 1000 });
};

const ms = (name: string, value: number, limit?: number): Figure => ({
  name,
  value,
  limit,
  unit: 'ms',
});

/** Lets the engine optimise the code before the first measurement that counts. */
function warmUp(): void {
  measureUpdate(createStore(1_000));
}

export default function storeFigures(): Figure[] {
  warmUp();
  const timeAmong1000 = measureUpdate(createStore(1_000));
  const mediumStore = createStore(10_000);
  const timeAmong10000 = measureUpdate(mediumStore);
  const largeStore = createStore(100_000);
  const timeAmong100000 = measureUpdate(largeStore);
  const largeStoreLimit = 0.02;
  return [
    ms('one update among 1,000 entities', timeAmong1000),
    ms('one update among 10,000 entities', timeAmong10000),
    ms('one update among 100,000 entities', timeAmong100000, largeStoreLimit),
    {
      name: 'the last against the first',
      value: timeAmong100000 / timeAmong1000,
      unit: 'times',
      limit: 3,
    },
    ms('1,000 upserts in one transaction, among 10,000', measureBatch(mediumStore)),
    ms('index lookup among 100,000 entities', measureLookup(largeStore), largeStoreLimit),
  ];
}
