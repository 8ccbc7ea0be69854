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

/** The status that every entity store has. */
export type EntityStatus<Id> = {
  /** The id of the active entity. It may be set before the entity is loaded. */
  active: Id | null;
  /** Whether the whole list has been set. */
  cached: boolean;
};

/** The state of an entity store. `ids` and `entities` are built when they are first read. */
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

/** Holds entities by their id, in the order in which they were added, and the state of a feature. */
export abstract class BaseEntityStore<
  Entity extends object,
  State extends object = object,
  Id extends EntityId = string,
> extends BaseStore<State & EntityStatus<Id>> {
  private readonly idKey: keyof Entity & string;
  private readonly table = new EntityTable<Entity, Id>((entity) => this.idOf(entity));
  private newActions: { type: EntityAction<Id>['type']; ids: Id[] }[] = [];
  /** What `getValue` returned last, since all who follow the store read it after each change. */
  private latest?: {
    state: State & EntityStatus<Id> & StoreStatus;
    lists: EntityLists<Entity, Id>;
    value: EntityState<Entity, State, Id> & StoreStatus;
  };
  readonly changeLog = new ChangeLog<Id>();
  private readonly _actions$ = new Subject<EntityAction<Id>>();
  /** Emits after each change of the entities. */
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
    if (this.latest?.state !== state || this.latest.lists !== lists) {
      const value = {
        ...state,
        get ids() {
          return lists.ids;
        },
        get entities() {
          return lists.entities;
        },
      };
      this.latest = { state, lists, value };
    }
    return this.latest.value;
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

  /** Emits after each change of that one entity. */
  changesOf(id: Id): Observable<void> {
    return this.table.changesOf(id);
  }

  /** Replaces all entities; the list counts as loaded from then on. */
  set(entities: readonly Entity[]): void {
    transaction(() => {
      this.table.replaceAll(entities.map((entity) => this.prepare(entity)));
      this.tell('set', this.table.lists.ids);
      this.merge({ loading: false, cached: true });
    });
  }

  /** Like `set`, but nobody is told of a list that is the same as before. */
  renew(entities: readonly Entity[]): void {
    const isSame = super.getValue().cached && deepEqual(this.getAll(), entities);
    if (!isSame) this.set(entities);
  }

  /** Adds entities. Those whose id already exists are ignored. */
  add(entities: Entity | readonly Entity[], { atFront = false } = {}): void {
    const prepare = (entity: Entity) => this.prepare(entity);
    this.addPrepared(toList(entities), prepare, { atFront });
  }

  /** Changes the state of the feature, or the existing entities with these ids. */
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
      for (const id of toList(ids)) this.updateOne(id, change);
    });
  }

  /** Changes an entity. If it doesn't exist, it is added with the fields of the change. */
  upsert(id: Id, change: Change<Partial<Entity>>): void {
    if (this.getEntity(id)) return this.update(id, change);
    const entity = { ...resolveChange(change, {}), [this.idKey]: id };
    this.add(entity as Entity);
  }

  /** Merges entities into existing ones with the same id, and appends the others. */
  upsertMany(entities: readonly Entity[]): void {
    transaction(() => {
      for (const entity of entities) {
        const id = this.idOf(entity);
        if (this.getEntity(id)) this.update(id, entity);
        else this.add(entity);
      }
    });
  }

  /** Replaces existing entities with the same id, and appends the others. */
  replaceMany(entities: readonly Entity[]): void {
    transaction(() => {
      for (const entity of entities) {
        const id = this.idOf(entity);
        const before = this.getEntity(id);
        if (!before) this.add(entity);
        else if (!deepEqual(before, entity)) {
          this.table.write(id, this.prepare(entity, before));
          this.tell('update', [id]);
        }
      }
    });
  }

  remove(ids: Id | readonly Id[]): void {
    transaction(() => {
      for (const id of toList(ids)) {
        if (!this.getEntity(id)) continue;
        this.table.write(id, undefined);
        this.tell('remove', [id]);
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
   * Creates an index that finds entities by another key than their id. A store keeps it in a field:
   * `readonly byExtension = this.index((user) => user.extension);`
   */
  protected index<Key extends EntityId>(keysOf: KeysOf<Entity, Key>): EntityIndex<Entity, Id, Key> {
    return this.table.addIndex(keysOf);
  }

  /** Like `add`, but completes the entities with the given function in place of `this.prepare`. */
  protected addPrepared(
    entities: readonly Entity[],
    prepare: (entity: Entity) => Entity,
    { atFront = false } = {},
  ): void {
    const ids: Id[] = [];
    for (const entity of entities) {
      const id = this.idOf(entity);
      if (this.getEntity(id)) continue;
      this.table.write(id, prepare(entity));
      ids.push(id);
    }
    if (atFront) this.table.moveToFront(ids);
    if (ids.length > 0) this.tell('add', ids);
  }

  /**
   * Called before an entity is written. A subclass can override it to complete or correct the
   * entity.
   */
  protected prepare(entity: Entity, _before?: Entity): Entity {
    return entity;
  }

  protected override announce(): void {
    super.announce();
    this.table.announce();
    const actions = this.newActions;
    this.newActions = [];
    for (const action of actions) this._actions$.next(action);
  }

  private updateOne(id: Id, change: Change<Entity>): void {
    const entity = this.getEntity(id);
    if (!entity) return;
    const merged = mergeChange(entity, resolveChange(change, entity));
    if (merged === entity) return;
    const changed = this.prepare(merged, entity);
    const newId = this.idOf(changed);
    if (newId !== id) {
      this.table.rename(id, newId);
      if (this.getActiveId() === id) this.setActive(newId);
    }
    this.table.write(newId, changed);
    // Listeners also need the old id in order to remove it.
    this.tell('update', newId === id ? [id] : [id, newId]);
  }

  private tell(type: EntityAction<Id>['type'], ids: readonly Id[]): void {
    this.changeLog.add(ids);
    const last = this.newActions.at(-1);
    if (last?.type === type) for (const id of ids) last.ids.push(id);
    else this.newActions.push({ type, ids: [...ids] });
    this.markChanged();
  }
}
