/*
 * Stands in for several of Electron's system services without touching the real trash, keyring or
 * updater. Opened addresses and update checks are recorded in memory, while trashed files and the
 * encryption key live in the user-data folder. Encrypting and decrypting both read the key from
 * that folder on each call, so they must run with the same userData path.
 */
import type { AutoUpdater, SafeStorage, Shell, SystemPreferences } from 'electron';
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { EventEmitter } from 'node:events';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { mkdir, rename } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { app } from '../app.ts';
import { openInBrowser } from '../browser/chromium.ts';
import { isUsedByPerson } from '../desktop.ts';
import { getPath } from '../paths.ts';

export const openedAddresses: string[] = [];

export const shell = {
  openExternal: async (address) => {
    openedAddresses.push(address);
    // The address is recorded in any case, but a browser opens only for a person, and only for web
    // addresses.
    if (isUsedByPerson && /^https?:/.test(address)) openInBrowser(address);
  },
  trashItem: async (path) => {
    const trash = join(getPath('userData'), 'Trash');
    await mkdir(trash, { recursive: true });
    // The time in front of the name keeps files with the same name apart, such as two deleted
    // copies of notes.txt.
    await rename(path, join(trash, `${Date.now()} ${basename(path)}`));
  },
  beep: () => void process.stdout.write('\x07'),
} satisfies Pick<Shell, 'openExternal' | 'trashItem' | 'beep'>;

/**
 * Returns the encryption key for this user-data folder. It replaces the operating system's keyring.
 */
function storageKey(): Buffer {
  const file = join(getPath('userData'), 'keyring');
  if (!existsSync(file)) {
    mkdirSync(getPath('userData'), { recursive: true });
    // AES-256 needs exactly 32 bytes. The file is written only once, because a new key would make
    // everything encrypted earlier unreadable.
    writeFileSync(file, randomBytes(32), { mode: 0o600 });
  }
  return readFileSync(file);
}
const ivLength = 12;
const tagLength = 16;

export const safeStorage = {
  isEncryptionAvailable: () => true,
  encryptString: (plain) => {
    const iv = randomBytes(ivLength);
    const cipher = createCipheriv('aes-256-gcm', storageKey(), iv);
    const content = Buffer.concat([cipher.update(plain, 'utf8'), cipher.final()]);
    // The result is the IV (bytes 0 to 11), the tag (12 to 27) and then the content, so a text of
    // 2 bytes gives 30 bytes. Decrypting cuts at the same positions.
    return Buffer.concat([iv, cipher.getAuthTag(), content]);
  },
  decryptString: (encrypted) => {
    const decipher = createDecipheriv('aes-256-gcm', storageKey(), encrypted.subarray(0, ivLength));
    decipher.setAuthTag(encrypted.subarray(ivLength, ivLength + tagLength));
    const content = decipher.update(encrypted.subarray(ivLength + tagLength));
    // The call to final checks the tag and throws if the data was changed or encrypted with
    // another key.
    return Buffer.concat([content, decipher.final()]).toString('utf8');
  },
} satisfies Pick<SafeStorage, 'isEncryptionAvailable' | 'encryptString' | 'decryptString'>;

export const systemPreferences = {
  getMediaAccessStatus: () => 'granted' as const,
  askForMediaAccess: async () => true,
} satisfies Pick<SystemPreferences, 'getMediaAccessStatus' | 'askForMediaAccess'>;

/** Simulates Electron's `autoUpdater`. Tests decide when a release has been downloaded. */
class Updater
  extends EventEmitter
  implements Pick<AutoUpdater, 'setFeedURL' | 'getFeedURL' | 'checkForUpdates' | 'quitAndInstall'>
{
  checks = 0;
  isInstalling = false;
  private feed = '';

  setFeedURL({ url }: { url: string }): void {
    this.feed = url;
  }
  getFeedURL(): string {
    return this.feed;
  }
  checkForUpdates(): void {
    this.checks++;
    this.emit('checking-for-update');
  }
  quitAndInstall(): void {
    // Set before quitting starts, so that code that runs during the quit can tell an installation
    // from a normal quit.
    this.isInstalling = true;
    this.emit('before-quit-for-update');
    app.quit();
  }
}

export const autoUpdater = new Updater();
