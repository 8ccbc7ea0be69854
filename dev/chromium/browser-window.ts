/*
 * Combines a native window and its web contents into one object that the host uses like Electron's
 * window. The constructor returns before Chromium has opened anything: both parts receive the same
 * promise and wait for it themselves. Visibility is tracked here from the host's calls, not read
 * from Chromium. However a window closes, the web contents report it through `onEnd`, and `end`
 * then removes the window here and in `app`, which may complete a quit.
 */
import type { BrowserWindowConstructorOptions, BrowserWindow as ElectronWindow } from 'electron';
import { EventEmitter } from 'node:events';
import { readFileSync } from 'node:fs';
import { app } from './app.ts';
import { openWindow } from './browser/chromium.ts';
import { NativeWindow } from './browser/native-window.ts';
import { isUsedByPerson } from './desktop.ts';
import { emitEvent } from './events.ts';
import { Session } from './page/session.ts';
import { WebContents } from './page/web-contents.ts';

type Served =
  | 'id'
  | 'loadURL'
  | 'show'
  | 'hide'
  | 'maximize'
  | 'isMaximized'
  | 'isMinimized'
  | 'restore'
  | 'focus'
  | 'close'
  | 'destroy'
  | 'setTitle'
  | 'getTitle'
  | 'isDestroyed'
  | 'isVisible';

/**
 * Simulates Electron's `BrowserWindow`. When the user closes a window, Chromium emits no "close"
 * event, so the host can't keep the window open.
 */
export class BrowserWindow extends EventEmitter implements Pick<ElectronWindow, Served> {
  private static lastId = 0;
  private static readonly windows = new Set<BrowserWindow>();

  static getAllWindows(): BrowserWindow[] {
    return [...BrowserWindow.windows];
  }
  static fromWebContents(contents: WebContents): BrowserWindow | null {
    return (
      BrowserWindow.getAllWindows().find(({ webContents }) => webContents === contents) ?? null
    );
  }

  readonly id = ++BrowserWindow.lastId;
  readonly webContents: WebContents;
  private readonly native: NativeWindow;
  private title: string;
  /**
   * "closed" is final: the methods that change this state, except `end`, do nothing after it.
   */
  private state: 'hidden' | 'normal' | 'maximized' | 'closed' = 'hidden';

  constructor(options: BrowserWindowConstructorOptions = {}) {
    super();
    const { backgroundColor = '#ffffff', webPreferences = {} } = options;
    const { preload, partition = 'persist:default' } = webPreferences;
    this.title = options.title ?? app.getName();
    const opened = openWindow(partition, backgroundColor);
    this.native = new NativeWindow(opened, options);
    this.webContents = new WebContents(opened, {
      session: Session.fromPartition(partition),
      bridgeScript: preload === undefined ? undefined : readFileSync(preload, 'utf8'),
      onEnd: () => this.end(),
      // The page refused to close, so a quit that was waiting for this window is abandoned.
      onStay: () => app.cancelQuit(),
      onTitle: (title) => {
        // The result is true if a host listener prevented the update. The last argument is
        // Electron's `explicitSet`.
        const keepsHostTitle = emitEvent(this, 'page-title-updated', {}, title, true);
        if (!keepsHostTitle) this.title = title;
        // The host keeps its own title for the window, but Chromium's title bar always shows the
        // page's title. So replace the page's title with the host's, except in tests, which check
        // the page's title.
        else if (isUsedByPerson) this.webContents.setTitle(this.title);
      },
    });
    // Both registrations come before the event below, so its listeners can already find this
    // window with `fromWebContents`, and a quit started there includes it.
    BrowserWindow.windows.add(this);
    app.windows.add(this);
    emitEvent(app, 'web-contents-created', {}, this.webContents);
    if (options.show !== false) this.show();
  }

  loadURL(url: string): Promise<void> {
    return this.webContents.loadURL(url);
  }

  show(): void {
    if (this.state === 'closed') return;
    // A maximized window keeps its state when it is shown again.
    if (this.state === 'hidden') this.state = 'normal';
    this.native.show();
  }
  hide(): void {
    if (!this.isVisible()) return;
    this.state = 'hidden';
    this.native.hide();
  }
  /**
   * Also shows a hidden window, because the native `maximize` begins with `show`.
   */
  maximize(): void {
    if (this.state === 'closed') return;
    this.state = 'maximized';
    this.native.maximize();
  }
  /** Not simulated: always returns false. `show` restores a minimized window anyway. */
  isMinimized(): boolean {
    return false;
  }
  restore(): void {
    this.show();
  }
  /**
   * Unlike `show`, this leaves a hidden window hidden.
   */
  focus(): void {
    if (this.isVisible()) this.native.focus();
  }
  isMaximized(): boolean {
    return this.state === 'maximized';
  }
  isVisible(): boolean {
    return this.state === 'normal' || this.state === 'maximized';
  }

  setTitle(title: string): void {
    this.title = title;
  }
  getTitle(): string {
    return this.title;
  }

  /**
   * The host can object first, through the "close" event, and the page afterwards, through
   * `onStay`. The state changes only in `end`, so until then the window still counts as open.
   * Waiting for the newest window avoids a moment in which neither the old nor the new window is
   * visible.
   */
  close(): void {
    if (this.state === 'closed') return;
    if (emitEvent(this, 'close')) app.cancelQuit();
    else void NativeWindow.newestWindowShown.then(() => this.webContents.close());
  }
  /**
   * Emits no "close" event and doesn't wait for the newest window, so the host can't object.
   */
  destroy(): void {
    if (this.state !== 'closed') this.webContents.destroy();
  }
  isDestroyed(): boolean {
    return this.state === 'closed';
  }

  /**
   * The state changes first, so "closed" listeners already see a destroyed window.
   * `app.removeWindow` comes last: if a listener opens a replacement, that window is already
   * registered and the application doesn't quit for lack of windows.
   */
  private end(): void {
    this.state = 'closed';
    BrowserWindow.windows.delete(this);
    this.emit('closed');
    app.removeWindow(this);
  }
}
