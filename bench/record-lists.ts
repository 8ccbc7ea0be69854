/*
 * Measures how the campaign editor copes with a 99 MB record list: the delay from choosing the
 * file until its upload request, and the memory the page gains. A script added before the page
 * loads wraps both ways of sending a request and leaves the delay in `window.uploadDelay`, where
 * the benchmark reads it once the mapping screen shows. Memory is read right before the file is
 * chosen and again on that screen, so the application's own share cancels out.
 */
import { mkdtemp, rm, truncate, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { findChromium } from '../dev/chromium/find-chromium.ts';
import { type Cloud, startCloud } from '../dev/cloud/index.ts';
import { localPageSwitches } from '../dev/cloud/switches.ts';
import { buildApplication } from '../tools/build.ts';
import type { Figure } from '../tools/figures.ts';

const FILE_MB = 99;

declare global {
  interface Window {
    /** The time in ms from choosing the file until its upload request is sent. */
    uploadDelay: number;
  }
}

/** Runs in the page before the page's own scripts. Sets `uploadDelay` when a file is uploaded. */
function measureUploadDelay(): void {
  let chosenAt = NaN;
  // Capturing on the document runs this before handlers on the input itself, so their work counts
  // towards the delay. Each change event restarts the clock.
  document.addEventListener('change', () => (chosenAt = performance.now()), { capture: true });
  const recordUpload = (body: unknown) => {
    // Only form data counts as the upload, so requests with other bodies leave the measured delay
    // alone.
    if (body instanceof FormData) window.uploadDelay = performance.now() - chosenAt;
  };
  const { send } = XMLHttpRequest.prototype;
  XMLHttpRequest.prototype.send = function (body) {
    recordUpload(body);
    send.call(this, body);
  };
  const { fetch } = window;
  window.fetch = (input, init) => {
    recordUpload(init?.body);
    return fetch(input, init);
  };
}

async function openUpload(page: Page, cloud: Cloud): Promise<void> {
  const [user] = cloud.scenario.users.values();
  const campaigns = [...cloud.scenario.dialer.campaigns.values()];
  const campaign = campaigns.find(({ state }) => state === 'Ready');
  if (!user || !campaign) throw new Error('There is no campaign to edit');
  const token = cloud.control.issueToken({ email: user.email, kind: 'web' });
  const path = `#/dialer/campaigns/${campaign.campaignId}`;
  await page.goto(`${cloud.address}/ContactCenter/${path}?webtoken=${token}`);
  const stepper = page.locator('app-campaign-editor-stepper');
  await stepper.getByText('Record list', { exact: true }).click();
  await page.locator('app-record-list-creating-screen').waitFor();
}

/** Returns the used memory in MB, including buffers outside the JavaScript heap. */
async function measureMemory(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  // Without this collection, garbage that merely awaits its removal would count as memory the page
  // holds.
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize, backingStorageSize = 0 } = await session.send('Runtime.getHeapUsage');
  await session.detach();
  return (usedSize + backingStorageSize) / 2 ** 20;
}

/** Creates a file with one record. The rest of the file consists of zero bytes. */
async function createLargeFile(folder: string): Promise<string> {
  const file = join(folder, 'people.csv');
  await writeFile(file, 'First Name,Phone 1\nAnn,5125550100\n');
  // Extends the short text to 99 * 1,048,576 = 103,809,024 bytes, without building that much data
  // in this process.
  await truncate(file, FILE_MB * 2 ** 20);
  return file;
}

export default async function recordListsFigures(): Promise<Figure[]> {
  await buildApplication('production', 'chromium');
  const folder = await mkdtemp(join(tmpdir(), 'record-lists-'));
  const file = await createLargeFile(folder);
  const cloud = await startCloud();
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: localPageSwitches,
  });
  try {
    const page = await browser.newPage({ ignoreHTTPSErrors: true });
    // Has to precede `openUpload`, because an init script only takes effect in documents that load
    // after it was added.
    await page.addInitScript(measureUploadDelay);
    await openUpload(page, cloud);
    const memoryBefore = await measureMemory(page);
    await page.setInputFiles('app-record-list-upload input[type=file]', file);
    await page.locator('app-record-list-mapping-screen').waitFor({ timeout: 120_000 });
    const memoryGrowth = (await measureMemory(page)) - memoryBefore;
    const uploadDelay = await page.evaluate(() => window.uploadDelay);
    return [
      {
        name: `a file of ${FILE_MB} MB, from the choice until the request`,
        value: uploadDelay,
        unit: 'ms',
        limit: 100,
      },
      { name: 'what the page then holds more', value: memoryGrowth, unit: 'MB', limit: 10 },
    ];
  } finally {
    // Runs after a failed measurement too, so no browser, cloud or 99 MB file is left behind. The
    // browser goes first, as its page still uses the other two.
    await browser.close();
    await cloud.stop();
    await rm(folder, { recursive: true });
  }
}
