import type { BrowserWindowConstructorOptions } from 'electron';
import type { ChromiumWindow } from './chromium.ts';
import { hasDisplay, hasPerson } from './desktop.ts';
import { ignoreDisconnection } from './devtools.ts';

type Bounds = {
  left?: number;
  top?: number;
  width?: number;
  height?: number;
  windowState?: 'normal' | 'minimized' | 'maximized';
};

const setBounds = async (
  { browser, targetId }: ChromiumWindow,
  ...changes: Bounds[]
): Promise<void> => {
  const { windowId } = await browser.send('Browser.getWindowForTarget', { targetId });
  for (const bounds of changes) await browser.send('Browser.setWindowBounds', { windowId, bounds });
};

/**
 * The window as the desktop shows it. Chromium cannot hide a window, so a hidden one is minimised; its commands go
 * out in the order they were given.
 */
export class NativeWindow {
  private readonly width: number;
  private readonly height: number;
  private done: Promise<ChromiumWindow>;
  private isPlaced = false;
  private isMaximized = false;

  constructor(window: Promise<ChromiumWindow>, options: BrowserWindowConstructorOptions) {
    this.width = Math.max(options.width ?? 800, options.minWidth ?? 0);
    this.height = Math.max(options.height ?? 600, options.minHeight ?? 0);
    this.done = window;
    this.run((opened) => this.prepare(opened));
  }

  show(): void {
    this.run(async (window) => {
      const { browser, page, targetId } = window;
      const { bounds } = await browser.send('Browser.getWindowForTarget', { targetId });
      if (bounds.windowState !== 'minimized') return;
      await setBounds(window, { windowState: 'normal' });
      if (!this.isPlaced) {
        await page.send('Emulation.clearDeviceMetricsOverride');
        await setBounds(window, await this.middleOfScreen(window));
        this.isPlaced = true;
      }
      if (this.isMaximized) await setBounds(window, { windowState: 'maximized' });
    });
  }
  hide(): void {
    if (hasDisplay) this.run((window) => setBounds(window, { windowState: 'minimized' }));
  }
  maximize(): void {
    this.show();
    this.isMaximized = true;
    this.run((window) => setBounds(window, { windowState: 'maximized' }));
  }
  focus(): void {
    this.run(({ page }) => page.send('Page.bringToFront'));
  }

  /** The title bar shows the page's title, so a fixed one is given to the page; a test sees the page's own. */
  keepTitle(title: string): void {
    const expression = `document.title = ${JSON.stringify(title)}`;
    if (hasPerson) this.run(({ page }) => page.send('Runtime.evaluate', { expression }));
  }

  private run(command: (window: ChromiumWindow) => Promise<unknown>): void {
    this.done = this.done.then(async (window) => {
      await command(window).catch(ignoreDisconnection);
      return window;
    });
    this.done.catch(() => undefined); // whoever loads a page into the window is told why there is none
  }

  private async prepare(window: ChromiumWindow): Promise<void> {
    const { width, height } = this;
    if (!hasDisplay) return setBounds(window, { width, height });
    await setBounds(window, { windowState: 'minimized' });
    // The page is laid out as it will be seen.
    const metrics = { width, height, deviceScaleFactor: 0, mobile: false };
    await window.page.send('Emulation.setDeviceMetricsOverride', metrics);
  }

  private async middleOfScreen({ page }: ChromiumWindow): Promise<Bounds> {
    const { width, height } = this;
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
