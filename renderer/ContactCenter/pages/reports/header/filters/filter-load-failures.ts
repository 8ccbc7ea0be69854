import { DestroyRef, inject, Service, type Signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import type { StoreStatus } from '@core/store/base-store';
import { filterTruthy } from '@core/utils/stream-operators.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import type { Observable } from 'rxjs';

type StatusQuery = { select<Value>(read: (status: StoreStatus) => Value): Observable<Value> };

/**
 * Shows an error if the options of a filter can't be loaded. Filters that use the same options
 * share a single error.
 */
@Service({ autoProvided: false })
export class FilterLoadFailures {
  private readonly destroyRef = inject(DestroyRef);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly watchedQueries = new Set<StatusQuery>();

  /** Returns whether the options have been loaded, and shows an error if loading fails. */
  watch(query: StatusQuery): Signal<boolean> {
    if (!this.watchedQueries.has(query)) this.showFailures(query);
    const isReady$ = query.select(({ loading, error }) => !loading && !error);
    return toSignal(isReady$, { initialValue: false });
  }

  private showFailures(query: StatusQuery): void {
    this.watchedQueries.add(query);
    query
      .select(({ error }) => !!error)
      .pipe(filterTruthy(), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.toastNotificationsService.openDefaultError());
  }
}
