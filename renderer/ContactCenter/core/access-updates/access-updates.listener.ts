import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { exhaustMap, filter, firstValueFrom, fromEvent, Observable, take, takeUntil } from 'rxjs';
import { AccessControlService } from '../access-control/access-control.service';
import { AuthService } from '../auth/auth.service';
import { ConfigStateQuery } from '../config/config-state.query';
import { ConfigStateService } from '../config/config-state.service';
import { LocationService } from '../platform/location.service';
import { WINDOW, WINDOW_CONFIG } from '../platform/window';
import { WindowUnloadController } from '../platform/window-unload.controller';
import { ReloadTriggerService } from '../realtime/reload-trigger.service';
import { RealtimeEventsService } from '../realtime/realtime-events.service';
import { LoginRedirectService } from '../routing/login-redirect.service';
import { ToastNotificationsService } from '../toasts/toast-notifications.service';
import { AuthStateApiService } from './auth-state-api.service';

export const ACCESS_UPDATED_KEY = 'access_updated';

/**
 * Updates the user's rights while the page is open, and asks the user to log in again when the
 * session has ended.
 */
@Service()
export class AccessUpdatesListener {
  private readonly apiService = inject(AuthStateApiService);
  private readonly authService = inject(AuthService);
  private readonly accessControlService = inject(AccessControlService);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly configStateService = inject(ConfigStateService);
  private readonly locationService = inject(LocationService);
  private readonly loginRedirectService = inject(LoginRedirectService);
  private readonly reloadTriggerService = inject(ReloadTriggerService);
  private readonly realtimeEventsService = inject(RealtimeEventsService);
  private readonly toast = inject(ToastNotificationsService);
  private readonly window = inject(WINDOW);
  private readonly config = inject(WINDOW_CONFIG);
  private readonly windowUnloadController = inject(WindowUnloadController);
  private readonly destroyRef = inject(DestroyRef);

  init(): void {
    void this.checkInitialState();
    this.listenToRealtimeUpdates();
    this.listenToMissedUpdates();
    this.listenUserDeletion();
    this.listenToSessionEnd();
    this.listenToOtherLogins();
    this.listenToOtherLogouts();
  }

  /** Reloads the page if the user's rights changed while the page was closed. */
  private async checkInitialState(): Promise<void> {
    try {
      const { need_reload: haveRightsChanged } = await this.apiService.getState();
      if (!haveRightsChanged) return;
    } catch {
      return; // The API service has logged the error, and the user keeps the current rights.
    }
    this.authService.flushAccessToken();
    this.locationService.reload();
  }

  private listenToRealtimeUpdates(): void {
    this.realtimeEventsService
      .subscribeForAccessUpdates()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(({ AuthEvent }) => {
        if (!AuthEvent) return;
        const { Scopes } = AuthEvent.Data;
        this.authService.flushAccessToken(); // Only a new access token includes the new rights.
        this.accessControlService.updateScope(Scopes);
        this.reloadTriggerService.announceAccessUpdate();
        this.window.localStorage.setItem(ACCESS_UPDATED_KEY, Scopes);
      });
  }

  private listenToMissedUpdates(): void {
    this.reloadTriggerService
      .on('break')
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.configStateService.reloadInBackground());
  }

  private listenUserDeletion(): void {
    this.realtimeEventsService
      .subscribeForContactUpdates()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(async ({ ContactOperationEvent }) => {
        const deletedGuids = ContactOperationEvent?.deletedUserGuids ?? [];
        if (deletedGuids.length === 0) return;
        const userGuid = await firstValueFrom(this.configStateQuery.$userGuid);
        if (!deletedGuids.includes(userGuid)) return;
        this.authService.flushAccessToken();
        this.locationService.goTo(this.config.loginUrl);
      });
  }

  /**
   * Shows a toast with a login button, because an immediate redirect to the login page could end a
   * call in progress.
   */
  private listenToSessionEnd(): void {
    const { sessionEnded$, sessionContinues$ } = this.authService;
    const loginToast$ = new Observable<never>((subscriber) => {
      const id = this.toast.openError('Your session has ended. Log in again to continue.', {
        action: { label: 'Log in', handler: () => this.locationService.reload() },
        preventAutoclose: true,
        explainsFailures: true,
        closed: () => subscriber.complete(),
      });
      return () => this.toast.close(id);
    });
    sessionEnded$
      .pipe(
        exhaustMap(() => loginToast$.pipe(takeUntil(sessionContinues$))),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe();
  }

  /**
   * After a login in another window, immediately checks whether a different user has logged in. A
   * log-out on this page must not delete that user's tokens, but waits only a second for the check.
   */
  private listenToOtherLogins(): void {
    fromEvent<StorageEvent>(this.window, 'storage')
      .pipe(
        filter(({ key, newValue }) => key === this.config.accessTokenName && newValue !== null),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => void this.authService.identifyCurrentLogin());
  }

  /**
   * Closes this page when its user logs out in another window. Otherwise, the user's calls would
   * still ring here for the next person at the computer.
   */
  private listenToOtherLogouts(): void {
    this.loginRedirectService.otherLogouts$
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((loggedOutUserGuid) => {
        const pageUserGuid = this.configStateQuery.getValue().profile?.userGuid;
        const hasPageUserLoggedOut = loggedOutUserGuid === pageUserGuid;
        const canStay = !hasPageUserLoggedOut && this.authService.canGetAccessToken();
        if (canStay) return;
        // Leaves out the route, because a different user may log in next.
        const addressWithoutRoute = this.window.location.pathname;
        const cancelLeaving = this.windowUnloadController.leaveWhenWorkIsFinished(() =>
          this.locationService.goTo(addressWithoutRoute),
        );
        // If the user logs in again in another window, this page doesn't have to close.
        this.authService.sessionContinues$.pipe(take(1)).subscribe(cancelLeaving);
      });
  }
}
