/*
 * Finds a browser by listing candidate paths in order of preference and taking the first that this
 * user may execute. The environment variable comes first, then the folders of PATH, then the fixed
 * locations for the platform. Nothing is remembered, so each call checks the disk again.
 */
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';
import { platform } from './command-line.ts';

const names = [
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
  'microsoft-edge',
];
const fixedPaths: Partial<Record<NodeJS.Platform, string[]>> = {
  darwin: [
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
    '/Applications/Chromium.app/Contents/MacOS/Chromium',
    '/Applications/Microsoft Edge.app/Contents/MacOS/Microsoft Edge',
  ],
  win32: [
    process.env['ProgramFiles'],
    process.env['ProgramFiles(x86)'],
    process.env['LOCALAPPDATA'],
  ]
    .filter((folder) => folder !== undefined)
    .flatMap((folder) => [
      join(folder, 'Google/Chrome/Application/chrome.exe'),
      join(folder, 'Microsoft/Edge/Application/msedge.exe'),
    ]),
};

export const isExecutable = (path: string): boolean => {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false; // The file is missing, or this user may not execute it.
  }
};

/** Returns the path of an installed Chromium. Set BREVANE_CHROMIUM to use a different one. */
export function findChromium(): string | undefined {
  const folders = (process.env['PATH'] ?? '').split(delimiter);
  // All names are tried in one PATH folder before the next, so an earlier folder with
  // microsoft-edge wins over a later one with chromium.
  return [
    process.env['BREVANE_CHROMIUM'] ?? '',
    ...folders.flatMap((folder) => names.map((name) => join(folder, name))),
    ...(fixedPaths[platform] ?? []),
  ].find((path) => path !== '' && isExecutable(path));
}
