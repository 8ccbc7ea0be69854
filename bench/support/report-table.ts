/*
 * Measures how fast two large reports reach the screen, how fast a group opens and how many long
 * tasks scrolling causes, all while events stream in. The saved report preferences and the helper
 * `waitForTable` are put in place before the page loads. The timings then run inside the page
 * itself, so they contain no delay from the connection to the test process, and they rely on that
 * helper to know when the table is painted.
 */
import type { Page } from 'playwright-core';
import type { Figure } from '../../tools/figures.ts';
import { countLongTasks, measureBest, measureInPage, openRoute } from './workplace.ts';

const EVENTS_PER_SECOND = 30;
const ROUNDS = 8;

/**
 * Each line holds several column ids separated by spaces; `flatMap` joins them into one flat list
 * in this order.
 */
const callLogColumns = [
  'callStart callEnd direction result contact owner participants businessNumber callRecord note',
  'campaign workgroup systemDisposition agentDisposition total handleTimeInSec previewTimeInSec',
  'greetingsTimeInSec dialTimeInSec waitTimeInSec talkTimeInSec holdTimeInSec transferTimeInSec',
  'requestGuid',
].flatMap((line) => line.split(' '));

declare global {
  interface Window {
    /** Resolves when the visible part of the table is painted. */
    waitForTable: () => Promise<void>;
  }
}

/** Runs in the page before the page's own scripts. Defines `waitForTable`. */
function defineWaitForTable(): void {
  const rectangleOf = (element: Element) => element.getBoundingClientRect();
  // The table is full when its last cell reaches the bottom of the viewport and no empty cell is
  // visible. With a viewport that ends at 900, a last cell ending at 880 leaves a gap, so the
  // answer is false. An empty cell that starts at 900 or lower is ignored.
  const isFull = (): boolean => {
    const viewport = document.querySelector('app-results-table .viewport');
    const cells = [...document.querySelectorAll('app-results-table td')];
    const lastCell = cells.at(-1);
    if (!viewport || !lastCell) return false;
    const { bottom, right } = rectangleOf(viewport);
    const hasEmptySpace = rectangleOf(lastCell).bottom < bottom;
    if (hasEmptySpace) return false;
    // A cell counts as empty while it has no child element; text placed directly in the cell
    // wouldn't change that.
    const emptyCells = cells.filter((cell) => cell.childElementCount === 0);
    const isOutsideViewport = (cell: Element) =>
      rectangleOf(cell).top >= bottom || rectangleOf(cell).left >= right;
    return emptyCells.every(isOutsideViewport);
  };
  window.waitForTable = async () => {
    while (!isFull()) await new Promise(requestAnimationFrame);
    // Frame callbacks run before the browser paints. The timeout moves the end of the wait into a
    // later task, so that the frame can be painted first.
    const framePainted = new Promise((resolve) => setTimeout(resolve));
    await framePainted;
  };
}

/**
 * Refreshes the report. Returns the time in ms from the end of the response until the table is
 * painted.
 */
const measureRows = (page: Page, address: string): Promise<number> =>
  page.evaluate(async (address) => {
    // Drops the entries of earlier rounds, so that an old answer can't be picked below. It also
    // keeps the browser's limited buffer from filling up, after which new requests wouldn't be
    // recorded.
    performance.clearResourceTimings();
    document.querySelector<HTMLElement>('[aria-label=Refresh]')?.click();
    // The old table has to disappear first. Otherwise `waitForTable` would find the old rows still
    // in place and resolve at once.
    while (document.querySelector('app-results-table')) await new Promise(requestAnimationFrame);
    await window.waitForTable();
    const now = performance.now();
    // Several requests can contain the address, so the one with the largest body is taken as the
    // answer with the rows. Its `responseEnd` uses the same clock as `performance.now()`: 5200 and
    // 5290 give 90 ms.
    const [answer] = performance
      .getEntriesByType('resource')
      .filter((entry) => entry instanceof PerformanceResourceTiming)
      .filter(({ name }) => name.includes(address))
      .sort((a, b) => b.decodedBodySize - a.decodedBodySize);
    // Without a matching request the result is NaN. `Math.min` in `measureBest` passes NaN on, so
    // the figure can't show a made-up time.
    return now - (answer?.responseEnd ?? NaN);
  }, address);

/** Opens the first group. Returns the time in ms from the click until its rows are painted. */
const measureGroup = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    const toggle = document.querySelector<HTMLElement>('app-result-cell .toggle');
    if (!toggle) throw new Error('There is no group');
    // Checks the same element before and after the click, so the toggle must stay in the document
    // while its group opens or closes; if it were replaced, the loop might never end.
    const press = async (expanded: 'true' | 'false') => {
      toggle.click();
      while (toggle.ariaExpanded !== expanded) await new Promise(requestAnimationFrame);
      await window.waitForTable();
    };
    // From the second round on, the group is still open from the round before. It's closed before
    // the clock starts, so that only opening is timed.
    if (toggle.ariaExpanded === 'true') await press('false');
    const start = performance.now();
    await press('true');
    return performance.now() - start;
  });

async function scroll(page: Page): Promise<void> {
  // Wheel events go to the element under the mouse, so the pointer has to be over the table first.
  await page.locator('app-result-cell').nth(30).hover();
  // Ten steps each: up to 1200 pixels down slowly, then 6500 down fast and 6500 back up.
  for (const distance of [120, 650, -650]) {
    for (let step = 0; step < 10; step += 1) {
      await page.mouse.wheel(0, distance);
      await page.waitForTimeout(50);
    }
  }
}

/** Measures how fast the browser shows the results of the largest reports of a large company. */
export async function measureReportTable(): Promise<Figure[]> {
  return measureInPage(
    async ({ cloud, page }) => {
      const [user] = cloud.scenario.users.values();
      if (!user) throw new Error('Nobody works here');
      const period = { id: '30days', timezoneId: user.timezone };
      const view = { isCompact: false, filters: {}, period, sorting: {} };
      const views = [
        {
          ...view,
          reportProfileId: 'callLog',
          search: { target: '', type: 'client' },
          shownColumns: callLogColumns,
        },
        {
          ...view,
          reportProfileId: 'team-productivity',
          search: { target: '', type: null },
          shownColumns: cloud.scenario.statuses.catalog.map(({ id }) => id),
        },
      ];
      await page.addInitScript(defineWaitForTable);
      // The key contains the id of the first user, the same one that `openRoute` logs in. Both
      // scripts must be added before that call, because they only take effect when a page loads.
      await page.addInitScript(([key, value]) => localStorage.setItem(key, value), [
        `report-preferences_${user.id}`,
        JSON.stringify(views),
      ] as const);
      await openRoute(page, cloud, 'reports/callLog');
      const figures: Figure[] = [];
      for (const [report, address] of [
        ['Call log', 'requestlog'],
        ['Team productivity', 'teamproductivity'],
      ] as const) {
        await page.getByRole('tab', { name: report }).click();
        const table = page.getByRole('table', { name: report });
        await table.waitFor({ timeout: 60_000 });
        await page.locator('app-page-size-selector button').click();
        await page.getByRole('menuitem', { name: '100' }).click();
        await page.locator('app-results-table [aria-rowcount="101"]').waitFor();
        // Events start only once the table has its final size, and stop after the last
        // measurement, so the next report is prepared without them.
        cloud.control.setActivity(EVENTS_PER_SECOND);
        const columns = await page.getByRole('columnheader').count();
        figures.push({
          name: `"${report}": 100 rows with ${columns} columns, from their answer to the screen`,
          value: await measureBest(ROUNDS, () => measureRows(page, address)),
          unit: 'ms',
          limit: 100,
        });
        if (report === 'Team productivity') {
          const value = await measureBest(ROUNDS, () => measureGroup(page));
          figures.push({ name: 'a click that opens the sessions', value, unit: 'ms', limit: 50 });
        }
        figures.push({
          name: `"${report}": tasks over 50 ms while scrolling`,
          // Returns the best of three rounds, because a garbage collection can slow a round down.
          value: await measureBest(3, () => countLongTasks(page, () => scroll(page))),
          unit: 'times',
          limit: 0,
        });
        cloud.control.setActivity(0);
      }
      return figures;
    },
    { viewport: { width: 1920, height: 1080 } },
  );
}
