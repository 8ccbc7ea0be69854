/*
 * Drives the application in a browser through first login, header notices, logout, page loading,
 * focus, framed console pages and calls in two windows. The tests steer the simulated cloud and
 * watch the page react: they edit `cloud.scenario`, add rules through `cloud.control` or place
 * calls through `cloud.telephony`, then compare what the page shows with what the cloud recorded.
 * Data that the page reads while it loads has to be changed before the page is opened. Reads of
 * the scenario don't wait by themselves, so they follow an expectation that does.
 */
import type { Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';
import { logOut, signIn, type User } from './cloud.ts';
import { expect, test } from './page.ts';
import { card, press, softphone, waitForLine } from './softphone.ts';

/**
 * Takes the first match in the order of the map. It throws instead of returning undefined, so a
 * changed scenario fails here and not later at `user.email`.
 */
const findUser = (cloud: Cloud, isWanted: (user: User) => boolean): User => {
  const user = [...cloud.scenario.users.values()].find(isWanted);
  if (!user) throw new Error('The scenario has no such user');
  return user;
};

/**
 * Not narrowed to one item on purpose of use: Playwright refuses to click or read text when a
 * locator matches several elements, so each use below also checks that two notices aren't shown at
 * once.
 */
const notice = (page: Page) => page.locator('app-header-notification-item');

test('a new employee completes the first steps, corrects a refused address, and continues after a reload', async ({
  page,
  cloud,
}) => {
  // A user in state 1 starts with the time zone, as the steps below show. The next test sets state
  // 2 to start at the address.
  const user = findUser(cloud, ({ onboardingState }) => onboardingState === 1);
  const confirm = page.getByRole('button', { name: 'Confirm' });
  await page.goto(`${cloud.address}/ContactCenter/`);
  await page.getByLabel('E-mail').fill(user.email);
  await page.getByLabel('Password').fill(user.password);
  await page.keyboard.press('Enter');
  await page.getByRole('link', { name: 'Get started' }).click();
  await expect(page.getByRole('button', { name: 'Time zone' })).toHaveText(/Central Time/);
  await page.getByRole('button', { name: 'Time zone' }).click();
  await page.getByRole('menuitem', { name: /Eastern Time/ }).click();
  await confirm.click();
  await expect(page.getByRole('heading', { name: /emergency cases/ })).toBeVisible();
  // Read once, without polling, because the heading above shows that the page has moved on. The
  // user is looked up again by guid, since an entry of the map can be replaced by a new object, as
  // the next test does.
  expect(cloud.scenario.users.get(user.guid)?.timezone).toBe('America/New_York');

  // The reload must resume at the address, not at the time zone, and "Confirm" stays disabled
  // while the address is empty.
  await page.reload();
  await expect(confirm).toBeDisabled();
  for (const [label, text] of [
    ['Street Number', '35-75'],
    ['Street Name', 'Elm Street'],
    ['City', 'Austin'],
    ['State', 'tex'],
    ['Zip', '78701'],
  ] as const) {
    await page.getByLabel(label).click();
    await page.getByLabel(label).fill(text);
    // Leaves the field as a user would, so that handling tied to the loss of focus runs too.
    await page.keyboard.press('Tab');
  }
  await confirm.click();
  await expect(page.getByRole('alert')).toContainText('We were not able to update');
  // The refused address can't be sent again unchanged. The click below waits for an enabled
  // button, so it also proves that editing the number is enough to enable it.
  await expect(confirm).toBeDisabled();
  await page.getByLabel('Street Number').fill('3575');
  await confirm.click();
  await expect(page).toHaveURL(/#\/agent/);
  await expect(page.locator('app-current-user-menu')).toBeVisible();
  // The state was typed as "tex" but must be stored as "TX". `toMatchObject` ignores the other
  // fields of the address.
  const address = { house_number: '3575', state_code: 'TX' };
  expect(cloud.scenario.users.get(user.guid)?.emergencyAddress).toMatchObject(address);

  // Going back must not lead a user who has finished into the first steps again.
  await page.goBack();
  await expect(page).toHaveURL(/#\/agent/);
  await expect(page.locator('app-current-user-menu')).toBeVisible();
});

test('an employee outside the US needs no emergency address', async ({ page, cloud }) => {
  const user = findUser(cloud, ({ onboardingState }) => onboardingState === 1);
  // Stores a changed copy before the page is opened, so the login already finds the user at the
  // address step.
  cloud.scenario.users.set(user.guid, { ...user, onboardingState: 2 });
  await page.goto(`${cloud.address}/ContactCenter/`);
  await page.getByLabel('E-mail').fill(user.email);
  await page.getByLabel('Password').fill(user.password);
  await page.keyboard.press('Enter');
  await page.getByLabel(/I reside in another country/).check();
  // The application must open even if it can't load the changed configuration.
  cloud.control.addRule({ path: '*/contactcenter/config', answer: { status: 503 } });
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page).toHaveURL(/#\/agent/);
  expect(cloud.scenario.users.get(user.guid)?.isOutsideUs).toBe(true);
});

test.describe('on a computer in another time zone', () => {
  // Changes the time zone of the browser, not of the user's profile. The mismatch causes the last
  // notice in the test.
  test.use({ timezoneId: 'Asia/Tokyo' });

  test('notices appear one after another, each with its own action', async ({ page, cloud }) => {
    const user = findUser(cloud, ({ roleId }) => roleId === 'TenantAdmin');
    // Having no address and not being marked as outside the US leads to the E911 notice; the
    // manager set below leads to the reseller notice. Both are in place before the login.
    const withoutAddress = { emergencyAddress: null, isOutsideUs: false };
    cloud.scenario.users.set(user.guid, { ...user, ...withoutAddress });
    cloud.scenario.settings.manager = {
      managerRole: 'ResellerUser',
      managerUserId: '1',
      managerName: 'Ann Reseller',
    };
    await page.goto(`${cloud.address}/ContactCenter/`);
    await signIn(page, cloud);
    await notice(page).waitFor();
    await expect(notice(page)).toContainText('confirm your E911 address');
    // Following the link doesn't dismiss the notice. It has to be closed before the next one
    // appears.
    await notice(page).getByRole('link', { name: 'Go to Profile' }).click();
    await expect(page).toHaveURL(/edit\?self_mode=true$/);

    await notice(page).getByRole('button', { name: 'Close' }).click();
    await expect(notice(page)).toContainText('as Reseller User');
    await expect(notice(page)).toContainText('Ann Reseller');

    // The role changes while the reseller notice is still open, and the new notice must take its
    // place. After "Reload" the sequence starts again from the E911 address, although that notice
    // was closed before.
    cloud.control.changeRole({ userGuid: user.guid, roleId: 'TenantManager' });
    await expect(notice(page)).toContainText('Your account permissions have been changed');
    await notice(page).getByRole('button', { name: 'Reload' }).click();
    await expect(notice(page)).toContainText('confirm your E911 address');
    await notice(page).getByRole('button', { name: 'Close' }).click();
    await expect(notice(page)).toContainText('as Reseller User');
    await notice(page).getByRole('button', { name: 'Close' }).click();
    await expect(notice(page)).toContainText("Time setting on your computer doesn't fit");
    await notice(page).getByRole('link', { name: 'Change' }).click();
    await expect(page).toHaveURL(/\/profile$/);
    await notice(page).getByRole('button', { name: 'Close' }).click();
    await expect(notice(page)).toHaveCount(0);

    // Closed notices return after a reload, so the first "Close" belongs to the E911 notice and
    // "Quit" to the reseller notice behind it. Quitting removes the manager and starts the notices
    // from the beginning.
    await page.reload();
    await notice(page).getByRole('button', { name: 'Close' }).click();
    await notice(page).getByRole('link', { name: 'Quit' }).click();
    await expect(notice(page)).toContainText('confirm your E911 address');
    expect(cloud.scenario.settings.manager).toBeNull();
  });
});

/**
 * Runs in the browser through `page.evaluate`, which passes on only the function's source. It
 * therefore can't use variables or imports of this file.
 */
const countTokens = () =>
  Object.keys(localStorage).filter((key) => /^contact-center-.*-token$/.test(key)).length;

test('logging out deletes all tokens, unless the user stays on the page', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await page.evaluate(() => {
    // Makes the browser ask before the page is left. The handler disappears with the page on
    // reload, so the second logout below meets no question.
    onbeforeunload = (event) => event.preventDefault();
  });
  // The wait must start before the logout, because the question appears during it and blocks the
  // page until it is answered. Awaiting it first would hang.
  const staying = page.waitForEvent('dialog').then((question) => question.dismiss());
  await logOut(page);
  await staying;
  expect(await page.evaluate(countTokens)).toBe(3);
  // The handler is still in place, so the reload asks as well. That the user is still logged in
  // afterwards shows that the kept tokens work.
  page.once('dialog', (question) => question.accept());
  await page.reload();
  await expect(page.locator('app-current-user-menu')).toBeVisible();

  await logOut(page);
  await expect(page.getByLabel('Password')).toBeVisible();
  expect(await page.evaluate(countTokens)).toBe(0);
  await page.goto(`${cloud.address}/ContactCenter/`);
  await expect(page.getByLabel('Password')).toBeVisible();
});

test('a page whose code was replaced by a new version opens after a reload', async ({
  page,
  logIn,
}) => {
  await logIn();
  await expect(page.locator('app-current-user-menu')).toBeVisible();
  // Affects only chunks requested from now on, such as those of a page that is loaded on demand.
  // Set before the login, it could break the start of the application.
  await page.route('**/chunk-*.js', (route) => route.fulfill({ status: 404 }));
  await page.getByRole('link', { name: 'Reports' }).click();
  const alert = page.getByRole('alert').filter({ hasText: 'could not be opened' });
  await expect(alert).toBeVisible();
  // Has to come before "Reload", or the reloaded application would fail to get its chunks again.
  await page.unrouteAll();
  await alert.getByRole('button', { name: 'Reload' }).click();
  await expect(page.locator('app-reports-page')).toBeVisible();
});

test('no focus outline surrounds a page when the focused field disappears', async ({
  page,
  cloud,
  logIn,
}) => {
  // Lists the tag names of elements with a solid outline at this moment. It doesn't wait, so the
  // focus must have settled before it is called.
  const listOutlined = () =>
    page
      .locator('body, body *')
      .evaluateAll((elements) =>
        elements
          .filter((element) => getComputedStyle(element).outlineStyle === 'solid')
          .map(({ localName }) => localName),
      );
  await logIn('TenantAdmin');
  await waitForLine(cloud);
  await page.goto(`${cloud.address}/ContactCenter/#/supervisor`);
  const calls = page.locator('app-realtime-call-item');
  // Uses the keyboard because browsers show `:focus-visible` styles after keyboard input. After a
  // mouse click, an unwanted outline could stay unnoticed.
  await calls.first().getByRole('button', { name: 'Listen' }).press('Enter');
  await expect(softphone(page).getByRole('button', { name: 'Leave call' })).toBeVisible();
  const message = page.getByRole('textbox', { name: 'Message' });
  await message.pressSequentially('On my way');
  const supervisedCall = cloud.scenario.journal
    .liveCalls()
    .find(({ supervisors }) => supervisors.length > 0);
  // Ends the call while its message field has the focus. The field disappears, and the focus must
  // move to something visible inside `main` instead of getting lost.
  cloud.control.stepCall({ guid: supervisedCall?.guid ?? '', step: 'completed' });
  await expect(message).toHaveCount(0);
  await expect(page.locator('main :focus')).toBeVisible();
  expect(await listOutlined()).toEqual([]);

  await page.getByRole('link', { name: 'Reports' }).click();
  await page.getByRole('searchbox').first().pressSequentially('Ann');
  await page.goBack();
  await expect(page.getByRole('main')).toBeFocused();
  expect(await listOutlined()).toEqual([]);
});

test('a page of the console opens in a frame and can send messages to the application', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await page.getByRole('button', { name: 'Team' }).click();
  await page.getByRole('menuitem', { name: 'Workgroups' }).click();
  const frame = page.frameLocator('iframe[title="Web console"]');
  await expect(frame.getByRole('heading', { name: 'Workgroups' })).toBeVisible();
  const ask = (label: string) => frame.getByRole('button', { name: label }).click();

  await ask('Show a notice');
  await expect(page.getByText('Changes saved')).toBeVisible();
  await ask('Open the dial pad');
  await expect(page.locator('app-webphone')).toContainText('+1 512 555 1000');
  // Clears the earlier requests, so the count of 1 below covers only the reload of notifications
  // that the message from the frame causes.
  cloud.control.forgetRequests();
  await ask('Profile was saved');
  await expect.poll(() => cloud.control.requests('/v4/notifications')).toHaveLength(1);
  await ask('Go to the agent page');
  await expect(page).toHaveURL(/#\/agent/);

  await page.goBack();
  await ask('Log out');
  await expect(page.getByLabel('Password')).toBeVisible();
  expect(await page.evaluate(countTokens)).toBe(0);
});

test("a login in a framed page returns to that page and doesn't open a second application", async ({
  page,
  cloud,
  logIn,
  context,
}) => {
  const user = await logIn();
  const framedRequests: string[] = [];
  // Collects API requests from frames other than the main one. An application that started inside
  // the console's frame would show up here.
  page.on('request', (request) => {
    if (!request.url().includes('/v4/') || request.frame() === page.mainFrame()) return;
    framedRequests.push(request.url());
  });
  // Ends the console's session but leaves the tokens in `localStorage`, so only the frame asks for
  // a login.
  await context.clearCookies();
  await page.getByRole('link', { name: 'Numbers' }).click();
  const frame = page.frameLocator('iframe[title="Web console"]');
  await frame.getByLabel('E-mail').fill(user.email);
  await frame.getByLabel('Password').fill(user.password);
  await frame.getByLabel('Password').press('Enter');
  await expect(frame.getByRole('heading', { name: 'Business numbers' })).toBeVisible();

  const location = '/ContactCenter/agent';
  // Redirects a console page to the application itself. The page must try twice, then show an
  // error instead of opening the application in the frame.
  cloud.control.addRule({ path: '/Panel/Flows*', answer: { status: 302, headers: { location } } });
  cloud.control.forgetRequests();
  await page.getByRole('link', { name: 'Call flow' }).click();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  expect(cloud.control.requests('/Panel/Flows*')).toHaveLength(2);
  expect(framedRequests).toEqual([]);
});

test('a call rings in all windows, and only the window that answers gets it', async ({
  page,
  cloud,
  logIn,
  context,
}) => {
  const { guid: userGuid } = await logIn('TenantAgent');
  await waitForLine(cloud);
  const second = await context.newPage();
  // Empties the array itself, so that entries from the first window are gone before the wait for
  // the second window's line.
  cloud.telephony.sipLog().length = 0;
  await second.goto(page.url());
  await waitForLine(cloud);

  const [from, businessNumber] = ['+15125558001', '+15125550100'];
  const answer = (window: Page) => card(window).getByRole('button', { name: 'Answer' });
  const isIdle = (window: Page) =>
    expect(softphone(window).getByRole('button', { name: 'Dial pad' })).toBeVisible();
  cloud.telephony.placeCall({ userGuid, from, businessNumber });
  await expect(answer(second)).toBeVisible();
  await press(page, 'Answer');
  await isIdle(second);
  await expect(card(page).getByRole('button', { name: 'Hang up' })).toBeVisible();
  cloud.telephony.leave(from);
  await isIdle(page);

  cloud.telephony.placeCall({ userGuid, from, businessNumber });
  await expect(answer(page)).toBeVisible();
  await press(second, 'Decline');
  await isIdle(page);

  // Campaign calls can be answered automatically, so they ring in only one window.
  const campaignName = 'Maintenance plan renewals';
  cloud.telephony.placeCampaignCall({ userGuid, campaignName, record: 1 });
  // Comes before the check of the first window, which would pass at once if nothing had rung yet.
  await expect(card(second)).toContainText(campaignName);
  await isIdle(page);
  await press(second, 'Skip');
  await isIdle(second);

  cloud.telephony.placeCall({ userGuid, from, businessNumber });
  await expect(answer(second)).toBeVisible();
  // Closes a window while it rings. The call must remain answerable in the other one, and later
  // calls must still arrive there.
  await second.close();
  await press(page, 'Answer');
  await expect(card(page).getByRole('button', { name: 'Hang up' })).toBeVisible();
  cloud.telephony.leave(from);
  await isIdle(page);
  cloud.telephony.placeCall({ userGuid, from, businessNumber });
  await expect(answer(page)).toBeVisible();
});
