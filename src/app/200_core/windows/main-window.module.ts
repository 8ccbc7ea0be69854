import type { BrowserWindow, WebContents, WebFrameMain } from 'electron';
import { concatMap, filter, map, merge, Subject, type Subscription } from 'rxjs';
import { environment } from '../../environment';
import { isUnder } from '../page-origin/origin.model';
import { ProtocolHandlerModule } from '../page-origin/protocol-handler.module';
import { TrayController } from '../tray/tray.controller';
import { MainWindowNavigationService } from './main-window-navigation.service';
import { toPageAddress, type LoginData } from './main-window-routing.model';
import { askBeforeUnload } from './unload-question';
import { WindowExtensions } from './window-extensions';

const { internalOrigin, browsers } = environment.application;

/** The window of the application's page. It is made anew for each login. */
export class MainWindowModule {
  static window: BrowserWindow | null = null;

  private static readonly _created$ = new Subject<WebContents>();
  static readonly created$ = this._created$.asObservable();
  private static readonly _loaded$ = new Subject<boolean>();
  /** True when the page reports that it is up, false when its window is gone. */
  static readonly loaded$ = this._loaded$.asObservable();
  private static readonly _authorizationNeeded$ = new Subject<string>();
  static readonly authorizationNeeded$ = this._authorizationNeeded$.asObservable();
  private static readonly _failed$ = new Subject<string>();
  static readonly failed$ = this._failed$.asObservable();
  private static readonly _pageLeft$ = new Subject<void>();
  /** The page is reloaded or gone: what it had reported or asked for no longer holds. */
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
    window.once('show', () => window.maximize()); // after a hidden start the tray shows it first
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
    window.loadURL(address).catch(() => undefined); // `failed$` tells how a load has ended
  }

  static async destroy(): Promise<void> {
    if (this.window) await WindowExtensions.removeWindow(this.window);
  }

  static reload(): void {
    this.window?.webContents.reload();
  }

  /** Shows the window as well. */
  static show(): void {
    this.window?.maximize();
  }

  static loaded(): void {
    this._loaded$.next(true);
  }

  /** The host listens to the page itself only, not to a frame in it or a page that took its place. */
  static isPage(frame: WebFrameMain | null): boolean {
    return (
      frame !== null &&
      frame === this.window?.webContents.mainFrame &&
      isUnder(frame.url, internalOrigin)
    );
  }

  /** A link to a program that is not installed fails too, but leaves the page as it is. */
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
    const subscription = WindowExtensions.listenToPendingNavigation(webContents)
      .pipe(
        map((report) => MainWindowNavigationService.trackChangeRouting(report, webContents)),
        // Each check has begun by now; a log-out that still removes its tokens goes first.
        concatMap((answer) => answer),
        filter((address) => address !== null),
      )
      .subscribe((address) => this._authorizationNeeded$.next(address));
    const replaced$ = WindowExtensions.listenToWindowNavigation(webContents).pipe(
      filter(({ name, event }) => name === 'did-start-navigation' && !event.isSameDocument),
      filter(({ event }) => isUnder(event.url, internalOrigin)),
    );
    subscription.add(replaced$.subscribe(() => this._pageLeft$.next()));
    return subscription;
  }
}
