import { HttpErrorResponse } from '@angular/common/http';
import { computed, inject, untracked, type Signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  defer,
  endWith,
  from,
  ignoreElements,
  switchMap,
  takeUntil,
  timer,
  type Observable,
  type Subscription,
} from 'rxjs';
import { isSameError, toLoggedError } from '../http/logged-error.model';
import { ReadAgainService, type ReadAgainReason } from '../realtime/read-again.service';
import type { ReadableStore, StoreStatus } from './base-store';
import type { LoadOptions } from './run-load';
import { StoreQuery } from './store-query';

/** Loads the data of a feature, each time that it is called. False, like an exception, means a failure. */
export type InitQuery = (options?: LoadOptions) => boolean | Promise<boolean>;

const longestPauseInSec = 60;

const isRefusal = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && [403, 404].includes(error.status);

/**
 * Loads its data at the first selection. After a failure it tries again by itself, after growing pauses and without
 * showing it. Only refusals end that, after three attempts.
 */
export abstract class BaseQuery<State extends object> extends StoreQuery<State> {
  private readonly initQuery: InitQuery;
  private readonly _allowedAttempts = 3;
  /** How many have begun. The latest one decides whether there is another. */
  private loads = 0;
  private failures = 0;
  private refusals = 0;
  private lastError: unknown;
  private nextAttempt?: Subscription;
  /** Emits when the store ends. */
  private readonly end$: Observable<unknown>;

  constructor(store: ReadableStore<State & StoreStatus>, initQuery: InitQuery) {
    super(store);
    this.initQuery = initQuery;
    this.end$ = store.changes$.pipe(ignoreElements(), endWith(undefined));
  }

  /** Loads at once, as for "Try again", whatever is there or was refused. */
  async reload(options?: LoadOptions): Promise<void> {
    this.failures = 0;
    this.refusals = 0;
    await this.load(options);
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

  /** For constructors: data that has been asked for is read again for these reasons, without showing it. */
  protected readAgainAfter(...reasons: ReadAgainReason[]): void {
    inject(ReadAgainService)
      .on(...reasons)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.loads > 0 && void this.reload({ skipLoadingIndication: true }));
  }

  private startLoading(): Promise<void> | null {
    return this.loads > 0 ? null : this.load();
  }

  private async load(options?: LoadOptions): Promise<void> {
    this.nextAttempt?.unsubscribe();
    // Counted before the loader runs, which may itself select from this query.
    const load = ++this.loads;
    const isLoaded = await this.runInitQuery(options);
    if (load !== this.loads) return;
    this.failures = isLoaded ? 0 : this.failures + 1;
    this.refusals = isLoaded || !isRefusal(this.lastError) ? 0 : this.refusals + 1;
    if (isLoaded || this.refusals >= this._allowedAttempts) return;
    const pauseInSec = Math.min(2 ** (this.failures - 1), longestPauseInSec);
    this.nextAttempt = timer(pauseInSec * 1000)
      .pipe(takeUntil(this.end$))
      .subscribe(() => void this.load({ skipLoadingIndication: true }));
  }

  private async runInitQuery(options?: LoadOptions): Promise<boolean> {
    try {
      const isLoaded = await this.initQuery(options);
      this.lastError = isLoaded ? null : this.getValue().error;
      return isLoaded;
    } catch (error) {
      if (!isSameError(error, this.lastError)) console.error(toLoggedError(error));
      this.lastError = error;
      return false;
    }
  }
}
