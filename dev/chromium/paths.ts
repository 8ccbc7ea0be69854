/*
 * Finds the started application's folder and manifest, and answers path lookups by name. The
 * folder and manifest are read once, when the module loads, so a missing package.json fails at
 * import. A lookup prefers a path that was set explicitly and otherwise computes the default.
 */
import { existsSync, readFileSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import { commandLineValue, platform } from './command-line.ts';

type Manifest = { name: string; productName?: string; version: string };

/** Returns the folder that contains the `package.json` of the application that was started. */
function findApplicationFolder(): string {
  let folder = dirname(resolve(process.argv[1] ?? '.'));
  // The root folder is its own parent, which ends the search. From /work/app/dist/main.js, the
  // search tries /work/app/dist and then /work/app.
  while (!existsSync(join(folder, 'package.json')) && folder !== dirname(folder)) {
    folder = dirname(folder);
  }
  return folder;
}

export const applicationFolder = findApplicationFolder();
export const manifest: Manifest = JSON.parse(
  readFileSync(join(applicationFolder, 'package.json'), 'utf8'),
);

const settingsFolders: Partial<Record<NodeJS.Platform, string>> = {
  darwin: join(homedir(), 'Library', 'Application Support'),
  win32: process.env['APPDATA'],
};
const appData =
  settingsFolders[platform] ?? process.env['XDG_CONFIG_HOME'] ?? join(homedir(), '.config');

const changedPaths = new Map<string, string>();

/**
 * The defaults are functions, so that sessionData and logs follow a later change of userData.
 */
const defaultPaths: Record<string, () => string> = {
  home: homedir,
  temp: tmpdir,
  exe: () => process.execPath,
  appData: () => appData,
  userData: () =>
    commandLineValue('user-data-dir') ?? join(appData, manifest.productName ?? manifest.name),
  sessionData: () => getPath('userData'),
  logs: () => join(getPath('userData'), 'logs'),
};

export function getPath(name: string): string {
  const path = changedPaths.get(name) ?? defaultPaths[name]?.();
  if (path === undefined) throw new Error(`Failed to get '${name}' path`);
  return path;
}

export const setPath = (name: string, path: string): void => void changedPaths.set(name, path);
