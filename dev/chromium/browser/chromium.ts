import { spawn, type ChildProcess, type StdioOptions } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { mkdir, readdir, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { setTimeout as sleep } from 'node:timers/promises';
import { platform } from '../command-line.ts';
import { findChromium } from '../find-chromium.ts';
import { controlPort, hasPerson } from '../desktop.ts';
import { getPath } from '../paths.ts';
import { DevToolsConnection, DisconnectedError, type DevToolsSession } from './devtools.ts';
import { chromiumSwitches } from './switches.ts';

/**
 * A browser window with one page. `mark` is a random id in the window's first URL, by which the
 * window is found in X11 and in DevTools.
 */
export type ChromiumWindow = {
  mark: string;
  targetId: string;
  page: DevToolsSession;
  browser: DevToolsSession;
};

const partitionsFolder = (): string => join(getPath('sessionData'), 'Partitions');

/** The prefix of temporary partitions, which are deleted before the browser starts. */
const temporary = 'temporary-';
const profileOf = (partition: string): string =>
  partition.startsWith('persist:') ? partition.slice('persist:'.length) : temporary + partition;

/** Like Electron, Chromium should grant all permissions and not offer to save passwords. */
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
  // The file doesn't exist before the first start.
  const names = await readdir(partitionsFolder()).catch(() => []);
  for (const name of names.filter((entry) => entry.startsWith(temporary) || entry === portFile)) {
    await rm(join(partitionsFolder(), name), { recursive: true, force: true });
  }
}

/**
 * Chromium writes its debugging port into this file. A file from the last start may still exist.
 */
const portFile = 'DevToolsActivePort';
let isStarted = false;
export function getDebuggingPort(): number | null {
  const file = join(partitionsFolder(), portFile);
  return isStarted && existsSync(file) ? Number(readFileSync(file, 'utf8').split('\n')[0]) : null;
}

function run(dataFolder: string, windowSwitches: string[], stdio: StdioOptions): ChildProcess {
  const path = findChromium();
  if (path === undefined) throw new Error('No Chromium, Chrome or Edge was found.');
  // Ctrl+C in a terminal should only reach the host, which then ends the browser.
  const detached = platform !== 'win32';
  return spawn(path, [...chromiumSwitches(dataFolder), ...windowSwitches], { stdio, detached });
}

/** The browser process. All partitions share it, but each partition has its own browser profile. */
let running: Promise<DevToolsConnection> | undefined;
let hasEnded: Promise<void> = Promise.resolve();
/**
 * For each window that is being opened, a promise for its target id. The key is the window's
 * `mark`.
 */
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
      '--keep-alive-for-test', // Keeps the browser running while no window is open.
      '--window-size=1,1', // The window is tiny until it is shown.
      '--window-position=9999,9999',
      '--log-level=3', // Only fatal errors are logged, such as the reason why Chromium can't start.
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
/**
 * Returns whether the URL belongs to the placeholder page of a new window, which is
 * shown until the host loads a page.
 */
export const isFirstPage = (url: string): boolean => url.startsWith(firstPage);

/** Opens a tiny window without an address bar and tabs. */
export async function openWindow(partition: string, background: string): Promise<ChromiumWindow> {
  const profile = profileOf(partition);
  const mark = randomUUID();
  const created = Promise.withResolvers<string>();
  created.promise.catch(() => undefined); // An error of the browser is thrown instead.
  expected.set(mark, created);
  const page = `${firstPage}id=${mark} style=background:${encodeURIComponent(background)}>`;
  const windowSwitches = [`--profile-directory=${profile}`, `--app=${page}`];
  if (running === undefined) {
    running = start(profile, windowSwitches);
    running.catch((error: unknown) => {
      console.error('[Chromium]: It does not start.', error);
      process.exitCode = 1; // The host only sees that its windows have closed, and quits normally.
      running = undefined;
    });
  } else {
    await running;
    await prepareProfile(profile);
    // A second process with the same folder passes the window to the running browser.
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

/** Opens a URL in a separate browser that has no access to the partitions. */
export function openInBrowser(address: string): void {
  personsBrowsers.push(run(join(getPath('userData'), 'Browser'), [address], 'ignore'));
}

/** Closes the browser and gives it up to 5 seconds to save the data of its pages. */
export async function endChromium(): Promise<void> {
  const connection = await running?.catch(() => undefined);
  // The browser may already have ended.
  await connection?.browser.send('Browser.close').catch(() => undefined);
  await Promise.race([hasEnded, sleep(5000)]);
}
