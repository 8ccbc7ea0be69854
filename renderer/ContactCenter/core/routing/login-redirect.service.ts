import { inject, Service } from '@angular/core';
import { filter, fromEvent, map, type Observable } from 'rxjs';
import { LocationService } from '../platform/location.service';
import { StorageService } from '../platform/storage.service';
import { IPC_PLATFORM, isDesktopPlatform, WINDOW, WINDOW_CONFIG } from '../platform/window';
import { sleep } from '../utils/async-utils.model';

const FAILED_LOGINS_KEY = 'failed_logins';
const LOGGED_OUT_KEY = 'logged_out';
const STARTED_LOGOUT_KEY = 'started_logout';
const ROUTE_KEY = 'route_before_login';
const longestPauseInSec = 60;

/** Redirects users to the web console's login page if they can't use the application. */
@Service()
export class LoginRedirectService {
  private readonly locationService = inject(LocationService);
  private readonly storageService = inject(StorageService);
  private readonly ipcPlatform = inject(IPC_PLATFORM);
  private readonly config = inject(WINDOW_CONFIG);
  /** Emits the guid of a user who has logged out in another window. */
  readonly otherLogouts$: Observable<string> = fromEvent<StorageEvent>(
    inject(WINDOW),
    'storage',
  ).pipe(
    filter(({ key, newValue }) => key === LOGGED_OUT_KEY && newValue !== null),
    map(({ newValue }) => JSON.parse(newValue ?? '')),
  );
  /** Whether the page was opened by a redirect after a login. */
  private wasOpenedByLogin = false;

  /**
   * Redirects to `url`, where the user can log in. After the login, the user returns to `route`.
   */
  redirectToLogin(url: string, route: string): void {
    if (route !== '/') this.storageService.setItem(ROUTE_KEY, route, 'session');
    // Only `loginUrl` always asks for a password. Other URLs reuse the console's session.
    const hasLoggedOut = this.storageService.getItem(LOGGED_OUT_KEY) !== null;
    void this.goToAfterPause(hasLoggedOut ? this.config.loginUrl : url);
  }

  /** Call this after each login. Returns the route that the user had opened before the login. */
  completeLogin(): string | null {
    this.wasOpenedByLogin = true;
    this.storageService.deleteItem(LOGGED_OUT_KEY);
    this.cancelLogout();
    const routeBeforeLogin = this.storageService.getItem<string>(ROUTE_KEY, 'session');
    this.storageService.deleteItem(ROUTE_KEY, 'session');
    return routeBeforeLogin;
  }

  /** Records that a log-out has begun, in case the page closes before it has deleted the tokens. */
  startLogout(): void {
    this.storageService.setItem(STARTED_LOGOUT_KEY, true);
  }

  /** Call this if the user decides to stay on the page. */
  cancelLogout(): void {
    this.storageService.deleteItem(STARTED_LOGOUT_KEY);
  }

  /**
   * Returns whether a log-out has closed the previous page before that page could delete the
   * tokens. Browsers don't wait for a busy page.
   */
  wasLogoutInterrupted(): boolean {
    return this.storageService.getItem(STARTED_LOGOUT_KEY) !== null;
  }

  /** Records that the session has ended, which also notifies the other windows. */
  rememberLogout(userGuid = ''): void {
    this.cancelLogout();
    this.storageService.setItem(LOGGED_OUT_KEY, userGuid);
    this.storageService.deleteItem(ROUTE_KEY, 'session');
  }

  /**
   * Redirects to `url`. If a login has opened this page, waits first, because the console may
   * redirect straight back here in an endless loop.
   */
  private async goToAfterPause(url: string): Promise<void> {
    const mayBeRedirectLoop = this.wasOpenedByLogin;
    const doesHostPause = isDesktopPlatform(this.ipcPlatform);
    if (!mayBeRedirectLoop) this.forgetFailedLogins();
    else if (!doesHostPause) await this.pauseAfterFailedLogin();
    this.locationService.goTo(url);
  }

  /** The pause doubles with each failed login in a row, up to `longestPauseInSec`. */
  private pauseAfterFailedLogin(): Promise<void> {
    const earlierFailures = this.storageService.getItem<number>(FAILED_LOGINS_KEY, 'session') ?? 0;
    this.storageService.setItem(FAILED_LOGINS_KEY, earlierFailures + 1, 'session');
    const pauseInSec = Math.min(2 ** earlierFailures, longestPauseInSec);
    return sleep(pauseInSec * 1000);
  }

  /**
   * Call this if the user isn't allowed to open any workplace. Redirects to the console's start
   * page. Right after a login, redirects to the login form instead, because the start page would
   * redirect straight back.
   */
  refuseAccess(logTag: string): false {
    const { loginUrl, defaultUrl } = this.config;
    const url = this.wasOpenedByLogin ? loginUrl : defaultUrl;
    console.log(logTag, url);
    void this.goToAfterPause(url);
    return false;
  }

  /** Resets the delay between logins. Call this after a successful login. */
  forgetFailedLogins(): void {
    this.storageService.deleteItem(FAILED_LOGINS_KEY, 'session');
  }
}
