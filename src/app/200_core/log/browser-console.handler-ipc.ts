import { IpcChannel } from '@bridge/channels.model';
import { MainPageIpc } from '../bridge/main-page-ipc';

/** Writes the page's console output into the host's log. */
export class BrowserConsoleHandlerIpc {
  static init(): void {
    MainPageIpc.on(IpcChannel.ConsoleInfo, (_event, ...data) =>
      console.info('[BrowserConsoleHandlerIpc.Info]:', ...data),
    );
    MainPageIpc.on(IpcChannel.ConsoleLog, (_event, ...data) =>
      console.log('[BrowserConsoleHandlerIpc.Log]:', ...data),
    );
    MainPageIpc.on(IpcChannel.ConsoleWarn, (_event, ...data) =>
      console.warn('[BrowserConsoleHandlerIpc.Warn]:', ...data),
    );
    MainPageIpc.on(IpcChannel.ConsoleError, (_event, ...data) =>
      console.error('[BrowserConsoleHandlerIpc.Error]:', ...data),
    );
  }
}
