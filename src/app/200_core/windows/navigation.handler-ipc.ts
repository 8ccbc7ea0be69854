/*
 * Lets the main page pass on a path that it can't show itself, and reload its window.
 */
import { IpcChannel } from '@bridge/channels.model';
import { MainPageIpc } from '../bridge/main-page-ipc';
import { MainWindowNavigationService } from './main-window-navigation.service';
import { MainWindowModule } from './main-window.module';

export class NavigationHandlerIpc {
  static init(): void {
    MainPageIpc.on(IpcChannel.NavigationDeclined, (_event, path) => {
      // The path is appended directly to the origin, so text without a leading slash could change
      // the host.
      if (typeof path === 'string' && path.startsWith('/')) {
        MainWindowNavigationService.navigationDeclined(path);
      }
    });
    MainPageIpc.on(IpcChannel.Reload, () => MainWindowModule.reload());
  }
}
