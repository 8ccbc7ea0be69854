import { computed, inject, untracked, type Signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, from, switchMap, type Observable } from 'rxjs';
import { isSameError, toLoggedError } from '../http/logged-error.model';
import { ReloadTriggerService, type ReloadReason } from '../realtime/reload-trigger.service';
import type { ReadableStore, StoreStatus } from './base-store';
import type { LoadOptions } from './run-load';
import { NextAttempt } from './next-attempt';
import { StoreQuery } from './store-query';

/** Loads or reloads the data of a feature. Returns false or throws if the load fails. */
export type InitQuery = (options?: LoadOptions) => boolean | Promise<boolean>;

/**
 * The base class of queries that load their data when it is first selected. Failed loads are
 * retried with increasing delays, but not after three 403 or 404 responses in a row.
 */
export abstract class BaseQuery<State extends object> extends StoreQuery<State> {
  private readonly initQuery: InitQuery;
  /** The number of loads so far. Only the result of the latest load decides whether to retry. */
  private loadCount = 0;
  private lastError: unknown;
  private readonly nextAttempt = new NextAttempt(
    () => void this.load({ skipLoadingIndication: true }),
  );

  constructor(store: ReadableStore<State & StoreStatus>, initQuery: InitQuery) {
    super(store);
    this.initQuery = initQuery;
    store.changes$.subscribe({ complete: () => this.nextAttempt.cancel() });
  }

  /** Loads immediately, even if the data is already loaded or the query has stopped retrying. */
  async reload(options?: LoadOptions): Promise<void> {
    this.nextAttempt.reset();
    await this.load(options);
  }

  override selectSignal<Value>(read: (query: this) => Value): Signal<Value> {
    const value = super.selectSignal(read);
    return computed(() => {
      void untracked(() => this.startFirstLoad());
      return value();
    });
  }

  /**
   * The first subscription loads the data and emits after the load, even if the load has failed.
   * Later subscriptions emit immediately.
   */
  protected override _withInit<Value>(selection$: Observable<Value>): Observable<Value> {
    return defer(() => {
      const firstLoad = this.startFirstLoad();
      return firstLoad ? from(firstLoad).pipe(switchMap(() => selection$)) : selection$;
    });
  }

  /** Reloads the data whenever one of these reasons occurs. Call this in the constructor. */
  protected reloadAfter(...reasons: ReloadReason[]): void {
    inject(ReloadTriggerService)
      .on(...reasons)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (this.hasStartedLoading()) void this.reload({ skipLoadingIndication: true });
      });
  }

  private hasStartedLoading(): boolean {
    return this.loadCount > 0;
  }

  /** Returns null if the first load has already started. */
  private startFirstLoad(): Promise<void> | null {
    return this.hasStartedLoading() ? null : this.load();
  }

  private async load(options?: LoadOptions): Promise<void> {
    this.nextAttempt.cancel();
    // Increments `loadCount` before the load starts. Otherwise, a loader that selects from this
    // query would start another load.
    this.loadCount += 1;
    const loadNumber = this.loadCount;
    const isLoaded = await this.runInitQuery(options);
    const hasNewerLoad = this.loadCount > loadNumber;
    if (hasNewerLoad) return;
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
