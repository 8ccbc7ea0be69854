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
  pauseBeforeTry,
  type SwitchEvent,
  type WindowSwitch,
} from './window-switch.model';

/** Opens and removes the windows as the application moves between its page and the login. */
export class WindowSwitchModule {
  private static readonly state$ = new BehaviorSubject<WindowSwitch>({
    name: 'closed',
    page: { name: 'main' },
  });

  /** A log-out that could not reach the console is finished before anything else. */
  static restore(): void {
    if (!LogOutStore.isUnfinished) return;
    const { loginUrl } = BrowserConfigModule.getConfig();
    this.state$.next({ name: 'closed', page: { name: 'login', address: loginUrl } });
  }

  static init(): void {
    // One after the other: a new main window waits until the page of the old one has unloaded.
    const arrange = (state: WindowSwitch) =>
      this.arrangeWindows(state).catch((error: unknown) =>
        console.error('[WindowSwitchModule.ArrangeWindows]:', error),
      );
    this.state$.pipe(concatMap(arrange)).subscribe();
    this.state$
      .pipe(
        switchMap((state) =>
          state.name === 'waiting' ? timer(pauseBeforeTry(state.failures)) : EMPTY,
        ),
      )
      .subscribe(() => this.move({ name: 'retry' }));
    this.move({ name: 'forward' });
  }

  static move(event: SwitchEvent): void {
    const state = this.state$.value;
    const { loginUrl } = BrowserConfigModule.getConfig();
    const next = moveWindowSwitch(state, event, loginUrl);
    if (next === state) return;
    LogOutStore.isUnfinished = isLoggingOut(next, loginUrl);
    if (next.name === 'waiting') {
      const seconds = pauseBeforeTry(next.failures) / 1000;
      console.warn(`[WindowSwitchModule.Move]: Next try in ${seconds} s: ${next.page.name}`);
    }
    this.state$.next(next);
  }

  /** Shows what there is to see; a pause before the next try ends. */
  static bringForward(): void {
    this.move({ name: 'forward' });
    const isUp = this.state$.value.name === 'up';
    WindowExtensions.focusWindow((isUp ? null : LoadingWindowModule.window) ?? undefined);
  }

  /** One window is open at any time, for without any the application quits. */
  private static async arrangeWindows(state: WindowSwitch): Promise<void> {
    // A window that opens while the others close would keep the application running.
    if (state.name === 'closed' || TrayState.getValue().isQuit) return;
    const { page } = state;
    if (state.name === 'up') {
      // Whoever watched the loading window gets the page, even after a hidden start.
      const isShown = !StartupModule.isHidden || LoadingWindowModule.isVisible;
      const window = page.name === 'main' ? MainWindowModule : AuthWindowModule;
      if (isShown) window.show();
      if (page.name === 'main') StartupModule.appIsLoaded();
      LoadingWindowModule.remove();
      return;
    }

    const isLoadingShown = page.name === 'main' || state.failures > 0;
    const loadingWindow = LoadingWindowModule.create(isLoadingShown && !StartupModule.isHidden);
    if (state.name === 'opening' && page.name === 'login') {
      AuthWindowModule.create(page.address);
      await MainWindowModule.destroy();
      return;
    }
    await MainWindowModule.destroy();
    if (TrayState.getValue().isQuit) return;
    if (state.name === 'opening' && page.name === 'main') MainWindowModule.create(page.login);
    await loadingWindow; // the login stays until something else is to be seen
    await AuthWindowModule.remove();
  }
}
