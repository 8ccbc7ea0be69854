import { type Browser, chromium, type Page, type ViewportSize } from 'playwright-core';
import { findChromium } from '../../dev/chromium/find-chromium.ts';
import { type Cloud, type CloudOptions, startCloud } from '../../dev/cloud/index.ts';
import { localPageSwitches } from '../../dev/cloud/switches.ts';
import { buildApplication } from '../../tools/build.ts';
import type { Figure } from '../../tools/figures.ts';

declare global {
  interface Window {
    /** The durations of all tasks over 50 ms. */
    longTasks: number[];
  }
}

type Workplace = { cloud: Cloud; browser: Browser; page: Page };
type Options = Pick<CloudOptions, 'scenario'> & { viewport?: ViewportSize };

/** Runs in the page before the page's own scripts. Records the duration of each task over 50 ms. */
function observeLongTasks(): void {
  window.longTasks = [];
  new PerformanceObserver((list) =>
    window.longTasks.push(...list.getEntries().map(({ duration }) => duration)),
  ).observe({ type: 'longtask' });
}

/**
 * Opens the production build in a browser with its own local cloud. By default, the cloud contains
 * the data of a large company.
 */
export async function measureInPage(
  measure: (workplace: Workplace) => Promise<Figure[]>,
  { scenario = 'large', viewport }: Options = {},
): Promise<Figure[]> {
  await buildApplication('production', 'chromium');
  const cloud = await startCloud({ scenario });
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: localPageSwitches,
  });
  try {
    const page = await browser.newPage({ ignoreHTTPSErrors: true, viewport });
    await page.addInitScript(observeLongTasks);
    return await measure({ cloud, browser, page });
  } finally {
    await browser.close();
    await cloud.stop();
  }
}

/** Logs in as the first user and opens a route of the page, such as "agent". */
export async function openRoute(page: Page, cloud: Cloud, route: string): Promise<void> {
  const [user] = cloud.scenario.users.values();
  if (!user) throw new Error('Nobody works here');
  const token = cloud.control.issueToken({ email: user.email, kind: 'web' });
  await page.goto(`${cloud.address}/ContactCenter/#/${route}?webtoken=${token}`);
}

/** Counts the tasks over 50 ms that an action causes. */
export async function countLongTasks(page: Page, act: () => Promise<unknown>): Promise<number> {
  await page.waitForTimeout(1000);
  await page.evaluate(() => (window.longTasks = []));
  await act();
  await page.waitForTimeout(1000);
  return page.evaluate(() => window.longTasks.length);
}

/**
 * Measures several times and returns the lowest value, because other programs can only
 * increase it.
 */
export async function measureBest(rounds: number, measure: () => Promise<number>): Promise<number> {
  let best = Infinity;
  for (let round = 0; round < rounds; round += 1) best = Math.min(best, await measure());
  return best;
}
