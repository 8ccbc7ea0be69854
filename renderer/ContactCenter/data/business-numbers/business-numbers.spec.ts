/*
 * Tests the query, the service and the store together, with fakes for the API, the reload
 * triggers, the user details and the window. Each test calls `setUp` with the first answer, may
 * replace it through `answerWith`, and then reloads through the service or a reload reason. The
 * results are read from the query, as pages would read them.
 */
import { TestBed } from '@angular/core/testing';
import { WINDOW } from '@core/platform/window';
import { ReloadTriggerService, type ReloadReason } from '@core/realtime/reload-trigger.service';
import { fake } from '@core/testing/fake';
import { filter, firstValueFrom, Subject } from 'rxjs';
import { UserDetailsQuery } from '../user-details/user-details.query';
import type { BusinessNumber } from './business-number.model';
import {
  BusinessNumbersApiService,
  type BusinessNumbersResponse,
} from './business-numbers-api.service';
import { BusinessNumbersQuery } from './business-numbers.query';
import { BusinessNumbersService } from './business-numbers.service';

const createNumber = (number: string, fields: Partial<BusinessNumber> = {}): BusinessNumber => ({
  number,
  label: 'Sales',
  mayCall: true,
  mayText: true,
  smsMode: 'Enabled',
  numberMessagingVerified: true,
  isMmsEnabled: true,
  isTollFree: false,
  ...fields,
});
const sales = createNumber('+15550100001');
const support = createNumber('+15550100002');
/**
 * May text and has SMS switched on, but isn't verified, so it can't become the number for
 * messages.
 */
const silent = createNumber('+15550100003', { numberMessagingVerified: false });

function setUp(phoneNumbers: BusinessNumber[], deletedPhoneNumbers: BusinessNumber[] = []) {
  // The fake API reads this variable on each call, so a new answer takes effect with the next
  // load.
  let answer: BusinessNumbersResponse = {
    isSuccess: true,
    message: '',
    data: { phoneNumbers, deletedPhoneNumbers },
  };
  const reload$ = new Subject<ReloadReason>();
  // Passes on only the reasons that the caller asked for, so a test also fails if the query
  // doesn't listen for the reason it sends.
  const on: ReloadTriggerService['on'] = (...reasons) =>
    reload$.pipe(filter((reason) => reasons.includes(reason)));
  const items = new Map<string, string>();
  const localStorage = {
    // A missing key has to give null, as in the browser's storage, whereas `Map` returns
    // undefined.
    getItem: (key: string) => items.get(key) ?? null,
    setItem: (key: string, value: string) => items.set(key, value),
    removeItem: (key: string) => items.delete(key),
  };
  TestBed.configureTestingModule({
    providers: [
      fake(BusinessNumbersApiService, { getAll: async () => answer }),
      fake(ReloadTriggerService, { on }),
      { provide: WINDOW, useValue: { localStorage } },
      fake(UserDetailsQuery, {}),
    ],
  });
  return {
    businessNumbersQuery: TestBed.inject(BusinessNumbersQuery),
    businessNumbersService: TestBed.inject(BusinessNumbersService),
    reload$,
    answerWith: (next: BusinessNumbersResponse) => (answer = next),
    items,
  };
}

it('messages are sent from the last chosen number until that number can no longer send them', async () => {
  const { businessNumbersQuery, businessNumbersService, reload$, answerWith, items } = setUp([
    silent,
    sales,
    support,
  ]);
  // Emits nothing before the numbers are loaded, so awaiting it also waits for the first load.
  const getChosen = () => firstValueFrom(businessNumbersQuery.selectCommunicationBusinessNumber());
  // Nothing has been chosen yet. `silent` comes first but is unverified, so the next number is
  // used.
  expect(await getChosen()).toBe(sales);

  businessNumbersService.setCommunicationNumber(support);
  await businessNumbersService.reload();
  // The choice has to survive a reload that still contains the number.
  expect(await getChosen()).toBe(support);

  const data = { phoneNumbers: [sales], deletedPhoneNumbers: [] };
  answerWith({ isSuccess: true, message: '', data });
  reload$.next('access');
  // Sending a reason returns no promise to await, so the test polls until the reload has arrived.
  await vi.waitFor(async () => expect(await getChosen()).toBe(sales));
  // `support` is gone from the account, and the stored choice must go with it.
  expect(items.size).toBe(0);

  vi.spyOn(console, 'error').mockReturnValue();
  answerWith({ isSuccess: false, message: 'Try later' });
  expect(await businessNumbersService.reload()).toBe(false);
  // A failed reload must not empty the list that was loaded before.
  expect(businessNumbersQuery.getAll()).toEqual([sales]);
});

it('finds a number that was bought just before the realtime connection started', async () => {
  const { businessNumbersQuery, reload$, answerWith } = setUp([sales]);
  const emittedNumbers: (readonly BusinessNumber[])[] = [];
  businessNumbersQuery.withLoading
    .selectBusinessNumbers()
    .subscribe((all) => emittedNumbers.push(all));
  // The first load has to finish before the answer changes, or the test wouldn't show that the
  // reload brought the new number.
  await vi.waitFor(() => expect(emittedNumbers.at(-1)).toEqual([sales]));
  const data = { phoneNumbers: [sales, support], deletedPhoneNumbers: [] };
  answerWith({ isSuccess: true, message: '', data });
  reload$.next('start');
  await vi.waitFor(() => expect(emittedNumbers.at(-1)).toEqual([sales, support]));
});

it('does not report that message numbers are missing when the numbers could not be loaded', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { businessNumbersQuery, businessNumbersService, answerWith } = setUp([]);
  // Replaces the successful answer from `setUp` before anything subscribes.
  answerWith({ isSuccess: false, message: 'Try later' });
  const emitted: unknown[] = [];
  businessNumbersQuery.hasSmsBusinessNumbers$.subscribe((has) => emitted.push(has));
  businessNumbersQuery.selectCommunicationBusinessNumber().subscribe((one) => emitted.push(one));
  await businessNumbersService.reload();
  // A false or null here would look like an account without message numbers, although the load
  // merely failed.
  expect(emitted).toEqual([]);
  const data = { phoneNumbers: [silent], deletedPhoneNumbers: [] };
  answerWith({ isSuccess: true, message: '', data });
  await businessNumbersService.reload();
  // The two subscriptions may emit in either order. Sorting compares the values as text, which
  // puts "false" before "null". The exact match also proves that each emitted just once.
  await vi.waitFor(() => expect(emitted.toSorted()).toEqual([false, null]));
});

it('finds a number in any format, and a deleted number only on request', async () => {
  const deleted = { ...support, whenDeleted: '2026-01-01' };
  const { businessNumbersQuery } = setUp([sales], [deleted]);
  const find = (number: string, includeDeleted: boolean) =>
    firstValueFrom(businessNumbersQuery.selectByNumber(number, { includeDeleted }));
  // `toBe` checks that the loaded object itself is returned, not a copy.
  expect(await find('+1 (555) 010-0001', false)).toBe(sales);
  // Without the option, a deleted number counts as unknown.
  expect(await find(support.number, false)).toBeUndefined();
  expect(await find(support.number, true)).toBe(deleted);
});
