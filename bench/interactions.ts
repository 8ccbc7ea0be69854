/*
 * Measures how fast the contact list and the views around it respond with tens of thousands of
 * entries. The lookup by phone number runs on a store outside the browser; everything else shares
 * one page. Reloads come first and read times that an injected script records anew after each
 * load. Then the page is filled and put through events, tabs, the contact card, scrolling and
 * search. The search comes late because it replaces the tabs, which the count of round trips needs
 * again after one more reload.
 */
import { Injector, runInInjectionContext } from '@angular/core';
import type { Page } from 'playwright-core';
import type { Cloud } from '../dev/cloud/index.ts';
import { ConfigStateQuery } from '../renderer/ContactCenter/core/config/config-state.query';
import { StorageService } from '../renderer/ContactCenter/core/platform/storage.service';
import { InteractionDraftStorage } from '../renderer/ContactCenter/data/interactions/interaction-draft.storage';
import { InteractionsStore } from '../renderer/ContactCenter/data/interactions/interactions.store';
import { type Figure, measure } from '../tools/figures.ts';
import { measureContactSearch } from './support/contact-search.ts';
import { fillAgentPage, openAgentPage } from './support/large-tenant.ts';
import { measureEvents, recordEventTimes } from './support/realtime-events.ts';
import { countLongTasks, measureInPage } from './support/workplace.ts';

const INTERACTIONS = 50_000;
const EVENTS_PER_SECOND = 30;
const SECONDS = 20;
/**
 * Must be odd, because the median is read at index (RELOADS - 1) / 2. For 5 that is index 2, the
 * third of the sorted times; an even number would give a fractional index and so NaN.
 */
const RELOADS = 5;
/** The search starts this long after the last key press. */
const TYPING_PAUSE_MS = 1000;

/**
 * Times in ms since the page began to load, as performance.now() counts them. 0 means that the
 * part has not been shown yet.
 */
type Measurements = {
  rowsShownAt: number;
  clientsShownAt: number;
  headerShownAt: number;
};
declare global {
  interface Window {
    measurements: Measurements;
  }
}

/**
 * Runs in the page before the page's own scripts. Records when each part of the page is first
 * shown.
 */
function recordFirstRenders(): void {
  const measurements: Measurements = { rowsShownAt: 0, clientsShownAt: 0, headerShownAt: 0 };
  window.measurements = measurements;

  const recordWhenShown = (part: keyof Measurements, ...selectors: string[]) => {
    // Keeps the first time, since the observer calls this again on each later change.
    const isRecorded = measurements[part] > 0;
    if (isRecorded) return;
    // All selectors must match at the same moment. The header, for example, counts as shown only
    // once a menu entry and the user's picture or name are both there.
    const isShown = selectors.every((selector) => document.querySelector(selector));
    if (isShown) measurements[part] = performance.now();
  };
  // Needs at least two calls if another tab is open: the first one clicks the tab, and the changes
  // that follow call it again to look for the rows. Observing attributes makes the change of
  // aria-selected such a trigger.
  const openAndRecordClients = () => {
    const tab = document.querySelector<HTMLElement>('[role=tab]#Clients');
    const isOtherTabOpen = tab !== null && tab.ariaSelected !== 'true';
    if (isOtherTabOpen) tab.click();
    else recordWhenShown('clientsShownAt', '#Clients-list [role=listitem] .name');
  };
  new MutationObserver(() => {
    recordWhenShown('headerShownAt', 'app-header-menu .entry', 'app-user-block :is(img, .name)');
    recordWhenShown('rowsShownAt', '[role=listitem] .name');
    // Session storage survives a reload, so the flag set before the reloads for the clients is
    // still there when this script runs again. Without the flag, the tabs are left alone.
    const mustMeasureClients = sessionStorage.getItem('opensClients') !== null;
    // Once the time is recorded, the tab is no longer clicked. Otherwise the script would keep
    // switching back to the clients.
    if (mustMeasureClients && !measurements.clientsShownAt) openAndRecordClients();
  }).observe(document, { childList: true, subtree: true, attributes: true });
}

function measureLookup(): number {
  const storage = { getItem: () => null, setItem: () => undefined, removeItem: () => undefined };
  const injector = Injector.create({
    providers: [
      { provide: StorageService, useValue: { getStorage: () => storage } },
      { provide: InteractionDraftStorage, useValue: { getDraft: () => null } },
      { provide: ConfigStateQuery, useValue: {} },
    ],
  });
  // The injection context lets the store's constructor obtain its services through inject().
  const store = runInInjectionContext(injector, () => new InteractionsStore());
  // Pads to seven digits, so that each index has its own number of equal length: 42 becomes
  // +15550000042.
  const phoneOf = (index: number) => `+1555${String(index).padStart(7, '0')}`;
  store.set(
    Array.from({ length: INTERACTIONS }, (_, index) => ({
      id: String(index),
      channels: [{ channelId: 'a', phone: phoneOf(index) }],
    })),
  );
  // Spreads the lookups over the whole list instead of reading neighbours: index 1 gives 7919, and
  // index 7 gives 55433 % 50000 = 5433. 7919 shares no factor with 50,000, so the 1,000 indexes
  // are all different.
  const spreadIndex = (index: number) => (index * 7919) % INTERACTIONS;
  const phones = Array.from({ length: 1000 }, (_, index) => phoneOf(spreadIndex(index)));
  // The numbers are built beforehand, so that the measured function does little more than the
  // lookup.
  return measure((step) => store.findByPhone(phones[step % 1000] ?? ''), { repeat: 1000 });
}

/** Reloads the page several times, and returns the median time until `part` is shown. */
async function measureReloads(page: Page, part: keyof Measurements): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round < RELOADS; round += 1) {
    await page.waitForTimeout(1000); // Lets the page finish work that would slow the reload.
    await page.reload();
    // The page has recorded the time itself, so a delay in noticing it here does not change the
    // result. The reload has also replaced the previous record, so no old time can be read.
    await page.waitForFunction((part) => window.measurements[part] > 0, part);
    times.push(await page.evaluate((part) => window.measurements[part], part));
  }
  const middle = (RELOADS - 1) / 2;
  return times.toSorted((a, b) => a - b)[middle] ?? NaN;
}

/** Returns how long the page took to handle each event, and the number of tasks over 50 ms. */
async function measureActivity(page: Page, cloud: Cloud): Promise<[number[], number]> {
  let eventTimes: number[] = [];
  const longTasks = await countLongTasks(page, async () => {
    // countLongTasks returns only its count, so the event times leave the callback through the
    // outer variable.
    eventTimes = await measureEvents(page, async () => {
      cloud.control.setActivity(EVENTS_PER_SECOND);
      await page.waitForTimeout(SECONDS * 1000);
      // Stops the events, so that the later measurements are not disturbed by them.
      cloud.control.setActivity(0);
    });
  });
  return [eventTimes, longTasks];
}

/**
 * Returns the time from a click on the element `clicked` until an element matches `shown`. Both are
 * CSS selectors.
 */
const measureClick = (page: Page, clicked: string, shown: string): Promise<number> =>
  page.evaluate(
    async ([clicked, shown]) => {
      const start = performance.now();
      document.querySelector<HTMLElement>(clicked)?.click();
      // Checks once per frame, so the result grows in steps of a frame, about 16 ms at 60 Hz. An
      // element that exists right after the click ends the loop without waiting for a frame.
      while (!document.querySelector(shown)) await new Promise(requestAnimationFrame);
      return performance.now() - start;
    },
    [clicked, shown] as const,
  );

/** Opens each tab twice. Returns the time of the slowest second visit. */
async function measureTabs(page: Page): Promise<number> {
  const tabs = ['Clients', 'Recent', 'Unanswered'];
  const times: number[] = [];
  for (const tab of [...tabs, ...tabs]) {
    times.push(await measureClick(page, `[role=tab]#${tab}`, `#${tab}-list [role=listitem] .name`));
    await page.waitForTimeout(1000);
  }
  // Drops the first visits, during which a tab may still have to load its rows. The slowest of the
  // rest is returned, so a limit on it holds for each tab.
  const secondVisitTimes = times.slice(tabs.length);
  return Math.max(...secondVisitTimes);
}

async function measureContactCard(page: Page): Promise<number> {
  // nth() counts from zero, while nth-child() in the selector below counts from one.
  const fourthRow = page.getByRole('listitem').nth(3);
  const name = await fourthRow.locator('.content .name').textContent();
  // A CSS selector cannot match text, so an observer marks the card with a class while it contains
  // the client's name, and measureClick waits for that class. The observer has to be in place
  // before the click.
  await page.evaluate((name) => {
    const markCardOfClient = () => {
      const card = document.querySelector('app-contact-info');
      // An empty name is ruled out, because every text includes the empty string.
      const isCardOfClient = !!name && !!card?.textContent.includes(name);
      card?.classList.toggle('measured', isCardOfClient);
    };
    // characterData reports text that is replaced within an existing node. Attributes are left
    // out, so setting the class does not trigger the observer again.
    const changes = { childList: true, subtree: true, characterData: true };
    new MutationObserver(markCardOfClient).observe(document, changes);
  }, name);
  const fourthButton = '[role=listitem]:nth-child(4) button';
  return measureClick(page, fourthButton, 'app-contact-info.measured');
}

/** Returns the time from the end of the typing pause until the matching clients are shown. */
async function measureSearch(page: Page): Promise<number> {
  await page.locator('app-contact-list-header app-options-menu button').click();
  await page.getByRole('menuitem', { name: 'Search' }).click();
  // Leaves only the last letter to be typed by the script in the page, where the clock can start
  // right at that input.
  await page.getByRole('searchbox').fill('an');
  return page.evaluate(async (typingPauseMs) => {
    const field = document.querySelector<HTMLInputElement>('app-contacts-search input');
    if (!field) return NaN;
    const typeLastLetter = () => {
      field.value = 'ann';
      // Setting a value from a script fires no event, so the page would not notice the new text
      // without this one.
      field.dispatchEvent(new Event('input', { bubbles: true }));
    };
    typeLastLetter();
    // The pause is subtracted from the result: clients shown 1,040 ms after the last letter count
    // as 40 ms.
    const endOfPause = performance.now() + typingPauseMs;
    while (!document.querySelector('app-contacts-search-item')) {
      await new Promise(requestAnimationFrame);
    }
    return performance.now() - endOfPause;
  }, TYPING_PAUSE_MS);
}

/** Scrolls through 10,000 clients and returns the number of tasks over 50 ms. */
async function measureScrolling(page: Page): Promise<number> {
  await page.locator('[role=tab]#Clients').click();
  await page.locator('#Clients-list [role=listitem] .name').first().waitFor();
  const scroll = async () => {
    const viewport = document.querySelector('cdk-virtual-scroll-viewport');
    if (!viewport) throw new Error('There is no list');
    const rowHeight = 64;
    // Moves 25 rows, or 1,600 px, per frame, which makes 400 steps for 10,000 clients. Waiting for
    // a frame after each step makes the list render on the way instead of jumping to the end.
    for (let top = 0; top < 10_000 * rowHeight; top += 25 * rowHeight) {
      viewport.scrollTop = top;
      await new Promise(requestAnimationFrame);
    }
  };
  return countLongTasks(page, () => page.evaluate(scroll));
}

/**
 * Returns how many round trips the page needs to load the list of colleagues. Parallel requests
 * count as one round trip.
 */
async function countRequestRounds(page: Page): Promise<number> {
  // Removes the entries of earlier requests, which would otherwise be counted and could fill the
  // browser's limited buffer.
  await page.evaluate(() => performance.clearResourceTimings());
  await page.getByRole('tab', { name: 'Team' }).click();
  await page.locator('#Colleagues-list [role=listitem] .name').first().waitFor();
  return page.evaluate(() => {
    const requests = performance
      .getEntriesByType('resource')
      .filter((entry) => entry instanceof PerformanceResourceTiming)
      .filter(({ name }) => name.includes('tab=Colleagues'))
      .sort((a, b) => a.startTime - b.startTime);
    let roundCount = 0;
    let endOfRound = 0;
    // A request opens a new round only if it starts after all earlier ones have ended, which is
    // why they are sorted by start. Requests at 0–100, 10–120 and 130–200 ms make two rounds: the
    // second overlaps the first, and the third starts after 120.
    for (const { startTime, responseEnd } of requests) {
      const isNewRound = startTime >= endOfRound;
      if (isNewRound) roundCount += 1;
      endOfRound = Math.max(endOfRound, responseEnd);
    }
    return roundCount;
  });
}

export default async function interactionsFigures(): Promise<Figure[]> {
  const lookup = measureLookup();
  return measureInPage(async ({ cloud, page }) => {
    // Has to come before the page opens, because an init script only affects later loads.
    await page.addInitScript(recordFirstRenders);
    await recordEventTimes(page, 'requests_resolved_event');
    await openAgentPage(page, cloud);
    const rowsShownAt = await measureReloads(page, 'rowsShownAt');
    const headerShownAt = await measureReloads(page, 'headerShownAt');
    await page.evaluate(() => sessionStorage.setItem('opensClients', 'yes'));
    const clientsShownAt = await measureReloads(page, 'clientsShownAt');
    // Removes the flag, so that the reload before the count of round trips does not open the
    // clients' tab.
    await page.evaluate(() => sessionStorage.clear());

    // Follows the reloads, because a reload discards what the page holds in memory.
    await fillAgentPage(page, cloud);
    const search = await measureContactSearch(page);
    const [events, longTasks] = await measureActivity(page, cloud);
    const tab = await measureTabs(page);
    const card = await measureContactCard(page);
    const scrolling = await measureScrolling(page);
    const clientSearch = await measureSearch(page);
    await page.reload(); // Closes the search, which has replaced the tabs.
    const team = await countRequestRounds(page);
    // A missing value becomes NaN, for example the median if no event was recorded.
    const ms = (name: string, value: number | undefined, limit: number): Figure => ({
      name,
      value: value ?? NaN,
      unit: 'ms',
      limit,
    });
    // Reading the event times by position requires them in ascending order. Of 600 times, index
    // 300 is the median and index 594 the 99th percentile.
    return [
      ms('the contact of a number, among 50,000', lookup, 0.02),
      ms('one event, at the median', events[Math.floor(events.length / 2)], 1),
      ms('one event, at the 99th percentile', events[Math.floor(events.length * 0.99)], 4),
      {
        name: `tasks over 50 ms during ${events.length} events in ${SECONDS} s`,
        value: longTasks,
        unit: 'times',
        limit: 0,
      },
      ms('a reload, until the first rows show', rowsShownAt, 400),
      ms('a reload, until menus and avatar show', headerShownAt, 1000),
      ms('a reload, until the cached clients show', clientsShownAt, 1000),
      ms('a tab that was open before, until its rows show', tab, 100),
      ms('a click on a row, until the card shows the client', card, 100),
      ms('the end of the typing pause, until the results show', clientSearch, 100),
      {
        name: 'tasks over 50 ms while 10,000 clients scroll by',
        value: scrolling,
        unit: 'times',
        limit: 0,
      },
      {
        name: 'answers that 10,000 colleagues wait for, one after another',
        value: team,
        unit: 'times',
        limit: 15,
      },
      ms('softphone: contacts for three digits, after the pause', search.digits, 50),
      ms('softphone: all of 10,000 colleagues, after the pause', search.colleagues, 50),
    ];
  });
}
