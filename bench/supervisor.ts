/*
 * Measures how the supervisor dashboard of a large company copes with realtime load. A single page
 * is used for everything: first the time to draw the status board, then the long tasks in three
 * tabs while events stream in, and last the long tasks after a burst of status changes. The order
 * matters, because the burst is measured in the tab that the loop leaves open, "Statuses", with
 * the event stream already stopped.
 */
import type { Page } from 'playwright-core';
import type { Cloud } from '../dev/cloud/index.ts';
import type { Figure } from '../tools/figures.ts';
import { countLongTasks, measureBest, measureInPage, openRoute } from './support/workplace.ts';

const EVENTS_PER_SECOND = 30;
const ROUNDS = 3;
const SECONDS = 20;
const STATUSES = 400;

async function openDashboard(page: Page, cloud: Cloud): Promise<void> {
  await openRoute(page, cloud, 'supervisor');
  await page.locator('app-realtime-call-item').first().waitFor({ timeout: 120_000 });
  await page.waitForTimeout(10_000); // Gives the page time to load the clients.
}

/** Returns the time from the first click on "Statuses" until the board is drawn. */
async function measureBoard(page: Page): Promise<number> {
  const callsTab = page.getByRole('tab', { name: /^Calls/ });
  await callsTab.click(); // After the reload, this tab opens again.
  // The reload discards a board drawn in an earlier round, so each round times the first click on
  // a fresh page.
  await page.reload();
  await callsTab.waitFor();
  await page.waitForTimeout(5000); // Gives the page time to load the clients.
  return page.evaluate(async () => {
    const start = performance.now();
    document.querySelector<HTMLElement>('#statuses-tab')?.click();
    while (!document.querySelector('app-agent-statuses-item')) {
      // Waiting for a frame between checks lets the page work; a loop without it would block the
      // drawing it waits for.
      await new Promise(requestAnimationFrame);
    }
    return performance.now() - start;
  });
}

export default async function supervisorFigures(): Promise<Figure[]> {
  return measureInPage(async ({ cloud, page }) => {
    await openDashboard(page, cloud);
    const board = await measureBest(ROUNDS, () => measureBoard(page));
    const figures: Figure[] = [
      {
        name: 'a click on "Statuses", until the board shows',
        value: board,
        unit: 'ms',
        limit: 100,
      },
    ];
    for (const tab of ['Calls', 'Campaign calls', 'Statuses']) {
      // The pattern ties only the start of the name, so "^Calls" allows text after the label but
      // doesn't match "Campaign calls".
      await page.getByRole('tab', { name: new RegExp(`^${tab}`) }).click();
      await page.waitForTimeout(1000);
      const value = await countLongTasks(page, async () => {
        cloud.control.setActivity(EVENTS_PER_SECOND);
        await page.waitForTimeout(SECONDS * 1000);
        // Stopping the events inside the action makes the next tab start quietly.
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
  });
}
