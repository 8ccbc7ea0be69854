import type { BrowserWindow, WebContents } from 'electron';
import {
  filter,
  fromEvent,
  map,
  merge,
  type Observable,
  share,
  skipUntil,
  Subject,
  type Subscription,
  takeUntil,
  tap,
  timer,
} from 'rxjs';
import { environment } from '../../environment';
import type { LoginData } from '../windows/main-window-routing.model';
import { askBeforeUnload } from '../windows/unload-question';
import { WindowExtensions } from '../windows/window-extensions';
import { AuthWindowNavigationService } from './auth-window-navigation.service';

const responseTimeoutMs = 60_000;

/** The window with the web console's login pages. It has its own browsing session. */
export class AuthWindowModule {
  static window: BrowserWindow | null = null;

  private static readonly _authData$ = new Subject<LoginData>();
  static readonly authData$ = this._authData$.asObservable();
  private static readonly _loaded$ = new Subject<void>();
  static readonly loaded$ = this._loaded$.asObservable();
  private static readonly _failed$ = new Subject<string>();
  static readonly failed$ = this._failed$.asObservable();

  /**
   * The origin of the network's login page, if that page was opened in the user's browser. Some
   * networks, such as hotel Wi-Fi, redirect all requests to a login page until the user logs in.
   */
  private static openedNetworkLogin: string | null = null;

  static get isVisible(): boolean {
    return this.window?.isVisible() ?? false;
  }

  /** Creates the window, which stays hidden until `show` is called. */
  static create(address: string): void {
    if (this.window) return;
    const window = WindowExtensions.createWindow('auth', {
      width: 600,
      height: 730,
      center: true,
      resizable: false,
      maximizable: false,
      fullscreenable: false,
      webPreferences: { devTools: !environment.production },
    });
    const contents = window.webContents;
    this.window = window;
    contents.setWindowOpenHandler((request) =>
      AuthWindowNavigationService.windowOpenHandler(request),
    );

    const subscription = this.trackLogin(contents, address);
    subscription.add(askBeforeUnload(window));
    window.once('closed', () => {
      subscription.unsubscribe();
      this.window = null;
    });

    // The result is reported by `loaded$` and `failed$`.
    window.loadURL(address).catch(() => undefined);
  }

  static show(): void {
    this.window?.show();
  }

  static async remove(): Promise<void> {
    if (this.window) await WindowExtensions.removeWindow(this.window);
  }

  private static trackLogin(contents: WebContents, address: string): Subscription {
    const pageLoaded$ = fromEvent(contents, 'did-finish-load');
    const exits$ = WindowExtensions.listenToPendingNavigation(contents).pipe(
      map((report) => AuthWindowNavigationService.trackChangeRouting(report)),
      filter((exit) => exit !== null),
      share(),
    );
    const logins$ = exits$.pipe(filter(({ route }) => route === 'logged-in'));
    const subscription = logins$.subscribe(({ url }) => this._authData$.next({ url }));

    const externalAddresses$ = exits$.pipe(
      filter(({ route }) => route === 'external'),
      map(({ url }) => url),
    );
    const clickedLinks$ = externalAddresses$.pipe(skipUntil(pageLoaded$));
    subscription.add(
      clickedLinks$.subscribe((link) => AuthWindowNavigationService.openInBrowser(link)),
    );
    const redirectsByNetwork$ = externalAddresses$.pipe(takeUntil(pageLoaded$));
    const networkFailures$ = redirectsByNetwork$.pipe(
      tap((networkLoginAddress) => this.openNetworkLogin(networkLoginAddress)),
      map((networkLoginAddress) => `Redirected to ${new URL(networkLoginAddress).origin}`),
    );
    const failures$ = merge(this.listenToFailures(contents, address), networkFailures$);
    subscription.add(failures$.subscribe((reason) => this._failed$.next(reason)));

    subscription.add(
      pageLoaded$.subscribe(() => {
        this.openedNetworkLogin = null;
        this._loaded$.next();
      }),
    );
    return subscription;
  }

  private static listenToFailures(contents: WebContents, address: string): Observable<string> {
    const timeout$ = timer(responseTimeoutMs).pipe(
      takeUntil(fromEvent(contents, 'did-navigate')),
      map(() => `No answer from ${address}`),
    );
    return merge(
      WindowExtensions.listenToFailedLoads(contents).pipe(map(({ text }) => text)),
      WindowExtensions.listenToServerErrors(contents),
      WindowExtensions.listenToCrashes(contents),
      timeout$,
    );
  }

  /**
   * Opens the login page of a Wi-Fi network in the user's browser, but only once. The application
   * keeps retrying its own login page, and the network redirects each of these attempts.
   */
  private static openNetworkLogin(address: string): void {
    const { origin } = new URL(address);
    if (origin === this.openedNetworkLogin) return;
    this.openedNetworkLogin = origin;
    AuthWindowNavigationService.openInBrowser(address);
  }
}
