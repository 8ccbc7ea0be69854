import { defineConfig } from '@playwright/test';

export default defineConfig({
  testDir: 'e2e',
  outputDir: 'test-results/e2e',
  globalSetup: './e2e/build.ts',
  // Each test starts its own application, so more workers would slow each other down.
  workers: 3,
  fullyParallel: true,
  // The report lists tests that only passed on the second attempt as "flaky".
  retries: process.env['CI'] ? 1 : 0,
  // Tests are much faster, except on a very busy machine.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  // Shorter than the test's timeout, so that the report can name a missing element.
  use: { actionTimeout: 30_000 },
  reporter: [['dot'], ['json', { outputFile: 'test-results/e2e.json' }]],
});
