import { spawn } from 'node:child_process';
import { app } from 'electron';
import { environment } from '../../environment';

const { updateExe, exeName } = environment.installer.win32;
const createShortcut = `--createShortcut=${exeName}`;
const removeShortcut = `--removeShortcut=${exeName}`;

/** Called for each installer command, after the shortcut has been created or removed. */
export type InstallerHooks = Record<
  'installHandle' | 'updatedHandle' | 'uninstallHandle',
  () => void | Promise<void>
>;

/** The installer starts the application with special commands. This class runs them. */
export class SquirrelWindowsInstaller {
  /**
   * Runs an installer command and then quits the application. Returns false if there is no such
   * command, so that the application starts normally.
   */
  static check(command: string | undefined, hooks: InstallerHooks): boolean {
    if (command?.startsWith('--squirrel-')) {
      console.log('[SquirrelWindowsInstaller.commandHandler]: SquirrelWindows command', command);
    }
    switch (command) {
      case '--squirrel-install':
        void this.installHandler(hooks);
        return true;
      case '--squirrel-updated':
        void this.updatedHandler(hooks);
        return true;
      case '--squirrel-uninstall':
        void this.uninstallHandler(hooks);
        return true;
      case '--squirrel-obsolete':
        app.quit();
        return true;
      default: // "--squirrel-firstrun" is also an ordinary start.
        return false;
    }
  }

  private static async installHandler({ installHandle }: InstallerHooks): Promise<void> {
    const errorText = '[SquirrelWindowsInstaller.installHandler]: Error creating Shortcut';
    await this.changeShortcutAndQuit(createShortcut, installHandle, errorText);
  }

  private static async updatedHandler({ updatedHandle }: InstallerHooks): Promise<void> {
    const errorText = '[SquirrelWindowsInstaller.updatedHandler]: Error creating Shortcut';
    await this.changeShortcutAndQuit(createShortcut, updatedHandle, errorText);
  }

  private static async uninstallHandler({ uninstallHandle }: InstallerHooks): Promise<void> {
    const errorText = '[SquirrelWindowsInstaller.uninstallHandler]: Error removing Shortcut';
    await this.changeShortcutAndQuit(removeShortcut, uninstallHandle, errorText);
  }

  private static async changeShortcutAndQuit(
    shortcutCommand: string,
    hook: () => void | Promise<void>,
    errorText: string,
  ): Promise<void> {
    try {
      await this.run([shortcutCommand]);
      await hook();
    } catch (error) {
      console.error(errorText, error);
    }
    app.quit();
  }

  private static run(args: string[]): Promise<void> {
    console.log('[SquirrelWindowsInstaller.run]: Spawn', updateExe, args);
    return new Promise((resolve, reject) => {
      spawn(updateExe, args, { detached: true })
        .on('close', () => resolve())
        .on('error', reject);
    });
  }
}
