import {
  BrowserWindow,
  type BrowserWindowConstructorOptions,
  type Event,
  type RenderProcessGoneDetails,
  type WebContents,
  type WebContentsWillNavigateEventParams,
} from 'electron';
import { filter, fromEvent, map, merge, type Observable } from 'rxjs';
import { filterEqualsByTime } from '../../400_shared/helpers/filter-equals-by-time';
import { environment } from '../../environment';
import { limitPermissions } from './permissions';

const navigationKinds = ['did-start-navigation', 'will-navigate', 'will-redirect'] as const;
export type NavigationReport = {
  name: (typeof navigationKinds)[number];
  event: Event<Pick<WebContentsWillNavigateEventParams, 'url' | 'isMainFrame' | 'isSameDocument'>>;
};

const maxUnloadMs = 2000;
/** A second navigation to the same URL within this time comes from a double click. */
const repeatedNavigationMs = 20;
const loadAborted = -3;

export class WindowExtensions {
  /** Creates a hidden window. `kind` determines its browsing session and its title. */
  static createWindow(
    kind: keyof typeof environment.application.browsers,
    { webPreferences, ...options }: BrowserWindowConstructorOptions,
  ): BrowserWindow {
    const { title, partitionName } = environment.application.browsers[kind];
    const window = new BrowserWindow({
      show: false,
      autoHideMenuBar: true,
      ...options,
      webPreferences: { partition: partitionName, ...webPreferences },
    });
    const contents = window.webContents;
    limitPermissions(contents.session);
    contents.once('destroyed', () => contents.removeAllListeners());
    window.once('closed', () => window.removeAllListeners());
    const isFixed = true;
    this.setWindowTitle(window, title, isFixed);
    return window;
  }

  static setWindowTitle(window: BrowserWindow, title: string, fixed = false): void {
    window.setTitle(title);
    if (fixed) window.on('page-title-updated', (event) => event.preventDefault());
  }

  /** Focuses the given window. Without an argument, focuses the window that was opened last. */
  static focusWindow(window?: BrowserWindow): void {
    const [newestWindow] = BrowserWindow.getAllWindows().sort((left, right) => right.id - left.id);
    const windowToFocus = window ?? newestWindow;
    if (!windowToFocus) return;
    windowToFocus.show();
    if (windowToFocus.isMinimized()) windowToFocus.restore();
    windowToFocus.focus();
  }

  static getWindowFromWebContents(contents: WebContents): BrowserWindow | null {
    return BrowserWindow.fromWebContents(contents);
  }

  /**
   * Closes all windows. A window stays open if its page refuses to unload, for example because of a
   * call.
   */
  static closeAllWindows(): void {
    for (const window of BrowserWindow.getAllWindows()) window.close();
  }

  /** Closes a window without asking the user. The page has a short time to hang up and save. */
  static async removeWindow(window: BrowserWindow): Promise<void> {
    if (window.isDestroyed()) return;
    const windowClosed = new Promise<void>((resolve) => window.once('closed', resolve));
    const destroyTimer = setTimeout(() => window.destroy(), maxUnloadMs);
    window.removeAllListeners('close');
    window.webContents.removeAllListeners('will-prevent-unload');
    const closeAnyway = (event: Event) => event.preventDefault();
    window.webContents.on('will-prevent-unload', closeAnyway);
    window.hide();
    window.close();
    await windowClosed;
    clearTimeout(destroyTimer);
  }

  /** Emits the navigations of the window itself, not those of its frames. */
  static listenToWindowNavigation(contents: WebContents): Observable<NavigationReport> {
    const navigationsOfEachKind = navigationKinds.map((name) =>
      fromEvent(contents, name, (event: NavigationReport['event']) => event).pipe(
        map((event) => ({ name, event })),
      ),
    );
    return merge(...navigationsOfEachKind).pipe(filter(({ event }) => event.isMainFrame));
  }

  /**
   * Emits the navigations that can still be cancelled. A double click causes two navigations to the
   * same URL. Only the first is emitted, and cancelling it also cancels the second.
   */
  static listenToPendingNavigation(contents: WebContents): Observable<NavigationReport> {
    const cancelIfFirstWasCancelled = (second: NavigationReport, first: NavigationReport) => {
      if (first.event.defaultPrevented) second.event.preventDefault();
    };
    return this.listenToWindowNavigation(contents).pipe(
      filter(({ name }) => name !== 'did-start-navigation'),
      filterEqualsByTime(repeatedNavigationMs, {
        value: ({ event }) => event.url,
        blockedAction: cancelIfFirstWasCancelled,
      }),
    );
  }

  /** Emits failed loads, except for those that were aborted on purpose. */
  static listenToFailedLoads(contents: WebContents): Observable<{ address: string; text: string }> {
    type Details = [code: number, text: string, address: string, isMainFrame: boolean];
    return fromEvent(contents, 'did-fail-load', (_event, ...details: Details) => details).pipe(
      filter(([code, , , isMainFrame]) => isMainFrame && code !== loadAborted),
      map(([code, text, address]) => ({ address, text: `${text} (${code}) ${address}` })),
    );
  }

  /**
   * Emits when the server responds with an error, such as HTTP status 502. Electron doesn't report
   * this as a failed load.
   */
  static listenToServerErrors(contents: WebContents): Observable<string> {
    type Details = [address: string, httpResponseCode: number];
    return fromEvent(contents, 'did-navigate', (_event, ...details: Details) => details).pipe(
      filter(([, httpResponseCode]) => httpResponseCode >= 500),
      map(([address, httpResponseCode]) => `HTTP status ${httpResponseCode} ${address}`),
    );
  }

  static listenToCrashes(contents: WebContents): Observable<string> {
    type Details = Pick<RenderProcessGoneDetails, 'reason'>;
    return fromEvent(contents, 'render-process-gone', (_event, { reason }: Details) => reason).pipe(
      filter((reason) => reason !== 'clean-exit'),
    );
  }
}
