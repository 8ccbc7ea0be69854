/*
 * Finds the slowest control of the report header while events stream in. Each control is used
 * inside `measureTask`, which yields its longest task, and only the worst of these becomes the
 * returned figure. The agent page must be opened first, because that step logs in; the report
 * addresses that follow carry no token.
 */
import type { Page } from 'playwright-core';
import type { Cloud } from '../../dev/cloud/index.ts';
import type { Figure } from '../../tools/figures.ts';
import { openAgentPage } from './large-tenant.ts';
import { measureInPage } from './workplace.ts';

const EVENTS_PER_SECOND = 30;

/**
 * Returns the duration of the longest task over 50 ms that an action causes, or 0 if there is none.
 */
async function measureTask(page: Page, act: () => Promise<void>): Promise<number> {
  await page.waitForTimeout(1000);
  await page.evaluate(() => (window.longTasks = []));
  await act();
  await page.waitForTimeout(1000);
  // The 0 covers an empty list, for which `Math.max` would return -Infinity: [60, 120] gives 120
  // and [] gives 0.
  return page.evaluate(() => Math.max(0, ...window.longTasks));
}

async function openReport(page: Page, cloud: Cloud, id: string): Promise<void> {
  await page.goto(`${cloud.address}/ContactCenter/#/reports/${id}`);
  await page.locator('app-results-table').waitFor({ timeout: 120_000 });
}

/** Measures how fast the report header and the client search respond in a large company. */
export async function measureReportControls(): Promise<Figure[]> {
  return measureInPage(async ({ cloud, page }) => {
    const tasks: [name: string, ms: number][] = [];
    await openAgentPage(page, cloud);
    const header = page.locator('app-report-header');
    const measureOpening = async (name: string) => {
      const chip = header.getByRole('button', { name, exact: true });
      tasks.push([name, await measureTask(page, () => chip.click())]);
      // Closes what the click opened, outside the measurement. The next `measureTask` waits a
      // second before it clears the list, so tasks from closing aren't counted.
      await page.keyboard.press('Escape');
    };

    await openReport(page, cloud, 'callLog');
    cloud.control.setActivity(EVENTS_PER_SECOND);
    tasks.push([
      'Filters',
      await measureTask(page, () =>
        header.getByRole('button', { name: 'Filters' }).first().click(),
      ),
    ]);
    const filters = header.locator('app-filter-pane').getByRole('button');
    for (const name of await filters.allTextContents()) await measureOpening(name.trim());
    await measureOpening('Columns');
    const search = () => header.getByRole('searchbox').pressSequentially('anna', { delay: 50 });
    tasks.push([
      'a search by name',
      await measureTask(page, async () => {
        // Typing four letters takes about 200 ms, so the pause after it leaves time for the search
        // itself to run.
        await search();
        await page.waitForTimeout(1500);
      }),
    ]);
    await openReport(page, cloud, 'call-volume');
    await measureOpening('Breakdown');
    await openReport(page, cloud, 'team-productivity');
    await measureOpening('Columns');
    // Sorts in descending order and takes the first entry: "Filters" with 60 and "Columns" with 90
    // gives "Columns" and 90.
    const [slowestTask = ['nothing', NaN]] = tasks.toSorted(([, a], [, b]) => b - a);
    const [slowestName, slowestMs] = slowestTask;
    return [
      {
        name: `the longest task when a control of the reports opens, or a name is searched: "${slowestName}"`,
        value: slowestMs,
        unit: 'ms',
        limit: 50,
      },
    ];
  });
}
