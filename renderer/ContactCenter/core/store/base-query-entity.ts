import {
  defer,
  distinctUntilChanged,
  filter,
  map,
  merge,
  NEVER,
  type Observable,
  of,
  tap,
} from 'rxjs';
import { throttleToLatest } from '../utils/stream-operators.model';
import type { BaseEntityStore, EntityAction, EntityState } from './base-entity-store';
import { BaseQuery, type InitQuery } from './base-query';
import type { EntityId } from './entity-collection.model';
import type { EntityIndex } from './entity-index';
import { EntityView, type EntityViewOptions } from './entity-view';
import { readOnChange, isSameList } from './read-on-change';

type Compare<Entity> = (left: Entity, right: Entity) => number;

export type ListOptions<Entity> = {
  filterBy?: (entity: Entity) => boolean;
  sortBy?: Compare<Entity>;
  limitTo?: number;
};

/** Returns a version of `compute` that reuses its previous result if the argument is the same. */
function cacheLastResult<Argument, Result>(compute: (argument: Argument) => Result) {
  let lastCall: { argument: Argument; result: Result } | undefined;
  return (argument: Argument): Result => {
    if (lastCall?.argument !== argument) lastCall = { argument, result: compute(argument) };
    return lastCall.result;
  };
}

function applyListOptions<Entity>(
  entities: readonly Entity[],
  { filterBy, sortBy, limitTo }: ListOptions<Entity>,
): readonly Entity[] {
  const matchingEntities = filterBy ? entities.filter(filterBy) : entities;
  const sortedEntities = sortBy ? matchingEntities.toSorted(sortBy) : matchingEntities;
  return limitTo === undefined ? sortedEntities : sortedEntities.slice(0, limitTo);
}

/** The base class of queries for entity stores. Without `sortBy`, lists keep the store's order. */
export abstract class BaseQueryEntity<
  Entity extends object,
  State extends object = object,
  Id extends EntityId = string,
> extends BaseQuery<EntityState<Entity, State, Id>> {
  private readonly store: BaseEntityStore<Entity, State, Id>;
  private readonly sortAll: (entities: readonly Entity[]) => readonly Entity[];

  constructor(
    store: BaseEntityStore<Entity, State, Id>,
    initQuery: InitQuery,
    { sortBy }: { sortBy?: Compare<Entity> } = {},
  ) {
    super(store, initQuery);
    this.store = store;
    this.sortAll = cacheLastResult((entities) => applyListOptions(entities, { sortBy }));
  }

  getAll(options: ListOptions<Entity> = {}): readonly Entity[] {
    return applyListOptions(this.sortAll(this.store.getAll()), options);
  }

  getCount(predicate?: (entity: Entity) => boolean): number {
    return predicate ? this.store.getAll().filter(predicate).length : this.store.getCount();
  }

  getEntity(id: Id): Entity | undefined {
    return this.store.getEntity(id);
  }

  hasEntity(id: Id): boolean {
    return this.getEntity(id) !== undefined;
  }

  getActiveId(): Id | null {
    return this.store.getActiveId();
  }

  getActive(): Entity | undefined {
    return this.store.getActive();
  }

  getHasCache(): boolean {
    return this.store.getValue().cached;
  }

  /**
   * Returns whether the data couldn't be loaded at all. If only a reload has failed, returns false,
   * because the previously loaded data is still there.
   */
  hasLoadFailed(): boolean {
    const { cached, loading, error } = this.getValue();
    return !cached && !loading && !!error;
  }

  selectAll(options: ListOptions<Entity> = {}): Observable<readonly Entity[]> {
    const createList = cacheLastResult((sortedEntities: readonly Entity[]) =>
      applyListOptions(sortedEntities, options),
    );
    return this.selectValue(() => createList(this.sortAll(this.store.getAll())), isSameList);
  }

  /**
   * Emits a filtered and sorted list, at most once per period. Use it for long lists that change
   * often, because it updates only the changed entities. If `filterBy` uses data from outside the
   * store, `filterChanges$` must emit the ids of the entities that need to be filtered again.
   */
  selectView(
    options: EntityViewOptions<Entity>,
    periodMs: number,
    filterChanges$: Observable<{ ids: readonly Id[] }> = NEVER,
  ): Observable<readonly Entity[]> {
    // All subscriptions share the view, so a new subscription only has to apply the latest changes.
    let view: EntityView<Entity, Id> | undefined;
    const idsToFilterAgain = new Set<Id>();
    const markForFiltering = ({ ids }: { ids: readonly Id[] }) => {
      for (const id of ids) idsToFilterAgain.add(id);
    };
    const updateView = () => {
      view ??= new EntityView(this.store, options);
      const list = view.update(idsToFilterAgain);
      idsToFilterAgain.clear();
      return list;
    };
    const markedFilterChanges$ = filterChanges$.pipe(tap(markForFiltering));
    const list$ = this.selectViewUpdates(markedFilterChanges$).pipe(
      throttleToLatest(periodMs),
      map(updateView),
      distinctUntilChanged(),
    );
    return this._withInit(list$);
  }

  /** Emits on subscription, and whenever a view has to be updated. */
  private selectViewUpdates(filterChanges$: Observable<unknown>): Observable<unknown> {
    return defer(() => {
      let isInitialUpdateDone = false;
      const initialUpdate$ = of(undefined).pipe(tap(() => (isInitialUpdateDone = true)));
      // The initial update includes all earlier filter changes, so they need no update of their
      // own.
      const laterFilterChanges$ = filterChanges$.pipe(filter(() => isInitialUpdateDone));
      return merge(this.store.actions$, laterFilterChanges$, initialUpdate$);
    });
  }

  selectCount(predicate?: (entity: Entity) => boolean): Observable<number> {
    return this.selectValue(() => this.getCount(predicate));
  }

  selectFirst(): Observable<Entity | undefined> {
    return this.selectValue(() => this.getAll()[0]);
  }

  /**
   * Select an entity by its id if possible. With a predicate, each change to the store causes a
   * search through all entities.
   */
  selectEntity(id: Id): Observable<Entity | undefined>;
  selectEntity<Value>(id: Id, project: (entity: Entity) => Value): Observable<Value | undefined>;
  selectEntity(predicate: (entity: Entity) => boolean): Observable<Entity | undefined>;
  selectEntity(
    idOrPredicate: Id | ((entity: Entity) => boolean),
    project: (entity: Entity) => unknown = (entity) => entity,
  ): Observable<unknown> {
    const projectIfFound = (entity: Entity | undefined) => entity && project(entity);
    if (typeof idOrPredicate === 'function') {
      const predicate = idOrPredicate;
      return this.selectValue(() => projectIfFound(this.store.getAll().find(predicate)));
    }
    const id = idOrPredicate;
    const projection$ = readOnChange(this.store.changesOf(id), () =>
      projectIfFound(this.getEntity(id)),
    );
    return this._withInit(projection$);
  }

  selectMany(ids: readonly Id[]): Observable<readonly Entity[]> {
    return this.selectValue(
      () => ids.map((id) => this.getEntity(id)).filter((entity) => entity !== undefined),
      isSameList,
    );
  }

  /**
   * Emits the entities that have this key in one of the store's indexes, such as all users with the
   * extension 101.
   */
  selectBy<Key extends EntityId>(
    index: EntityIndex<Entity, Id, Key>,
    key: Key,
  ): Observable<readonly Entity[]> {
    return this._withInit(index.select(key));
  }

  selectActiveId(): Observable<Id | null> {
    return this.select('active');
  }

  selectActive(): Observable<Entity | undefined> {
    return this.selectValue(() => this.getActive());
  }

  selectHasCache(): Observable<boolean> {
    return this.select('cached');
  }

  /** Emits each future change to the entities. With `types`, emits only changes of these types. */
  selectEntityAction(...types: EntityAction<Id>['type'][]): Observable<EntityAction<Id>> {
    const hasSelectedType = ({ type }: EntityAction<Id>) =>
      types.length === 0 || types.includes(type);
    return this._withInit(this.store.actions$.pipe(filter(hasSelectedType)));
  }
}
