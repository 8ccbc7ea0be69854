/*
 * Measures how long the page takes to handle an event that changes 400 statuses at once. Recording
 * is set up before the page opens; then 50 batches are sent through the scenario's events, and the
 * median of the recorded times becomes the figure.
 */
import type { Cloud } from '../dev/cloud/index.ts';
import type { Figure } from '../tools/figures.ts';
import { measureEvents, recordEventTimes } from './support/realtime-events.ts';
import { measureInPage, openRoute } from './support/workplace.ts';

const STATUSES = 400;
const BATCHES = 50;

/** Sends one event that changes the status of many users. */
function changeStatuses({ scenario }: Cloud, batch: number): void {
  const { active, catalog } = scenario.statuses;
  // Alternates between the first two statuses of the catalog, so every batch changes what the
  // previous one set.
  const statusId = catalog[batch % 2]?.id ?? '';
  const guids = [...scenario.users.keys()].slice(0, STATUSES);
  for (const guid of guids) {
    active.set(guid, { statusId, changedAt: new Date(), innerPresence: null });
  }
  scenario.events.emit('statuses', guids);
}

export default async function statusesFigures(): Promise<Figure[]> {
  return measureInPage(async ({ cloud, page }) => {
    await recordEventTimes(page, 'status_batch_update');
    await openRoute(page, cloud, 'agent');
    await page.locator('app-status-selector').waitFor({ timeout: 120_000 });
    await page.waitForTimeout(15_000); // Gives the page time to load the clients.
    const sortedTimes = await measureEvents(page, async () => {
      for (let batch = 0; batch < BATCHES; batch += 1) {
        changeStatuses(cloud, batch);
        await page.waitForTimeout(100);
      }
    });
    const isComplete = sortedTimes.length === BATCHES;
    // With 50 sorted times this is index 25, the upper of the two middle ones. If the number of
    // recorded times differs from 50, the figure becomes NaN instead of a median of incomplete
    // data.
    const median = sortedTimes[BATCHES / 2] ?? NaN;
    const value = isComplete ? median : NaN;
    const name = `a batch of ${STATUSES} statuses, among 10,000 users, at the median`;
    return [{ name, value, unit: 'ms', limit: 4 }];
  });
}
