import { TestBed } from '@angular/core/testing';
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
import { ReadAgainService, type ReadAgainReason } from '../realtime/read-again.service';
import { RealtimeEventsService } from '../realtime/realtime-events.service';
import { ToastAutoDeleteService } from '../toasts/toast-auto-delete.service';
import { ToastNotificationsService } from '../toasts/toast-notifications.service';
import { ToastNotificationsStore } from '../toasts/toast-notifications.store';
import { AccessUpdatesListener } from './access-updates.listener';
import { AuthStateApiService } from './auth-state-api.service';

const accessUpdates$ = new Subject<AuthEventMessage>();
const contactUpdates$ = new Subject<ContactOperationMessage>();
const [sessionEnded$, sessionGoesOn$] = [new Subject<void>(), new Subject<void>()];
const missedEvents$ = new Subject<MissedEvents>();
const realtime: Partial<RealtimeEventsService> = {
  missedEvents$,
  subscribeForAccessUpdates: () => accessUpdates$,
  subscribeForContactUpdates: () => contactUpdates$,
};
const [flushAccessToken, reload, goTo] = [vi.fn(), vi.fn(), vi.fn()];
const reloadConfig = vi.fn();
const [hasTokens, recognizeLogin] = [vi.fn(), vi.fn()];

const start = async (needReload = false) => {
  vi.clearAllMocks();
  const getState = async () => ({ need_reload: needReload });
  TestBed.configureTestingModule({
    providers: [
      { provide: AuthStateApiService, useValue: { getState } },
      {
        provide: AuthService,
        useValue: {
          flushAccessToken,
          hasTokens,
          recognizeLogin,
          sessionEnded$,
          sessionGoesOn$,
        },
      },
      {
        provide: ConfigStateQuery,
        useValue: { $userGuid: of('ann'), getValue: () => ({ profile: { userGuid: 'ann' } }) },
      },
      { provide: ConfigStateService, useValue: { reload: reloadConfig } },
      { provide: LocationService, useValue: { reload, goTo } },
      { provide: RealtimeEventsService, useValue: realtime },
    ],
  });
  TestBed.inject(AccessUpdatesListener).init();
  await new Promise((resolve) => setTimeout(resolve));
};

it('starts over when the rights have changed before the page listened', async () => {
  await start();
  expect(reload).not.toHaveBeenCalled();
  TestBed.resetTestingModule();
  await start(true);
  expect([flushAccessToken, reload].map((call) => call.mock.calls.length)).toEqual([1, 1]);
});

it('lets new rights take effect at once', async () => {
  await start();
  const reasons: ReadAgainReason[] = [];
  const readAgain$ = TestBed.inject(ReadAgainService).on('access', 'rights');
  const subscription = readAgain$.subscribe((reason) => reasons.push(reason));
  accessUpdates$.next({ AuthEvent: { Data: { Scopes: 'reports.view' } } });
  expect(TestBed.inject(AccessControlService).isAllowed('view', 'reports')).toBe(true);
  expect(flushAccessToken).toHaveBeenCalled();
  // Without other rights, there may still be other business numbers.
  accessUpdates$.next({ AuthEvent: { Data: { Scopes: 'reports.view' } } });
  expect(reasons).toEqual(['access', 'access']);
  subscription.unsubscribe();
});

it('asks for the rights again after a break in which they may have changed', async () => {
  await start();
  missedEvents$.next('start');
  expect([flushAccessToken, reloadConfig].map((call) => call.mock.calls.length)).toEqual([0, 0]);
  missedEvents$.next('break');
  expect([flushAccessToken, reloadConfig].map((call) => call.mock.calls.length)).toEqual([1, 1]);
});

it('logs out a user who was deleted, and nobody else', async () => {
  await start();
  contactUpdates$.next({ ContactOperationEvent: { deletedUserGuids: ['bob'] } });
  contactUpdates$.next({ ContactOperationEvent: {} });
  await Promise.resolve();
  expect(goTo).not.toHaveBeenCalled();
  contactUpdates$.next({ ContactOperationEvent: { deletedUserGuids: ['bob', 'ann'] } });
  await vi.waitFor(() =>
    expect(goTo).toHaveBeenCalledWith('https://console.test/Panel/Login/Redirect'),
  );
});

it('offers another login after each request for which the session has ended, one at a time', async () => {
  await start();
  const getToasts = () => TestBed.inject(ToastNotificationsStore).getAll();
  const message = 'Your session has ended. Log in again to continue.';
  sessionEnded$.next();
  sessionEnded$.next();
  TestBed.inject(ToastNotificationsService).openDefaultError(); // by whoever has sent the request
  expect(getToasts()).toMatchObject([{ message }]);
  getToasts()[0]?.options?.action?.handler();
  expect(reload).toHaveBeenCalled();

  // The user stays, for example because of a call.
  const [{ id } = { id: '' }] = getToasts();
  TestBed.inject(ToastAutoDeleteService).hide(id, { useActionHandler: true });
  expect(getToasts()).toEqual([]);
  sessionEnded$.next();
  expect(getToasts()).toMatchObject([{ message }]);
  sessionGoesOn$.next();
  expect(getToasts()).toEqual([]);
});

it.each([
  ['the user logs out', 'ann', true, 1],
  ['somebody logs out who had taken over the browser', 'bob', false, 1],
  ['somebody logs out beside whom a session goes on', 'bob', true, 0],
])('when %s in another window, starts anew as often as needed', async (_, user, isOpen, times) => {
  await start();
  hasTokens.mockReturnValue(isOpen);
  const change = { key: 'logged_out', newValue: JSON.stringify(user) };
  window.dispatchEvent(new StorageEvent('storage', change));
  window.dispatchEvent(new StorageEvent('storage', { key: 'logged_out', newValue: null }));
  expect(goTo).toHaveBeenCalledTimes(times);
});

it('stays with unfinished work if its user has logged in again in another window', async () => {
  await start();
  const unloadController = TestBed.inject(WindowUnloadController);
  for (const times of [2, 1]) {
    goTo.mockClear();
    unloadController.updateBeforeUnloadValue('role', true);
    const change = { key: 'logged_out', newValue: '"ann"' };
    window.dispatchEvent(new StorageEvent('storage', change)); // The browser asks, and the user stays.
    if (times === 1) sessionGoesOn$.next();
    unloadController.updateBeforeUnloadValue('role', false);
    expect(goTo).toHaveBeenCalledTimes(times);
  }
});
