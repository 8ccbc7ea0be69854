import type { Page } from 'playwright-core';
import type { Cloud } from '../dev/cloud/index.ts';
import type { Figure } from '../tools/figures.ts';
import { countLongTasks, measureBest, measureInPage, openRoute } from './support/workplace.ts';

const EVENTS_PER_SECOND = 30;
const SECONDS = 15;
const ROUNDS = 3;
/**
 * The delays that the list itself causes: a pause after clicks, and the
 * delay of the loading placeholder.
 */
const MEMBERS_PAUSE_MS = 400;

type Change = { click: string; name?: string; shown: string; text?: string };

/** Returns the ms from a click until an element with the text is on screen. */
const measureChange = (page: Page, change: Change): Promise<number> =>
  page.evaluate(
    ({ click, name = '', shown, text = '' }) =>
      new Promise<number>((resolve) => {
        const buttons = [...document.querySelectorAll<HTMLElement>(click)];
        const start = performance.now();
        buttons.find(({ textContent }) => textContent.includes(name))?.click();
        const look = () => {
          const elements = [...document.querySelectorAll(shown)];
          const isShown = elements.some(({ textContent }) => textContent.includes(text));
          if (isShown) setTimeout(() => resolve(performance.now() - start));
          else requestAnimationFrame(look);
        };
        requestAnimationFrame(look);
      }),
    change,
  );

/** Simulates calls from clients and logins of colleagues. */
async function simulateEvents(page: Page, cloud: Cloud): Promise<void> {
  const { users, events } = cloud.scenario;
  const colleagues = [...users.values()].slice(100);
  const timer = setInterval(() => {
    const user = colleagues.shift();
    if (!user) return;
    const updated = { ...user, lastLogin: new Date() };
    users.set(user.guid, updated);
    events.emit('users', { updated: [updated] });
  }, 1000 / EVENTS_PER_SECOND);
  cloud.control.setActivity(EVENTS_PER_SECOND);
  await page.waitForTimeout(SECONDS * 1000);
  cloud.control.setActivity(0);
  clearInterval(timer);
}

const roles = 'app-roles-list button';
const rights = 'app-role-viewer h2';
const member = 'app-user-view';

export default async function rolesFigures(): Promise<Figure[]> {
  return measureInPage(async ({ cloud, page }) => {
    await openRoute(page, cloud, 'roles');
    await page.locator(member).first().waitFor({ timeout: 120_000 });
    await page.waitForTimeout(10_000); // The clients are still loading.

    const open = (name: string, shown = rights, text = name) =>
      measureChange(page, { click: roles, name, shown, text });
    const roleTime = await measureBest(ROUNDS, async () => {
      await open('Team 7');
      return open('Senior agent');
    });
    const agents = [...cloud.scenario.users.values()].filter(
      ({ roleId, isDeleted, isLegacy }) => roleId === 'TenantAgent' && !isDeleted && !isLegacy,
    );
    const membersTime = await measureBest(ROUNDS, async () => {
      await open('Administrator');
      await page
        .locator(member)
        .filter({ hasText: cloud.scenario.users.values().next().value?.firstName })
        .waitFor();
      return open('Agent', member, agents[0]?.lastName);
    });
    const listed = await countLongTasks(page, () => simulateEvents(page, cloud));
    const assign = '.add button';
    const candidatesTime = await measureBest(ROUNDS, async () => {
      await open('Team 7'); // Resets the selection of the last round.
      await open('Senior agent');
      await page.locator(assign).click({ trial: true });
      return measureChange(page, { click: assign, shown: 'app-user-option' });
    });
    for (const place of [2, 4, 6]) await page.getByRole('checkbox').nth(place).check();
    const selecting = await countLongTasks(page, () => simulateEvents(page, cloud));
    const tasks = `tasks over 50 ms during ${EVENTS_PER_SECOND} events a second`;
    return [
      { name: 'a click on a role, until its rights show', value: roleTime, unit: 'ms', limit: 100 },
      {
        name: 'its members, after the pause for further clicks',
        value: membersTime - MEMBERS_PAUSE_MS,
        unit: 'ms',
        limit: 50,
      },
      {
        name: '"Assign a new user", until all candidates show',
        value: candidatesTime,
        unit: 'ms',
        limit: 100,
      },
      { name: `the list of members: ${tasks}`, value: listed, unit: 'times', limit: 0 },
      { name: `a half-made selection: ${tasks}`, value: selecting, unit: 'times', limit: 0 },
    ];
  });
}
