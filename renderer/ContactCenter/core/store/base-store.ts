import { Injectable, signal, untracked, type OnDestroy, type Signal } from '@angular/core';
import { Subject, type Observable } from 'rxjs';
import { mergeChange, resolveChange, type Change } from './merge-change.model';
import { notifyAfterTransaction } from './transaction';

export type StoreStatus = { loading: boolean; error: unknown };

export type StoreOptions = { name: string };

/** The part of a store that queries use. */
export type ReadableStore<State> = {
  /** Emits after each change, but only once for all changes of a transaction. */
  readonly changes$: Observable<void>;
  /** Emits when the state changes, but not when the entities of an entity store change. */
  readonly stateChanges$: Observable<void>;
  /**
   * The number of changes so far. Signals that read `version` are updated whenever the store
   * changes.
   */
  readonly version: Signal<number>;
  getValue(): State;
};

// Angular requires a decorator on a class with `ngOnDestroy`. On `BaseStore`, the decorator would
// make Angular inject the constructor's parameters, so `ngOnDestroy` is in a class of its own.
@Injectable()
abstract class DestroyedWithInjector implements OnDestroy {
  abstract destroy(): void;

  ngOnDestroy(): void {
    this.destroy();
  }
}

/** The base class of stores. A store is destroyed with the injector that provides it. */
export abstract class BaseStore<State extends object>
  extends DestroyedWithInjector
  implements ReadableStore<State & StoreStatus>
{
  readonly name: string;
  private readonly initialState: State & StoreStatus;
  private state: State & StoreStatus;
  private readonly _changes$ = new Subject<void>();
  readonly changes$ = this._changes$.asObservable();
  private readonly _stateChanges$ = new Subject<void>();
  readonly stateChanges$ = this._stateChanges$.asObservable();
  private readonly _version = signal(0);
  readonly version = this._version.asReadonly();
  private lastNotifiedState: State & StoreStatus;
  /** Stored in a field, so that a transaction recognises the function and calls it only once. */
  private readonly notification = () => this.notify();

  constructor(initialState: State & Partial<StoreStatus>, { name }: StoreOptions) {
    super();
    this.name = name;
    this.initialState = { loading: false, error: null, ...initialState };
    this.state = this.initialState;
    this.lastNotifiedState = this.state;
  }

  getValue(): State & StoreStatus {
    return this.state;
  }

  update(change: Change<State & StoreStatus>): void {
    this.merge(resolveChange(change, this.getValue()));
  }

  setLoading(loading: boolean): void {
    this.merge({ loading });
  }

  setError(error: unknown): void {
    this.merge({ error });
  }

  reset(): void {
    this.state = this.initialState;
    this.markChanged();
  }

  /** Completes all streams that were selected from the store. */
  destroy(): void {
    this._changes$.complete();
    this._stateChanges$.complete();
  }

  protected merge(change: object): void {
    const newState = mergeChange(this.state, change);
    if (newState === this.state) return;
    this.state = newState;
    this.markChanged();
  }

  /** Notifies the subscribers, immediately or after the current transaction. */
  protected markChanged(): void {
    notifyAfterTransaction(this.notification);
  }

  protected notify(): void {
    untracked(() => this._version.update((version) => version + 1));
    const hasStateChanged = this.state !== this.lastNotifiedState;
    if (hasStateChanged) {
      this.lastNotifiedState = this.state;
      this._stateChanges$.next();
    }
    this._changes$.next();
  }
}
