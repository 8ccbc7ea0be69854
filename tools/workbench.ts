// `npm run workbench buttons icons` builds the page and takes screenshots of the sections "buttons" and
// "icons" at both window widths. Without names, it takes screenshots of all pages of the workbench.
import { mkdir } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { readFileAnswer } from '../dev/cloud/http/files.ts';
import { buildApplication, pageFolder } from './build.ts';
import { findChromium } from '../dev/chromium/find-chromium.ts';
import { root } from './processes.ts';

/** Serves the built page without a local cloud, because the workbench needs no login and no data. */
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
 * Returns the workbench pages to open. A section may be on either of the first two
 * pages, so both are returned for it.
 */
export const sectionAddresses = (section?: string): string[] =>
  section
    ? ['/#/components', '/#/components/kit'].map((path) => `${path}?section=${section}`)
    : ['/#/components', '/#/components/kit', '/#/components/graphs'];

async function takeScreenshots(sections: string[]): Promise<void> {
  const folder = join(root, 'test-results', 'workbench');
  await mkdir(folder, { recursive: true });
  const site = await servePage();
  const browser = await chromium.launch({
    executablePath: findChromium(),
    ignoreDefaultArgs: ['--hide-scrollbars'],
  });
  for (const width of [1280, 1920]) {
    const page = await browser.newPage({ viewport: { width, height: 900 } });
    page.on('pageerror', (error) => console.error(error));
    page.on('console', (line) => line.type() === 'error' && console.error(line.text()));
    for (const section of sections.length ? sections : [undefined]) {
      for (const address of sectionAddresses(section)) {
        await page.setViewportSize({ width, height: 900 }); // Undoes the height of the last page.
        await page.goto(site.url + address);
        await page.reload(); // When only the hash changes, `goto` doesn't load the page again.
        const main = page.locator('.demo-page');
        await main.waitFor();
        if (section && (await main.locator('> *').count()) === 0) continue;
        // The content scrolls inside the page, so the window gets the height of the whole content.
        const height = await main.evaluate((element) => element.scrollHeight);
        await page.setViewportSize({ width, height: Math.max(height, 300) });
        const name = section ?? address.split('/').at(-1);
        const path = join(folder, `${name}-${width}.png`);
        // The longest page can take more than the default of 30 s.
        await page.screenshot({ path, timeout: 120_000 });
        console.log(path);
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
