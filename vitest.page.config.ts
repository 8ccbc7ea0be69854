import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { cloudCommands, stopClouds } from './dev/cloud/browser-commands.ts';
import { simulatedDevices } from './dev/cloud/switches.ts';
import { findChromium } from './dev/chromium/find-chromium.ts';

// The page's tests run in a real browser: the installed one, never one that Playwright downloads.
const launchOptions = {
  executablePath: findChromium(),
  args: [...simulatedDevices, '--autoplay-policy=no-user-gesture-required'],
};

export default defineConfig({
  plugins: [{ name: 'local-clouds', closeBundle: stopClouds }],
  test: {
    // The sound of a call arrives late, and a busy machine is slow.
    expect: { poll: { timeout: 10_000 } },
    browser: {
      enabled: true,
      headless: true,
      screenshotFailures: false,
      provider: playwright({ launchOptions }),
      instances: [{ browser: 'chromium', viewport: { width: 1280, height: 800 } }],
      commands: cloudCommands,
    },
  },
});
