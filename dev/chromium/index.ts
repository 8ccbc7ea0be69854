import { openControlDoor } from './control-door.ts';

export { app } from './app.ts';
export { BrowserWindow } from './browser-window.ts';
export { dialog } from './dialog.ts';
export { ipcMain } from './ipc-main.ts';
export { Menu } from './menu.ts';
export { Notification } from './notification.ts';
export { net, session } from './session.ts';
export { autoUpdater, safeStorage, shell, systemPreferences } from './system.ts';
export { nativeImage, Tray } from './tray.ts';

openControlDoor();
