import { IpcChannel } from '@bridge/channels.model';
import { MainPageIpc } from '../bridge/main-page-ipc';
import { MainWindowModule } from '../windows/main-window.module';

export class AuthHandlerIpc {
  static init(): void {
    MainPageIpc.on(IpcChannel.InitApp, () => MainWindowModule.loaded());
  }
}
