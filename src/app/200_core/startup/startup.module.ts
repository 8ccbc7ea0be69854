import { app } from 'electron';
import { ownArguments } from '../../400_shared/helpers/own-arguments.model';
import { environment } from '../../environment';

const { exeName, updateExe } = environment.installer.win32;

/**
 * Manages the login item, which makes the operating system start the application in the background.
 */
export class StartupModule {
  static readonly path = updateExe;
  static readonly args = ['--processStart', `"${exeName}"`, '--process-start-args', '"--hidden"'];
  private static isLoaded = false;

  /** Whether the application has started in the background and its page hasn't loaded yet. */
  static get isHidden(): boolean {
    const isHiddenStart = ownArguments(process.argv, app.isPackaged).includes('--hidden');
    return isHiddenStart && !this.isLoaded;
  }

  static appIsLoaded(): void {
    this.isLoaded = true;
  }

  static enable(): void {
    this.updateLoginItem({ openAtLogin: true, enabled: true });
  }

  /** Disables the login item, or removes it if `full` is set. */
  static disable(full = false): void {
    const canKeepDisabledItem = process.platform !== 'darwin';
    this.updateLoginItem({ openAtLogin: canKeepDisabledItem && !full, enabled: false });
  }

  static isEnabled(): boolean {
    const { path, args } = this;
    const { openAtLogin, executableWillLaunchAtLogin } = app.getLoginItemSettings({ path, args });
    return process.platform === 'darwin' ? openAtLogin : executableWillLaunchAtLogin;
  }

  private static updateLoginItem(state: { openAtLogin: boolean; enabled: boolean }): void {
    const { path, args } = this;
    const { name } = environment.application;
    app.setLoginItemSettings({ name, path, args, ...state });
  }
}
