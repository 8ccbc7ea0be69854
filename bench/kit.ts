import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { findChromium } from '../dev/chromium/find-chromium.ts';
import type { Figure } from '../tools/figures.ts';
import { binary, root, run } from '../tools/processes.ts';
import { sectionAddresses, servePage } from '../tools/workbench.ts';

/** Responses within this many ms feel immediate to users. */
const limit = 100;
const rounds = 20;

/** Returns the time from a click, or from filling in a field, until the result is drawn. */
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

/**
 * Returns the first quartile. Slower runs are less reliable, because other programs on the machine
 * may have delayed them.
 */
const getFastQuartile = (values: number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 4)] ?? NaN;

async function measureEmployeeFilter(page: Page): Promise<Figure[]> {
  const times = { open: [] as number[], search: [] as number[], close: [] as number[] };
  for (let round = 0; round < rounds; round += 1) {
    times.open.push(await timeAction(page, '[id-test=filter-employee] button'));
    times.search.push(await timeAction(page, '[id-test=dropdown-filter-search] input', 'weaver'));
    times.close.push(await timeAction(page, '[id-test=dropdown-filter-cancel]'));
  }
  return Object.entries(times).map(([name, values]) => ({
    name: `${name} a filter of 5,000 employees`,
    value: getFastQuartile(values),
    unit: 'ms',
    limit,
  }));
}

async function measureCrowds(page: Page): Promise<Figure[]> {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable');
  const readMetric = async (name: string) => {
    const { metrics } = await devtools.send('Performance.getMetrics');
    return metrics.find((metric) => metric.name === name)?.value ?? NaN;
  };
  /** Replaces the elements with many new ones, and returns how much the metric has grown. */
  const measureNewElements = async (buttonText: string, metric: string) => {
    await timeAction(page, 'button:text("Nobody")');
    const valueBefore = await readMetric(metric);
    await timeAction(page, `button:text("${buttonText}")`);
    return (await readMetric(metric)) - valueBefore;
  };
  const plainTextTimes: number[] = [];
  const tooltipTextTimes: number[] = [];
  for (let round = 0; round < rounds; round += 1) {
    plainTextTimes.push(await measureNewElements('5,000 texts', 'ScriptDuration'));
    tooltipTextTimes.push(await measureNewElements('5,000 tooltips', 'ScriptDuration'));
  }
  const secondsForTooltips = getFastQuartile(tooltipTextTimes) - getFastQuartile(plainTextTimes);
  return [
    {
      name: 'give 5,000 texts a tooltip',
      value: secondsForTooltips * 1000,
      unit: 'ms',
      limit,
    },
    {
      name: 'layouts while 1,000 lines are cut to their match',
      value: await measureNewElements('1,000 matches', 'LayoutCount'),
      unit: 'times',
      limit: 5,
    },
  ];
}

/** Measures components of the workbench with as much data as a large company has. */
export default async function kitFigures(): Promise<Figure[]> {
  const folder = join(root, 'dist', 'bench', 'page');
  const options = ['--configuration=development', '--optimization', `--output-path=${folder}`];
  await run(binary('ng'), ['build', ...options], { stdio: ['ignore', 'ignore', 'inherit'] });
  const site = await servePage(join(folder, 'browser'));
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage();
  // Visits both pages that may contain the section. The measured sections are on the second page,
  // which then stays open.
  const openSection = async (section: string) => {
    for (const address of sectionAddresses(section)) await page.goto(site.url + address);
  };
  await openSection('employee-filter');
  const figures = await measureEmployeeFilter(page);
  await openSection('crowds');
  figures.push(...(await measureCrowds(page)));
  await browser.close();
  site.close();
  return figures;
}
