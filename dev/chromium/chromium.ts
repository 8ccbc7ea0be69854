import { spawn, type ChildProcess, type StdioOptions } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { existsSync } from 'node:fs';
import { mkdir, readdir, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { findChromium } from '../../tools/chromium.ts';
import { DevToolsConnection, type DevToolsSession } from './devtools.ts';
import { commandLineValue, getPath } from './paths.ts';

/** A window of the browser with the one page in it. */
export type ChromiumWindow = { targetId: string; page: DevToolsSession; browser: DevToolsSession };

/** Without a display Chromium draws into memory; everything else works the same. */
export const hasDisplay =
  process.platform !== 'linux' || !!(process.env['DISPLAY'] ?? process.env['WAYLAND_DISPLAY']);

/** Partitions that are not kept begin with this, and are removed before the browser starts. */
const temporary = 'temporary-';
const profileOf = (partition: string): string =>
  partition.startsWith('persist:') ? partition.slice('persist:'.length) : temporary + partition;

const ownSwitches = [
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-default-apps',
  '--disable-sync',
  '--disable-auto-reload', // Electron leaves a page that failed to load alone
  '--hide-crash-restore-bubble',
  '--password-store=basic',
  '--use-mock-keychain',
  '--autoplay-policy=no-user-gesture-required',
  '--test-type', // no bar that warns of switches
  ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
  ...(hasDisplay ? [] : ['--ozone-platform=headless']),
];
const disabledFeatures = ['Translate', 'MediaRouter', 'GlobalMediaControls'];

/** Our own switches and those of the process's command line, which Electron's program would take. */
function switches(): string[] {
  const given = process.argv.slice(2).filter((argument) => /^--[\w-]+(=|$)/.test(argument));
  const ours = /^--(user-data-dir|disable-features|remote-debugging-\w+)(=|$)/;
  const features = [...disabledFeatures, commandLineValue('disable-features') ?? []].flat();
  return [
    ...ownSwitches,
    ...given.filter((argument) => !ours.test(argument)),
    `--disable-features=${features.join()}`,
    `--user-data-dir=${partitionsFolder()}`,
  ];
}

const partitionsFolder = (): string => join(getPath('sessionData'), 'Partitions');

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

async function removeTemporaryProfiles(): Promise<void> {
  await mkdir(partitionsFolder(), { recursive: true });
  const folders = await readdir(partitionsFolder());
  for (const name of folders.filter((folder) => folder.startsWith(temporary))) {
    await rm(join(partitionsFolder(), name), { recursive: true, force: true });
  }
}

/** One browser process for all partitions, with a profile for each. */
let running: Promise<DevToolsConnection> | undefined;
let hasEnded: Promise<void> = Promise.resolve();
const expected = new Map<string, (targetId: string) => void>();

function run(windowSwitches: string[], stdio: StdioOptions): ChildProcess {
  const path = findChromium();
  if (path === undefined) throw new Error('No Chromium, Chrome or Edge was found.');
  return spawn(path, [...switches(), ...windowSwitches], { stdio });
}

async function start(windowSwitches: string[]): Promise<DevToolsConnection> {
  await hasEnded;
  await removeTemporaryProfiles();
  const process = run(
    ['--remote-debugging-pipe', '--keep-alive-for-test', ...windowSwitches],
    ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
  );
  hasEnded = new Promise((resolve) => process.on('exit', () => resolve()));
  const [, , , output, input] = process.stdio;
  const connection = new DevToolsConnection(output as Writable, input as Readable);
  connection.browser.on('close', () => (running = undefined));
  connection.browser.on('Target.targetCreated', ({ targetInfo: { targetId, url } }) => {
    const mark = url.split('#')[1] ?? '';
    expected.get(mark)?.(targetId);
    expected.delete(mark);
  });
  await connection.browser.send('Target.setDiscoverTargets', { discover: true });
  return connection;
}

const firstPage = 'data:text/html,<body ';
/** A new window shows a page of ours until the host loads its own. */
export const isFirstPage = (url: string): boolean => url.startsWith(firstPage);

/** Opens a window without address bar and tabs, far off the screen. */
export async function openWindow(partition: string, background: string): Promise<ChromiumWindow> {
  const profile = profileOf(partition);
  await prepareProfile(profile);
  const mark = randomUUID();
  const created = new Promise<string>((resolve) => expected.set(mark, resolve));
  const page = `${firstPage}style="background:${encodeURIComponent(background)}">#${mark}`;
  const windowSwitches = [`--profile-directory=${profile}`, `--app=${page}`];
  if (running === undefined) {
    running = start(windowSwitches);
  } else {
    // The running browser takes the window over from a further process with the same folder.
    await running;
    run(windowSwitches, 'ignore');
  }
  const connection = await running;
  const targetId = await created;
  const { sessionId } = await connection.browser.send('Target.attachToTarget', {
    targetId,
    flatten: true,
  });
  return { targetId, page: connection.attach(sessionId), browser: connection.browser };
}

/** Lets the browser write down what its pages stored, and ends it. */
export async function endChromium(): Promise<void> {
  const connection = await running?.catch(() => undefined);
  await connection?.browser.send('Browser.close').catch(() => undefined); // it may be gone already
  await hasEnded;
}
