import { IpcChannel } from '@bridge/channels.model';
import { WindowExtensions } from '../windows/window-extensions';
import { MainPageIpc } from './main-page-ipc';

export class BrowserFocusHandlerIpc {
  static init(): void {
    MainPageIpc.on(IpcChannel.WindowFocus, ({ sender }) => {
      const window = WindowExtensions.getWindowFromWebContents(sender);
      if (window) WindowExtensions.focusWindow(window);
      else console.warn('[BrowserFocusHandlerIpc.Focus]: Window not found');
    });
  }
}
