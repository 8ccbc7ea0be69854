/*
 * Times two views of the dialer and counts tasks over 50 ms during four user actions, all in one
 * browser page. The order of the steps matters, because each one starts from the screen that the
 * previous one left: first the table of campaigns, then a run started from that table, then a
 * campaign in the editor, whose steps are opened in turn. Times are taken by a script inside the
 * page, so that the traffic between Playwright and the browser is not part of them.
 */
import type { Page } from 'playwright-core';
import type { Cloud } from '../dev/cloud/index.ts';
import type { Figure } from '../tools/figures.ts';
import { waitForClients } from './support/large-tenant.ts';
import { countLongTasks, measureBest, measureInPage, openRoute } from './support/workplace.ts';

const ROUNDS = 5;
/**
 * The backend needs at most this long to prepare a campaign. During the preparation, the page polls
 * the campaign's state.
 */
const PREPARATION_MS = 10_000;

/**
 * Opens a URL or clicks a button. Returns the time in ms until an element that matches the selector
 * `shown` is on screen.
 */
const measureUntilShown = (
  page: Page,
  target: { address: string } | { button: string },
  shown: string,
): Promise<number> =>
  page.evaluate(
    ({ target, shown }) =>
      new Promise<number>((resolve) => {
        const start = performance.now();
        // The observer's callback runs before the browser paints the change. The timeout set
        // within the next frame ends after that frame is drawn, so the result includes the
        // painting.
        const observer = new MutationObserver(() => {
          if (!document.querySelector(shown)) return;
          observer.disconnect();
          requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start)));
        });
        // Observes before the address or click takes effect, so that no change is missed. An
        // element left over from earlier would end the measurement at the first unrelated change,
        // so callers first wait until it is detached.
        observer.observe(document, { childList: true, subtree: true });
        if ('address' in target) location.hash = target.address;
        else document.querySelector<HTMLElement>(target.button)?.click();
      }),
    { target, shown },
  );

/** Opens the campaigns page and waits until all data has loaded, including data for other pages. */
async function openDialer(page: Page, cloud: Cloud): Promise<void> {
  // Starts waiting before the route opens, so that nothing loaded during the opening is missed.
  const clientsLoaded = waitForClients(page);
  await openRoute(page, cloud, 'dialer');
  await clientsLoaded;
  await page.locator('app-campaign-info-cell').first().waitFor({ timeout: 120_000 });
  await page.locator('app-user-stack app-user-icon').first().waitFor({ timeout: 120_000 });
}

// These are CSS selectors, because searching by role and name would itself cause long tasks.
const rows = 'app-campaign-info-cell';
const runButtons = 'app-campaign-action-button button[aria-label=Run]';
const users = 'app-user-option';
const predictiveMode = 'app-dialer-mode input[value=Predictive]';

export default async function campaignsFigures(): Promise<Figure[]> {
  return measureInPage(async ({ cloud, page }) => {
    await openDialer(page, cloud);
    // Leaves the table in each round, because setting the hash to the address that is already open
    // would not navigate.
    const table = await measureBest(ROUNDS, async () => {
      await page.evaluate(() => (location.hash = '/dialer/lists'));
      await page.locator(rows).first().waitFor({ state: 'detached' });
      return measureUntilShown(page, { address: '/dialer/campaigns' }, rows);
    });
    // The wait is part of the counted action, so that the polls after the click count too.
    const preparing = await countLongTasks(page, async () => {
      await page.locator(runButtons).first().click();
      await page.waitForTimeout(PREPARATION_MS);
    });

    const draft = [...cloud.scenario.dialer.campaigns.values()].find(
      ({ state }) => state === 'Ready',
    );
    await page.evaluate((id) => (location.hash = `/dialer/campaigns/${id}`), draft?.campaignId);
    const name = page.getByLabel('Campaign name');
    // Focuses the field before the counting starts. The keyboard then types into whatever has the
    // focus.
    await name.click();
    const typing = await countLongTasks(page, () => page.keyboard.type('Spring', { delay: 50 }));
    const step = (position: number) =>
      `app-campaign-editor-stepper-item:nth-of-type(${position}) button`;
    // Step 1 replaces the list of agents, so that each click on step 3 has to build it again.
    const agents = await measureBest(ROUNDS, async () => {
      await page.locator(step(1)).first().click();
      await page.locator(users).first().waitFor({ state: 'detached' });
      return measureUntilShown(page, { button: step(3) }, users);
    });
    // Step 3 is still open after the last round, so the agents are already on screen.
    const ticking = await countLongTasks(page, () =>
      page.locator(users).nth(3).locator('input').click(),
    );
    // The dialing modes are in step 2. Opening it is not part of the count.
    await page.locator(step(2)).first().click();
    const choosing = await countLongTasks(page, () => page.locator(predictiveMode).check());
    return [
      {
        name: '1,000 campaigns on screen after the page opens',
        value: table,
        unit: 'ms',
        limit: 100,
      },
      {
        name: '10,000 agents on screen after their step opens',
        value: agents,
        unit: 'ms',
        limit: 100,
      },
      {
        name: 'tasks over 50 ms while a campaign is prepared',
        value: preparing,
        unit: 'times',
        limit: 0,
      },
      {
        name: 'tasks over 50 ms while a campaign is named',
        value: typing,
        unit: 'times',
        limit: 0,
      },
      { name: 'tasks over 50 ms when an agent is chosen', value: ticking, unit: 'times', limit: 0 },
      {
        name: 'tasks over 50 ms when the dialing mode changes',
        value: choosing,
        unit: 'times',
        limit: 0,
      },
    ];
  });
}
