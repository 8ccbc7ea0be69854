/*
 * Imitates the parts of Electron that the host uses, without real windows or system settings.
 * Tests drive it from both ends: they set fields such as `isFirstInstance` or `dialog.answer` and
 * emit events, and the host's calls change other fields that the tests then read. The state
 * belongs to the loaded module, with one list of open windows and one map of sessions, so a test
 * that needs a fresh start must load the module again. Closing a window runs through
 * `BrowserWindow`, its `WebContents` and finally `app`.
 */
import { EventEmitter } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';

// This file replaces the module `electron` in tests. Most of its functions only record their calls.
const folder = mkdtempSync(join(tmpdir(), 'brevane-host-'));

/** Emits an event, and returns true if a listener has called its `preventDefault`. */
export function emitCancelable(emitter: EventEmitter, name: string, details: object = {}): boolean {
  // Listeners run synchronously within `emit`, so the flag is final when `emit` returns. An
  // asynchronous listener can only cancel the event before its first `await`. The flag follows
  // `details`, which therefore can't preset it.
  const event = {
    ...details,
    defaultPrevented: false,
    preventDefault() {
      this.defaultPrevented = true;
    },
  };
  emitter.emit(name, event);
  return event.defaultPrevented;
}

type LoginItem = { openAtLogin: boolean; enabled?: boolean; path?: string; args?: string[] };

class App extends EventEmitter {
  isPackaged = true;
  readonly exits: (number | 'quit')[] = [];
  readonly schemes: string[] = [];
  readonly ready = Promise.withResolvers<void>();
  isFirstInstance = true;
  userModelId = '';
  loginItem: LoginItem = { openAtLogin: false };

  whenReady = () => this.ready.promise;
  requestSingleInstanceLock = () => this.isFirstInstance;
  setAppUserModelId = (id: string) => (this.userModelId = id);
  getPath = (name: string) => join(folder, name);
  getVersion = () => '1.0.0';
  getName = () => 'Brevane';
  /**
   * Neither `exit` nor `quit` ends the process, so the caller's next lines still run. A test can
   * see the order of the calls in `exits`.
   */
  exit = (code: number) => this.exits.push(code);
  quit = () => this.exits.push('quit');
  setAsDefaultProtocolClient = (scheme: string) => this.schemes.push(scheme) > 0;
  removeAsDefaultProtocolClient = (scheme: string) =>
    this.schemes.splice(this.schemes.indexOf(scheme), 1).length > 0;
  setLoginItemSettings = (item: LoginItem) => (this.loginItem = item);
  getLoginItemSettings = () => ({
    openAtLogin: this.loginItem.openAtLogin,
    executableWillLaunchAtLogin: this.loginItem.openAtLogin && this.loginItem.enabled,
  });
}
export const app = new App();

export class WebContents extends EventEmitter {
  readonly mainFrame = { url: '' };
  readonly sent: unknown[][] = [];
  readonly scripts: string[] = [];
  /** Whether the page prevents its unload because of a call or unsaved work. */
  holdsUnload = false;
  /** Resolves when the page has unloaded. */
  unload: () => Promise<void> = async () => undefined;

  constructor(readonly session: Session) {
    super();
  }
  getURL = () => this.mainFrame.url;
  getTitle = () => 'Contact Center';
  isDestroyed = () => false;
  setWindowOpenHandler = () => undefined;
  send = (...message: unknown[]) => this.sent.push(message);
  executeJavaScript = async (script: string) => this.scripts.push(script);
  reload = () => this.navigate('did-start-navigation', this.mainFrame.url);

  /**
   * Returns true if the host has cancelled the navigation. It doesn't change the URL in either
   * case.
   */
  navigate(name: string, url: string, isMainFrame = true): boolean {
    return emitCancelable(this, name, { url, isMainFrame, isSameDocument: false });
  }
}

type PermissionCheck = (contents: unknown, permission: string, origin: string) => boolean;
type PermissionHandler = (
  contents: unknown,
  permission: string,
  answer: (isGranted: boolean) => void,
  details: object,
) => void;

class Session {
  private checkPermission: PermissionCheck = () => true;
  private askForPermission: PermissionHandler = () => undefined;
  setPermissionCheckHandler = (check: PermissionCheck) => (this.checkPermission = check);
  setPermissionRequestHandler = (handler: PermissionHandler) => (this.askForPermission = handler);
  /**
   * Asks both handlers, as a permission needs both to agree. A request handler that answers later,
   * or not at all, counts as a refusal, because `answer` is read right after the call. The check
   * then gets only the origin of the requesting URL.
   */
  isGranted(permission: string, details: { requestingUrl: string; externalURL?: string }): boolean {
    let answer = false;
    this.askForPermission(null, permission, (isGranted) => (answer = isGranted), details);
    return answer && this.checkPermission(null, permission, new URL(details.requestingUrl).origin);
  }

  readonly protocol = {
    handlers: new Set<string>(),
    handle(scheme: string) {
      if (this.handlers.has(scheme)) throw new Error(`Already handled: ${scheme}`);
      this.handlers.add(scheme);
    },
    unhandle(scheme: string) {
      this.handlers.delete(scheme);
    },
    isProtocolHandled(scheme: string) {
      return this.handlers.has(scheme);
    },
  };
}
/**
 * Windows with the same partition share a session, even if the first one has been destroyed.
 */
const sessions = new Map<string, Session>();

export class BrowserWindow extends EventEmitter {
  private static open: BrowserWindow[] = [];
  private static lastId = 0;
  static getAllWindows = () => [...BrowserWindow.open];
  static fromWebContents = (contents: WebContents) =>
    BrowserWindow.open.find(({ webContents }) => webContents === contents) ?? null;
  /** Returns the open window of a browsing session. */
  static of = (partition: string) =>
    BrowserWindow.open.find((window) => window.partition === partition);

  readonly id = ++BrowserWindow.lastId;
  readonly partition: string;
  readonly webContents: WebContents;
  private isShown = false;
  timesShown = 0;

  constructor({ webPreferences }: { webPreferences: { partition: string } }) {
    super();
    this.partition = webPreferences.partition;
    const session = sessions.get(this.partition) ?? new Session();
    sessions.set(this.partition, session);
    this.webContents = new WebContents(session);
    BrowserWindow.open.push(this);
  }

  /**
   * Only stores the address. A test has to emit the page's load events itself.
   */
  loadURL = async (url: string) => void (this.webContents.mainFrame.url = url);
  setTitle = () => undefined;
  isVisible = () => this.isShown;
  isMinimized = () => false;
  isDestroyed = () => !BrowserWindow.open.includes(this);
  focus = () => undefined;
  show = () => {
    this.isShown = true;
    this.timesShown++;
  };
  maximize = () => void (this.isShown = true);
  hide = () => void (this.isShown = false);

  /**
   * Follows the order of a real close. A listener can keep the window by cancelling `close`. A
   * page that holds its unload also keeps it, unless a listener cancels `will-prevent-unload`,
   * which means that the page is to be left anyway. Only then does the page unload, and the window
   * is destroyed after that.
   */
  async close(): Promise<void> {
    if (emitCancelable(this, 'close')) return;
    const { holdsUnload } = this.webContents;
    if (holdsUnload && !emitCancelable(this.webContents, 'will-prevent-unload')) return;
    await this.webContents.unload();
    this.destroy();
  }
  destroy(): void {
    // The window may have been destroyed while `close` waited for the page. The events below are
    // emitted once per window.
    if (this.isDestroyed()) return;
    // Comes before the events, so that their listeners no longer find this window and see it as
    // destroyed.
    BrowserWindow.open = BrowserWindow.open.filter((window) => window !== this);
    this.webContents.emit('destroyed');
    this.emit('closed');
    if (BrowserWindow.open.length === 0) app.emit('window-all-closed');
  }
}

class IpcMain extends EventEmitter {
  private readonly handlers = new Map<string, (...payload: unknown[]) => unknown>();
  handle = (channel: string, answer: (...payload: unknown[]) => unknown) =>
    this.handlers.set(channel, answer);
  /** Delivers a message from this window's page. */
  receive(window: BrowserWindow, channel: string, ...payload: unknown[]): unknown {
    const event = { sender: window.webContents, senderFrame: window.webContents.mainFrame };
    // Listeners run first, then the channel's handler, if there is one. Without a handler, the
    // result is undefined.
    this.emit(channel, event, ...payload);
    return this.handlers.get(channel)?.(event, ...payload);
  }
}
export const ipcMain = new IpcMain();

type MenuItem = { label?: string; click?: () => void };
export const Menu = {
  items: [] as MenuItem[],
  buildFromTemplate: (items: MenuItem[]) => (Menu.items = items),
};
export class Tray extends EventEmitter {
  setToolTip = () => undefined;
  setContextMenu = () => undefined;
  destroy = () => undefined;
}

export class Notification extends EventEmitter {
  static shown: Notification[] = [];
  constructor(readonly options: object) {
    super();
  }
  show = () => void Notification.shown.push(this);
  close(): void {
    Notification.shown = Notification.shown.filter((other) => other !== this);
    this.emit('close');
  }
}

export const dialog = {
  answer: 0,
  questions: 0,
  showMessageBoxSync: () => dialog.answer,
  // Counts only these asynchronous questions. The answer is the index of the button that a test
  // has chosen in advance.
  showMessageBox: async () => ({ response: dialog.answer, number: ++dialog.questions }),
};
export const shell = {
  opened: [] as string[],
  trash: [] as string[],
  shortcut: null as object | null,
  openExternal: async (address: string) => void shell.opened.push(address),
  trashItem: async (path: string) => void shell.trash.push(path),
  readShortcutLink: () => {
    if (!shell.shortcut) throw new Error('Failed to read shortcut link');
    return shell.shortcut;
  },
  writeShortcutLink: (_path: string, _operation: string, shortcut: object) =>
    Boolean((shell.shortcut = shortcut)),
  beep: () => undefined,
};
export const safeStorage = {
  isEncryptionAvailable: () => true,
  encryptString: (text: string) => Buffer.from(text).reverse(),
  // `reverse` works in place, so the copy keeps the caller's bytes unchanged. The text `abc` is
  // stored as `cba`, and a second reversal restores it.
  decryptString: (bytes: Buffer) => Buffer.from(bytes).reverse().toString(),
};
export const systemPreferences = { getMediaAccessStatus: () => 'granted' };

class AutoUpdater extends EventEmitter {
  feed = '';
  checks = 0;
  installations = 0;
  setFeedURL = ({ url }: { url: string }) => (this.feed = url);
  checkForUpdates = () => ++this.checks;
  /**
   * Leaves the windows open. A test closes them itself and can check that the host lets them go
   * after the event.
   */
  quitAndInstall(): void {
    this.installations++;
    this.emit('before-quit-for-update');
  }
}
export const autoUpdater = new AutoUpdater();

/**
 * The host requests files of the built application. Tests get the source files with the same names.
 */
const pageFolder = join(import.meta.dirname, '../../renderer/ContactCenter');
export const net = {
  // Only the last part of the address counts. A missing file rejects, as a failed request does.
  fetch: async (file: string) => new Response(await readFile(join(pageFolder, basename(file)))),
};
