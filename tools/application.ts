import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { appFolder, type Platform } from './build.ts';
import { ensureChromium } from './chromium.ts';
import { findElectron } from './electron.ts';
import { root } from './processes.ts';

/** A running application. The user may quit it before `end` is called. */
export type OpenApplication = { ended: Promise<unknown>; end(): Promise<void> };

/** Without a display, `open` does nothing. */
export type Launcher = {
  platform: Platform;
  open(switches: string[]): OpenApplication | undefined;
};

const hasDisplay = (): boolean =>
  process.platform !== 'linux' || Boolean(process.env['DISPLAY'] || process.env['WAYLAND_DISPLAY']);

/**
 * Decides how to start the application: with Electron if it is installed or can be downloaded, and
 * otherwise with `dev/chromium`.
 */
export async function findLauncher(): Promise<Launcher> {
  if (!hasDisplay()) return { platform: 'chromium', open: () => undefined };
  const electron = await findElectron();
  if (electron) {
    const isRoot = process.getuid?.() === 0;
    const options = isRoot ? [appFolder, '--no-sandbox'] : [appFolder];
    return {
      platform: 'electron',
      open: (switches) => startProgram(electron, [...options, ...switches]),
    };
  }
  await ensureChromium();
  const hostScript = join(appFolder, 'main', 'index.js');
  return {
    platform: 'chromium',
    open: (switches) => startProgram(process.execPath, [hostScript, ...switches]),
  };
}

const isVerbose = Boolean(process.env['BREVANE_VERBOSE']);

function startProgram(program: string, options: string[]): OpenApplication {
  // Local runs have their own data folder, so that they don't change the data of an installed
  // application.
  const dataFolder = `--user-data-dir=${join(root, '.local', 'data')}`;
  const child = spawn(program, [...options, dataFolder], {
    env: { ...process.env, BREVANE_ENVIRONMENT: 'development' },
    stdio: ['ignore', isVerbose ? 'inherit' : 'ignore', isVerbose ? 'inherit' : 'pipe'],
  });
  let lastErrors = '';
  child.stderr?.setEncoding('utf8').on('data', (text: string) => {
    lastErrors = (lastErrors + text).slice(-5000);
  });
  const ended = once(child, 'exit').then(async ([exitCode]) => {
    if (!exitCode) return;
    await sleep(100); // The last error messages can arrive after the exit event.
    console.error(`${lastErrors}\nBrevane has ended with the code ${exitCode}.`);
  });
  return {
    ended,
    end: async () => {
      child.kill();
      await ended;
    },
  };
}
