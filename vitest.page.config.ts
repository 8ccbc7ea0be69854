import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { cloudCommands, stopClouds } from './dev/cloud/browser-commands.ts';
import { simulatedDevices } from './dev/cloud/switches.ts';
import { findChromium } from './dev/chromium/find-chromium.ts';

// The page's tests run in the installed browser, so that Playwright doesn't have to download one.
const launchOptions = {
  executablePath: findChromium(),
  args: [...simulatedDevices, '--autoplay-policy=no-user-gesture-required'],
};

export default defineConfig({
  plugins: [{ name: 'local-clouds', closeBundle: stopClouds }],
  test: {
    // Tests wait until a call's sound is heard, which can take seconds on a busy machine.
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
