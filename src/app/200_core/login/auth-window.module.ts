import type { BrowserWindow } from 'electron';
import { filter, fromEvent, map, merge, Subject } from 'rxjs';
import { environment } from '../../environment';
import type { LoginData } from '../windows/main-window-routing.model';
import { askBeforeUnload } from '../windows/unload-question';
import { WindowExtensions } from '../windows/window-extensions';
import { AuthWindowNavigationService } from './auth-window-navigation.service';

/** The window with the web console's login pages. It has its own browsing session. */
export class AuthWindowModule {
  static window: BrowserWindow | null = null;

  private static readonly _authData$ = new Subject<LoginData>();
  static readonly authData$ = this._authData$.asObservable();
  private static readonly _loaded$ = new Subject<void>();
  static readonly loaded$ = this._loaded$.asObservable();
  private static readonly _failed$ = new Subject<string>();
  static readonly failed$ = this._failed$.asObservable();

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

    const subscription = WindowExtensions.listenToPendingNavigation(contents)
      .pipe(
        map((report) => AuthWindowNavigationService.trackChangeRouting(report)),
        filter((login) => login !== null),
      )
      .subscribe((login) => this._authData$.next(login));
    const failedLoads$ = WindowExtensions.listenToFailedLoads(contents).pipe(
      map(({ text }) => text),
    );
    const failures$ = merge(
      failedLoads$,
      WindowExtensions.listenToServerErrors(contents),
      WindowExtensions.listenToCrashes(contents),
    );
    subscription.add(failures$.subscribe((reason) => this._failed$.next(reason)));
    const finished$ = fromEvent(contents, 'did-finish-load');
    subscription.add(finished$.subscribe(() => this._loaded$.next()));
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
}
