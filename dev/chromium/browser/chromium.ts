import { spawn, type ChildProcess, type StdioOptions } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { mkdir, readdir, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { setTimeout as sleep } from 'node:timers/promises';
import { findChromium } from '../find-chromium.ts';
import { controlPort, hasPerson } from '../desktop.ts';
import { getPath } from '../paths.ts';
import { DevToolsConnection, DisconnectedError, type DevToolsSession } from './devtools.ts';
import { chromiumSwitches } from './switches.ts';

/** A window of the browser with the one page in it. X11 knows the window by its mark. */
export type ChromiumWindow = {
  mark: string;
  targetId: string;
  page: DevToolsSession;
  browser: DevToolsSession;
};

const partitionsFolder = (): string => join(getPath('sessionData'), 'Partitions');

/** Partitions that are not kept begin with this, and are removed before the browser starts. */
const temporary = 'temporary-';
const profileOf = (partition: string): string =>
  partition.startsWith('persist:') ? partition.slice('persist:'.length) : temporary + partition;

/** Electron grants what its pages ask for, and offers to save no passwords. */
const preferences = JSON.stringify({
  credentials_enable_service: false,
  profile: {
    default_content_setting_values: {
      media_stream_mic: 1,
      media_stream_camera: 1,
      notifications: 1,
    },
  },
});

async function prepareProfile(profile: string): Promise<void> {
  const folder = join(partitionsFolder(), profile);
  if (existsSync(folder)) return;
  await mkdir(folder, { recursive: true });
  await writeFile(join(folder, 'Preferences'), preferences);
}

async function removeLeftovers(): Promise<void> {
  const names = await readdir(partitionsFolder()).catch(() => []); // there is none before the first start
  for (const name of names.filter((entry) => entry.startsWith(temporary) || entry === portFile)) {
    await rm(join(partitionsFolder(), name), { recursive: true, force: true });
  }
}

/** Chromium writes the port at which a test reaches the pages into this file; an old one may lie there. */
const portFile = 'DevToolsActivePort';
let isStarted = false;
export function getDebuggingPort(): number | null {
  const file = join(partitionsFolder(), portFile);
  return isStarted && existsSync(file) ? Number(readFileSync(file, 'utf8').split('\n')[0]) : null;
}

function run(dataFolder: string, windowSwitches: string[], stdio: StdioOptions): ChildProcess {
  const path = findChromium();
  if (path === undefined) throw new Error('No Chromium, Chrome or Edge was found.');
  // Ctrl+C in a terminal is meant for the host, which then ends the browser.
  const detached = process.platform !== 'win32';
  return spawn(path, [...chromiumSwitches(dataFolder), ...windowSwitches], { stdio, detached });
}

/** One browser process for all partitions, with a profile for each. */
let running: Promise<DevToolsConnection> | undefined;
let hasEnded: Promise<void> = Promise.resolve();
/** Windows that are being opened, by their marks. */
const expected = new Map<string, PromiseWithResolvers<string>>();

async function start(profile: string, windowSwitches: string[]): Promise<DevToolsConnection> {
  await hasEnded;
  await removeLeftovers();
  await prepareProfile(profile);
  const browser = run(
    partitionsFolder(),
    [
      '--remote-debugging-pipe',
      ...(controlPort === undefined ? [] : ['--remote-debugging-port=0']),
      '--keep-alive-for-test', // while one window closes and the next is not yet open
      '--window-size=1,1', // a dot in the corner, until a window is shown
      '--window-position=9999,9999',
      '--log-level=3', // logs only why it can't start
      ...windowSwitches,
    ],
    ['ignore', 'ignore', hasPerson ? 'inherit' : 'ignore', 'pipe', 'pipe'],
  );
  hasEnded = new Promise((resolve) => browser.on('exit', () => resolve()));
  const [, , , output, input] = browser.stdio;
  const connection = new DevToolsConnection(output as Writable, input as Readable);
  connection.browser.on('close', () => {
    running = undefined;
    for (const { reject } of expected.values()) reject(new DisconnectedError('Chromium ended'));
    expected.clear();
  });
  connection.browser.on('Target.targetCreated', ({ targetInfo: { targetId, url } }) => {
    const [, mark = ''] = /^data:.* id=([\w-]+)/.exec(url) ?? [];
    expected.get(mark)?.resolve(targetId);
    expected.delete(mark);
  });
  await connection.browser.send('Target.setDiscoverTargets', { discover: true });
  isStarted = true;
  return connection;
}

const firstPage = 'data:text/html,<body ';
/** A new window shows a page of ours until the host loads its own. */
export const isFirstPage = (url: string): boolean => url.startsWith(firstPage);

/** Opens a window without address bar and tabs, too small to be seen. */
export async function openWindow(partition: string, background: string): Promise<ChromiumWindow> {
  const profile = profileOf(partition);
  const mark = randomUUID();
  const created = Promise.withResolvers<string>();
  created.promise.catch(() => undefined); // the browser's own failure comes first
  expected.set(mark, created);
  const page = `${firstPage}id=${mark} style=background:${encodeURIComponent(background)}>`;
  const windowSwitches = [`--profile-directory=${profile}`, `--app=${page}`];
  if (running === undefined) {
    running = start(profile, windowSwitches);
    running.catch((error: unknown) => {
      console.error('[Chromium]: It does not start.', error);
      process.exitCode = 1; // the host sees only that its windows are gone, and quits
      running = undefined;
    });
  } else {
    await running;
    await prepareProfile(profile);
    // The running browser takes the window over from a further process with the same folder.
    run(partitionsFolder(), windowSwitches, 'ignore');
  }
  const connection = await running;
  const targetId = await created.promise;
  const { sessionId } = await connection.browser.send('Target.attachToTarget', {
    targetId,
    flatten: true,
  });
  return { mark, targetId, page: connection.attach(sessionId), browser: connection.browser };
}

const personsBrowsers: ChildProcess[] = [];
process.on('exit', () => personsBrowsers.forEach((browser) => browser.kill()));

/** A further browser, with address bar and tabs, that knows nothing of the partitions. */
export function openInBrowser(address: string): void {
  personsBrowsers.push(run(join(getPath('userData'), 'Browser'), [address], 'ignore'));
}

/** Lets the browser write down what its pages stored, and ends it. */
export async function endChromium(): Promise<void> {
  const connection = await running?.catch(() => undefined);
  await connection?.browser.send('Browser.close').catch(() => undefined); // it may be gone already
  await Promise.race([hasEnded, sleep(5000)]);
}
