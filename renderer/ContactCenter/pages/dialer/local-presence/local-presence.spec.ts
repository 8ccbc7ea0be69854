/*
 * Tests how LocalPresenceService and LocalPresenceStore work together when answers arrive late,
 * are invalidated or fail. The real service and store run against a fake API whose promises each
 * test settles by hand, so the order of the answers is under its control. The tests then check
 * both what the caller receives and what state the store is left in.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { LocalPresenceApiService } from './local-presence-api.service';
import type { LocalPresenceScore } from './local-presence.model';
import { localPresenceProviders, LocalPresenceService } from './local-presence.service';
import { LocalPresenceStore } from './local-presence.store';

/**
 * Builds a score for a list of 10 area codes: scoreOf(5) has 5 covered, 5 uncovered and 50 percent
 * for each.
 */
const scoreOf = (coveredTotal: number): LocalPresenceScore => ({
  coveredTotal,
  coveredPercent: coveredTotal * 10,
  uncoveredTotal: 10 - coveredTotal,
  uncoveredPercent: 100 - coveredTotal * 10,
  notInAccountAreaCodes: [],
  suggestedBns: [],
});

function setUp() {
  const calculateLocalPresence = vi.fn<LocalPresenceApiService['calculateLocalPresence']>();
  const openDefaultError = vi.fn();
  // The fakes must follow localPresenceProviders, because the last provider for a token wins.
  TestBed.configureTestingModule({
    providers: [
      localPresenceProviders,
      fake(LocalPresenceApiService, { calculateLocalPresence }),
      fake(ToastNotificationsService, { openDefaultError }),
    ],
  });
  // Queues one pending response. Call it before the service method, since the mock hands out the
  // queued promises in order of the calls.
  const answer = () => {
    const { promise, resolve, reject } = Promise.withResolvers<LocalPresenceScore>();
    calculateLocalPresence.mockReturnValueOnce(promise);
    return { resolve, reject };
  };
  return {
    answer,
    openDefaultError,
    service: TestBed.inject(LocalPresenceService),
    store: TestBed.inject(LocalPresenceStore),
  };
}

it('uses only the answer to the latest calculation', async () => {
  const { answer, openDefaultError, service, store } = setUp();
  const [first, second, third] = [answer(), answer(), answer()];
  const results = ['a', 'b', 'c'].map((id) => service.calculateLocalPresence(id, ['+1']));
  // The latest calculation is answered first. The late success and the late failure must then both
  // yield null, leave the store alone and show no error.
  third.resolve(scoreOf(5));
  expect(await results[2]).toEqual(scoreOf(5));
  first.resolve(scoreOf(9));
  second.reject(new Error('down'));
  expect(await Promise.all(results.slice(0, 2))).toEqual([null, null]);
  expect(store.state()).toEqual({ ...scoreOf(5), valid: true, loading: false });
  expect(openDefaultError).not.toHaveBeenCalled();
});

it('ignores the answer to a calculation that was invalidated', async () => {
  const { answer, service, store } = setUp();
  const { resolve } = answer();
  const result = service.calculateLocalPresence('a', ['+1']);
  // No await is needed before this check, because the service calls startLoading before it first
  // waits.
  expect([store.valid(), store.loading()]).toEqual([true, true]);
  service.invalidate();
  expect([store.valid(), store.loading()]).toEqual([false, false]);
  resolve(scoreOf(5));
  expect(await result).toBeNull();
  // The total is still the initial 0, so the score of 5 never reached the store.
  expect(store.state()).toMatchObject({ coveredTotal: 0, valid: false });
});

it('keeps the last score, but marks it as outdated, when a calculation fails', async () => {
  // Keeps the expected error log out of the test output.
  vi.spyOn(console, 'error').mockReturnValue();
  const { answer, openDefaultError, service, store } = setUp();
  answer().resolve(scoreOf(5));
  await service.calculateLocalPresence('a', ['+1']);
  answer().reject(new Error('down'));
  await expect(service.calculateLocalPresence('a', ['+1'])).rejects.toThrow('down');
  expect(store.state()).toEqual({ ...scoreOf(5), valid: false, loading: false });
  answer().reject(new HttpErrorResponse({ status: 404 }));
  expect(await service.calculateLocalPresence('deleted', ['+1'])).toBeNull();
  // The one call comes from the 'down' error. Status 404 invalidates the score without a message.
  expect(openDefaultError).toHaveBeenCalledOnce();
});
