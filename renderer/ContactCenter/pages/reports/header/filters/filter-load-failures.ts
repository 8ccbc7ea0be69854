import { DestroyRef, inject, Service, type Signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import type { StoreStatus } from '@core/store/base-store';
import { filterTruthy } from '@core/utils/stream-operators.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import type { Observable } from 'rxjs';

type StatusQuery = { select<Value>(read: (status: StoreStatus) => Value): Observable<Value> };

/** Tells that the options of filters can't be loaded, once for all filters that share them. */
@Service({ autoProvided: false })
export class FilterLoadFailures {
  private readonly destroyRef = inject(DestroyRef);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly watched = new Set<StatusQuery>();

  /** Returns whether the options are there. */
  watch(query: StatusQuery): Signal<boolean> {
    if (!this.watched.has(query)) this.tellFailures(query);
    const isReady$ = query.select(({ loading, error }) => !loading && !error);
    return toSignal(isReady$, { initialValue: false });
  }

  private tellFailures(query: StatusQuery): void {
    this.watched.add(query);
    query
      .select(({ error }) => !!error)
      .pipe(filterTruthy(), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.toastNotificationsService.openDefaultError());
  }
}
