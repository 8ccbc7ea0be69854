import type { BrowserWindow, WebContents, WebFrameMain } from 'electron';
import { concatAll, filter, map, merge, Subject, type Subscription } from 'rxjs';
import { environment } from '../../environment';
import { isUnder } from '../page-origin/origin.model';
import { ProtocolHandlerModule } from '../page-origin/protocol-handler.module';
import { TrayController } from '../tray/tray.controller';
import { MainWindowNavigationService } from './main-window-navigation.service';
import { toPageAddress, type LoginData } from './main-window-routing.model';
import { askBeforeUnload } from './unload-question';
import { WindowExtensions } from './window-extensions';

const { internalOrigin, browsers } = environment.application;

/** The window with the application's own page. Each login creates a new window. */
export class MainWindowModule {
  static window: BrowserWindow | null = null;

  private static readonly _created$ = new Subject<WebContents>();
  static readonly created$ = this._created$.asObservable();
  private static readonly _loaded$ = new Subject<boolean>();
  /** Emits true when the page is ready to be shown, and false when the window is closed. */
  static readonly loaded$ = this._loaded$.asObservable();
  private static readonly _authorizationNeeded$ = new Subject<string>();
  static readonly authorizationNeeded$ = this._authorizationNeeded$.asObservable();
  private static readonly _failed$ = new Subject<string>();
  static readonly failed$ = this._failed$.asObservable();
  private static readonly _pageLeft$ = new Subject<void>();
  /** Emits when the page is reloaded or closed. */
  static readonly pageLeft$ = this._pageLeft$.asObservable();

  static create(login?: LoginData): void {
    if (this.window) return;
    const window = WindowExtensions.createWindow('main', {
      minWidth: 1280,
      minHeight: 800,
      webPreferences: { preload: browsers.main.bridgeEntry },
    });
    const contents = window.webContents;
    this.window = window;
    contents.setWindowOpenHandler((request) =>
      MainWindowNavigationService.windowOpenHandler(request),
    );
    const protocolHandler = new ProtocolHandlerModule(contents, browsers.main);
    const subscription = this.trackNavigations(window);
    // Maximizes the window only when it is shown, because `maximize` shows a hidden window. After a
    // start in the background, the window must stay hidden.
    window.once('show', () => window.maximize());
    subscription.add(TrayController.include(window));
    subscription.add(askBeforeUnload(window));
    subscription.add(this.trackFailures(contents));
    window.once('closed', () => {
      subscription.unsubscribe();
      protocolHandler.destroy();
      this.window = null;
      this._pageLeft$.next();
      this._loaded$.next(false);
    });

    this._created$.next(contents);
    const address = login
      ? toPageAddress(login, internalOrigin, browsers.main.rendererName)
      : internalOrigin;
    window.loadURL(address).catch(() => undefined); // Errors are reported by `failed$`.
  }

  static async destroy(): Promise<void> {
    if (this.window) await WindowExtensions.removeWindow(this.window);
  }

  static reload(): void {
    this.window?.webContents.reload();
  }

  /** `maximize` also shows the window. */
  static show(): void {
    this.window?.maximize();
  }

  static loaded(): void {
    this._loaded$.next(true);
  }

  /** Returns whether a message comes from the page itself, not from a frame or a different page. */
  static isPage(frame: WebFrameMain | null): boolean {
    return (
      frame !== null &&
      frame === this.window?.webContents.mainFrame &&
      isUnder(frame.url, internalOrigin)
    );
  }

  /**
   * Reports crashes and failed loads of the page. Ignores links to programs that are not installed,
   * because they also fail to load but don't affect the page.
   */
  private static trackFailures(contents: WebContents): Subscription {
    const failedLoads$ = WindowExtensions.listenToFailedLoads(contents).pipe(
      filter(({ address }) => isUnder(address, internalOrigin)),
      map(({ text }) => text),
    );
    return merge(failedLoads$, WindowExtensions.listenToCrashes(contents)).subscribe((reason) =>
      this._failed$.next(reason),
    );
  }

  private static trackNavigations({ webContents }: BrowserWindow): Subscription {
    const loginAddresses$ = WindowExtensions.listenToPendingNavigation(webContents).pipe(
      map((report) => MainWindowNavigationService.trackChangeRouting(report, webContents)),
      // Keeps the order, so that a log-out deletes the tokens before the login page opens.
      concatAll(),
      filter((loginAddress) => loginAddress !== null),
    );
    const subscription = loginAddresses$.subscribe((loginAddress) =>
      this._authorizationNeeded$.next(loginAddress),
    );
    const pageLoads$ = WindowExtensions.listenToWindowNavigation(webContents).pipe(
      filter(({ name, event }) => name === 'did-start-navigation' && !event.isSameDocument),
      filter(({ event }) => isUnder(event.url, internalOrigin)),
    );
    subscription.add(pageLoads$.subscribe(() => this._pageLeft$.next()));
    return subscription;
  }
}
