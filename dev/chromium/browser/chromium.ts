import { spawn, type ChildProcess, type StdioOptions } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { mkdir, readdir, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { setTimeout as sleep } from 'node:timers/promises';
import { platform } from '../command-line.ts';
import { findChromium } from '../find-chromium.ts';
import { isUnderTest, isUsedByPerson } from '../desktop.ts';
import { getPath } from '../paths.ts';
import {
  DevToolsConnection,
  DisconnectedError,
  preventUnhandledRejection,
  type DevToolsSession,
} from './devtools.ts';
import { createChromiumSwitches } from './switches.ts';

/**
 * A browser window with one page. `windowMarker` is a random id in the window's first URL, by which
 * the window is found in X11 and in DevTools.
 */
export type ChromiumWindow = {
  windowMarker: string;
  targetId: string;
  page: DevToolsSession;
  browser: DevToolsSession;
};

const partitionsFolder = (): string => join(getPath('sessionData'), 'Partitions');

/** The prefix of temporary partitions, which are deleted before the browser starts. */
const temporaryPrefix = 'temporary-';
const profileOf = (partition: string): string =>
  partition.startsWith('persist:')
    ? partition.slice('persist:'.length)
    : temporaryPrefix + partition;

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
  // The folder doesn't exist before the first start.
  const names = await readdir(partitionsFolder()).catch(() => []);
  const leftovers = names.filter((name) => name.startsWith(temporaryPrefix) || name === portFile);
  for (const name of leftovers) {
    await rm(join(partitionsFolder(), name), { recursive: true, force: true });
  }
}

/** Lets Chromium choose a free port for Playwright and write the port to `portFile`. */
const openFreeDebuggingPort = '--remote-debugging-port=0';
const portFile = 'DevToolsActivePort';
let isStarted = false;
/** Returns null until the browser has started, because `portFile` may contain an old port. */
export function getDebuggingPort(): number | null {
  const file = join(partitionsFolder(), portFile);
  if (!isStarted || !existsSync(file)) return null;
  const [port] = readFileSync(file, 'utf8').split('\n');
  return Number(port);
}

function startBrowserProcess(
  dataFolder: string,
  windowSwitches: string[],
  stdio: StdioOptions,
): ChildProcess {
  const path = findChromium();
  if (path === undefined) throw new Error('No Chromium, Chrome or Edge was found.');
  // Ctrl+C in a terminal should only reach the host, which then closes the browser.
  const detached = platform !== 'win32';
  return spawn(path, [...createChromiumSwitches(dataFolder), ...windowSwitches], {
    stdio,
    detached,
  });
}

/** The browser process. All partitions share it, but each partition has its own browser profile. */
let browserConnection: Promise<DevToolsConnection> | undefined;
let browserExit: Promise<void> = Promise.resolve();
/** Promises for the target ids of windows that are still opening, by `windowMarker`. */
const pendingTargetIds = new Map<string, PromiseWithResolvers<string>>();

async function startBrowser(
  profile: string,
  windowSwitches: string[],
): Promise<DevToolsConnection> {
  await browserExit;
  await removeLeftovers();
  await prepareProfile(profile);
  const switches = [
    '--remote-debugging-pipe',
    ...(isUnderTest ? [openFreeDebuggingPort] : []),
    '--keep-alive-for-test', // Keeps the browser running while no window is open.
    '--window-size=1,1', // The window is tiny until it is shown.
    '--window-position=9999,9999',
    '--log-level=3', // Only fatal errors are logged, such as the reason why Chromium can't start.
    ...windowSwitches,
  ];
  const errorOutput = isUsedByPerson ? 'inherit' : 'ignore';
  const stdio: StdioOptions = ['ignore', 'ignore', errorOutput, 'pipe', 'pipe'];
  const browserProcess = startBrowserProcess(partitionsFolder(), switches, stdio);
  browserExit = new Promise((resolve) => browserProcess.on('exit', () => resolve()));
  const [, , , commandPipe, responsePipe] = browserProcess.stdio;
  const connection = new DevToolsConnection(commandPipe as Writable, responsePipe as Readable);
  settlePendingTargetIds(connection);
  await connection.browser.send('Target.setDiscoverTargets', { discover: true });
  isStarted = true;
  return connection;
}

/**
 * Resolves the promises of `pendingTargetIds` when windows open, or rejects them when the browser
 * quits.
 */
function settlePendingTargetIds(connection: DevToolsConnection): void {
  connection.browser.on('close', () => {
    browserConnection = undefined;
    for (const { reject } of pendingTargetIds.values())
      reject(new DisconnectedError('Chromium ended'));
    pendingTargetIds.clear();
  });
  connection.browser.on('Target.targetCreated', ({ targetInfo: { targetId, url } }) => {
    const [, windowMarker = ''] = /^data:.* id=([\w-]+)/.exec(url) ?? [];
    pendingTargetIds.get(windowMarker)?.resolve(targetId);
    pendingTargetIds.delete(windowMarker);
  });
}

const placeholderStart = 'data:text/html,<body ';
/** Returns whether this is the URL of the placeholder page that a new window shows at first. */
export const isPlaceholderPage = (url: string): boolean => url.startsWith(placeholderStart);

/** Opens a tiny window without an address bar or tabs. */
export async function openWindow(partition: string, background: string): Promise<ChromiumWindow> {
  const profile = profileOf(partition);
  const windowMarker = randomUUID();
  const pendingTargetId = Promise.withResolvers<string>();
  // The promise can reject while this function is still waiting for the browser.
  preventUnhandledRejection(pendingTargetId.promise);
  pendingTargetIds.set(windowMarker, pendingTargetId);
  const color = encodeURIComponent(background);
  const placeholderPage = `${placeholderStart}id=${windowMarker} style=background:${color}>`;
  const windowSwitches = [`--profile-directory=${profile}`, `--app=${placeholderPage}`];
  const connection = await openInSharedBrowser(profile, windowSwitches);
  const targetId = await pendingTargetId.promise;
  const { sessionId } = await connection.browser.send('Target.attachToTarget', {
    targetId,
    flatten: true,
  });
  return {
    windowMarker,
    targetId,
    page: connection.attach(sessionId),
    browser: connection.browser,
  };
}

/** Opens a window in the running browser. If no browser is running, starts one with the window. */
async function openInSharedBrowser(
  profile: string,
  windowSwitches: string[],
): Promise<DevToolsConnection> {
  if (browserConnection === undefined) {
    browserConnection = startBrowser(profile, windowSwitches);
    browserConnection.catch(handleFailedStart);
    return browserConnection;
  }
  const connection = await browserConnection;
  await prepareProfile(profile);
  passToRunningBrowser(windowSwitches);
  return connection;
}

function handleFailedStart(error: unknown): void {
  console.error('[Chromium]: It does not start.', error);
  // The host now quits normally, so it needs an exit code that reports the failure.
  process.exitCode = 1;
  browserConnection = undefined;
}

/**
 * Starts a second browser process with the same data folder. Chromium then passes the switches to
 * the running browser and ends the second process.
 */
function passToRunningBrowser(windowSwitches: string[]): void {
  startBrowserProcess(partitionsFolder(), windowSwitches, 'ignore');
}

const separateBrowsers: ChildProcess[] = [];
process.on('exit', () => separateBrowsers.forEach((browser) => browser.kill()));

/** Opens a URL in a separate browser that has no access to the application's data. */
export function openInBrowser(address: string): void {
  separateBrowsers.push(
    startBrowserProcess(join(getPath('userData'), 'Browser'), [address], 'ignore'),
  );
}

/** Closes the browser and gives it up to 5 seconds to save the data of its pages. */
export async function endChromium(): Promise<void> {
  const connection = await browserConnection?.catch(() => undefined);
  // The browser may already have quit.
  await connection?.browser.send('Browser.close').catch(() => undefined);
  await Promise.race([browserExit, sleep(5000)]);
}
