import type { BrowserWindow } from 'electron';
import { filter, fromEvent, map, merge, Subject } from 'rxjs';
import { environment } from '../../environment';
import type { LoginData } from '../windows/main-window-routing.model';
import { askBeforeUnload } from '../windows/unload-question';
import { WindowExtensions } from '../windows/window-extensions';
import { AuthWindowNavigationService } from './auth-window-navigation.service';

/** The web console's login pages, with a browsing session of their own. */
export class AuthWindowModule {
  static window: BrowserWindow | null = null;

  private static readonly _authData$ = new Subject<LoginData>();
  static readonly authData$ = this._authData$.asObservable();
  private static readonly _loaded$ = new Subject<void>();
  static readonly loaded$ = this._loaded$.asObservable();
  private static readonly _failed$ = new Subject<string>();
  static readonly failed$ = this._failed$.asObservable();

  /** Stays hidden until `show`. */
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

    window.loadURL(address).catch(() => undefined); // `loaded$` and `failed$` tell how it has ended
  }

  static show(): void {
    this.window?.show();
  }

  static async remove(): Promise<void> {
    if (this.window) await WindowExtensions.removeWindow(this.window);
  }
}
