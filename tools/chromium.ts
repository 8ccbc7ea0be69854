import { findChromium, isExecutable } from '../dev/chromium/find-chromium.ts';
import { giveUp, run } from './processes.ts';

/**
 * Returns the path of an installed Chromium. If there is none, installs it, but
 * only as root on a Debian system.
 */
export async function ensureChromium(): Promise<string> {
  const installed = findChromium();
  if (installed) return installed;
  if (
    process.platform === 'linux' &&
    process.getuid?.() === 0 &&
    isExecutable('/usr/bin/apt-get')
  ) {
    console.log('Installing Chromium …');
    const quiet = { env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } };
    await run('apt-get', ['update', '-qq'], quiet);
    await run('apt-get', ['install', '-y', '-qq', 'chromium'], quiet);
    const fresh = findChromium();
    if (fresh) return fresh;
  }
  giveUp('Please install Chromium, Chrome or Edge, or name one in BREVANE_CHROMIUM.');
}
