import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { findChromium } from '../tools/chromium.ts';
import type { Figure } from '../tools/figures.ts';
import { binary, root, run } from '../tools/processes.ts';
import { sectionAddresses, servePage } from '../tools/workbench.ts';

/** What a user feels as an answer at once. */
const limit = 100;
const rounds = 20;

/** From the click, or the new text, until the browser has drawn what came of it. */
const timeAction = (page: Page, selector: string, text?: string): Promise<number> =>
  page.locator(selector).evaluate(async (element, text) => {
    const start = performance.now();
    if (element instanceof HTMLInputElement && text !== undefined) {
      element.value = text;
      element.dispatchEvent(new Event('input'));
    } else if (element instanceof HTMLElement) element.click();
    await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)));
    return performance.now() - start;
  }, text);

/** Other work on the machine slows most rounds down; the quickest quarter tells what the page takes. */
const quickQuarter = (values: number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 4)] ?? NaN;

/** The workbench's filter of 5,000 employees. */
export default async function employeeFilterFigures(): Promise<Figure[]> {
  const folder = join(root, 'dist', 'bench', 'page');
  const options = ['--configuration=development', '--optimization', `--output-path=${folder}`];
  await run(binary('ng'), ['build', ...options], { stdio: ['ignore', 'ignore', 'inherit'] });
  const site = await servePage(join(folder, 'browser'));
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage();
  const times = { open: [], search: [], close: [] } as Record<string, number[]>;
  for (const address of sectionAddresses('employee-filter')) await page.goto(site.url + address);
  for (let round = 0; round < rounds; round += 1) {
    times['open']?.push(await timeAction(page, '[id-test=filter-employee] button'));
    times['search']?.push(
      await timeAction(page, '[id-test=dropdown-filter-search] input', 'weaver'),
    );
    times['close']?.push(await timeAction(page, '[id-test=dropdown-filter-cancel]'));
  }
  await browser.close();
  site.close();
  return Object.entries(times).map(([name, values]) => ({
    name: `${name} a filter of 5,000 employees`,
    value: quickQuarter(values),
    unit: 'ms',
    limit,
  }));
}
