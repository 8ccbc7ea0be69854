import type { BrowserWindowConstructorOptions } from 'electron';
import { hasDisplay, type ChromiumWindow } from './chromium.ts';
import { DisconnectedError } from './devtools.ts';

type Bounds = {
  left?: number;
  top?: number;
  width?: number;
  height?: number;
  windowState?: 'normal' | 'minimized' | 'maximized';
};

/** The window as the desktop shows it. Its commands go out in the order they were given. */
export class NativeWindow {
  private readonly options: BrowserWindowConstructorOptions;
  private done: Promise<ChromiumWindow>;
  private isPlaced = false;

  constructor(window: Promise<ChromiumWindow>, options: BrowserWindowConstructorOptions) {
    this.done = window;
    this.options = options;
    this.done.catch(() => undefined); // the page's user is told
  }

  show(): void {
    this.run(async (window) => {
      await this.place(window, { windowState: 'normal' });
      if (!this.isPlaced) await this.place(window, await this.firstBounds(window));
      this.isPlaced = true;
    });
  }
  hide(): void {
    this.run((window) => this.place(window, { windowState: 'minimized' }));
  }
  maximize(): void {
    this.show();
    this.run((window) => this.place(window, { windowState: 'maximized' }));
  }
  focus(): void {
    this.run(({ page }) => page.send('Page.bringToFront'));
  }

  private run(command: (window: ChromiumWindow) => Promise<unknown>): void {
    if (!hasDisplay) return;
    this.done = this.done.then(async (window) => {
      await command(window).catch((error: unknown) => {
        if (!(error instanceof DisconnectedError)) console.error('[NativeWindow]:', error);
      });
      return window;
    });
    this.done.catch(() => undefined);
  }

  private async place({ browser, targetId }: ChromiumWindow, bounds: Bounds): Promise<void> {
    const { windowId } = await browser.send('Browser.getWindowForTarget', { targetId });
    await browser.send('Browser.setWindowBounds', { windowId, bounds });
  }

  /** In the middle of the screen, as Electron opens its windows. */
  private async firstBounds({ page }: ChromiumWindow): Promise<Bounds> {
    const { minWidth = 0, minHeight = 0 } = this.options;
    const width = Math.max(this.options.width ?? 800, minWidth);
    const height = Math.max(this.options.height ?? 600, minHeight);
    const { result } = await page.send('Runtime.evaluate', {
      expression: '[screen.availWidth, screen.availHeight]',
      returnByValue: true,
    });
    const [screenWidth, screenHeight] = result.value as [number, number];
    const left = Math.max(0, Math.round((screenWidth - width) / 2));
    const top = Math.max(0, Math.round((screenHeight - height) / 2));
    return { left, top, width, height };
  }
}
