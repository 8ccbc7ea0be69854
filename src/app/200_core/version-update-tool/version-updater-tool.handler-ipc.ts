/*
 * Answers the main page's messages about the application's version and about a downloaded update.
 * Both update messages do nothing until `VersionUpdateToolModule` holds a release, so the page may
 * send them at any time.
 */
import { app, autoUpdater } from 'electron';
import { IpcChannel } from '@bridge/channels.model';
import { MainPageIpc } from '../bridge/main-page-ipc';
import { TrayState } from '../tray/tray-state';
import { VersionUpdateToolStore } from './store/version-update-tool.store';
import { VersionUpdateToolModule } from './version-update-tool.module';

export class VersionUpdaterToolHandlerIpc {
  static init(): void {
    MainPageIpc.handle(IpcChannel.Version, () => app.getVersion());
    MainPageIpc.handle(IpcChannel.FirstrunAfterUpdate, (_event, version) =>
      this.isFirstrunAfterUpdate(version),
    );
    MainPageIpc.on(IpcChannel.RequestUpdate, ({ sender }) => {
      const release = VersionUpdateToolModule.downloadedRelease;
      if (release) sender.send(IpcChannel.NewRelease, release);
    });
    MainPageIpc.on(IpcChannel.Update, () => {
      if (!VersionUpdateToolModule.downloadedRelease) return;
      // Must come before `quitAndInstall`, which closes the windows first. If the user then
      // chooses to stay in `askBeforeUnload`, the flag is set back to false.
      TrayState.updateIsQuit(true);
      autoUpdater.quitAndInstall();
    });
  }

  /** Returns true only once, because it deletes the version that the installer has stored. */
  private static isFirstrunAfterUpdate(version: unknown): boolean {
    const lastUpdatedVersion = VersionUpdateToolStore.get('lastUpdatedVersion');
    // A different version leaves the stored one in place, so a later call with the right version
    // still returns true.
    if (!lastUpdatedVersion || lastUpdatedVersion !== version) return false;
    VersionUpdateToolStore.set('lastUpdatedVersion', null);
    return true;
  }
}
