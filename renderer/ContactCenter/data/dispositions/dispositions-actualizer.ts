/*
 * Keeps the dispositions store up to date in two ways: a timer reloads it every ten minutes, and a
 * watcher reloads it when it lacks some of the given ids. Both use one reload method that retries,
 * then logs a failure and returns false instead of throwing. This keeps the streams alive, since a
 * rejected promise would end the subscription. Nothing runs until the public methods are called,
 * and their subscriptions end when the service is destroyed.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { toLoggedError } from '@core/http/logged-error.model';
import { withRetry } from '@core/utils/async-utils.model';
import { MS_IN_MINUTE } from '@core/utils/time-units.model';
import { concatMap, exhaustMap, interval, type Observable } from 'rxjs';
import { DispositionsStore } from './dispositions.store';

const REFRESH_PERIOD_MS = 10 * MS_IN_MINUTE;

/** Reloads the dispositions while the app is open, because other users may have added some. */
@Service()
export class DispositionsActualizer {
  private readonly dispositionsStore = inject(DispositionsStore);
  private readonly destroyRef = inject(DestroyRef);
  /** The ids of dispositions that the backend couldn't find. They aren't requested again. */
  private readonly unknownIds = new Set<string>();

  /**
   * The first reload comes after ten minutes, not at once. A tick that arrives during a reload,
   * retries included, is skipped.
   */
  refreshRegularly(): void {
    interval(REFRESH_PERIOD_MS)
      .pipe(
        exhaustMap(() => this.reload({ retryDelayMs: 5000 })),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe();
  }

  /** Reloads the dispositions when a campaign uses one that is missing from the store. */
  loadWhenMissing(activeIds$: Observable<readonly string[]>): void {
    // Id lists are handled one after another, so each check sees the unknown ids that the previous
    // one recorded.
    activeIds$
      .pipe(
        concatMap((ids) => this.loadMissingDispositions(ids)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe();
  }

  private async loadMissingDispositions(ids: readonly string[]): Promise<void> {
    const isMissing = (id: string) => !this.dispositionsStore.getEntity(id);
    const missingIds = ids.filter((id) => isMissing(id) && !this.unknownIds.has(id));
    if (missingIds.length === 0) return;
    const isReloaded = await this.reload({ retryDelayMs: 4000 });
    // A failed reload doesn't prove that an id is unknown, so the ids stay eligible for another
    // request with the next list.
    if (!isReloaded) return;
    // Looks in the store again, now after the reload. If "a" and "b" were missing and only "a"
    // arrived, "b" is remembered as unknown.
    const newUnknownIds = missingIds.filter(isMissing);
    if (newUnknownIds.length === 0) return;
    for (const id of newUnknownIds) this.unknownIds.add(id);
    console.error(
      '[DispositionsActualizer]: could not sync campaigns and dipositions',
      newUnknownIds,
    );
  }

  private async reload({ retryDelayMs }: { retryDelayMs: number }): Promise<boolean> {
    try {
      const retryOptions = { max: 3, delayInMs: retryDelayMs };
      await withRetry(() => this.dispositionsStore.load(), retryOptions);
      return true;
    } catch (error) {
      console.error('[DispositionsActualizer.reload]:', toLoggedError(error));
      return false;
    }
  }
}
