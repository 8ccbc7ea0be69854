// `npm run workbench buttons icons` builds the page and takes screenshots of the sections "buttons"
// and "icons" at both window widths. Without names, the command takes screenshots of all workbench
// pages.
import { mkdir } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { basename, join } from 'node:path';
import { chromium, type Locator } from 'playwright-core';
import { readFileAnswer } from '../dev/cloud/http/files.ts';
import { buildApplication, pageFolder } from './build.ts';
import { findChromium } from '../dev/chromium/find-chromium.ts';
import { root } from './processes.ts';

/** Serves the built page without a local cloud, because the workbench needs no login or data. */
export async function servePage(folder = pageFolder): Promise<{ url: string; close: () => void }> {
  const server = createServer(async (request, response) => {
    const { pathname } = new URL(request.url ?? '/', 'http://localhost');
    const answer = await readFileAnswer(folder, pathname === '/' ? 'index.html' : pathname);
    response.writeHead(answer?.status ?? 404, answer?.headers).end(answer?.body);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  return { url: `http://127.0.0.1:${port}`, close: () => server.close() };
}

/**
 * Returns the addresses of all workbench pages. If `section` is given, returns only the two pages
 * that may contain the section.
 */
export const sectionAddresses = (section?: string): string[] =>
  section
    ? ['/#/components', '/#/components/kit'].map((path) => `${path}?section=${section}`)
    : ['/#/components', '/#/components/kit', '/#/components/graphs'];

const screenshotFolder = join(root, 'test-results', 'workbench');

async function takeScreenshot(content: Locator, name: string, width: number): Promise<void> {
  const page = content.page();
  // Makes the window tall enough for the whole content. Otherwise, the screenshot would cut it off.
  const height = await content.evaluate((element) => element.scrollHeight);
  const path = join(screenshotFolder, `${name}-${width}.png`);
  await page.setViewportSize({ width, height: Math.max(height, 300) });
  // The longest page can take more than the default of 30 s.
  await page.screenshot({ path, timeout: 120_000 });
  console.log(path);
}

async function takeScreenshots(sections: string[]): Promise<void> {
  await mkdir(screenshotFolder, { recursive: true });
  const site = await servePage();
  const browser = await chromium.launch({
    executablePath: findChromium(),
    ignoreDefaultArgs: ['--hide-scrollbars'],
  });
  for (const width of [1280, 1920]) {
    const page = await browser.newPage({ viewport: { width, height: 900 } });
    page.on('pageerror', (error) => console.error(error));
    page.on('console', (line) => line.type() === 'error' && console.error(line.text()));
    const allSections = undefined;
    for (const section of sections.length > 0 ? sections : [allSections]) {
      for (const address of sectionAddresses(section)) {
        await page.setViewportSize({ width, height: 900 }); // Undoes the previous page's height.
        await page.goto(site.url + address);
        await page.reload(); // When only the hash changes, `goto` doesn't load the page again.
        const content = page.locator('.demo-page');
        await content.waitFor();
        const isSectionOnOtherPage =
          section !== undefined && (await content.locator('> *').count()) === 0;
        if (isSectionOnOtherPage) continue;
        await takeScreenshot(content, section ?? basename(address), width);
      }
    }
    await page.close();
  }
  await browser.close();
  site.close();
}

if (import.meta.main) {
  await buildApplication('development', 'chromium');
  await takeScreenshots(process.argv.slice(2));
}
