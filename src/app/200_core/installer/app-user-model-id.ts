import { join } from 'node:path';
import { app, shell } from 'electron';
import { environment } from '../../environment';

const { name, userModelId } = environment.application;

/**
 * Windows uses this id to group windows and to show notifications. The Start Menu shortcut must
 * have the same id.
 */
export class AppUserModelId {
  static get currentShortcutPath(): string {
    const programs = join('Microsoft', 'Windows', 'Start Menu', 'Programs');
    return join(process.env['APPDATA'] ?? '%APPDATA%', programs, name, `${name}.lnk`);
  }

  static init(): void {
    if (process.platform === 'win32') this.setUserModelId();
    else console.log('[AppUserModelId]: Not needed');
  }

  private static setUserModelId(): void {
    try {
      const path = this.currentShortcutPath;
      const shortcut = { ...shell.readShortcutLink(path), appUserModelId: userModelId };
      console.log('[AppUserModelId]: Trying to register app user model id', path, shortcut);
      const isWritten = shell.writeShortcutLink(path, 'replace', shortcut);
      if (!isWritten) throw new Error('App user model id registration error');
      app.setAppUserModelId(userModelId);
      console.log('[AppUserModelId]: Successfully registered');
    } catch (error) {
      console.error('[AppUserModelId.SetUserModelId]:', error);
    }
  }
}
