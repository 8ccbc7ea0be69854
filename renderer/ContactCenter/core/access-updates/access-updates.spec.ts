/*
 * Tests `AccessUpdatesListener` against fake services whose events the tests send by hand. `start`
 * sets up the providers, runs `init` and waits for the first check of the rights. After that, a
 * test pushes a message into one of the shared subjects or dispatches a `storage` event, and
 * checks which fake functions were called. The toasts, the reload triggers and the access control
 * aren't faked, so the tests also cover how the listener works with them.
 */
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import { of, Subject } from 'rxjs';
import { AccessControlService } from '../access-control/access-control.service';
import { AuthService } from '../auth/auth.service';
import { ConfigStateQuery } from '../config/config-state.query';
import { ConfigStateService } from '../config/config-state.service';
import { LocationService } from '../platform/location.service';
import { WindowUnloadController } from '../platform/window-unload.controller';
import type {
  AuthEventMessage,
  ContactOperationMessage,
  MissedEvents,
} from '../realtime/realtime-events.service';
import { ReloadTriggerService, type ReloadReason } from '../realtime/reload-trigger.service';
import { RealtimeEventsService } from '../realtime/realtime-events.service';
import { ToastAutoDeleteService } from '../toasts/toast-auto-delete.service';
import { ToastNotificationsService } from '../toasts/toast-notifications.service';
import { ToastNotificationsStore } from '../toasts/toast-notifications.store';
import { AccessUpdatesListener } from './access-updates.listener';
import { AuthStateApiService } from './auth-state-api.service';

/**
 * The subjects outlive a single test. `takeUntilDestroyed` ends the subscriptions made in `init`
 * when `TestBed` is reset, so they don't pile up from test to test.
 */
const accessUpdates$ = new Subject<AuthEventMessage>();
const contactUpdates$ = new Subject<ContactOperationMessage>();
const [sessionEnded$, sessionContinues$] = [new Subject<void>(), new Subject<void>()];
const missedEvents$ = new Subject<MissedEvents>();
const realtime: Partial<RealtimeEventsService> = {
  missedEvents$,
  subscribeForAccessUpdates: () => accessUpdates$,
  subscribeForContactUpdates: () => contactUpdates$,
};
const [flushAccessToken, reload, goTo] = [vi.fn(), vi.fn(), vi.fn()];
const reloadConfig = vi.fn();
const [canGetAccessToken, identifyCurrentLogin] = [vi.fn(), vi.fn()];

const start = async (needReload = false) => {
  // The fake functions are shared as well, so calls from an earlier test would otherwise be
  // counted again.
  vi.clearAllMocks();
  const getState = async () => ({ need_reload: needReload });
  TestBed.configureTestingModule({
    providers: [
      fake(AuthStateApiService, { getState }),
      fake(AuthService, {
        flushAccessToken,
        canGetAccessToken,
        identifyCurrentLogin,
        sessionEnded$,
        sessionContinues$,
      }),
      {
        provide: ConfigStateQuery,
        useValue: { $userGuid: of('ann'), getValue: () => ({ profile: { userGuid: 'ann' } }) },
      },
      fake(ConfigStateService, { reloadInBackground: reloadConfig }),
      fake(LocationService, { reload, goTo }),
      fake(RealtimeEventsService, realtime),
    ],
  });
  TestBed.inject(AccessUpdatesListener).init();
  // `init` doesn't wait for `checkInitialState`. A timeout runs after the pending promise
  // callbacks, so the check is finished when `start` returns.
  await new Promise((resolve) => setTimeout(resolve));
};

it('reloads the page if the rights have changed while it was closed', async () => {
  await start();
  expect(reload).not.toHaveBeenCalled();
  // `TestBed` can't be configured again once a service has been injected, so the second `start`
  // needs a reset.
  TestBed.resetTestingModule();
  await start(true);
  expect([flushAccessToken, reload].map((call) => call.mock.calls.length)).toEqual([1, 1]);
});

it('applies new rights immediately', async () => {
  await start();
  const reasons: ReloadReason[] = [];
  const reload$ = TestBed.inject(ReloadTriggerService).on('access', 'rights');
  const subscription = reload$.subscribe((reason) => reasons.push(reason));
  accessUpdates$.next({ AuthEvent: { Data: { Scopes: 'reports.view' } } });
  expect(TestBed.inject(AccessControlService).isAllowed('view', 'reports')).toBe(true);
  expect(flushAccessToken).toHaveBeenCalled();
  // The user's business numbers may have changed even if the rights are the same.
  accessUpdates$.next({ AuthEvent: { Data: { Scopes: 'reports.view' } } });
  // The second message makes `updateScope` return early, but the listener calls
  // `announceAccessUpdate` regardless, hence two entries.
  expect(reasons).toEqual(['access', 'access']);
  subscription.unsubscribe();
});

it('reloads the rights after a lost connection, because they may have changed', async () => {
  await start();
  // The listener subscribes only to 'break', so the first connection doesn't load the
  // configuration again.
  missedEvents$.next('start');
  expect([flushAccessToken, reloadConfig].map((call) => call.mock.calls.length)).toEqual([0, 0]);
  missedEvents$.next('break');
  expect([flushAccessToken, reloadConfig].map((call) => call.mock.calls.length)).toEqual([1, 1]);
});

it('goes to the login when the user was deleted, but not when another user was', async () => {
  await start();
  contactUpdates$.next({ ContactOperationEvent: { deletedUserGuids: ['bob'] } });
  contactUpdates$.next({ ContactOperationEvent: {} });
  // The handler awaits `$userGuid` before it compares the users. Without this pause, the check
  // below would run too early to notice a wrong redirect.
  await Promise.resolve();
  expect(goTo).not.toHaveBeenCalled();
  contactUpdates$.next({ ContactOperationEvent: { deletedUserGuids: ['bob', 'ann'] } });
  await vi.waitFor(() =>
    expect(goTo).toHaveBeenCalledWith('https://console.test/Panel/Login/Redirect'),
  );
});

it('shows a single toast that offers a login while requests fail because the session has ended', async () => {
  await start();
  const getToasts = () => TestBed.inject(ToastNotificationsStore).getAll();
  const message = 'Your session has ended. Log in again to continue.';
  sessionEnded$.next();
  // `exhaustMap` ignores this second event, because the toast from the first one is still open.
  sessionEnded$.next();
  // The component that sent the request also reports the failure.
  TestBed.inject(ToastNotificationsService).openDefaultError();
  expect(getToasts()).toMatchObject([{ message }]);
  getToasts()[0]?.options?.action?.handler();
  expect(reload).toHaveBeenCalled();

  // The user dismisses the toast and stays, for example because of a call.
  const [{ id } = { id: '' }] = getToasts();
  // Hiding the toast calls its `closed` callback, which completes the observable. Only then does
  // `exhaustMap` accept the next session end, so a new toast can open below.
  TestBed.inject(ToastAutoDeleteService).hide(id, { useActionHandler: true });
  expect(getToasts()).toEqual([]);
  sessionEnded$.next();
  expect(getToasts()).toMatchObject([{ message }]);
  // `takeUntil` now unsubscribes from the toast's observable, and its teardown closes the toast.
  sessionContinues$.next();
  expect(getToasts()).toEqual([]);
});

// For 'ann', the user of this page, the remaining tokens don't matter. For 'bob', they decide
// whether the page can stay.
it.each([
  ['leaves the page when its user logs out', 'ann', true, 1],
  ['leaves the page when another user logs out and no tokens are left', 'bob', false, 1],
  ['stays when another user logs out, but there are still tokens', 'bob', true, 0],
])('%s in another window', async (_, user, hasTokensLeft, times) => {
  await start();
  canGetAccessToken.mockReturnValue(hasTokensLeft);
  const change = { key: 'logged_out', newValue: JSON.stringify(user) };
  window.dispatchEvent(new StorageEvent('storage', change));
  // Removing the key also sends an event. It must not count as a log-out, or the row with 'bob'
  // and no tokens would call `goTo` twice.
  window.dispatchEvent(new StorageEvent('storage', { key: 'logged_out', newValue: null }));
  expect(goTo).toHaveBeenCalledTimes(times);
});

it('keeps the page once its user has logged in again in another window', async () => {
  await start();
  const unloadController = TestBed.inject(WindowUnloadController);
  // `times` is the expected number of `goTo` calls. In the first round, the log-out causes one
  // call and the end of the work another, which makes 2. In the second round, `sessionContinues$`
  // cancels the leaving before the work ends, so it stays at 1.
  for (const times of [2, 1]) {
    goTo.mockClear();
    unloadController.updateBeforeUnloadValue('role', true);
    const change = { key: 'logged_out', newValue: '"ann"' };
    // The browser asks whether to leave the unfinished work, and the user stays.
    window.dispatchEvent(new StorageEvent('storage', change));
    if (times === 1) sessionContinues$.next();
    unloadController.updateBeforeUnloadValue('role', false);
    expect(goTo).toHaveBeenCalledTimes(times);
  }
});
