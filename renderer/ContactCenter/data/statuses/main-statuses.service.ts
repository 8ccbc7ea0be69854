/*
 * Saves an edited catalog by sending only what differs from the version that was opened. After a
 * successful save, it loads the catalog again and puts it in the store, so the store also receives
 * changes that others have made. The store isn't touched if saving fails.
 */
import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { keyBy } from '@core/utils/array-utils.model';
import { jsonEqual } from '@core/utils/object-utils.model';
import type { MainStatus } from './main-status.model';
import {
  MainStatusesApiService,
  type StatusCatalogAnswer,
  type StatusCatalogDiff,
} from './main-statuses-api.service';
import { MainStatusesStore } from './main-statuses.store';

/**
 * Compares by id. With A, B, C as `current` and A, a renamed B and D as `next`, it adds D,
 * replaces B and deletes C. The order of the arrays doesn't matter.
 */
function diffStatuses(
  current: readonly MainStatus[],
  next: readonly MainStatus[],
): StatusCatalogDiff {
  const currentById = keyBy(current, ({ id }) => id);
  const nextById = keyBy(next, ({ id }) => id);
  return {
    add: next.filter(({ id }) => !currentById.has(id)),
    replace: next.filter((status) => {
      const previous = currentById.get(status.id);
      // A new status has no previous version, so it appears in `add` but not in `replace`.
      return previous && !jsonEqual(previous, status);
    }),
    delete: current.filter(({ id }) => !nextById.has(id)).map(({ id }) => id),
  };
}

@Service()
export class MainStatusesService {
  private readonly mainStatusesApiService = inject(MainStatusesApiService);
  private readonly mainStatusesStore = inject(MainStatusesStore);

  /**
   * Saves the differences between two versions of the catalog. Throws if they weren't saved, so
   * that the caller can show the error.
   */
  async update(
    current: readonly MainStatus[],
    next: readonly MainStatus[],
  ): Promise<StatusCatalogAnswer> {
    const answer = await this.mainStatusesApiService.update(diffStatuses(current, next));
    if (answer.operationStatus === 'fupd') throw new Error('The service refused the statuses');
    // The changes are already saved at this point. If loading fails, the catalog from the answer
    // is used, so that the caller doesn't see an error for a successful save.
    const savedCatalog = await this.mainStatusesApiService.getAll().catch((error: unknown) => {
      console.error('[MainStatusesService.update]:', toLoggedError(error));
      return answer;
    });
    this.mainStatusesStore.setStatuses(savedCatalog.statuses, answer.updated);
    return answer;
  }
}
