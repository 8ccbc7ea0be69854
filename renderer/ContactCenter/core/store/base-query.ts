import { computed, inject, untracked, type Signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, from, switchMap, type Observable } from 'rxjs';
import { isSameError, toLoggedError } from '../http/logged-error.model';
import { ReadAgainService, type ReadAgainReason } from '../realtime/read-again.service';
import type { ReadableStore, StoreStatus } from './base-store';
import type { LoadOptions } from './run-load';
import { NextAttempt } from './next-attempt';
import { StoreQuery } from './store-query';

/**
 * Loads the data of a feature. It may be called again. Failures are reported by false or by an
 * exception.
 */
export type InitQuery = (options?: LoadOptions) => boolean | Promise<boolean>;

/**
 * The base class of queries that load their data on the first selection. After a failure, the query
 * tries again with increasing pauses, without a loading sign. It only stops after three refusals in
 * a row.
 */
export abstract class BaseQuery<State extends object> extends StoreQuery<State> {
  private readonly initQuery: InitQuery;
  /** The number of started loads. Only the latest one decides about the next attempt. */
  private loads = 0;
  private lastError: unknown;
  private readonly nextAttempt = new NextAttempt(
    () => void this.load({ skipLoadingIndication: true }),
  );

  constructor(store: ReadableStore<State & StoreStatus>, initQuery: InitQuery) {
    super(store);
    this.initQuery = initQuery;
    store.changes$.subscribe({ complete: () => this.nextAttempt.cancel() });
  }

  /**
   * Loads immediately, for example for "Try again". Works also after the data was loaded or
   * refused.
   */
  async reload(options?: LoadOptions): Promise<void> {
    this.nextAttempt.reset();
    await this.load(options);
  }

  override selectSignal<Value>(read: (query: this) => Value): Signal<Value> {
    const value = super.selectSignal(read);
    let isFirstReading = true;
    return computed(() => {
      if (isFirstReading) void untracked(() => this.startLoading());
      isFirstReading = false;
      return value();
    });
  }

  /**
   * The selection that starts the load emits after it has finished or failed. Others emit
   * immediately.
   */
  protected override _withInit<Value>(selection$: Observable<Value>): Observable<Value> {
    return defer(() => {
      const loading = this.startLoading();
      return loading ? from(loading).pipe(switchMap(() => selection$)) : selection$;
    });
  }

  /**
   * Loads the data again, without a loading sign, for these reasons. To be called in the
   * constructor.
   */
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
    this.nextAttempt.cancel();
    // The counter has to change before the loader runs, because the loader may select from this query.
    const load = ++this.loads;
    const isLoaded = await this.runInitQuery(options);
    if (load !== this.loads) return;
    if (isLoaded) this.nextAttempt.reset();
    else this.nextAttempt.schedule(this.lastError);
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
