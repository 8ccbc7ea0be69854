import type { Observable } from 'rxjs';
import { ChangesByKey } from './changes-by-key';
import type { EntityCollection, EntityId } from './entity-collection.model';
import { readOnChange, isSameList } from './read-on-change';

export type KeysOf<Entity, Key> = (entity: Entity) => Key | readonly Key[] | null | undefined;

/** Finds entities by a key other than their id, without searching all of them. */
export class EntityIndex<Entity, Id extends EntityId, Key extends EntityId> {
  private readonly collection: EntityCollection<Entity, Id>;
  private readonly keysOf: KeysOf<Entity, Key>;
  private readonly idsByKey = new Map<Key, Set<Id>>();
  private readonly changes = new ChangesByKey<Key>();

  constructor(collection: EntityCollection<Entity, Id>, keysOf: KeysOf<Entity, Key>) {
    this.collection = collection;
    this.keysOf = keysOf;
  }

  /** Returns the entities with this key, in the order of the store. */
  get(key: Key): readonly Entity[] {
    return this.collection.list(this.idsByKey.get(key) ?? []);
  }

  /** Emits the entities with this key whenever one of them changes. */
  select(key: Key): Observable<readonly Entity[]> {
    return readOnChange(this.changes.changesOf(key), () => this.get(key), isSameList);
  }

  /** `oldEntity` is undefined for a new entity. `newEntity` is undefined for a removed entity. */
  updateKeys(id: Id, oldEntity: Entity | undefined, newEntity: Entity | undefined): void {
    const oldKeys = this.listKeys(oldEntity);
    const newKeys = this.listKeys(newEntity);
    for (const key of oldKeys) if (!newKeys.includes(key)) this.remove(key, id);
    for (const key of newKeys) if (!oldKeys.includes(key)) this.add(key, id);
    for (const key of [...oldKeys, ...newKeys]) this.changes.markChanged(key);
  }

  notify(): void {
    this.changes.notify();
  }

  close(): void {
    this.changes.close();
  }

  private listKeys(entity: Entity | undefined): readonly Key[] {
    const keys = entity === undefined ? undefined : this.keysOf(entity);
    if (keys === null || keys === undefined) return [];
    return typeof keys === 'object' ? keys : [keys];
  }

  private add(key: Key, id: Id): void {
    const ids = this.idsByKey.get(key);
    if (ids) ids.add(id);
    else this.idsByKey.set(key, new Set([id]));
  }

  private remove(key: Key, id: Id): void {
    const ids = this.idsByKey.get(key);
    ids?.delete(id);
    if (ids?.size === 0) this.idsByKey.delete(key);
  }
}
