/*
 * Gathers the host's counterparts of Electron's objects in one module. Importing it also starts
 * the control server, which does nothing unless a control port is set.
 */
import { startControlServer } from './control-server.ts';

export { app } from './app.ts';
export { BrowserWindow } from './browser-window.ts';
export { dialog } from './system/dialog.ts';
export { ipcMain } from './page/ipc-main.ts';
export { Menu } from './system/menu.ts';
export { Notification } from './system/notification.ts';
export { net, session } from './page/session.ts';
export { autoUpdater, safeStorage, shell, systemPreferences } from './system/services.ts';
export { nativeImage, Tray } from './system/tray.ts';

startControlServer();
