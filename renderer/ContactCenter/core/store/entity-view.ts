import type { BaseEntityStore } from './base-entity-store';
import type { EntityId } from './entity-collection.model';

export type EntityViewOptions<Entity> = {
  /**
   * Returns whether the entity belongs in the list. `isShown` is true
   * if the list already contains it.
   */
  filterBy: (entity: Entity, isShown: boolean) => boolean;
  sortBy: (left: Entity, right: Entity) => number;
  /**
   * The last result of the same view. Because it is already sorted, only new entities are inserted.
   */
  previousList?: readonly Entity[];
};

type Source<Entity extends object, Id extends EntityId> = Pick<
  BaseEntityStore<Entity, object, Id>,
  'changeLog' | 'getAll' | 'getEntity' | 'idOf'
>;

/**
 * With more new entities than this, it is faster to sort the whole list than to insert each one.
 */
const MAX_INSERTIONS = 200;

/**
 * A filtered and sorted list of entities. Changing one entity doesn't sort the whole list again.
 */
export class EntityView<Entity extends object, Id extends EntityId> {
  private readonly source: Source<Entity, Id>;
  private readonly options: EntityViewOptions<Entity>;
  private shown = new Map<Id, Entity>();
  private list: readonly Entity[];
  /** The number of changes in the source's log that the list already includes. */
  private appliedChanges = 0;

  constructor(source: Source<Entity, Id>, options: EntityViewOptions<Entity>) {
    this.source = source;
    this.options = options;
    this.list = options.previousList ?? [];
    this.rebuild();
  }

  /**
   * Applies all changes of the source since the last call, and filters the entities in
   * `idsToFilterAgain` again. Returns the same array as before if the list hasn't changed.
   */
  update(idsToFilterAgain: Iterable<Id>): readonly Entity[] {
    const changedIds = this.source.changeLog.since(this.appliedChanges);
    if (changedIds) {
      const list = this.list.slice();
      let isChanged = false;
      for (const id of new Set([...changedIds, ...idsToFilterAgain])) {
        if (this.updateOne(list, id)) isChanged = true;
      }
      if (isChanged) this.list = list;
      this.appliedChanges = this.source.changeLog.count;
    } else this.rebuild();
    return this.list;
  }

  private rebuild(): void {
    const { filterBy, sortBy } = this.options;
    this.appliedChanges = this.source.changeLog.count;
    const shownBefore = this.shown;
    const entities = this.source
      .getAll()
      .filter((entity) => filterBy(entity, shownBefore.has(this.source.idOf(entity))));
    this.shown = new Map(entities.map((entity) => [this.source.idOf(entity), entity]));
    const list = this.list.filter((entity) => this.shown.get(this.source.idOf(entity)) === entity);
    this.list = list;
    if (list.length === entities.length) return;
    const unchangedEntities = new Set(list);
    const newEntities = entities.filter((entity) => !unchangedEntities.has(entity));
    if (newEntities.length > MAX_INSERTIONS) this.list = [...list, ...newEntities].sort(sortBy);
    else
      for (const entity of newEntities) list.splice(findPosition(list, entity, sortBy), 0, entity);
  }

  /** Adds, replaces or removes an entity in the list. Returns whether the list has changed. */
  private updateOne(list: Entity[], id: Id): boolean {
    const { filterBy, sortBy } = this.options;
    const oldEntity = this.shown.get(id);
    const entity = this.source.getEntity(id);
    const newEntity = entity && filterBy(entity, oldEntity !== undefined) ? entity : undefined;
    if (oldEntity === newEntity) return false;
    if (oldEntity) list.splice(list.indexOf(oldEntity), 1);
    if (newEntity) {
      list.splice(findPosition(list, newEntity, sortBy), 0, newEntity);
      this.shown.set(id, newEntity);
    } else {
      this.shown.delete(id);
    }
    return true;
  }
}

/** Returns the position at which to insert the item in a sorted list, after all equal items. */
function findPosition<Item>(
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
