import type { BaseEntityStore } from './base-entity-store';
import type { EntityId } from './entity-collection.model';

export type EntityViewOptions<Entity> = {
  /** `isShown` tells whether the list holds the entity now. */
  filterBy: (entity: Entity, isShown: boolean) => boolean;
  sortBy: (left: Entity, right: Entity) => number;
  /** A list that was in this order before. Only what it lacks has to be sorted in. */
  formerList?: readonly Entity[];
};

type Source<Entity extends object, Id extends EntityId> = Pick<
  BaseEntityStore<Entity, object, Id>,
  'changeLog' | 'getAll' | 'getEntity' | 'idOf'
>;

/** If there are more new entities at once, it is cheaper to sort the whole list. */
const MOST_INSERTIONS = 200;

/**
 * A filtered and sorted list of entities. The cost of a single change hardly depends on the length
 * of the list.
 */
export class EntityView<Entity extends object, Id extends EntityId> {
  private readonly source: Source<Entity, Id>;
  private readonly options: EntityViewOptions<Entity>;
  private shown = new Map<Id, Entity>();
  private list: readonly Entity[];
  /** How many changes of the source the list takes into account. */
  private knownChanges = 0;

  constructor(source: Source<Entity, Id>, options: EntityViewOptions<Entity>) {
    this.source = source;
    this.options = options;
    this.list = options.formerList ?? [];
    this.rebuild();
  }

  /**
   * Takes all changes since the last call into account, and judges the given entities anew. Returns
   * the same array as before if that doesn't affect the list.
   */
  update(judgedAnew: Iterable<Id>): readonly Entity[] {
    const changed = this.source.changeLog.since(this.knownChanges);
    if (changed) {
      const list = this.list.slice();
      const ids = [...new Set([...changed, ...judgedAnew])];
      if (ids.filter((id) => this.updateOne(list, id)).length > 0) this.list = list;
      this.knownChanges = this.source.changeLog.count;
    } else this.rebuild();
    return this.list;
  }

  private rebuild(): void {
    const { filterBy, sortBy } = this.options;
    this.knownChanges = this.source.changeLog.count;
    const before = this.shown;
    const entities = this.source
      .getAll()
      .filter((entity) => filterBy(entity, before.has(this.source.idOf(entity))));
    this.shown = new Map(entities.map((entity) => [this.source.idOf(entity), entity]));
    const list = this.list.filter((entity) => this.shown.get(this.source.idOf(entity)) === entity);
    this.list = list;
    if (list.length === entities.length) return;
    const inPlace = new Set(list);
    const others = entities.filter((entity) => !inPlace.has(entity));
    if (others.length > MOST_INSERTIONS) this.list = [...list, ...others].sort(sortBy);
    else for (const entity of others) list.splice(findPlace(list, entity, sortBy), 0, entity);
  }

  /** Returns whether the list has changed. */
  private updateOne(list: Entity[], id: Id): boolean {
    const { filterBy, sortBy } = this.options;
    const before = this.shown.get(id);
    const entity = this.source.getEntity(id);
    const after = entity && filterBy(entity, before !== undefined) ? entity : undefined;
    if (before === after) return false;
    if (before) list.splice(list.indexOf(before), 1);
    if (after) {
      list.splice(findPlace(list, after, sortBy), 0, after);
      this.shown.set(id, after);
    } else {
      this.shown.delete(id);
    }
    return true;
  }
}

/** Returns the position behind all equal items. */
function findPlace<Item>(
  sorted: readonly Item[],
  item: Item,
  compare: (left: Item, right: Item) => number,
): number {
  let [start, end] = [0, sorted.length];
  while (start < end) {
    const middle = (start + end) >> 1;
    if (compare(sorted[middle] as Item, item) <= 0) start = middle + 1;
    else end = middle;
  }
  return start;
}
