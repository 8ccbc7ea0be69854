import { inject, Service } from '@angular/core';
import { filter, fromEvent, map, type Observable } from 'rxjs';
import { LocationService } from '../platform/location.service';
import { StorageService } from '../platform/storage.service';
import { IPC_PLATFORM, isDesktopPlatform, WINDOW, WINDOW_CONFIG } from '../platform/window';
import { sleep } from '../utils/async-utils.model';

const FAILED_LOGINS_KEY = 'failed_logins';
const LOGGED_OUT_KEY = 'logged_out';
const ROUTE_KEY = 'route_before_login';
const longestPauseInSec = 60;

/** Sends users to the login if the page can't admit them. */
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
  /** Whether a login has opened the page. */
  private isAfterLogin = false;

  /** Leaves the page for a login that brings the user back to the route. */
  logIn(url: string, route: string): void {
    if (route !== '/') this.storageService.setItem(ROUTE_KEY, route, 'session');
    // The console may not have heard of a log-out, and would let anybody in as the last user.
    const loggedOut = this.storageService.getItem(LOGGED_OUT_KEY);
    void this.leaveFor(loggedOut !== null ? this.config.loginUrl : url);
  }

  /** To be called after each login. Returns the route from which the user has come to it. */
  takeRoute(): string | null {
    this.isAfterLogin = true;
    this.storageService.deleteItem(LOGGED_OUT_KEY);
    const route = this.storageService.getItem<string>(ROUTE_KEY, 'session');
    this.storageService.deleteItem(ROUTE_KEY, 'session');
    return route;
  }

  /** To be called when the user logs out. The other windows hear of it. */
  rememberLogout(userGuid = ''): void {
    this.storageService.setItem(LOGGED_OUT_KEY, userGuid);
    this.storageService.deleteItem(ROUTE_KEY, 'session');
  }

  /**
   * Leaves the page for a login. The console redirects users who still have a session there back to
   * the page. After a failed login, there is an increasing pause, so that this doesn't overload a
   * service in trouble. Whoever opens or reloads the page doesn't wait.
   */
  private async leaveFor(url: string): Promise<void> {
    if (!this.isAfterLogin) this.forgetFailures();
    // The desktop host has pauses of its own.
    else if (!isDesktopPlatform(this.ipcPlatform)) await sleep(this.countFailure() * 1000);
    this.locationService.goTo(url);
  }

  /** Returns the seconds until the next login. */
  private countFailure(): number {
    const failures = this.storageService.getItem<number>(FAILED_LOGINS_KEY, 'session') ?? 0;
    this.storageService.setItem(FAILED_LOGINS_KEY, failures + 1, 'session');
    return Math.min(2 ** failures, longestPauseInSec);
  }

  /**
   * Refuses users without a workplace. After a login, they are sent to the login form, because the
   * console would redirect them straight back.
   */
  refuse(tag: string): false {
    const { loginUrl, defaultUrl } = this.config;
    const url = this.isAfterLogin ? loginUrl : defaultUrl;
    console.log(tag, url);
    void this.leaveFor(url);
    return false;
  }

  /** Called when the user is admitted. The pauses begin anew. */
  forgetFailures(): void {
    this.storageService.deleteItem(FAILED_LOGINS_KEY, 'session');
  }
}
