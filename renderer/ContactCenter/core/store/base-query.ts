import { computed, untracked, type Signal } from '@angular/core';
import { defer, from, switchMap, type Observable } from 'rxjs';
import { toLoggedError } from '../http/logged-error.model';
import type { ReadableStore, StoreStatus } from './base-store';
import { StoreQuery } from './store-query';

/** Loads the data of a feature. False, like an exception, means that it did not come. */
export type InitQuery = () => boolean | Promise<boolean>;

/** Loads its data at the first selection. After a failure later selections try again, three times in all. */
export abstract class BaseQuery<State extends object> extends StoreQuery<State> {
  private readonly initQuery: InitQuery;
  private readonly _allowedAttempts = 3;
  private _initialized = false;
  private _attempts = 0;

  constructor(store: ReadableStore<State & StoreStatus>, initQuery: InitQuery) {
    super(store);
    this.initQuery = initQuery;
  }

  override selectSignal<Value>(read: (query: this) => Value): Signal<Value> {
    const value = super.selectSignal(read);
    let isFirstReading = true;
    return computed(() => {
      if (isFirstReading) untracked(() => this.startLoading());
      isFirstReading = false;
      return value();
    });
  }

  /** Whoever starts the load waits until it has ended, well or not; others get what is there. */
  protected override _withInit<Value>(selection$: Observable<Value>): Observable<Value> {
    return defer(() => {
      const loading = this.startLoading();
      return loading ? from(loading).pipe(switchMap(() => selection$)) : selection$;
    });
  }

  private get _attemptsBlocked(): boolean {
    return this._attempts >= this._allowedAttempts;
  }

  private startLoading(): Promise<void> | null {
    if (this._initialized || this._attemptsBlocked) return null;
    // Set before the loader's first pause, so that nobody starts a second load.
    this._initialized = true;
    this._attempts += 1;
    return this.load();
  }

  private async load(): Promise<void> {
    try {
      this._initialized = await this.initQuery();
      if (this._initialized) this._attempts = 0;
    } catch (error) {
      console.error(toLoggedError(error));
      this._initialized = false;
    }
  }
}
