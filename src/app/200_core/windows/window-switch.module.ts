import { BehaviorSubject, concatMap, EMPTY, switchMap, timer } from 'rxjs';
import { AuthWindowModule } from '../login/auth-window.module';
import { LogOutStore } from '../login/log-out.store';
import { BrowserConfigModule } from '../page-origin/browser-config.module';
import { StartupModule } from '../startup/startup.module';
import { TrayState } from '../tray/tray-state';
import { LoadingWindowModule } from './loading-window.module';
import { MainWindowModule } from './main-window.module';
import { WindowExtensions } from './window-extensions';
import {
  isLoggingOut,
  moveWindowSwitch,
  pauseBeforeRetry,
  type SwitchEvent,
  type SwitchPage,
  type WindowSwitch,
} from './window-switch.model';

const slowLoginMs = 2000;

/** Opens and closes the windows when the application switches between its page and the login. */
export class WindowSwitchModule {
  private static readonly state$ = new BehaviorSubject<WindowSwitch>({
    name: 'closed',
    page: { name: 'main' },
  });

  /** Opens the log-out page first if the last log-out has not reached the console. */
  static restore(): void {
    if (!LogOutStore.isUnfinished) return;
    const { loginUrl } = BrowserConfigModule.getConfig();
    this.state$.next({ name: 'closed', page: { name: 'login', address: loginUrl } });
  }

  static init(): void {
    // Handles one state after another, so that a new main window only opens after the old page has
    // unloaded.
    const arrangeWindows = (state: WindowSwitch) =>
      this.arrangeWindows(state).catch((error: unknown) =>
        console.error('[WindowSwitchModule.ArrangeWindows]:', error),
      );
    this.state$.pipe(concatMap(arrangeWindows)).subscribe();

    const retries$ = this.state$.pipe(
      switchMap((state) =>
        state.name === 'waiting' ? timer(pauseBeforeRetry(state.failures)) : EMPTY,
      ),
    );
    retries$.subscribe(() => this.move({ name: 'retry' }));

    // Shows the loading window if the login page is slow, because no other window is open then.
    const slowLogins$ = this.state$.pipe(
      switchMap(({ name, page }) =>
        name === 'opening' && page.name === 'login' ? timer(slowLoginMs) : EMPTY,
      ),
    );
    slowLogins$.subscribe(() => void LoadingWindowModule.create(!StartupModule.isHidden));

    this.move({ name: 'forward' });
  }

  static move(event: SwitchEvent): void {
    const state = this.state$.value;
    const { loginUrl } = BrowserConfigModule.getConfig();
    const nextState = moveWindowSwitch(state, event, loginUrl);
    if (nextState === state) return;
    LogOutStore.isUnfinished = isLoggingOut(nextState, loginUrl);
    if (nextState.name === 'waiting') {
      const seconds = pauseBeforeRetry(nextState.failures) / 1000;
      console.warn(`[WindowSwitchModule.Move]: Next try in ${seconds} s: ${nextState.page.name}`);
    }
    this.state$.next(nextState);
  }

  /** Shows the current window. If a retry is scheduled, starts it immediately. */
  static bringForward(): void {
    this.move({ name: 'forward' });
    const isPageShown = this.state$.value.name === 'up';
    const loadingWindow = LoadingWindowModule.window ?? undefined;
    WindowExtensions.focusWindow(isPageShown ? undefined : loadingWindow);
  }

  /**
   * Opens the new window before closing the old one. Without a window, the application would quit.
   */
  private static async arrangeWindows(state: WindowSwitch): Promise<void> {
    // A new window would keep the application from quitting.
    if (state.name === 'closed' || TrayState.getValue().isQuit) return;
    const { page } = state;
    if (state.name === 'up') {
      this.showLoadedPage(page);
      return;
    }

    const needsLoadingWindow = page.name === 'main' || state.failures > 0;
    // After a hidden start, a user who has logged in still wants to see the page.
    const isHiddenStart = StartupModule.isHidden && !AuthWindowModule.isVisible;
    const loadingWindowReady = LoadingWindowModule.create(needsLoadingWindow && !isHiddenStart);
    if (state.name === 'opening' && page.name === 'login') {
      AuthWindowModule.create(page.address);
      await MainWindowModule.destroy();
      return;
    }
    await MainWindowModule.destroy();
    if (TrayState.getValue().isQuit) return;
    if (state.name === 'opening' && page.name === 'main') MainWindowModule.create(page.login);
    await loadingWindowReady; // The login window stays open until another window is visible.
    await AuthWindowModule.remove();
  }

  private static showLoadedPage(page: SwitchPage): void {
    // If the user has seen the loading window, the page is shown even after a hidden start.
    const isHiddenStart = StartupModule.isHidden && !LoadingWindowModule.isVisible;
    const pageWindow = page.name === 'main' ? MainWindowModule : AuthWindowModule;
    if (!isHiddenStart) pageWindow.show();
    if (page.name === 'main') StartupModule.appIsLoaded();
    LoadingWindowModule.remove();
  }
}
