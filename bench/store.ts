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

/** A store of that size, with somebody who follows its count and one of its contacts. */
function fill(count: number): ContactsStore {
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

/** A thousand positions all over the store, again and again. */
const positionIn = (count: number, run: number): number => ((run % 1000) * 7919) % count;

setFlagsFromString('--expose-gc');
const collectGarbage: () => void = runInNewContext('gc');

function costOfUpdate(store: ContactsStore): number {
  collectGarbage(); // what the filling left would be cleared up at the expense of the updates
  const count = store.getCount();
  const update = (run: number) =>
    store.update(`contact-${positionIn(count, run)}`, { changes: run + 1 });
  // The engine compiles anew for each size: the best round counts.
  return Math.min(...Array.from({ length: 5 }, () => measure(update, { repeat: 200 })));
}

const costOfBatch = (store: ContactsStore): number =>
  measure((run) =>
    transaction(() => {
      for (let position = 0; position < 1000; position += 1) {
        store.upsert(`contact-${position * 3}`, { changes: run + 1 });
      }
    }),
  );

const costOfLookup = (store: ContactsStore): number => {
  const phones = Array.from({ length: 1000 }, (_, run) =>
    phoneOf(positionIn(store.getCount(), run)),
  );
  return measure((run) => store.byPhone.get(phones[run % 1000] ?? ''), { repeat: 1000 });
};

const ms = (name: string, value: number, limit?: number): Figure => ({
  name,
  value,
  limit,
  unit: 'ms',
});

export default function storeFigures(): Figure[] {
  costOfUpdate(fill(1_000)); // the engine has yet to compile
  const first = costOfUpdate(fill(1_000));
  const medium = fill(10_000);
  const second = costOfUpdate(medium);
  const large = fill(100_000);
  const last = costOfUpdate(large);
  return [
    ms('one update among 1,000 entities', first),
    ms('one update among 10,000 entities', second),
    ms('one update among 100,000 entities', last, 0.02),
    { name: 'the last against the first', value: last / first, unit: 'times', limit: 3 },
    ms('1,000 upserts in one transaction, among 10,000', costOfBatch(medium)),
    ms('index lookup among 100,000 entities', costOfLookup(large), 0.02),
  ];
}
