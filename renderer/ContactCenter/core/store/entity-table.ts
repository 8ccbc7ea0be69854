/*
 * Sends entity writes to one collection, then marks the id as changed and lets each index compare
 * the old and new entity. Writing and notifying are separate steps: a caller can make several
 * writes and then call `notify` once for the table and its indexes.
 */
import type { Observable } from 'rxjs';
import { ChangesByKey } from './changes-by-key';
import { EntityCollection, type EntityId } from './entity-collection.model';
import { EntityIndex, type KeysOf } from './entity-index';
import { EntityLists } from './entity-lists.model';

/** Holds the entities of a store, and keeps its lists, indexes and subscribers up to date. */
export class EntityTable<Entity, Id extends EntityId> {
  private readonly idOf: (entity: Entity) => Id;
  private readonly collection = new EntityCollection<Entity, Id>();
  private readonly changes = new ChangesByKey<Id>();
  /**
   * The signatures of these three methods don't mention the key type, so indexes with different
   * key types fit in one array.
   */
  private readonly indexes: Pick<
    EntityIndex<Entity, Id, never>,
    'updateKeys' | 'notify' | 'close'
  >[] = [];
  private currentLists: EntityLists<Entity, Id>;

  constructor(idOf: (entity: Entity) => Id) {
    this.idOf = idOf;
    this.currentLists = new EntityLists(this.collection.takeSnapshot(), idOf);
  }

  get lists(): EntityLists<Entity, Id> {
    const rows = this.collection.takeSnapshot();
    // While the rows are the same array, the current lists are kept, together with everything they
    // have already computed.
    if (this.currentLists.rows !== rows) this.currentLists = new EntityLists(rows, this.idOf);
    return this.currentLists;
  }

  get size(): number {
    return this.collection.size;
  }

  get(id: Id): Entity | undefined {
    return this.collection.get(id);
  }

  write(id: Id, entity: Entity): void {
    // Must be read before the write, because the indexes need the old entity to find the keys it
    // has to leave.
    const oldEntity = this.collection.get(id);
    this.collection.put(id, entity);
    this.trackChange(id, oldEntity, entity);
  }

  remove(id: Id): void {
    const oldEntity = this.collection.get(id);
    this.collection.delete(id);
    this.trackChange(id, oldEntity, undefined);
  }

  /**
   * Changes an entity's id. The entity keeps its position, and replaces any entity that already has
   * the new id.
   */
  changeId(id: Id, newId: Id): void {
    // Takes the replaced entity out of the indexes. The calls below pass no old entity for
    // `newId`, so its former keys would otherwise keep pointing to that id.
    this.remove(newId);
    const entity = this.collection.get(id);
    this.collection.changeId(id, newId);
    // Indexes store ids, so a new id counts as a removal under the old one and an addition under
    // the new one.
    this.trackChange(id, entity, undefined);
    this.trackChange(newId, undefined, entity);
  }

  replaceAll(entities: readonly Entity[]): void {
    // Has to run before the collection is replaced, while `lists` still returns the old entities.
    // The loop after it reads `lists` again and gets the new ones.
    for (const entity of this.lists.all) this.trackChange(this.idOf(entity), entity, undefined);
    this.collection.replaceAll(entities.map((entity) => [this.idOf(entity), entity]));
    for (const entity of this.lists.all) this.trackChange(this.idOf(entity), undefined, entity);
  }

  moveToFront(ids: readonly Id[]): void {
    this.collection.moveToFront(ids);
  }

  addIndex<Key extends EntityId>(keysOf: KeysOf<Entity, Key>): EntityIndex<Entity, Id, Key> {
    // The index starts empty and isn't filled from the collection. It learns only about later
    // changes, so add it before the first write.
    const index = new EntityIndex(this.collection, keysOf);
    this.indexes.push(index);
    return index;
  }

  changesOf(id: Id): Observable<void> {
    return this.changes.changesOf(id);
  }

  notify(): void {
    this.changes.notify();
    for (const index of this.indexes) index.notify();
  }

  close(): void {
    this.changes.close();
    for (const index of this.indexes) index.close();
  }

  private trackChange(id: Id, oldEntity: Entity | undefined, newEntity: Entity | undefined): void {
    this.changes.markChanged(id);
    for (const index of this.indexes) index.updateKeys(id, oldEntity, newEntity);
  }
}
