/*
 * Simulates Electron's `app` object in a plain Node process, with Chromium supplying the windows.
 * One state value guides the whole life cycle: `quit` asks the open windows to close, each closed
 * window reports back through `removeWindow`, and the last one leads through `finishQuit` to
 * `exit`. A listener or page that objects puts the state back to running. Protocol schemes and
 * login items are only recorded in memory.
 */
import type {
  App as ElectronApp,
  LoginItemSettings,
  LoginItemSettingsOptions,
  Settings,
} from 'electron';
import { EventEmitter } from 'node:events';
import { endChromium } from './browser/chromium.ts';
import { emitEvent } from './events.ts';
import { applicationFolder, getPath, manifest, setPath } from './paths.ts';
import {
  hasSingleInstanceLock,
  requestSingleInstanceLock,
  type SecondStart,
} from './single-instance.ts';

/** A window that must close before the application can quit. */
export type OpenWindow = { close: () => void };

type Served =
  | 'whenReady'
  | 'isReady'
  | 'quit'
  | 'exit'
  | 'getVersion'
  | 'getName'
  | 'setName'
  | 'getAppPath'
  | 'getPath'
  | 'setPath'
  | 'isPackaged'
  | 'requestSingleInstanceLock'
  | 'hasSingleInstanceLock'
  | 'setAppUserModelId'
  | 'setAsDefaultProtocolClient'
  | 'removeAsDefaultProtocolClient'
  | 'isDefaultProtocolClient'
  | 'getLoginItemSettings'
  | 'setLoginItemSettings';

class App extends EventEmitter implements Pick<ElectronApp, Served> {
  readonly isPackaged = false;
  readonly dock = undefined; // This Node process has no icon in the macOS Dock.
  readonly windows = new Set<OpenWindow>();
  readonly schemes = new Set<string>();
  readonly loginItems = new Map<string, Settings>();
  private name = manifest.productName ?? manifest.name;
  private state: 'starting' | 'running' | 'quitting' | 'ended' = 'starting';
  /**
   * `setImmediate` lets the importing modules finish their synchronous code first, so they can
   * still add a "ready" listener. The event is emitted before the promise resolves.
   */
  private readonly ready = new Promise<void>((resolve) => {
    setImmediate(() => {
      // A quit or exit may already have begun, and its state must not be overwritten.
      if (this.state === 'starting') this.state = 'running';
      emitEvent(this, 'ready', {}, {});
      resolve();
    });
  });

  constructor() {
    super();
    // Keeps the process running even if there is no window.
    setInterval(() => undefined, 2 ** 30);
    // The three signals share this flag, so SIGINT followed by SIGTERM also counts as a second
    // signal.
    let hasReceivedSignal = false;
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
      process.on(signal, () => {
        if (hasReceivedSignal)
          this.exit(); // The second signal exits without waiting for the pages.
        else this.quit();
        hasReceivedSignal = true;
      });
    }
  }

  whenReady(): Promise<void> {
    return this.ready;
  }
  isReady(): boolean {
    return this.state !== 'starting';
  }

  /**
   * Closes all windows and then exits. If a page's `beforeunload` handler keeps a window open, the
   * application keeps running.
   */
  quit(): void {
    if (this.state === 'ended') return;
    const isPrevented = emitEvent(this, 'before-quit');
    if (isPrevented) return;
    // Must be set before the windows close, because `removeWindow` and `cancelQuit` depend on it.
    this.state = 'quitting';
    // Without windows, nothing would call `removeWindow` to complete the quit.
    if (this.windows.size === 0) this.finishQuit();
    for (const window of [...this.windows]) window.close();
  }

  /**
   * Called when a window stays open. It has no effect outside a quit, so windows may also call it
   * after a single failed close.
   */
  cancelQuit(): void {
    if (this.state === 'quitting') this.state = 'running';
  }

  /**
   * Only the last window has consequences. With two windows, a quit first leaves a size of 1 and
   * returns, then reaches 0 and finishes.
   */
  removeWindow(window: OpenWindow): void {
    this.windows.delete(window);
    if (this.windows.size > 0 || this.state === 'ended') return;
    if (this.state === 'quitting') this.finishQuit();
    else if (this.listenerCount('window-all-closed') > 0) this.emit('window-all-closed');
    else this.quit();
  }

  /**
   * The windows are already gone here, so if a listener prevents "will-quit", the application
   * keeps running without them.
   */
  private finishQuit(): void {
    const isPrevented = emitEvent(this, 'will-quit');
    if (isPrevented) this.state = 'running';
    else this.exit();
  }

  /**
   * Skips "before-quit", "will-quit" and the closing of windows. The default code is read at the
   * time of the call, so a failed Chromium start, which sets `process.exitCode` to 1, is reported.
   */
  exit(exitCode = Number(process.exitCode ?? 0)): void {
    if (this.state === 'ended') return;
    // Set first, so that a "quit" listener or a window that ends during the shutdown can't start a
    // second exit.
    this.state = 'ended';
    emitEvent(this, 'quit', {}, exitCode);
    void endChromium().finally(() => process.exit(exitCode));
  }

  getVersion(): string {
    return manifest.version;
  }
  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getAppPath(): string {
    return applicationFolder;
  }
  readonly getPath = getPath;
  readonly setPath = setPath;

  requestSingleInstanceLock(additionalData?: unknown): boolean {
    const reportSecondStart = ({ argv, workingDirectory, additionalData }: SecondStart) => {
      emitEvent(this, 'second-instance', {}, argv, workingDirectory, additionalData);
    };
    return requestSingleInstanceLock(additionalData, reportSecondStart);
  }
  readonly hasSingleInstanceLock = hasSingleInstanceLock;

  setAppUserModelId(): void {} // Not simulated: Windows uses this id to group taskbar buttons.
  setAsDefaultProtocolClient(scheme: string): boolean {
    this.schemes.add(scheme);
    return true;
  }
  removeAsDefaultProtocolClient(scheme: string): boolean {
    this.schemes.delete(scheme);
    return true;
  }
  isDefaultProtocolClient(scheme: string): boolean {
    return this.schemes.has(scheme);
  }

  /**
   * Settings with the same name replace earlier ones. Items with `openAtLogin: false` stay in the
   * map, but `getLoginItemSettings` leaves them out.
   */
  setLoginItemSettings(settings: Settings): void {
    this.loginItems.set(settings.name ?? this.name, settings);
  }
  getLoginItemSettings({ path, args = [] }: LoginItemSettingsOptions = {}): LoginItemSettings {
    const items = [...this.loginItems.entries()].filter(([, item]) => item.openAtLogin);
    // The order of arguments matters, and missing arguments equal an empty list. An item saved
    // with `['--hidden']` isn't found by a query without `args`.
    const hasSameCommand = (item: Settings) =>
      item.path === path && JSON.stringify(item.args ?? []) === JSON.stringify(args);
    const matchingItem = items.map(([, item]) => item).find(hasSameCommand);
    // An item without `enabled` counts as enabled. With `enabled: false`, `openAtLogin` is still
    // true, but `executableWillLaunchAtLogin` is false.
    const isEnabled = matchingItem !== undefined && matchingItem.enabled !== false;
    return {
      openAtLogin: matchingItem !== undefined,
      executableWillLaunchAtLogin: isEnabled,
      wasOpenedAtLogin: false,
      status: isEnabled ? 'enabled' : 'not-registered',
      launchItems: items.map(([name, { path = '', args = [], enabled = true }]) => ({
        name,
        path,
        args,
        enabled,
        scope: 'user',
      })),
    };
  }
}

export const app = new App();
