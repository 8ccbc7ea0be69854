import { join } from 'node:path';
import { app, shell } from 'electron';
import { ownArguments } from '../../400_shared/helpers/own-arguments.model';
import { AssociatedProtocol } from '../associated-protocol/associated-protocol';
import { StartupModule } from '../startup/startup.module';
import { VersionUpdateToolStore } from '../version-update-tool/store/version-update-tool.store';
import { SquirrelWindowsInstaller, type InstallerHooks } from './squirrel-windows-installer';

/** Moves the data of all browsing sessions to the system's trash. */
const removePartition = (): Promise<void> =>
  shell.trashItem(join(app.getPath('sessionData'), 'Partitions'));

export class Installer {
  private static readonly hooks: InstallerHooks = {
    installHandle: async () => {
      StartupModule.enable();
      await AssociatedProtocol.register();
    },
    updatedHandle: async () => {
      VersionUpdateToolStore.set('lastUpdatedVersion', app.getVersion());
      await AssociatedProtocol.register();
    },
    uninstallHandle: async () => {
      const full = true;
      StartupModule.disable(full);
      AssociatedProtocol.unregister();
      await removePartition();
    },
  };

  /** Returns true if the installer has started this process only to run a command. */
  static check(): boolean {
    if (process.platform !== 'win32') return false;
    const [command] = ownArguments(process.argv, app.isPackaged);
    return SquirrelWindowsInstaller.check(command, this.hooks);
  }
}
