import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { appFolder, type Platform } from './build.ts';
import { findElectron } from './electron.ts';
import { root } from './processes.ts';

/** An application that a person works with. */
export type OpenApplication = { ended: Promise<unknown>; end(): Promise<void> };

export type Launcher = { platform: Platform; open(switches: string[]): OpenApplication };

/** Electron's program where it can be had, otherwise our stand-in for it. */
export async function findLauncher(): Promise<Launcher> {
  const electron = await findElectron();
  const program = electron ?? process.execPath;
  const script = electron ? appFolder : join(appFolder, 'main', 'index.js');
  const sandbox = electron && process.getuid?.() === 0 ? ['--no-sandbox'] : [];
  return {
    platform: electron ? 'electron' : 'chromium',
    open: (switches) => open(program, [script, ...sandbox, ...switches]),
  };
}

function open(program: string, options: string[]): OpenApplication {
  // What a local run stores is kept apart from that of an installed application.
  const dataFolder = `--user-data-dir=${join(root, '.local', 'data')}`;
  const child = spawn(program, [...options, dataFolder], {
    env: { ...process.env, BREVANE_ENVIRONMENT: 'development' },
    stdio: ['ignore', process.env['BREVANE_VERBOSE'] ? 'inherit' : 'ignore', 'inherit'],
  });
  const ended = once(child, 'exit');
  return {
    ended,
    end: async () => {
      child.kill();
      await ended;
    },
  };
}
