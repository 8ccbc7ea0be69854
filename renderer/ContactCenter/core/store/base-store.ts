import { Injectable, signal, untracked, type OnDestroy, type Signal } from '@angular/core';
import { Subject, type Observable } from 'rxjs';
import { mergeChange, resolveChange, type Change } from './merge-change.model';
import { announceAfterTransaction } from './transaction';

/** The status that every store has. */
export type StoreStatus = { loading: boolean; error: unknown };

export type StoreOptions = { name: string };

/** What a query needs of its store. */
export type ReadableStore<State> = {
  /** Emits after each change, and once after a transaction. */
  readonly changes$: Observable<void>;
  /** Emits after changes of the state itself, which a store of entities has beside them. */
  readonly stateChanges$: Observable<void>;
  /** Counts the changes, for signals that follow the store. */
  readonly version: Signal<number>;
  getValue(): State;
};

// A class with ngOnDestroy needs a decorator, and Angular injects the constructor's parameters of
// decorated classes. So this class has no constructor.
@Injectable()
abstract class EndsWithInjector implements OnDestroy {
  abstract destroy(): void;

  ngOnDestroy(): void {
    this.destroy();
  }
}

/** The base class of stores. A store is destroyed with the injector that provides it. */
export abstract class BaseStore<State extends object>
  extends EndsWithInjector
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
  private announcedState: State & StoreStatus;
  private readonly announcement = () => this.announce();

  constructor(initialState: State & Partial<StoreStatus>, { name }: StoreOptions) {
    super();
    this.name = name;
    this.initialState = { loading: false, error: null, ...initialState };
    this.state = this.initialState;
    this.announcedState = this.state;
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

  /** Restores the initial state. */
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
    const state = mergeChange(this.state, change);
    if (state === this.state) return;
    this.state = state;
    this.markChanged();
  }

  /** Notifies the subscribers, immediately or after the current transaction. */
  protected markChanged(): void {
    announceAfterTransaction(this.announcement);
  }

  protected announce(): void {
    untracked(() => this._version.update((version) => version + 1));
    if (this.state !== this.announcedState) {
      this.announcedState = this.state;
      this._stateChanges$.next();
    }
    this._changes$.next();
  }
}
