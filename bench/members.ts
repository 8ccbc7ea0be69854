import type { Page } from 'playwright-core';
import type { Cloud } from '../dev/cloud/index.ts';
import type { Figure } from '../tools/figures.ts';
import { countLongTasks, measureInPage, openRoute } from './support/workplace.ts';

const EVENTS_PER_SECOND = 30;
/**
 * The list waits 300 ms for further key presses, and then shows loading placeholders for 50 ms. The
 * figures don't include these delays.
 */
const INTENDED_DELAY_MS = 350;

async function openMembers(page: Page, cloud: Cloud): Promise<void> {
  await openRoute(page, cloud, 'members');
  await page.locator('app-user-list-item').first().waitFor({ timeout: 120_000 });
  await page.waitForTimeout(10_000); // Gives the page time to load the remaining data.
  cloud.control.setActivity(EVENTS_PER_SECOND);
}

/**
 * Returns the median of five measurements, because a garbage collection can distort a single one.
 */
async function findMedian(measureOnce: () => Promise<number>): Promise<number> {
  const times: number[] = [];
  while (times.length < 5) times.push(await measureOnce());
  return times.toSorted((a, b) => a - b)[2] ?? 0;
}

/** Returns the time from the list's creation until its first rows are drawn. */
const measureFirstRows = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    const nextFrame = () => new Promise(requestAnimationFrame);
    location.hash = '#/members/profile';
    while (document.querySelector('app-members-list-page')) await nextFrame();
    location.hash = '#/members/view/';
    while (!document.querySelector('app-users-checkbox-selector-wide')) await nextFrame();
    const start = performance.now();
    while (!document.querySelector('app-user-list-item')) await nextFrame();
    return performance.now() - start;
  });

/**
 * Returns the time from the last key press in the search field until the matching members are
 * drawn.
 */
const measureSearch = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    const nextFrame = () => new Promise(requestAnimationFrame);
    const field = document.querySelector<HTMLInputElement>('input[type=search]');
    if (!field) throw new Error('There is no search');
    field.value = 'whit';
    field.dispatchEvent(new Event('input', { bubbles: true }));
    const start = performance.now();
    while (!document.querySelector('app-user-list-item .text-highlight-search')) await nextFrame();
    return performance.now() - start;
  });

/**
 * Returns how long a click on a checkbox keeps the page busy. The wait for the next frame doesn't
 * count, because it depends on the screen.
 */
const measureTick = (page: Page, selector: string): Promise<number> =>
  page.evaluate(async (target) => {
    const box = document.querySelector<HTMLInputElement>(target);
    if (!box) throw new Error(`There is no ${target}`);
    await new Promise((resolve) => setTimeout(resolve, 200)); // Waits for the animation to end.
    const start = performance.now();
    box.click();
    // The page renders the change in a timeout. The timeout below is set later, so it also ends
    // later.
    await new Promise((resolve) => setTimeout(resolve));
    const rendered = performance.now();
    const frameStart = await new Promise<number>((resolve) => {
      const channel = new MessageChannel();
      // The browser handles this message after it has drawn the frame.
      requestAnimationFrame(() => channel.port2.postMessage(performance.now()));
      channel.port1.onmessage = ({ data }) => resolve(data);
    });
    return rendered - start + performance.now() - frameStart;
  }, selector);

/**
 * Returns how many of 1,000 business numbers the invitation form renders. Rendering all of them
 * would make the form slow.
 */
async function countInvitationRows(page: Page): Promise<number> {
  await page.evaluate(() => (location.hash = '#/members/invite'));
  const rows = page.locator('app-access-editor [id-test=phone-row]');
  await rows.first().waitFor();
  await page.waitForTimeout(1000); // The rows just outside the visible part are rendered last.
  return rows.count();
}

export default async function memberFigures(): Promise<Figure[]> {
  return measureInPage(async ({ cloud, page }) => {
    await openMembers(page, cloud);
    const firstRows = await findMedian(() => measureFirstRows(page));
    const search = await findMedian(async () => {
      const time = await measureSearch(page);
      await page.getByRole('button', { name: 'Clear' }).click();
      await page.waitForTimeout(1000);
      return time;
    });

    const tasks: [name: string, act: () => Promise<unknown>][] = [
      ['"Select all"', () => page.getByRole('checkbox', { name: 'Select all' }).click()],
      [
        'a tick with 100 selected',
        () => page.locator('app-user-list-item mat-checkbox').nth(1).click(),
      ],
      [
        'a batch of 100',
        async () => {
          await page.getByRole('button', { name: 'Change role' }).click();
          await page.getByRole('menuitemradio', { name: 'Senior agent' }).click();
          await page.getByRole('button', { name: 'Apply' }).click();
          await page.getByText('successfully updated').waitFor();
        },
      ],
    ];
    const longTaskFigures: Figure[] = [];
    for (const [name, act] of tasks) {
      const value = await countLongTasks(page, act);
      longTaskFigures.push({ name: `${name}: tasks over 50 ms`, value, unit: 'times', limit: 0 });
    }
    await page.getByRole('button', { name: 'Assign BN', exact: true }).click();
    await page.locator('app-access-editor [id-test=phone-row]').first().waitFor();
    const tick = await findMedian(() =>
      measureTick(page, 'app-access-editor [id-test=phone-row] input'),
    );
    await page.keyboard.press('Escape');
    const invitationRows = await countInvitationRows(page);
    return [
      {
        name: 'the first rows of the list, after its pauses',
        value: firstRows - INTENDED_DELAY_MS,
        unit: 'ms',
        limit: 50,
      },
      {
        name: 'the result of a search, after its pauses',
        value: search - INTENDED_DELAY_MS,
        unit: 'ms',
        limit: 50,
      },
      ...longTaskFigures,
      {
        name: 'a tick in the access editor, without idle time',
        value: tick,
        unit: 'ms',
        limit: 16,
      },
      {
        name: 'rows drawn of 1,000 business numbers in an invitation',
        value: invitationRows,
        unit: 'times',
        limit: 20,
      },
    ];
  });
}
