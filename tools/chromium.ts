import { findChromium, isExecutable } from '../dev/chromium/find-chromium.ts';
import { giveUp, run } from './processes.ts';

/**
 * Returns the path of an installed Chromium. If there is none, installs it, but only as root on a
 * Debian system.
 */
export async function ensureChromium(): Promise<string> {
  const existingPath = findChromium();
  if (existingPath) return existingPath;
  const isRoot = process.getuid?.() === 0;
  const mayInstall = process.platform === 'linux' && isRoot && isExecutable('/usr/bin/apt-get');
  if (mayInstall) {
    console.log('Installing Chromium …');
    const withoutQuestions = { env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } };
    await run('apt-get', ['update', '-qq'], withoutQuestions);
    await run('apt-get', ['install', '-y', '-qq', 'chromium'], withoutQuestions);
    const installedPath = findChromium();
    if (installedPath) return installedPath;
  }
  giveUp('Please install Chromium, Chrome or Edge, or name one in BREVANE_CHROMIUM.');
}
