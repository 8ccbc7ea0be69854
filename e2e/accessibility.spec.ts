/*
 * Runs axe-core inside the browser on pages, menus, dialogs and states of the softphone, and
 * checks directly what the tests don't leave to axe: where the focus goes, what is announced, and
 * what stays in view at high zoom. A test first brings the page into a state and waits for a sign
 * of it, then passes the page to `findViolations`. These checks are soft, so one violation doesn't
 * hide those of later states. Tests that place calls wait for the softphone's line first.
 */
import type { Page } from '@playwright/test';
import axe from 'axe-core';
import { findTwoClients, openClient } from './clients.ts';
import { expect, test } from './page.ts';
import { card, press, softphone, waitForLine } from './softphone.ts';

/**
 * These elements may have a low contrast: statuses have fixed colours, and counts of zero and the
 * inactive half of "AM" and "PM" are faded on purpose.
 */
const ignoredColours = 'app-status-label, app-status-badge, app-count-badge, app-time-input';
/** The rules for headings, landmarks and dialogs, which screen readers use for navigation. */
const navigationRules = [
  'aria-dialog-name',
  'landmark-no-duplicate-banner',
  'landmark-no-duplicate-main',
  'landmark-one-main',
  'page-has-heading-one',
];

/** Lists serious violations of WCAG A and AA, and all violations of the navigation rules. */
async function findViolations(page: Page): Promise<string[]> {
  // Defines `window.axe` in the page. This happens at each call, because a newly loaded document
  // no longer has it.
  await page.evaluate(axe.source);
  // The callback runs in the browser and can't reach this module's constants, so they are passed
  // as an argument. Only plain data can cross in either direction, which is why the result
  // consists of strings.
  return page.evaluate(
    async ({ ignoredColours, navigationRules }) => {
      const { axe: checker } = window as unknown as { axe: typeof axe };
      const tags = ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa'];
      // Axe doesn't count these rules among the WCAG ones, so the tags alone wouldn't select them.
      // The entries have the form `{ 'landmark-one-main': { enabled: true } }` and add the rules
      // to the tagged ones.
      const rules = Object.fromEntries(navigationRules.map((id) => [id, { enabled: true }]));
      // `elementRef` adds the DOM element to each node, which the contrast filter below needs for
      // `closest`.
      const { violations } = await checker.run({ runOnly: tags, rules, elementRef: true });
      // A moderate violation counts only if it belongs to a navigation rule. The result has one
      // string per affected element. Ignored elements and their descendants are skipped for
      // contrast only, so other violations inside them are still reported.
      return violations
        .filter(
          ({ id, impact }) =>
            impact === 'serious' || impact === 'critical' || navigationRules.includes(id),
        )
        .flatMap(({ id, help, nodes }) =>
          nodes
            .filter(({ element }) => id !== 'color-contrast' || !element?.closest(ignoredColours))
            .map(({ html }) => `${help}: ${html}`),
        );
    },
    { ignoredColours, navigationRules },
  );
}

// Turns animations off, because text has too little contrast while it fades in.
test.use({ contextOptions: { reducedMotion: 'reduce' } });

/**
 * The test visits these pages in addition to those that it finds in the header and its menus.
 */
const workbench = ['#/components', '#/components/kit', '#/components/graphs'];

test('every page and component can be used by keyboard and screen reader', async ({
  page,
  cloud,
  logIn,
}) => {
  test.slow(); // The test opens every page.
  await logIn('TenantAdmin');
  const links = page.locator('app-header a[href^="#/"], [role="menu"] a[href^="#/"]');
  // The header's own links are found again with each open menu, and the set drops these
  // duplicates. The type allows null because `getAttribute` can return it.
  const pages = new Set<string | null>();
  // `all()` below doesn't wait for elements, so without this line it could return an empty list
  // while the header is still missing.
  await page.locator('app-current-user-menu').waitFor();
  for (const menu of await page.locator('app-header [aria-haspopup="menu"]').all()) {
    await menu.press('Enter');
    await page.getByRole('menu').waitFor();
    expect.soft(await findViolations(page), `menu ${await menu.textContent()}`).toEqual([]);
    // The links have to be collected while the menu is open, because it is removed from the page
    // when it closes.
    for (const link of await links.all()) pages.add(await link.getAttribute('href'));
    await page.keyboard.press('Escape');
    // Two menus at once would make the `menu` locator ambiguous in the next round.
    await page.getByRole('menu').waitFor({ state: 'detached' });
  }
  // Without this check, the test could pass even if it had found no links and thus opened hardly
  // any pages.
  expect([...pages]).toContain('#/agent');
  // The pages that show the console differ only in the frame's content, so one of them is enough.
  for (const path of [...pages].filter((path) => path?.startsWith('#/legacy/')).slice(1)) {
    // `slice(1)` spares the first match: of three such paths, two are deleted. The loop runs over
    // a copy, so it can change the set.
    pages.delete(path);
  }
  for (const path of [...pages, ...workbench]) {
    await page.goto('about:blank'); // Removes the previous page.
    await page.goto(`${cloud.address}/ContactCenter/${path}`);
    // `attached` also accepts a heading that isn't visible.
    await page.locator('h1').first().waitFor({ state: 'attached' });
    await page.waitForLoadState('networkidle');
    expect.soft(await findViolations(page), path ?? '').toEqual([]);
  }
});

test('the softphone with two calls works by keyboard and screen reader, also its menus', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const businessNumber = '+15125550100';
  cloud.telephony.placeCall({ userGuid, from: '+15125558001', businessNumber });
  await press(page, 'Answer');
  // The first call must be active before the second one arrives, because the test needs the choice
  // to hold one call and answer the other.
  await card(page).getByRole('button', { name: 'Mute' }).waitFor();
  cloud.telephony.placeCall({ userGuid, from: '+15125558002', businessNumber });
  await card(page).getByRole('button', { name: 'Hold & Answer' }).waitFor();
  expect.soft(await findViolations(page), 'a second call rings').toEqual([]);
  await press(page, 'Hold & Answer');
  await press(page, 'Settings');
  await page.getByRole('dialog', { name: 'Sound settings' }).waitFor();
  expect.soft(await findViolations(page), 'settings').toEqual([]);
  await page.keyboard.press('Escape');
  await press(page, 'Add to Call');
  await softphone(page).getByRole('textbox', { name: 'Phone number' }).fill('512');
  // Waits for a search result, so that the check covers the list and not just the text field.
  await softphone(page).getByRole('listitem').first().waitFor();
  await page.mouse.move(0, 0); // Closes a tooltip that covers the keys.
  await expect(page.getByRole('tooltip')).toHaveCount(0);
  expect.soft(await findViolations(page), 'search').toEqual([]);
});

test('dialogs, editors and a supervised call work by keyboard, screen reader and high contrast', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await waitForLine(cloud);
  const openPage = async (path: string) => {
    await page.goto(`${cloud.address}/ContactCenter/#/${path}`);
    await page.waitForLoadState('networkidle');
  };
  // Presses Enter instead of clicking, which also proves that the button works by keyboard. If
  // several buttons match the name, the first one is used.
  const pressButton = (name: string | RegExp) =>
    page.getByRole('button', { name }).first().press('Enter');
  const expectNoViolations = async (what: string) =>
    expect.soft(await findViolations(page), what).toEqual([]);

  await pressButton('Help');
  await page.getByRole('menuitem', { name: 'About' }).press('Enter');
  await page.getByRole('dialog', { name: /^About/ }).waitFor();
  await expectNoViolations('about');
  await page.keyboard.press('Escape');
  // Clients from a CRM can only be renamed in the CRM, so the test opens a different client.
  await openClient(page, findTwoClients(cloud)[0]);
  await page.locator('app-name-input').getByRole('button', { name: 'Edit' }).press('Enter');
  await page.getByRole('textbox', { name: 'First name' }).waitFor();
  await expectNoViolations('name of a client');

  await openPage('supervisor');
  await page.locator('app-realtime-call-item').nth(1).getByLabel('Listen').press('Enter');
  await card(page).getByRole('button', { name: 'Leave call' }).waitFor();
  await expectNoViolations('supervised call');
  await press(page, 'Leave call');
  // The accessibility checker doesn't see forced colours, so the test checks the icons itself.
  await page.emulateMedia({ forcedColors: 'active' });
  // Returns the label of the button around each white icon, so that a failure shows which one is
  // wrong. An icon outside a button appears as undefined and fails the check too.
  const listWhiteIcons = () =>
    page
      .locator('.app-icon > svg')
      .evaluateAll((icons) =>
        icons
          .filter((icon) => getComputedStyle(icon).fill === 'rgb(255, 255, 255)')
          .map((icon) => icon.closest('button')?.ariaLabel),
      );
  await expect.poll(listWhiteIcons).toEqual([]);
  // The checks that follow should see the page's normal colours again.
  await page.emulateMedia({ forcedColors: 'none' });

  await openPage('reports');
  await pressButton('Columns');
  await page.getByRole('dialog', { name: 'Columns' }).waitFor();
  await expectNoViolations('columns');
  await page.keyboard.press('Escape');
  await openPage('members');
  // Controls are faded until the list has loaded.
  await page.locator('app-user-list-item').first().waitFor();
  await pressButton('Bulk invite');
  await page.getByRole('dialog').waitFor();
  await expectNoViolations('invitations');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await openPage('members/invite');
  // Waits until the link is no longer marked as disabled, because faded controls could fail the
  // contrast rule.
  await expect(page.getByRole('link', { name: 'Cancel' })).not.toHaveClass(/disabled/);
  await expectNoViolations('member');
  await openPage('dialer');
  await pressButton('Create campaign');
  await page.getByRole('textbox', { name: 'Campaign name' }).waitFor();
  await page.waitForLoadState('networkidle');
  await expectNoViolations('campaign');
});

test('Tab leaves the list in one step, and the focus stays nearby when its element disappears', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const rows = page.getByRole('listitem').getByRole('button');
  await rows.first().focus();
  await page.keyboard.press('ArrowDown');
  await expect(rows.nth(1)).toBeFocused();
  await page.keyboard.press('Tab');
  // The arrow key moved the focus within the list, but Tab must leave it altogether instead of
  // going to the next row.
  await expect(page.getByRole('list').locator(':focus')).toHaveCount(0);

  // The focus must leave the "Answer" button. Otherwise a second press would end the call.
  const from = '+15125558001';
  cloud.telephony.placeCall({ userGuid, from, businessNumber: '+15125550100' });
  await card(page).getByRole('button', { name: 'Answer' }).press('Enter');
  await expect(card(page)).toBeFocused();
  await card(page).getByRole('button', { name: 'Settings' }).press('Enter');
  await expect(page.getByRole('slider', { name: 'Microphone' })).toBeFocused();
  await page.keyboard.press('Escape');
  await card(page).getByRole('button', { name: 'Hang up' }).press('Enter');
  // The focused button disappears with the call's card, so the focus has to move to the
  // surrounding group.
  await expect(page.getByRole('group', { name: 'Softphone' })).toBeFocused();
});

test('a screen reader announces messages and calls, and names the person that buttons belong to', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const [client, other] = findTwoClients(cloud);
  const [from, businessNumber] = [client.phone, '+15125550100'];
  const announcements = page.locator('[aria-live]');
  // `exact` matters here: without it, "Transfer" would also match "Transfer to Voicemail". The
  // group's name selects the person, since several groups can contain a button of the same name.
  const find = (group: string, name: string) =>
    page.getByRole('group', { name: group }).getByRole('button', { name, exact: true });
  await openClient(page, client);
  // Old messages aren't announced.
  await expect(announcements.filter({ hasText: client.name })).toHaveCount(0);
  cloud.control.receiveMessage({ from: other.phone, to: businessNumber, text: 'Somebody else' });
  cloud.control.receiveMessage({ from, to: businessNumber, text: 'Are you there?' });
  // Checks for `toBeAttached` instead of visibility, because text for screen readers may be hidden
  // from view.
  await expect(
    announcements.getByText(`New message from ${client.name}: Are you there?`),
  ).toBeAttached();

  cloud.telephony.placeCall({ userGuid, from, businessNumber });
  await expect(announcements.getByText(`Incoming call: ${client.name}`)).toBeAttached();
  await find(`Call with ${client.name}`, 'Answer').click();
  cloud.telephony.placeCall({ userGuid, from: other.phone, businessNumber });
  await find(`Call with ${other.name}`, 'Transfer to Voicemail').click();
  await find(`Call with ${client.name}`, 'Transfer').click();
  const colleague = page.locator('app-webphone-contact-screen-item b').first();
  // The name is read from the page, so the test doesn't depend on which colleague comes first.
  await expect(find((await colleague.textContent()) ?? '', 'Transfer')).toBeAttached();

  await page.goto(`${cloud.address}/ContactCenter/#/supervisor`);
  const agent = page.locator('app-realtime-call-item .agent .name').first();
  await expect(find((await agent.textContent()) ?? '', 'Listen')).toBeVisible();
});

test('a link scrolls its client into view in the list, also with reduced motion', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  // Opens the link while the list is still too short to scroll to the client.
  await page.getByRole('list').getByRole('listitem').first().waitFor();
  // The reduced motion from `test.use` above applies to this test as well.
  await openClient(page, findTwoClients(cloud)[1]);
});

test('at 200 % zoom, "Hang up" and the member list stay reachable', async ({
  page,
  cloud,
  logIn,
}) => {
  // Zoom of 200 % halves the size in CSS pixels, so this corresponds to a window of 1920 × 1080.
  await page.setViewportSize({ width: 960, height: 540 });
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const campaignName = 'Maintenance plan renewals';
  cloud.telephony.placeCampaignCall({ userGuid, campaignName, record: 3 });
  await press(page, 'Call');
  const hangUp = card(page).getByRole('button', { name: 'Hang up' });
  // A ratio of 1 demands that the whole button is visible. By default, a small part of it would be
  // enough.
  await expect(hangUp).toBeInViewport({ ratio: 1 });

  await page.setViewportSize({ width: 960, height: 700 });
  // Takes the first campaign. It is undefined if the scenario has none, hence the `?.` below.
  const [campaign] = cloud.scenario.dialer.campaigns.values();
  await page.goto(`${cloud.address}/ContactCenter/#/dialer/campaigns/${campaign?.campaignId}`);
  await expect(page.getByRole('button', { name: 'Save', exact: true })).toBeInViewport({
    ratio: 1,
  });
  // The call is still active, so its button must stay in view next to the campaign's "Save"
  // button.
  await expect(hangUp).toBeInViewport({ ratio: 1 });

  // This corresponds to 1280 × 720 at 200 %. Here the button may need scrolling, but it must then
  // fit completely.
  await page.setViewportSize({ width: 640, height: 360 });
  await hangUp.scrollIntoViewIfNeeded();
  await expect(hangUp).toBeInViewport({ ratio: 1 });
  await page.goto(`${cloud.address}/ContactCenter/#/members`);
  const member = page.locator('app-user-list-item').first();
  await member.scrollIntoViewIfNeeded();
  await expect(member.getByRole('link')).toBeInViewport();
});
