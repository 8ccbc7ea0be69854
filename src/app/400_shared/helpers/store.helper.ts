import { randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import Conf, { type Schema } from 'conf';
import { app, safeStorage } from 'electron';

/**
 * Reads or creates the encryption key of a store. The operating system's secure storage protects
 * it.
 */
function readKey(folder: string): string {
  const keyFile = join(folder, 'key');
  if (existsSync(keyFile)) return safeStorage.decryptString(readFileSync(keyFile));
  const key = randomBytes(32).toString('hex');
  mkdirSync(folder, { recursive: true });
  writeFileSync(keyFile, safeStorage.encryptString(key));
  return key;
}

function openStore<T extends Record<string, unknown>>(folder: string, schema: Schema<T>): Conf<T> {
  return new Conf<T>({
    cwd: folder,
    schema,
    encryptionKey: readKey(folder),
    encryptionAlgorithm: 'aes-256-gcm',
  });
}

/**
 * Opens a settings store. An unreadable file is renamed, because it would otherwise prevent every
 * start.
 */
export function getStore<T extends Record<string, unknown>>(
  folderName: string,
  schema: Schema<T>,
): Conf<T> {
  // Linux has no secure storage without a keyring. Plain text is acceptable, because these stores
  // contain no secrets.
  if (!safeStorage.isEncryptionAvailable()) safeStorage.setUsePlainTextEncryption(true);
  const folder = join(app.getPath('userData'), folderName);
  try {
    return openStore(folder, schema);
  } catch (error) {
    const aside = `${folder}.unreadable-${Date.now()}`;
    console.error('[StoreHelper.GetStore]: Unreadable store moved to', aside, error);
    renameSync(folder, aside);
    return openStore(folder, schema);
  }
}
