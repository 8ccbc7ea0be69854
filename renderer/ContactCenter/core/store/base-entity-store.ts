import { Subject, type Observable } from 'rxjs';
import { deepEqual } from '../utils/object-utils.model';
import { BaseStore, type StoreOptions, type StoreStatus } from './base-store';
import { ChangeLog } from './change-log';
import type { EntityId } from './entity-collection.model';
import type { EntityIndex, KeysOf } from './entity-index';
import type { EntityLists } from './entity-lists.model';
import { EntityTable } from './entity-table';
import { mergeChange, resolveChange, type Change } from './merge-change.model';
import { transaction } from './transaction';

export type EntityStatus<Id> = {
  /** The id of the active entity. It may be set before the entity is loaded. */
  active: Id | null;
  /** Whether the complete list has been loaded. */
  cached: boolean;
};

/** The state of an entity store. `ids` and `entities` are created when they are first read. */
export type EntityState<Entity, State, Id extends EntityId> = State &
  EntityStatus<Id> &
  Pick<EntityLists<Entity, Id>, 'ids' | 'entities'>;

export type EntityAction<Id> = {
  type: 'set' | 'add' | 'update' | 'remove';
  ids: readonly Id[];
};

export type EntityStoreOptions<Entity> = StoreOptions & { idKey: keyof Entity & string };

const toList = <Item>(items: Item | readonly Item[]): readonly Item[] =>
  new Array<Item>().concat(items);

/** Stores entities in the order in which they were added, along with other state of the feature. */
export abstract class BaseEntityStore<
  Entity extends object,
  State extends object = object,
  Id extends EntityId = string,
> extends BaseStore<State & EntityStatus<Id>> {
  private readonly idKey: keyof Entity & string;
  private readonly table = new EntityTable<Entity, Id>((entity) => this.idOf(entity));
  private unreportedActions: { type: EntityAction<Id>['type']; ids: Id[] }[] = [];
  /** Caches the result of `getValue`, because every subscriber calls it after each change. */
  private cachedValue?: {
    state: State & EntityStatus<Id> & StoreStatus;
    lists: EntityLists<Entity, Id>;
    value: EntityState<Entity, State, Id> & StoreStatus;
  };
  readonly changeLog = new ChangeLog<Id>();
  private readonly _actions$ = new Subject<EntityAction<Id>>();
  /** Emits after each change to the entities. */
  readonly actions$ = this._actions$.asObservable();

  constructor(
    initialState: State & Partial<StoreStatus & EntityStatus<Id>>,
    { name, idKey }: EntityStoreOptions<Entity>,
  ) {
    super({ loading: true, active: null, cached: false, ...initialState }, { name });
    this.idKey = idKey;
  }

  override getValue(): EntityState<Entity, State, Id> & StoreStatus {
    const state = super.getValue();
    const { lists } = this.table;
    if (this.cachedValue?.state === state && this.cachedValue.lists === lists) {
      return this.cachedValue.value;
    }
    const value = {
      ...state,
      get ids() {
        return lists.ids;
      },
      get entities() {
        return lists.entities;
      },
    };
    this.cachedValue = { state, lists, value };
    return value;
  }

  getAll(): readonly Entity[] {
    return this.table.lists.all;
  }

  getCount(): number {
    return this.table.size;
  }

  getEntity(id: Id): Entity | undefined {
    return this.table.get(id);
  }

  idOf(entity: Entity): Id {
    return entity[this.idKey] as Id;
  }

  getActiveId(): Id | null {
    return super.getValue().active;
  }

  getActive(): Entity | undefined {
    const id = this.getActiveId();
    return id === null ? undefined : this.getEntity(id);
  }

  changesOf(id: Id): Observable<void> {
    return this.table.changesOf(id);
  }

  /** Replaces all entities and marks the list as loaded. */
  set(entities: readonly Entity[]): void {
    transaction(() => {
      this.table.replaceAll(entities.map((entity) => this.prepare(entity)));
      this.recordAction('set', this.table.lists.ids);
      this.merge({ loading: false, cached: true });
    });
  }

  /** Like `set`, but doesn't notify subscribers if the new entities equal the old ones. */
  setIfChanged(entities: readonly Entity[]): void {
    const isSame = super.getValue().cached && deepEqual(this.getAll(), entities);
    if (!isSame) this.set(entities);
  }

  /** Ignores entities whose id already exists. */
  add(entities: Entity | readonly Entity[], { atFront = false } = {}): void {
    const prepare = (entity: Entity) => this.prepare(entity);
    this.addPrepared(toList(entities), prepare, { atFront });
  }

  /**
   * With `ids`, changes these entities and ignores unknown ids. Without `ids`, changes the rest of
   * the store's state.
   */
  override update(change: Change<State & EntityStatus<Id> & StoreStatus>): void;
  override update(ids: Id | readonly Id[], change: Change<Entity>): void;
  override update(
    ...args:
      | [change: Change<State & EntityStatus<Id> & StoreStatus>]
      | [ids: Id | readonly Id[], change: Change<Entity>]
  ): void {
    if (args.length === 1) return super.update(args[0]);
    const [ids, change] = args;
    transaction(() => {
      for (const id of toList(ids)) this.updateEntity(id, change);
    });
  }

  /** Changes an entity, or creates it from `change` if it doesn't exist. */
  upsert(id: Id, change: Change<Partial<Entity>>): void {
    if (this.getEntity(id)) return this.update(id, change);
    const entity = { ...resolveChange(change, {}), [this.idKey]: id };
    this.add(entity as Entity);
  }

  /** Updates the entities whose ids already exist, and appends the new ones. */
  upsertMany(entities: readonly Entity[]): void {
    transaction(() => {
      for (const entity of entities) {
        const id = this.idOf(entity);
        if (this.getEntity(id)) this.update(id, entity);
        else this.add(entity);
      }
    });
  }

  /** Replaces the entities whose ids already exist, and appends the new ones. */
  replaceMany(entities: readonly Entity[]): void {
    transaction(() => {
      for (const entity of entities) {
        const id = this.idOf(entity);
        const oldEntity = this.getEntity(id);
        if (!oldEntity) {
          this.add(entity);
        } else if (!deepEqual(oldEntity, entity)) {
          this.table.write(id, this.prepare(entity, oldEntity));
          this.recordAction('update', [id]);
        }
      }
    });
  }

  remove(ids: Id | readonly Id[]): void {
    transaction(() => {
      for (const id of toList(ids)) {
        if (!this.getEntity(id)) continue;
        this.table.remove(id);
        this.recordAction('remove', [id]);
        if (this.getActiveId() === id) this.setActive(null);
      }
    });
  }

  /** Removes all entities. Unlike `set([])`, it doesn't change `loading` and `cached`. */
  clear(): void {
    this.remove(this.table.lists.ids);
  }

  override reset(): void {
    transaction(() => {
      this.clear();
      super.reset();
    });
  }

  setActive(active: Id | null): void {
    this.merge({ active });
  }

  override destroy(): void {
    super.destroy();
    this.table.close();
    this._actions$.complete();
  }

  /**
   * Creates an index to find entities by a key other than their id. Use it in a field of the store:
   * `readonly byExtension = this.index((user) => user.extension);`
   */
  protected index<Key extends EntityId>(keysOf: KeysOf<Entity, Key>): EntityIndex<Entity, Id, Key> {
    return this.table.addIndex(keysOf);
  }

  /** Like `add`, but calls the `prepare` argument instead of `this.prepare`. */
  protected addPrepared(
    entities: readonly Entity[],
    prepare: (entity: Entity) => Entity,
    { atFront = false } = {},
  ): void {
    const addedIds: Id[] = [];
    for (const entity of entities) {
      const id = this.idOf(entity);
      if (this.getEntity(id)) continue;
      this.table.write(id, prepare(entity));
      addedIds.push(id);
    }
    if (atFront) this.table.moveToFront(addedIds);
    if (addedIds.length > 0) this.recordAction('add', addedIds);
  }

  /**
   * Called before an entity is written. A subclass can override it to complete or correct the
   * entity.
   */
  protected prepare(entity: Entity, _oldEntity?: Entity): Entity {
    return entity;
  }

  protected override notify(): void {
    super.notify();
    this.table.notify();
    const actions = this.unreportedActions;
    this.unreportedActions = [];
    for (const action of actions) this._actions$.next(action);
  }

  private updateEntity(id: Id, change: Change<Entity>): void {
    const oldEntity = this.getEntity(id);
    if (!oldEntity) return;
    const mergedEntity = mergeChange(oldEntity, resolveChange(change, oldEntity));
    if (mergedEntity === oldEntity) return;
    const newEntity = this.prepare(mergedEntity, oldEntity);
    const newId = this.idOf(newEntity);
    const hasNewId = newId !== id;
    if (hasNewId) this.changeId(id, newId);
    this.table.write(newId, newEntity);
    // Subscribers also need the old id, because they may have to remove it from their own data.
    this.recordAction('update', hasNewId ? [id, newId] : [id]);
  }

  private changeId(id: Id, newId: Id): void {
    this.table.changeId(id, newId);
    if (this.getActiveId() === id) this.setActive(newId);
  }

  private recordAction(type: EntityAction<Id>['type'], ids: readonly Id[]): void {
    this.changeLog.add(ids);
    const lastAction = this.unreportedActions.at(-1);
    if (lastAction?.type === type) {
      for (const id of ids) lastAction.ids.push(id);
    } else {
      this.unreportedActions.push({ type, ids: [...ids] });
    }
    this.markChanged();
  }
}
