import type { Page } from 'playwright-core';

/** The softphone starts to search when the user hasn't typed for this time. */
const TYPING_PAUSE_MS = 100;
const ROUNDS = 20;

type ContactSearch = { typedAt: number; shownAt: number };
declare global {
  interface Window {
    /** When the latest search was typed, and when its results were shown. */
    contactSearch: ContactSearch;
  }
}

/** Runs in the page. Records when the user typed a search text and when its results were drawn. */
function recordContactSearch(pauseMs: number): void {
  const startSearch = () => (window.contactSearch = { typedAt: performance.now(), shownAt: 0 });
  startSearch();
  document.addEventListener('input', startSearch, true);
  const isRow = (node: Node) => node instanceof Element && node.matches('[role=listitem]');
  new MutationObserver((changes) => {
    const search = window.contactSearch;
    const isTypingPause = performance.now() < search.typedAt + pauseMs;
    if (isTypingPause) return;
    const hasNewRows = changes.some(({ addedNodes }) => [...addedNodes].some(isRow));
    if (!hasNewRows) return;
    requestAnimationFrame(() => setTimeout(() => (search.shownAt ||= performance.now())));
  }).observe(document, { childList: true, subtree: true });
}

/** Returns the ms from the end of the typing pause until the list is on screen. */
async function measureList(page: Page, text: string): Promise<number> {
  await page.locator('app-webphone').getByRole('textbox', { name: 'Phone number' }).fill(text);
  await page.waitForFunction(() => window.contactSearch.shownAt > 0);
  const { typedAt, shownAt } = await page.evaluate(() => window.contactSearch);
  return shownAt - typedAt - TYPING_PAUSE_MS;
}

/** Measures the softphone's contact search. Leaves the list open, with all colleagues. */
export async function measureContactSearch(page: Page) {
  await page.getByRole('button', { name: 'Dial pad' }).click();
  await page.locator('app-webphone-contact-screen-item').first().waitFor();
  await page.evaluate(recordContactSearch, TYPING_PAUSE_MS);
  const digitTimes: number[] = [];
  const colleagueTimes: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    digitTimes.push(await measureList(page, ['512', '555', '214'][round % 3] ?? ''));
    colleagueTimes.push(await measureList(page, ''));
  }
  // Other programs on the machine can only slow a round down, so the fastest one is reported.
  return { digits: Math.min(...digitTimes), colleagues: Math.min(...colleagueTimes) };
}
