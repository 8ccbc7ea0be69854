import { chromium, type Page } from 'playwright-core';
import { findChromium } from '../dev/chromium/find-chromium.ts';
import { type Cloud, startCloud } from '../dev/cloud/index.ts';
import { simulatedDevices } from '../dev/cloud/switches.ts';
import { buildApplication } from '../tools/build.ts';
import type { Figure } from '../tools/figures.ts';

const EVENTS_PER_SECOND = 30;
const SECONDS = 20;
const STATUSES = 400;

declare global {
  interface Window {
    longTasks: number[];
  }
}

/** Runs in the page before its own scripts. */
function observe(): void {
  window.longTasks = [];
  new PerformanceObserver((list) =>
    window.longTasks.push(...list.getEntries().map(({ duration }) => duration)),
  ).observe({ type: 'longtask' });
}

async function openDashboard(page: Page, cloud: Cloud): Promise<void> {
  const [user] = cloud.scenario.users.values();
  if (!user) throw new Error('Nobody works here');
  const token = cloud.control.issueToken({ email: user.email, kind: 'web' });
  await page.goto(`${cloud.address}/ContactCenter/#/supervisor?webtoken=${token}`);
  await page.locator('app-realtime-call-item').first().waitFor({ timeout: 120_000 });
  await page.waitForTimeout(10_000); // the clients still arrive
}

async function countLongTasks(page: Page, act: () => Promise<void>): Promise<number> {
  await page.evaluate(() => (window.longTasks = []));
  await act();
  return page.evaluate(() => window.longTasks.length);
}

/** Returns the time from the click on "Statuses" until the board is drawn. */
const measureBoard = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    const start = performance.now();
    document.querySelector<HTMLElement>('#statuses-tab')?.click();
    while (!document.querySelector('app-agent-statuses-item')) {
      await new Promise(requestAnimationFrame);
    }
    return performance.now() - start;
  });

export default async function supervisorFigures(): Promise<Figure[]> {
  await buildApplication('production', 'chromium');
  const cloud = await startCloud({ scenario: 'large' });
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: [
      '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE 127.0.0.1',
      ...simulatedDevices,
    ],
  });
  try {
    const page = await browser.newPage({ ignoreHTTPSErrors: true });
    await page.addInitScript(observe);
    await openDashboard(page, cloud);
    const board = await measureBoard(page);
    const figures: Figure[] = [
      {
        name: 'a click on "Statuses", until the board shows',
        value: board,
        unit: 'ms',
        limit: 100,
      },
    ];
    for (const tab of ['Calls', 'Campaign calls', 'Statuses']) {
      await page.getByRole('tab', { name: new RegExp(`^${tab}`) }).click();
      await page.waitForTimeout(1000);
      const value = await countLongTasks(page, async () => {
        cloud.control.setActivity(EVENTS_PER_SECOND);
        await page.waitForTimeout(SECONDS * 1000);
        cloud.control.setActivity(0);
      });
      const name = `"${tab}": tasks over 50 ms during ${EVENTS_PER_SECOND} events a second`;
      figures.push({ name, value, unit: 'times', limit: 0 });
    }
    const [statusId = ''] = cloud.scenario.statuses.catalog.map(({ id }) => id);
    const value = await countLongTasks(page, async () => {
      for (const { guid } of [...cloud.scenario.users.values()].slice(0, STATUSES)) {
        cloud.control.changeStatus({ userGuid: guid, statusId });
      }
      await page.waitForTimeout(3000);
    });
    const name = `tasks over 50 ms after a batch of ${STATUSES} statuses`;
    return [...figures, { name, value, unit: 'times', limit: 0 }];
  } finally {
    await browser.close();
    await cloud.stop();
  }
}
