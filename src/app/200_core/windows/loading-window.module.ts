import type { BrowserWindow } from 'electron';
import { environment } from '../../environment';
import { ProtocolHandlerModule } from '../page-origin/protocol-handler.module';
import { WindowExtensions } from './window-extensions';

const { internalOrigin, browsers } = environment.application;

/** The window that is shown until the login page or the main page has loaded. */
export class LoadingWindowModule {
  static window: BrowserWindow | null = null;
  private static protocolHandler: ProtocolHandlerModule | null = null;

  static get isVisible(): boolean {
    return this.window?.isVisible() ?? false;
  }

  /**
   * Creates the window if there is none. If `show` is true, shows the window and resolves when it
   * is visible.
   */
  static async create(show: boolean): Promise<void> {
    if (this.window) {
      if (show && !this.isVisible) this.window.show();
      return;
    }
    const window = WindowExtensions.createWindow('loading', {
      width: 340,
      height: 244,
      frame: false,
      resizable: false,
      maximizable: false,
      fullscreenable: false,
      transparent: true,
      hasShadow: false,
      backgroundColor: '#112336',
      webPreferences: { devTools: false },
    });
    this.window = window;
    this.protocolHandler = new ProtocolHandlerModule(window.webContents, browsers.loading);
    window.once('closed', () => this.releaseWindow(window));
    const isStillOpen = () => this.window === window;
    try {
      await window.loadURL(`${internalOrigin}/${browsers.loading.rendererName}`);
      if (show && isStillOpen()) window.show();
    } catch (error) {
      // If the window was removed in the meantime, its load was aborted on purpose.
      if (isStillOpen()) console.error('[LoadingWindowModule.Create]:', error);
    }
  }

  static remove(): void {
    const { window } = this;
    if (!window) return;
    this.releaseWindow(window);
    window.close();
  }

  private static releaseWindow(window: BrowserWindow): void {
    if (this.window !== window) return;
    this.protocolHandler?.destroy();
    this.protocolHandler = null;
    this.window = null;
  }
}
