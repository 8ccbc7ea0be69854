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
  getNextState,
  pauseBeforeRetry,
  type SwitchEvent,
  type SwitchPage,
  type WindowState,
} from './window-switch.model';

const slowLoginMs = 2000;

/** Opens and closes windows when the application switches between the main and the login page. */
export class WindowSwitchModule {
  private static readonly state$ = new BehaviorSubject<WindowState>({
    name: 'closed',
    page: { name: 'main' },
  });

  /** If the last log-out didn't reach the console, the application starts with the log-out page. */
  static restore(): void {
    if (!LogOutStore.isUnfinished) return;
    const { loginUrl } = BrowserConfigModule.getConfig();
    this.state$.next({ name: 'closed', page: { name: 'login', address: loginUrl } });
  }

  static init(): void {
    // Handles the states one at a time, so that the old main window closes before a new one opens.
    const arrangeWindows = (state: WindowState) =>
      this.arrangeWindows(state).catch((error: unknown) =>
        console.error('[WindowSwitchModule.ArrangeWindows]:', error),
      );
    this.state$.pipe(concatMap(arrangeWindows)).subscribe();

    const retries$ = this.state$.pipe(
      switchMap((state) =>
        state.name === 'waiting' ? timer(pauseBeforeRetry(state.failures)) : EMPTY,
      ),
    );
    retries$.subscribe(() => this.handle({ name: 'retry' }));

    // The login window stays hidden until its page has loaded. If that takes too long, the loading
    // window shows the user that the application is running.
    const slowLogins$ = this.state$.pipe(
      switchMap(({ name, page }) =>
        name === 'opening' && page.name === 'login' ? timer(slowLoginMs) : EMPTY,
      ),
    );
    slowLogins$.subscribe(() => {
      const show = !StartupModule.isHidden;
      void LoadingWindowModule.create(show);
    });

    this.handle({ name: 'forward' });
  }

  static handle(event: SwitchEvent): void {
    const state = this.state$.value;
    const { loginUrl } = BrowserConfigModule.getConfig();
    const nextState = getNextState(state, event, loginUrl);
    if (nextState === state) return;
    LogOutStore.isUnfinished = isLoggingOut(nextState, loginUrl);
    if (nextState.name === 'waiting') {
      const seconds = pauseBeforeRetry(nextState.failures) / 1000;
      console.warn(`[WindowSwitchModule.Handle]: Next try in ${seconds} s: ${nextState.page.name}`);
    }
    this.state$.next(nextState);
  }

  /** Shows the application's window. If the page has failed, retries immediately. */
  static bringForward(): void {
    this.handle({ name: 'forward' });
    const isPageShown = this.state$.value.name === 'up';
    const loadingWindow = LoadingWindowModule.window ?? undefined;
    WindowExtensions.focusWindow(isPageShown ? undefined : loadingWindow);
  }

  /**
   * Opens the new window before closing the old one, because the application quits when no window
   * is left.
   */
  private static async arrangeWindows(state: WindowState): Promise<void> {
    // While the application is quitting, a new window would keep it running.
    if (state.name === 'closed' || TrayState.getValue().isQuit) return;
    const { page } = state;
    if (state.name === 'up') {
      this.showLoadedPage(page);
      return;
    }

    const needsLoadingWindow = page.name === 'main' || state.failures > 0;
    // A visible login window means that the user has opened the application after a hidden start.
    const mustStayHidden = StartupModule.isHidden && !AuthWindowModule.isVisible;
    const mustShowLoadingWindow = needsLoadingWindow && !mustStayHidden;
    const loadingWindowReady = LoadingWindowModule.create(mustShowLoadingWindow);
    const isWaitingForRetry = state.name === 'waiting';
    const isLoginNeeded = !isWaitingForRetry && page.name === 'login';
    if (isLoginNeeded) {
      AuthWindowModule.create(page.address);
      await MainWindowModule.destroy();
      return;
    }
    await MainWindowModule.destroy();
    const hasUserQuitMeanwhile = TrayState.getValue().isQuit;
    if (hasUserQuitMeanwhile) return;
    if (!isWaitingForRetry && page.name === 'main') MainWindowModule.create(page.login);
    await loadingWindowReady; // The login window stays open until another window is visible.
    await AuthWindowModule.remove();
  }

  private static showLoadedPage(page: SwitchPage): void {
    // A visible loading window means that the user has opened the application after a hidden start.
    const mustStayHidden = StartupModule.isHidden && !LoadingWindowModule.isVisible;
    const pageWindow = page.name === 'main' ? MainWindowModule : AuthWindowModule;
    if (!mustStayHidden) pageWindow.show();
    if (page.name === 'main') StartupModule.appIsLoaded();
    LoadingWindowModule.remove();
  }
}
