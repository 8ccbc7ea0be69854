import { inject, Service } from '@angular/core';
import { WINDOW } from '@core/platform/window';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { normalizePhone } from '@core/utils/phone-utils.model';
import {
  combineLatest,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  of,
  switchMap,
  take,
} from 'rxjs';
import { UserDetailsQuery } from '../user-details/user-details.query';
import type { BusinessNumber } from './business-number.model';
import {
  filterNumbersByAccess,
  isSmsCapableNumber,
  listLatestDeletions,
} from './business-number-rules.model';
import { LAST_USED_NUMBER_KEY } from './business-numbers.service';
import { type BusinessNumbersState, BusinessNumbersStore } from './business-numbers.store';

const ignoreVerification = true;

@Service()
export class BusinessNumbersQuery extends BaseQueryEntity<BusinessNumber, BusinessNumbersState> {
  private readonly businessNumbersStore = inject(BusinessNumbersStore);
  private readonly userDetailsQuery = inject(UserDetailsQuery);
  private readonly localStorage = inject(WINDOW).localStorage;
  private readonly deletedNumbers$ = combineLatest([
    this.select('deletedNumbers'),
    this.selectAll(), // Updates the list when a deleted number becomes active again
  ]).pipe(map(([deleted]) => listLatestDeletions(deleted, (number) => this.hasEntity(number))));

  /** Emits the numbers that can send messages, whether they are verified or not. */
  readonly smsBusinessNumbers$ = this.whenCached(
    this.selectAll({ filterBy: (number) => isSmsCapableNumber(number, ignoreVerification) }),
  );
  readonly smsVerifiedBusinessNumbers$ = this.whenCached(
    this.selectAll({ filterBy: (number) => isSmsCapableNumber(number) }),
  );
  readonly hasSmsBusinessNumbers$ = this.smsVerifiedBusinessNumbers$.pipe(
    map((numbers) => numbers.length > 0),
    distinctUntilChanged(),
  );
  /**
   * Emits true if no verified number can send messages. Despite the name, this includes accounts
   * without any SMS numbers.
   */
  readonly hasSmsEnabledButNotVerified$ = this.hasSmsBusinessNumbers$.pipe(map((has) => !has));

  /**
   * Selections that emit nothing until the numbers are loaded, so that pages don't mistake a failed
   * load for an account without numbers.
   */
  readonly withLoading = {
    selectBusinessNumbers: () => this.whenCached(this.selectAll()),
    selectBusinessNumbersForCall: () =>
      this.whenCached(this.selectAll({ filterBy: ({ mayCall }) => mayCall })),
  };
  /** Emits the number that the user last called from. */
  readonly lastUsedNumber$ = this.withLoading.selectBusinessNumbers().pipe(
    map((numbers) => {
      const lastUsed = this.localStorage.getItem(LAST_USED_NUMBER_KEY);
      return numbers.find(({ number }) => number === lastUsed);
    }),
  );
  /** Emits the active numbers, followed by the deleted ones. */
  readonly all$ = combineLatest([
    this.withLoading.selectBusinessNumbers(),
    this.deletedNumbers$,
  ]).pipe(map(([active, deleted]) => [...active, ...deleted]));

  constructor() {
    const store = inject(BusinessNumbersStore);
    super(store, (options) => store.load(options));
    this.reloadAfter('start', 'break', 'access');
  }

  /**
   * Leaves out numbers that the account no longer has. Returns `numbers` unchanged until the
   * account's numbers are loaded.
   */
  filterExisting(numbers: readonly string[]): readonly string[] {
    return this.getValue().cached ? numbers.filter((number) => this.hasEntity(number)) : numbers;
  }

  /** Emits the business number that messages are sent from, once the numbers are loaded. */
  selectCommunicationBusinessNumber(): Observable<BusinessNumber | null> {
    return this.whenCached(this.select('communicationNumber'));
  }

  selectByNumber(
    number: string,
    { includeDeleted = false } = {},
  ): Observable<BusinessNumber | undefined> {
    const phone = normalizePhone(number);
    const activeNumber$ = this.selectBy(this.businessNumbersStore.byPhone, phone).pipe(
      map(([activeNumber]) => activeNumber),
    );
    if (!includeDeleted) return activeNumber$;
    const deletedNumber$ = this.selectDeletedEntity(
      (deletedNumber) => normalizePhone(deletedNumber.number) === phone,
    );
    return activeNumber$.pipe(
      switchMap((activeNumber) => (activeNumber ? of(activeNumber) : deletedNumber$)),
    );
  }

  /**
   * Emits the numbers that this user may call from. The list is empty if the signed-in user can't
   * see these numbers (`mayView`).
   */
  selectByUser(userGuid: string, mayView: boolean): Observable<readonly BusinessNumber[]> {
    if (!mayView) return of([]);
    return combineLatest([
      this.userDetailsQuery.selectAccessAssociations([userGuid]),
      this.selectAll(),
    ]).pipe(map(([associations, numbers]) => filterNumbersByAccess(associations, numbers)));
  }

  selectAllDeleted(): Observable<readonly BusinessNumber[]> {
    return this.deletedNumbers$;
  }

  selectDeletedEntity(
    predicate: (number: BusinessNumber) => boolean,
  ): Observable<BusinessNumber | undefined> {
    return this.deletedNumbers$.pipe(map((numbers) => numbers.find(predicate)));
  }

  private whenCached<Value>(selection$: Observable<Value>): Observable<Value> {
    return this.selectHasCache().pipe(
      filter(Boolean),
      take(1),
      switchMap(() => selection$),
    );
  }
}
