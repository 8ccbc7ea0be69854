/*
 * Extends Playwright's `test` so that a spec can open one section of the workbench by its name.
 * Each worker starts one server and closes it at the end, while each test gets its own page.
 */
import { type Locator, test as base } from '@playwright/test';
import { findChromium } from '../dev/chromium/find-chromium.ts';
import { sectionAddresses, servePage } from '../tools/workbench.ts';
import { renderLateIfRequested } from './page.ts';

type OpenSection = (name: string) => Promise<Locator>;

/** Adds `openSection`, which opens a section of the workbench, such as "buttons", on its own. */
export const test = base.extend<{ openSection: OpenSection }, { site: string }>({
  launchOptions: [
    async ({}, use) =>
      use({ executablePath: findChromium(), ignoreDefaultArgs: ['--hide-scrollbars'] }),
    { scope: 'worker' },
  ],
  site: [
    async ({}, use) => {
      const site = await servePage();
      await use(site.url);
      site.close();
    },
    { scope: 'worker' },
  ],
  context: async ({ context }, use) => {
    await renderLateIfRequested(context);
    await use(context);
  },
  openSection: async ({ page, site }, use) => {
    await use(async (name) => {
      const section = page.locator(`app-${name}-demo`);
      // A name can have several addresses, so this tries them in turn. `count` doesn't wait, so
      // the demo page must have appeared before the section is looked for.
      for (const address of sectionAddresses(name)) {
        await page.goto('about:blank');
        await page.goto(site + address);
        await page.locator('.demo-page').waitFor();
        if (await section.count()) return section;
      }
      throw new Error(`The workbench has no section "${name}"`);
    });
  },
});

export { expect } from '@playwright/test';
