import type { Observable } from 'rxjs';
import { ChangesByKey } from './changes-by-key';
import { EntityCollection, type EntityId } from './entity-collection.model';
import { EntityIndex, type KeysOf } from './entity-index';
import { EntityLists } from './entity-lists.model';

/** Holds the entities of a store, and updates its lists, indexes and subscribers after each write. */
export class EntityTable<Entity, Id extends EntityId> {
  private readonly idOf: (entity: Entity) => Id;
  private readonly collection = new EntityCollection<Entity, Id>();
  private readonly changes = new ChangesByKey<Id>();
  private readonly indexes: Pick<EntityIndex<Entity, Id, never>, 'move' | 'announce' | 'close'>[] =
    [];
  private currentLists: EntityLists<Entity, Id>;

  constructor(idOf: (entity: Entity) => Id) {
    this.idOf = idOf;
    this.currentLists = new EntityLists(this.collection.rows, idOf);
  }

  get lists(): EntityLists<Entity, Id> {
    const { rows } = this.collection;
    if (this.currentLists.rows !== rows) this.currentLists = new EntityLists(rows, this.idOf);
    return this.currentLists;
  }

  get size(): number {
    return this.collection.size;
  }

  get(id: Id): Entity | undefined {
    return this.collection.get(id);
  }

  /** Writes an entity, or removes it if `entity` is undefined. */
  write(id: Id, entity: Entity | undefined): void {
    const before = this.collection.get(id);
    if (entity === undefined) this.collection.delete(id);
    else this.collection.put(id, entity);
    this.follow(id, before, entity);
  }

  /**
   * Changes the id of an entity, which keeps its position. An entity that already has the new id is
   * removed.
   */
  rename(id: Id, newId: Id): void {
    this.write(newId, undefined);
    const entity = this.collection.get(id);
    this.collection.rename(id, newId);
    this.follow(id, entity, undefined);
    this.follow(newId, undefined, entity);
  }

  replaceAll(entities: readonly Entity[]): void {
    for (const entity of this.lists.all) this.follow(this.idOf(entity), entity, undefined);
    this.collection.replaceAll(entities.map((entity) => [this.idOf(entity), entity]));
    for (const entity of this.lists.all) this.follow(this.idOf(entity), undefined, entity);
  }

  moveToFront(ids: readonly Id[]): void {
    this.collection.moveToFront(ids);
  }

  addIndex<Key extends EntityId>(keysOf: KeysOf<Entity, Key>): EntityIndex<Entity, Id, Key> {
    const index = new EntityIndex(this.collection, keysOf);
    this.indexes.push(index);
    return index;
  }

  /** Emits after each change of that one entity. */
  changesOf(id: Id): Observable<void> {
    return this.changes.follow(id);
  }

  announce(): void {
    this.changes.announce();
    for (const index of this.indexes) index.announce();
  }

  close(): void {
    this.changes.close();
    for (const index of this.indexes) index.close();
  }

  private follow(id: Id, before: Entity | undefined, after: Entity | undefined): void {
    this.changes.touch(id);
    for (const index of this.indexes) index.move(id, before, after);
  }
}
