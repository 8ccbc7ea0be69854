import type { BaseEntityStore } from './base-entity-store';
import type { EntityId } from './entity-collection.model';

export type EntityViewOptions<Entity> = {
  /**
   * Returns whether the entity belongs in the list. `isShown` is true if the list already contains
   * the entity.
   */
  filterBy: (entity: Entity, isShown: boolean) => boolean;
  sortBy: (left: Entity, right: Entity) => number;
  /**
   * The list of an earlier view with the same options. The new view starts with this list, because
   * most of its entities are already in the right order.
   */
  previousList?: readonly Entity[];
};

type Source<Entity extends object, Id extends EntityId> = Pick<
  BaseEntityStore<Entity, object, Id>,
  'changeLog' | 'getAll' | 'getEntity' | 'idOf'
>;

/**
 * Up to this many new entities are inserted one by one. For more, sorting the whole list is faster.
 */
const MAX_INSERTIONS = 200;

/**
 * A filtered and sorted list of entities. When an entity changes, only its own position is updated,
 * which is faster than sorting the whole list.
 */
export class EntityView<Entity extends object, Id extends EntityId> {
  private readonly source: Source<Entity, Id>;
  private readonly options: EntityViewOptions<Entity>;
  private shownEntities = new Map<Id, Entity>();
  private list: readonly Entity[];
  /** The number of changes in the source's log that the list already includes. */
  private appliedChangeCount = 0;

  constructor(source: Source<Entity, Id>, options: EntityViewOptions<Entity>) {
    this.source = source;
    this.options = options;
    this.list = options.previousList ?? [];
    this.rebuildList();
  }

  /**
   * Updates the list after changes in the store. Also filters the entities in `idsToFilterAgain`,
   * even if they haven't changed. If the list stays the same, returns the same array.
   */
  update(idsToFilterAgain: Iterable<Id>): readonly Entity[] {
    const changedIds = this.source.changeLog.since(this.appliedChangeCount);
    if (changedIds === null) this.rebuildList();
    else this.updateEntities(new Set([...changedIds, ...idsToFilterAgain]));
    return this.list;
  }

  private rebuildList(): void {
    const { source } = this;
    this.appliedChangeCount = source.changeLog.count;
    const matchingEntities = this.listMatchingEntities();
    this.shownEntities = new Map(matchingEntities.map((entity) => [source.idOf(entity), entity]));
    const unchangedEntities = this.list.filter(
      (entity) => this.shownEntities.get(source.idOf(entity)) === entity,
    );
    this.list = addMissingEntities(unchangedEntities, matchingEntities, this.options.sortBy);
  }

  private listMatchingEntities(): readonly Entity[] {
    return this.source.getAll().filter((entity) => {
      const isShown = this.shownEntities.has(this.source.idOf(entity));
      return this.options.filterBy(entity, isShown);
    });
  }

  private updateEntities(ids: Iterable<Id>): void {
    const list = this.list.slice();
    let hasListChanged = false;
    for (const id of ids) {
      if (this.updateEntity(list, id)) hasListChanged = true;
    }
    if (hasListChanged) this.list = list;
    this.appliedChangeCount = this.source.changeLog.count;
  }

  /** Adds, replaces or removes an entity in the list. Returns whether the list has changed. */
  private updateEntity(list: Entity[], id: Id): boolean {
    const { filterBy, sortBy } = this.options;
    const shownEntity = this.shownEntities.get(id);
    const storedEntity = this.source.getEntity(id);
    const isShown = shownEntity !== undefined;
    const belongsInList = storedEntity !== undefined && filterBy(storedEntity, isShown);
    const newEntity = belongsInList ? storedEntity : undefined;
    if (newEntity === shownEntity) return false;
    if (shownEntity) list.splice(list.indexOf(shownEntity), 1);
    if (newEntity) {
      insertSorted(list, newEntity, sortBy);
      this.shownEntities.set(id, newEntity);
    } else {
      this.shownEntities.delete(id);
    }
    return true;
  }
}

/** Inserts the entities from `allEntities` that are missing from the sorted list. */
function addMissingEntities<Entity>(
  sortedEntities: Entity[],
  allEntities: readonly Entity[],
  sortBy: (left: Entity, right: Entity) => number,
): Entity[] {
  if (sortedEntities.length === allEntities.length) return sortedEntities;
  const listedEntities = new Set(sortedEntities);
  const missingEntities = allEntities.filter((entity) => !listedEntities.has(entity));
  if (missingEntities.length > MAX_INSERTIONS) {
    return [...sortedEntities, ...missingEntities].sort(sortBy);
  }
  for (const entity of missingEntities) insertSorted(sortedEntities, entity, sortBy);
  return sortedEntities;
}

function insertSorted<Item>(
  sortedItems: Item[],
  item: Item,
  compare: (left: Item, right: Item) => number,
): void {
  sortedItems.splice(findInsertPosition(sortedItems, item, compare), 0, item);
}

/** Returns the position at which to insert the item in a sorted list, after all equal items. */
function findInsertPosition<Item>(
  sortedItems: readonly Item[],
  item: Item,
  compare: (left: Item, right: Item) => number,
): number {
  let start = 0;
  let end = sortedItems.length;
  while (start < end) {
    const middle = Math.floor((start + end) / 2);
    const belongsBehindMiddle = compare(sortedItems[middle] as Item, item) <= 0;
    if (belongsBehindMiddle) start = middle + 1;
    else end = middle;
  }
  return start;
}
