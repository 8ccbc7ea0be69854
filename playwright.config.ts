import { defineConfig } from '@playwright/test';

export default defineConfig({
  testDir: 'e2e',
  outputDir: 'test-results/e2e',
  globalSetup: './e2e/build.ts',
  // Every test starts an application of its own; more than this and they wait for the machine.
  workers: 3,
  fullyParallel: true,
  // There nobody is at hand to start a run again; the report still names what needed a second try.
  retries: process.env['CI'] ? 1 : 0,
  // Only a failure takes so long, or a machine with five times as much to do as it can.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  // Without a limit of its own, a click that finds nothing ends as a test that says no more than that.
  use: { actionTimeout: 30_000 },
  reporter: [['dot'], ['json', { outputFile: 'test-results/e2e.json' }]],
});
