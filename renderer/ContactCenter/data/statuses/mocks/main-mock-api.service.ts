/*
 * Stands in for the status catalog server: it holds the list in memory, answers reads and writes
 * after a fixed delay, and turns each change into the compact event format. Edits from callers and
 * the random edits on a timer both go through one diff step, which swaps in a new array and then
 * publishes the whole catalog. Because there is a single path, readers and event subscribers see
 * the same list. Callers get deep copies, so changing an answer does not alter the stored
 * statuses.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { CatalogEvent } from '@core/realtime/status-events.model';
import { keyBy, randomItem } from '@core/utils/array-utils.model';
import { sleep } from '@core/utils/async-utils.model';
import { randomGuid } from '@core/utils/guid-utils.model';
import { getRandomInt } from '@core/utils/number-utils.model';
import { defer, map, type Observable, repeat, Subject, timer } from 'rxjs';
import {
  isCustomStatus,
  isDeletedStatus,
  type MainStatus,
  type StatusSelectable,
} from '../main-status.model';
import type {
  MainStatusesApiService,
  StatusCatalog,
  StatusCatalogAnswer,
  StatusCatalogDiff,
} from '../main-statuses-api.service';
import { mapInnerPresenceToApi } from '../status-records.model';
import { inventStatus, mockCatalog } from './mock-catalog.model';
import { STATUS_MOCK_SWITCHES } from './status-mock-switches';

const answerDelayMs = 700;
const selectableNumbers: Partial<Record<StatusSelectable, number>> = {
  automatic: 1,
  selectable: 2,
  notSelectable: 3,
  selectableOnlyOnCall: 4,
};

/**
 * Throws for a kind that has no number in the table, so an unmapped value fails here instead of
 * going out as undefined. The falsy check is enough because the numbers start at 1; a 0 in the
 * table would be rejected too.
 */
function mapSelectableToApi(selectable: StatusSelectable): number {
  const number = selectableNumbers[selectable];
  if (!number) throw new Error(`mapSelectableToApi:: unknown selectable ${selectable}`);
  return number;
}

/**
 * Packs the two booleans of a status into `f` by adding 1 for deleted and 2 for system. A deleted
 * custom status gives 1, a live system status 2 and a deleted system status 3. A missing presence
 * number or order index is sent as 0.
 */
const toEvent = ({ updated, statuses }: StatusCatalog): CatalogEvent => ({
  upd: updated,
  st: statuses.map((status) => ({
    id: status.id,
    n: status.name,
    p: mapInnerPresenceToApi(status.systemPresence) ?? 0,
    f: (status.isDeleted ? 1 : 0) + (status.isSystem ? 2 : 0),
    se: mapSelectableToApi(status.selectable),
    o: status.orderIndex ?? 0,
  })),
});

/**
 * Keeps a mock catalog in memory. Used in development if the environment sets `useMockStatuses`.
 */
@Service({ autoProvided: false })
export class MainMockApiService implements MainStatusesApiService {
  /**
   * Starts as the shared constant and is only ever reassigned, so edits do not leak into
   * `mockCatalog` or into another instance.
   */
  private statuses = mockCatalog;
  /**
   * A plain Subject does not replay. A change published before somebody subscribes, such as the
   * first random one made in the constructor, reaches them only through `getAll`.
   */
  private readonly changes = new Subject<StatusCatalog>();
  readonly changes$ = this.changes.asObservable();

  constructor() {
    const { useMockRealtimeMainStatuses } = inject(STATUS_MOCK_SWITCHES);
    // `inject` works only in an injection context, so the DestroyRef is taken here and passed on
    // as an argument.
    if (useMockRealtimeMainStatuses) this.startRealtime(inject(DestroyRef));
  }

  async getAll(): Promise<StatusCatalog> {
    await sleep(answerDelayMs);
    return this.getCatalog();
  }

  /**
   * Subscribers of `changes$` are notified before this promise resolves, because the diff is
   * applied and published first. The answer then carries the full catalog, not just the changed
   * statuses.
   */
  async update(diff: StatusCatalogDiff): Promise<StatusCatalogAnswer> {
    await sleep(answerDelayMs);
    this.applyDiff(diff);
    return { operationStatus: 'upd', ...this.getCatalog() };
  }

  subscribeForMainStatuses(): Observable<CatalogEvent> {
    return this.changes.pipe(map(toEvent));
  }

  getStatus(id: string): MainStatus | undefined {
    return this.statuses.find((status) => status.id === id);
  }

  getExisting(): MainStatus[] {
    return this.statuses.filter((status) => !isDeletedStatus(status));
  }

  private getCatalog(): StatusCatalog {
    return { updated: new Date().toISOString(), statuses: structuredClone([...this.statuses]) };
  }

  /**
   * Unknown ids in `replace` only cause a warning; nothing is inserted for them. Deletion sets a
   * flag and keeps the entry, so `getStatus` still finds it while `getExisting` leaves it out. If
   * an id is both replaced and deleted, the new fields are stored with `isDeleted` set.
   */
  private applyDiff({ add, replace, delete: deletedIds }: StatusCatalogDiff): void {
    const replacementsById = keyBy(replace, ({ id }) => id);
    if (replace.some(({ id }) => !this.getStatus(id))) {
      console.warn("MainMockApiService::update: Replaced status didn't find");
    }
    const changedStatuses = this.statuses.map((status) => {
      const changedStatus = replacementsById.get(status.id) ?? status;
      return deletedIds.includes(status.id) ? { ...changedStatus, isDeleted: true } : changedStatus;
    });
    // The new id is written after the spread, so an id supplied by the caller is discarded.
    const addedStatuses = add.map((status) => ({ ...status, id: randomGuid() }));
    this.statuses = [...changedStatuses, ...addedStatuses];
    this.changes.next(this.getCatalog());
  }

  /** Simulates managers who edit the custom statuses from time to time. */
  private startRealtime(destroyRef: DestroyRef): void {
    const changeRandomStatuses = () => {
      const customStatuses = this.getExisting().filter(isCustomStatus);
      // Deleting only when there are at least six custom statuses leaves at least five after each
      // round, so the list cannot run dry.
      const isCatalogLong = customStatuses.length > 5;
      const diff: StatusCatalogDiff = {
        add: Array.from({ length: getRandomInt(0, 3) }, () => inventStatus()),
        replace: customStatuses.length ? [inventStatus(randomItem(customStatuses).id)] : [],
        delete: isCatalogLong ? [randomItem(customStatuses).id] : [],
      };
      this.applyDiff(diff);
      console.info(
        `MainMockApiService::startRealtime: Generated realtime statuses (added ${diff.add.length}, replaced ${diff.replace.length}, deleted ${diff.delete.length})`,
        this.statuses,
      );
    };
    // The first change is made at once, so the catalog already differs from the constant when the
    // service has been created.
    changeRandomStatuses();
    // `defer` draws a new delay each time `repeat` subscribes again. Without it, one random delay
    // would be picked and reused for the whole session.
    defer(() => timer(getRandomInt(10_000, 60_000)))
      .pipe(repeat(), takeUntilDestroyed(destroyRef))
      .subscribe(changeRandomStatuses);
  }
}
