import { computed, type Signal } from '@angular/core';
import type { Observable } from 'rxjs';
import type { ReadableStore, StoreStatus } from './base-store';
import { readOnChange } from './read-on-change';

/**
 * The base class of queries. `get...` methods return the current value. `select...` methods return
 * a stream, except `selectSignal`.
 */
export abstract class StoreQuery<State extends object> {
  private readonly readableStore: ReadableStore<State & StoreStatus>;

  constructor(store: ReadableStore<State & StoreStatus>) {
    this.readableStore = store;
  }

  getValue(): State & StoreStatus {
    return this.readableStore.getValue();
  }

  select(): Observable<State & StoreStatus>;
  /**
   * To select `ids` or `entities`, pass a function. Selecting them by key would miss changes to the
   * entities.
   */
  select<Key extends Exclude<keyof (State & StoreStatus), 'ids' | 'entities'>>(
    key: Key,
  ): Observable<(State & StoreStatus)[Key]>;
  select<Value>(project: (state: State & StoreStatus) => Value): Observable<Value>;
  select(
    projection?: keyof (State & StoreStatus) | ((state: State & StoreStatus) => unknown),
  ): Observable<unknown> {
    if (projection === undefined) return this.selectValue(() => this.getValue());
    if (typeof projection === 'function') {
      return this.selectValue(() => projection(this.getValue()));
    }
    const readField = () => this.getValue()[projection];
    return this._withInit(readOnChange(this.readableStore.stateChanges$, readField));
  }

  selectLoading(): Observable<boolean> {
    return this.select('loading');
  }

  selectError(): Observable<unknown> {
    return this.select('error');
  }

  /**
   * Returns a signal that is updated when the store changes. `read` may also use other signals:
   * `usersQuery.selectSignal((users) => users.getEntity(this.userGuid()))`
   */
  selectSignal<Value>(read: (query: this) => Value): Signal<Value> {
    return computed(() => {
      this.updateSignalOnChange();
      return read(this);
    });
  }

  protected selectValue<Value>(
    read: () => Value,
    isSame?: (left: Value, right: Value) => boolean,
  ): Observable<Value> {
    return this._withInit(readOnChange(this.readableStore.changes$, read, isSame));
  }

  /** Call this in a computed signal to update the signal after each change to the store. */
  private updateSignalOnChange(): void {
    this.readableStore.version();
  }

  /** Called for every selection. Subclasses can override this method to load the data first. */
  protected _withInit<Value>(selection$: Observable<Value>): Observable<Value> {
    return selection$;
  }
}
