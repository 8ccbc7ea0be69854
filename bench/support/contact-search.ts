import type { Page } from 'playwright-core';

/** The softphone starts to search this long after the last key press. */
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
    const hasSearchStarted = performance.now() >= search.typedAt + pauseMs;
    if (!hasSearchStarted) return;
    const hasNewRows = changes.some(({ addedNodes }) => [...addedNodes].some(isRow));
    if (!hasNewRows) return;
    const recordFirstPaint = () => {
      if (search.shownAt === 0) search.shownAt = performance.now();
    };
    requestAnimationFrame(() => setTimeout(recordFirstPaint));
  }).observe(document, { childList: true, subtree: true });
}

/**
 * Types into the search field. Returns the time in ms from the end of the typing pause until the
 * results are on screen.
 */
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
  const areaCodes = ['512', '555', '214'];
  const digitTimes: number[] = [];
  const colleagueTimes: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    digitTimes.push(await measureList(page, areaCodes[round % areaCodes.length] ?? ''));
    colleagueTimes.push(await measureList(page, ''));
  }
  // Other programs on the machine can only slow a round down, so the fastest one is reported.
  return { digits: Math.min(...digitTimes), colleagues: Math.min(...colleagueTimes) };
}
