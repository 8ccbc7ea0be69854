import { randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import Conf, { type Schema } from 'conf';
import { app, safeStorage } from 'electron';

/** Returns a store's encryption key. If possible, the operating system encrypts the key file. */
function readOrCreateKey(folder: string): string {
  const keyFile = join(folder, 'key');
  if (existsSync(keyFile)) return safeStorage.decryptString(readFileSync(keyFile));
  const key = randomBytes(32).toString('hex');
  mkdirSync(folder, { recursive: true });
  writeFileSync(keyFile, safeStorage.encryptString(key));
  return key;
}

/**
 * Keeps settings in memory and writes each change to the disk. If writing fails, the change is lost
 * when the application quits.
 */
export class SettingsStore<T extends Record<string, unknown>> {
  private readonly values: T;
  private readonly file: Conf<T> | undefined;

  constructor(values: T, file?: Conf<T>) {
    this.values = values;
    this.file = file;
  }

  get<K extends keyof T>(key: K): T[K] {
    return this.values[key];
  }

  set<K extends keyof T>(key: K, value: T[K]): void {
    this.values[key] = value;
    try {
      this.file?.set(key, value);
    } catch (error) {
      console.error('[SettingsStore.Set]: Not written:', key, error);
    }
  }
}

function openStore<T extends Record<string, unknown>>(
  folder: string,
  schema: Schema<T>,
): SettingsStore<T> {
  const file = new Conf<T>({
    cwd: folder,
    schema,
    encryptionKey: readOrCreateKey(folder),
    encryptionAlgorithm: 'aes-256-gcm',
  });
  return new SettingsStore({ ...file.store }, file);
}

const readDefaults = <T extends Record<string, unknown>>(schema: Schema<T>) =>
  Object.fromEntries(
    Object.entries(schema).map(([key, rule]) => [key, typeof rule === 'object' && rule.default]),
  ) as T;

/**
 * Opens or creates a settings store. If the stored settings are unreadable, renames their folder
 * and starts a new one. If the disk is full or read-only, the store contains the default values.
 */
export function getStore<T extends Record<string, unknown>>(
  folderName: string,
  schema: Schema<T>,
): SettingsStore<T> {
  // Linux has no secure storage without a keyring. Plain text is acceptable, because these stores
  // contain no secrets.
  if (!safeStorage.isEncryptionAvailable()) safeStorage.setUsePlainTextEncryption(true);
  const folder = join(app.getPath('userData'), folderName);
  try {
    return openStore(folder, schema);
  } catch (error) {
    const newFolder = `${folder}.unreadable-${Date.now()}`;
    console.error('[StoreHelper.GetStore]: Unreadable store, moving it to', newFolder, error);
    try {
      renameSync(folder, newFolder);
      return openStore(folder, schema);
    } catch (cause) {
      console.error('[StoreHelper.GetStore]: Nothing can be written to', folder, cause);
      return new SettingsStore(readDefaults(schema));
    }
  }
}
