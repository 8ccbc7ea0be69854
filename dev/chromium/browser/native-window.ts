import type { BrowserWindowConstructorOptions } from 'electron';
import { execFile } from 'node:child_process';
import { setTimeout as sleep } from 'node:timers/promises';
import { promisify } from 'node:util';
import { hasDisplay } from '../desktop.ts';
import type { ChromiumWindow } from './chromium.ts';
import { ignoreDisconnection, preventUnhandledRejection } from './devtools.ts';

type State = 'normal' | 'minimized' | 'maximized';

/**
 * Shows, hides and moves the window that contains a page. Chromium can't hide a window, so `hide`
 * minimizes it. Commands are queued and run one after another.
 */
export class NativeWindow {
  /**
   * Resolves when the newest window is visible. To avoid flicker, old windows are hidden or closed
   * only after that.
   */
  static newestWindowShown: Promise<unknown> = Promise.resolve();

  private readonly width: number;
  private readonly height: number;
  private readonly hasFrame: boolean;
  private lastCommand: Promise<ChromiumWindow>;
  private isOnScreen = false;
  private isMaximized = false;

  constructor(window: Promise<ChromiumWindow>, options: BrowserWindowConstructorOptions) {
    this.width = Math.max(options.width ?? 800, options.minWidth ?? 0);
    this.height = Math.max(options.height ?? 600, options.minHeight ?? 0);
    this.hasFrame = options.frame ?? true;
    this.lastCommand = window;
    this.enqueue((opened) => this.prepareWindow(opened));
  }

  show(): void {
    this.enqueue(async (window) => {
      const { bounds } = await getWindow(window);
      const isVisible = this.isOnScreen && bounds.windowState !== 'minimized';
      if (isVisible) return;
      await tryChangeState(window, 'normal');
      if (!this.isOnScreen) await this.centerOnScreen(window);
      if (this.isMaximized) await this.fillScreen(window);
      // Focuses the page. Otherwise, key presses would go to the browser's own frame.
      await window.page.send('Page.bringToFront');
    });
    NativeWindow.newestWindowShown = this.lastCommand.catch(() => undefined);
  }
  hide(): void {
    if (!hasDisplay) return;
    const { newestWindowShown } = NativeWindow;
    this.enqueue(async (window) => {
      await newestWindowShown;
      const isMinimized = await tryChangeState(window, 'minimized');
      if (!isMinimized) await this.moveOffScreen(window);
    });
  }
  maximize(): void {
    this.show();
    this.isMaximized = true;
    this.enqueue((window) => this.fillScreen(window));
  }
  focus(): void {
    this.enqueue(({ page }) => page.send('Page.bringToFront'));
  }

  private enqueue(command: (window: ChromiumWindow) => Promise<unknown>): void {
    this.lastCommand = this.lastCommand.then(async (window) => {
      await command(window).catch(ignoreDisconnection);
      return window;
    });
    preventUnhandledRejection(this.lastCommand); // `loadURL` throws the same error.
  }

  private async prepareWindow(window: ChromiumWindow): Promise<void> {
    const { width, height } = this;
    if (!hasDisplay) return setBounds(window, { width, height });
    await tryChangeState(window, 'minimized');
    // Gives the hidden page its final size. Otherwise, its layout would change when the window
    // appears.
    const metrics = { width, height, deviceScaleFactor: 0, mobile: false };
    await window.page.send('Emulation.setDeviceMetricsOverride', metrics);
    if (!this.hasFrame) await removeFrame(window);
  }

  private async moveOffScreen(window: ChromiumWindow): Promise<void> {
    await setBounds(window, offScreenPosition);
    this.isOnScreen = false;
  }

  private async centerOnScreen(window: ChromiumWindow): Promise<void> {
    const { width, height } = this;
    await window.page.send('Emulation.clearDeviceMetricsOverride');
    const screen = await measureScreen(window);
    const left = Math.max(0, Math.round((screen.width - width) / 2));
    const top = Math.max(0, Math.round((screen.height - height) / 2));
    await setBounds(window, { left, top, width, height });
    this.isOnScreen = true;
  }

  private async fillScreen(window: ChromiumWindow): Promise<void> {
    if (await tryChangeState(window, 'maximized')) return;
    await setBounds(window, { left: 0, top: 0, ...(await measureScreen(window)) });
  }
}

/** Hidden windows are moved here if there is no window manager that could minimize them. */
const offScreenPosition = { left: 9999, top: 9999 };

const getWindow = ({ browser, targetId }: ChromiumWindow) =>
  browser.send('Browser.getWindowForTarget', { targetId });

async function setBounds(window: ChromiumWindow, bounds: object): Promise<void> {
  const { windowId } = await getWindow(window);
  await window.browser.send('Browser.setWindowBounds', { windowId, bounds });
}

async function measureScreen({ page }: ChromiumWindow): Promise<{ width: number; height: number }> {
  const { result } = await page.send('Runtime.evaluate', {
    expression: '({ width: screen.availWidth, height: screen.availHeight })',
    returnByValue: true,
  });
  return result.value;
}

/**
 * Changes the state of a window. Waits until the window manager has applied the change, because
 * Chromium ignores commands before that. Returns false if there is no window manager.
 */
async function tryChangeState(window: ChromiumWindow, windowState: State): Promise<boolean> {
  await setBounds(window, { windowState });
  for (let attempt = 0; attempt < 50; attempt++) {
    const { bounds } = await getWindow(window);
    if (bounds.windowState === windowState) return true;
    await sleep(10);
  }
  return false;
}

const execute = promisify(execFile);

/**
 * Removes the window's frame by setting an X11 property. Does nothing if `xwininfo` or `xprop` is
 * missing.
 */
async function removeFrame({ windowMarker }: ChromiumWindow): Promise<void> {
  try {
    const { stdout } = await execute('xwininfo', ['-root', '-tree']);
    const windowLine = stdout.split('\n').find((line) => line.includes(windowMarker));
    const [windowId = ''] = windowLine?.match(/0x\w+/) ?? [];
    const property = '_MOTIF_WM_HINTS';
    const withoutFrame = '2, 0, 0, 0, 0';
    const change = ['-f', property, '32c', '-set', property, withoutFrame];
    await execute('xprop', ['-id', windowId, ...change]);
  } catch {
    // Ignores the error, because a visible frame does no harm.
  }
}
