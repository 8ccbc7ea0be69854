/*
 * Measures the page of roles: how fast a role, its members and the candidates for it appear after
 * a click, and how many long tasks occur while events stream in. The timings rely on
 * `measureChange`, which clicks and checks for the result inside the page, so that the traffic
 * between test and browser doesn't count. The steps share one page and build on each other: the
 * list of candidates that the last timing opens is where the half-made selection is then ticked.
 */
import type { Page } from 'playwright-core';
import type { Cloud } from '../dev/cloud/index.ts';
import type { Figure } from '../tools/figures.ts';
import { countLongTasks, measureBest, measureInPage, openRoute } from './support/workplace.ts';

const EVENTS_PER_SECOND = 30;
const SECONDS = 15;
const ROUNDS = 3;
/**
 * The list of members waits 300 ms for further clicks, and then shows loading placeholders for
 * 100 ms. The figures don't include these delays.
 */
const INTENDED_DELAY_MS = 400;

/**
 * An omitted `name` or `text` becomes an empty string, which every text contains. The first button
 * is then clicked, and any element that matches `shown` ends the wait.
 */
type Change = { click: string; name?: string; shown: string; text?: string };

/**
 * Clicks the button whose text contains `name`. Returns the time in ms until an element that
 * contains `text` is on screen. `click` and `shown` are CSS selectors for the two elements.
 */
const measureChange = (page: Page, change: Change): Promise<number> =>
  page.evaluate(
    ({ click, name = '', shown, text = '' }) =>
      new Promise<number>((resolve) => {
        const buttons = [...document.querySelectorAll<HTMLElement>(click)];
        const start = performance.now();
        // The comparison respects case, so `Agent` doesn't match a button that reads "Senior
        // agent".
        buttons.find(({ textContent }) => textContent.includes(name))?.click();
        const resolveWhenShown = () => {
          const elements = [...document.querySelectorAll(shown)];
          const isShown = elements.some(({ textContent }) => textContent.includes(text));
          // The check runs just before a frame is drawn. Resolving in a timeout lets the time
          // include that drawing.
          if (isShown) setTimeout(() => resolve(performance.now() - start));
          else requestAnimationFrame(resolveWhenShown);
        };
        // Something that is on screen before the click would end the wait at the first frame.
        // Callers therefore first move to a state that lacks the expected text.
        requestAnimationFrame(resolveWhenShown);
      }),
    change,
  );

/** Simulates calls from clients and logins of colleagues. */
async function simulateEvents(page: Page, cloud: Cloud): Promise<void> {
  const { users, events } = cloud.scenario;
  // Leaves out the first 100 users. At 30 logins a second for 15 seconds, about 450 of the others
  // log in.
  const colleaguesToLogIn = [...users.values()].slice(100);
  const timer = setInterval(() => {
    const user = colleaguesToLogIn.shift();
    if (!user) return;
    const updatedUser = { ...user, lastLogin: new Date() };
    // Stores the login before announcing it, so that whoever reads the scenario on the event finds
    // the same data.
    users.set(user.guid, updatedUser);
    events.emit('users', { updated: [updatedUser] });
  }, 1000 / EVENTS_PER_SECOND);
  cloud.control.setActivity(EVENTS_PER_SECOND);
  await page.waitForTimeout(SECONDS * 1000);
  // Ends the stream of calls, which would otherwise slow down the timings that follow.
  cloud.control.setActivity(0);
  clearInterval(timer);
}

const roleButtons = 'app-roles-list button';
const roleTitle = 'app-role-viewer h2';
const memberItem = 'app-user-view';

export default async function rolesFigures(): Promise<Figure[]> {
  return measureInPage(async ({ cloud, page }) => {
    await openRoute(page, cloud, 'roles');
    await page.locator(memberItem).first().waitFor({ timeout: 120_000 });
    await page.waitForTimeout(10_000); // Gives the page time to load the clients.

    const openRole = (name: string) =>
      measureChange(page, { click: roleButtons, name, shown: roleTitle, text: name });
    const roleTime = await measureBest(ROUNDS, async () => {
      // Leaves the role that the previous round opened, so its title has to appear anew. The time
      // of this change is dropped.
      await openRole('Team 7');
      return openRole('Senior agent');
    });
    const agents = [...cloud.scenario.users.values()].filter(
      ({ roleId, isDeleted, isLegacy }) => roleId === 'TenantAgent' && !isDeleted && !isLegacy,
    );
    const membersTime = await measureBest(ROUNDS, async () => {
      await openRole('Administrator');
      // Waits until the administrators have replaced the previous list. Agents left over from the
      // last round would otherwise end the measurement too early.
      await page
        .locator(memberItem)
        .filter({ hasText: cloud.scenario.users.values().next().value?.firstName })
        .waitFor();
      return measureChange(page, {
        click: roleButtons,
        name: 'Agent',
        shown: memberItem,
        text: agents[0]?.lastName,
      });
    });
    const tasksWhileListing = await countLongTasks(page, () => simulateEvents(page, cloud));
    const assignButton = '.add button';
    const candidatesTime = await measureBest(ROUNDS, async () => {
      await openRole('Team 7'); // Resets the selection from the previous round.
      await openRole('Senior agent');
      // A trial click waits until the button can be clicked but doesn't click it, which keeps that
      // wait out of the measured time.
      await page.locator(assignButton).click({ trial: true });
      return measureChange(page, { click: assignButton, shown: 'app-user-option' });
    });
    // Positions count from zero, so this ticks the third, fifth and seventh checkbox and leaves
    // the selection unconfirmed while events arrive.
    for (const place of [2, 4, 6]) await page.getByRole('checkbox').nth(place).check();
    const tasksWhileSelecting = await countLongTasks(page, () => simulateEvents(page, cloud));
    const tasks = `tasks over 50 ms during ${EVENTS_PER_SECOND} events a second`;
    return [
      { name: 'a click on a role, until its rights show', value: roleTime, unit: 'ms', limit: 100 },
      {
        name: 'its members, after the pause for further clicks',
        value: membersTime - INTENDED_DELAY_MS,
        unit: 'ms',
        limit: 50,
      },
      {
        name: '"Assign a new user", until all candidates show',
        value: candidatesTime,
        unit: 'ms',
        limit: 100,
      },
      { name: `the list of members: ${tasks}`, value: tasksWhileListing, unit: 'times', limit: 0 },
      {
        name: `a half-made selection: ${tasks}`,
        value: tasksWhileSelecting,
        unit: 'times',
        limit: 0,
      },
    ];
  });
}
