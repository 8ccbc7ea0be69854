/*
 * Creates the tray icon and its menu, and keeps the quit state in step with how the application
 * ends. The menu reaches the updater, the login item and the windows through their own modules.
 * Closing a window normally only hides it, so each way of quitting must set the quit flag before
 * the windows close.
 */
import { join } from 'node:path';
import { app, Menu, Tray, type MenuItemConstructorOptions } from 'electron';
import { environment } from '../../environment';
import { StartupModule } from '../startup/startup.module';
import { platformUpdater } from '../version-update-tool/platform-updater';
import { WindowExtensions } from '../windows/window-extensions';
import { WindowSwitchModule } from '../windows/window-switch.module';
import { TrayState } from './tray-state';

const { name, icon } = environment.application;
// Electron finds the larger variants for high-resolution displays in the same folder.
const iconFile = join(icon.folder, icon.small);

export class TrayModule {
  /** This reference keeps the tray icon from being garbage-collected. */
  private static tray: Tray | null = null;

  static init(): void {
    const tray = new Tray(iconFile);
    this.tray = tray;
    tray.setToolTip(name);
    tray.setContextMenu(Menu.buildFromTemplate(this.createMenu()));
    tray.on('click', () => WindowSwitchModule.bringForward());

    // The user can quit the application without this tray menu, for example from the macOS Dock.
    app.on('before-quit', () => TrayState.updateIsQuit(true));
    app.on('will-quit', () => {
      this.tray?.destroy();
      this.tray = null;
    });
  }

  private static createMenu(): MenuItemConstructorOptions[] {
    // Null on systems without an updater of their own; the menu then has no update item.
    const updater = platformUpdater();
    const updateItems = updater
      ? [{ label: 'Check for updates', click: () => updater.checkUpdates() }]
      : [];
    return [
      { label: `${name} v. ${app.getVersion()}`, icon: iconFile, enabled: false },
      { type: 'separator' },
      ...updateItems,
      {
        label: 'Run at startup',
        type: 'checkbox',
        checked: StartupModule.isEnabled(),
        // The state is read again on each click instead of being taken from the checkbox, whose
        // initial value dates from when the menu was built.
        click: () => this.toggleStartup(),
      },
      { type: 'separator' },
      { label: 'Quit', click: () => this.quit() },
    ];
  }

  private static toggleStartup(): void {
    if (StartupModule.isEnabled()) StartupModule.disable();
    else StartupModule.enable();
  }

  private static quit(): void {
    // Must come before the windows are closed. Otherwise their close handlers would cancel the
    // closing and hide them.
    TrayState.updateIsQuit(true);
    WindowExtensions.closeAllWindows();
    // On macOS an application usually stays open without windows, so it has to be quit explicitly.
    const quitsWithLastWindow = process.platform !== 'darwin';
    if (!quitsWithLastWindow) app.quit();
  }
}
