/*
 * Looks for the Electron program inside `node_modules` and, if it is missing, runs the package's
 * own install script and looks a second time. The empty mark file carries its information in its
 * modification time, which decides whether the download is skipped.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, statSync } from 'node:fs';
import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { root } from './processes.ts';

const folder = join(root, 'node_modules', 'electron');
const failureMark = join(root, '.local', 'electron-refused');
const day = 24 * 60 * 60 * 1000;

const findInstalledProgram = (): string | undefined => {
  const pathFile = join(folder, 'path.txt');
  // `path.txt` can exist without the program it names, so both are checked.
  const program = existsSync(pathFile) && join(folder, 'dist', readFileSync(pathFile, 'utf8'));
  return program && existsSync(program) ? program : undefined;
};

/**
 * Returns the path of the Electron program, and downloads Electron if necessary. After a failed
 * download, this function doesn't try again for a day.
 */
export async function findElectron(): Promise<string | undefined> {
  const installedProgram = findInstalledProgram();
  if (installedProgram) return installedProgram;
  const hasFailedToday =
    existsSync(failureMark) && Date.now() - statSync(failureMark).mtimeMs < day;
  if (hasFailedToday) return undefined;
  console.log('Looking for Electron’s program …');
  // The script's result is ignored: only the second search decides. This call blocks for up to
  // three minutes.
  spawnSync(process.execPath, [join(folder, 'install.js')], { stdio: 'ignore', timeout: 180_000 });
  const downloadedProgram = findInstalledProgram();
  if (!downloadedProgram) {
    await mkdir(join(root, '.local'), { recursive: true });
    await writeFile(failureMark, '');
  }
  return downloadedProgram;
}
