/*
 * Tests logging in and out, the renewal of tokens and several windows that share one browser
 * session. The tests drive real pages against a simulated cloud, whose control object refuses
 * tokens, changes or delays answers and records requests. Pages of one context share their
 * storage, so a login or logout in one window affects the others. Many checks therefore depend on
 * order: recorded requests are cleared just before the step under test, and waits for events start
 * before the action that causes them.
 */
import type { Page } from '@playwright/test';
import { logOut, signIn } from './cloud.ts';
import { expect, test } from './page.ts';
import { press, waitForLine } from './softphone.ts';

// Ordinary browsers keep closed pages in memory for the Back button, but Playwright disables that.
test.use({
  launchOptions: [
    async ({ launchOptions }, use) =>
      use({ ...launchOptions, ignoreDefaultArgs: ['--disable-back-forward-cache'] }),
    { scope: 'worker' },
  ],
});

/** Makes the stored access token look expired, so that the page must refresh it. */
const expireAccessToken = (page: Page) =>
  page.evaluate(() => {
    const name = 'contact-center-access-token';
    const record = JSON.parse(localStorage.getItem(name) ?? '{}');
    // The other fields of the record stay as they are. The date is stored as the text
    // 1970-01-01T00:00:00.000Z, which is always in the past.
    localStorage.setItem(name, JSON.stringify({ ...record, expDate: new Date(0) }));
  });

test('the token of a login stays neither in the address nor in the browser history', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await expect(page).toHaveURL(/#\/agent$/);
  // The console redirects signed-in users to the application with a new token.
  const answer = await page.request.get(`${cloud.address}/Panel`, { maxRedirects: 0 });
  // The redirect isn't followed, so the new token can be read from its target. Without a location
  // header, new URL('') throws and the test stops here.
  const token = new URL(answer.headers()['location'] ?? '').searchParams.get('webtoken');
  // This blank page is the history entry that Back must reach. If the application added an entry
  // when it removed the token from the address, Back would lead to the address with the token
  // instead.
  await page.goto('about:blank');
  await page.goto(`${cloud.address}/ContactCenter/#/statuses?webtoken=${token}&from=console`);
  await expect(page).toHaveURL(/#\/statuses\?from=console$/);
  await expect(page.locator('app-header')).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL('about:blank');
});

// Both roles open the supervisor's address at the end. The administrator stays there, while the
// agent must be sent back to the agent workplace.
for (const [roleId, workplace] of [
  ['TenantAdmin', 'supervisor'],
  ['TenantAgent', 'agent'],
] as const) {
  test(`${roleId} starts at the ${workplace} workplace`, async ({ page, cloud }) => {
    await page.goto(`${cloud.address}/ContactCenter/`);
    await signIn(page, cloud, roleId);
    await expect(page).toHaveURL(new RegExp(`#/${workplace}$`));
    await page.goto(`${cloud.address}/ContactCenter/#/supervisor`);
    await expect(page).toHaveURL(new RegExp(`#/${workplace}$`));
  });
}

test('ten requests with an expired access token cause only one refresh', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  // While the page is still loading, one of its own requests might refresh the token.
  await page.waitForLoadState('networkidle');
  await expireAccessToken(page);
  // Requests from the start of the page must not count below, so the record is cleared after
  // loading has finished.
  cloud.control.forgetRequests();
  await page.evaluate(async () => {
    // No page sends ten requests at once, so the test calls a service of the development build.
    type Api = { getConfig(): Promise<unknown> };
    type Root = { configStateQuery: { configStore: { configApiService: Api } } };
    const { ng } = window as unknown as { ng: { getComponent(element: Element | null): Root } };
    const { configApiService } = ng.getComponent(document.querySelector('app-root'))
      .configStateQuery.configStore;
    // All ten calls start before any of them is answered, so each of them meets the expired token.
    await Promise.all(Array.from({ length: 10 }, () => configApiService.getConfig()));
  });
  const bodies = cloud.control.requests('/v4/auth/token').map(({ body }) => String(body));
  // The list must hold exactly one entry, and the final dot in the pattern demands a refresh token
  // that isn't empty.
  expect(bodies).toEqual([expect.stringMatching(/^grant_type=refresh_token&refresh_token=./)]);
  const loads = cloud.control.requests('/v4/tenantservice/*');
  // Ten answers with status 200 show that no call was lost, refused or repeated.
  expect(loads.map(({ status }) => status)).toEqual(Array(10).fill(200));
});

test('a refused refresh falls back to the web token', async ({ page, cloud, logIn }) => {
  await logIn();
  const address = page.url();
  await page.goto('about:blank'); // Stops this page from sending further requests.
  cloud.control.refuseTokens(['access', 'refresh']);
  cloud.control.forgetRequests();
  await page.goto(address);
  await expect(page.locator('app-header')).toBeVisible();
  // Only the first form field and the status are kept, so
  // 'grant_type=refresh_token&refresh_token=...' with a refusal becomes
  // ['grant_type=refresh_token', 401]. The list keeps the order, so the web token must come
  // second.
  const grants = cloud.control
    .requests('/v4/auth/token')
    .map(({ body, status }) => [String(body).split('&')[0], status]);
  expect(grants).toEqual([
    ['grant_type=refresh_token', 401],
    ['grant_type=web_token', 200],
  ]);
});

test("a page whose tokens don't work returns to the login with growing pauses, and not in an endless loop", async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  // The service fails, but the console's session is valid. So the application redirects to the
  // console, and the console always redirects back to the application.
  cloud.control.addRule({ path: '/v4/tenantservice/*', answer: { status: 500 } });
  cloud.control.forgetRequests();
  await page.reload();
  // Each request to the console's panel counts as one login, and its time is converted to
  // milliseconds so that the pauses can be calculated.
  const logins = () => cloud.control.requests('/Panel').map(({ time }) => Date.parse(time));
  // The page reloads after each login, and the pauses between the logins grow.
  await expect.poll(() => logins().length, { timeout: 60_000 }).toBeGreaterThan(2);
  // A comparison with NaN is false, so a missing login would fail the check instead of passing
  // unnoticed.
  const [first = NaN, second = NaN, third = NaN] = logins();
  expect([second - first >= 1000, third - second >= 2000]).toEqual([true, true]);
  // Once the service answers again, the next round of the loop succeeds and the page opens without
  // any action by the user.
  cloud.control.removeRules();
  await expect(page.locator('app-header')).toBeVisible();
});

test('a start without tokens shows the login page without errors', async ({ page, cloud }) => {
  const errors: string[] = [];
  // The listener must be in place before the page opens, or errors from its start would be missed.
  page.on('console', (line) => line.type() === 'error' && errors.push(line.text()));
  await page.goto(`${cloud.address}/ContactCenter/`);
  await expect(page.getByLabel('Password')).toBeVisible();
  expect(errors).toEqual([]);
  expect(cloud.control.requests('/v4/*')).toEqual([]);
});

test('a user without access to any workplace returns to the login page', async ({
  page,
  cloud,
}) => {
  // This scope opens neither workplace, so a login with the correct password still ends at the
  // login page.
  const change = { accessControl: { userScopes: 'reports.view' } };
  cloud.control.addRule({ path: '/v4/tenantservice/*', change });
  await page.goto(`${cloud.address}/ContactCenter/`);
  await signIn(page, cloud, 'TenantAgent');
  await expect(page).toHaveURL(/\/Panel\/Login\/Redirect$/);
  await expect(page.getByLabel('Password')).toBeVisible();
});

test('an expired session offers a new login', async ({ page, cloud, logIn }) => {
  await logIn();
  // The web token is refused too. With only the other two refused, the page would quietly get new
  // tokens, as in the test of the refused refresh.
  cloud.control.refuseTokens(['access', 'refresh', 'web']);
  // Changing the tab makes the page send a request, and the refusal of that request reveals the
  // end of the session.
  await page.getByRole('tab').nth(1).click();
  await expect(page.getByText('Your session has ended. Log in again to continue.')).toBeVisible();
  await page.getByRole('button', { name: 'Log in' }).click();
  await expect(page.locator('app-header')).toBeVisible();
});

test('a page sends no requests with the token of a user who logs in in another tab', async ({
  page,
  cloud,
  logIn,
  context,
}) => {
  const marcus = await logIn('TenantAgent');
  const owners: (string | undefined)[] = [];
  page.on('request', (request) => {
    const { authorization } = request.headers();
    // The first part of the token, up to the first dot, is JSON in base64url with the owner in its
    // user field. Requests without an authorization header give an empty string and are skipped.
    const [claims = ''] = authorization?.replace('Bearer ', '').split('.') ?? [];
    // Only the request for the configuration may use the new token, to find out who has logged in.
    if (!claims || request.url().includes('/contactcenter/config')) return;
    owners.push(JSON.parse(Buffer.from(claims, 'base64url').toString()).user);
  });
  const selectTab = (index: number) => page.getByRole('tab').nth(index).click();
  const ended = page.getByText('Your session has ended. Log in again to continue.');

  const second = await context.newPage();
  await second.goto(`${cloud.address}/Panel/Login/Redirect`);
  const nora = await signIn(second, cloud, 'TenantAdmin');
  await second.locator('app-header').waitFor();
  // The first page still shows Marcus's data while the shared storage already belongs to Nora. Its
  // next action must end the session, not load data with her token.
  await selectTab(1);
  await expect(ended).toBeVisible();
  expect(owners.filter((owner) => owner !== marcus.guid)).toEqual([]);

  // No password is needed here, because the page takes over the session that Nora has started in
  // the other tab.
  await page.getByRole('button', { name: 'Log in' }).click();
  await expect(page.getByRole('button', { name: `User menu: ${nora.firstName}` })).toBeVisible();
});

test('logging out in one tab keeps another user logged in who has signed in since', async ({
  page,
  cloud,
  logIn,
  context,
}) => {
  await logIn('TenantAgent');
  const other = await context.newPage();
  await other.goto(`${cloud.address}/ContactCenter/#/agent`);
  await other.locator('app-agent-workplace-page').waitFor();
  // The wait starts before Nora signs in, because the first page may ask for the configuration
  // before the second page is ready. A wait that started later could miss the answer.
  const recognition = page.waitForResponse('**/contactcenter/config');
  const second = await context.newPage();
  await second.goto(`${cloud.address}/Panel/Login/Redirect`);
  const nora = await signIn(second, cloud, 'TenantAdmin');
  await second.locator('app-header').waitFor();
  await recognition;
  // The configuration now loads slowly, so the page must already know that Nora has signed in.
  const rule = cloud.control.addRule({ path: '*/contactcenter/config', delayInMs: 10_000 });
  await logOut(page);
  await expect(page.getByLabel('Password')).toBeVisible();
  cloud.control.removeRules([rule]);

  // The first user's other window has also switched to Nora's session.
  for (const window of [second, other]) {
    await expect(
      window.getByRole('button', { name: `User menu: ${nora.firstName}` }),
    ).toBeVisible();
  }
  // A reload starts the application anew, so it shows that Nora's session still works and that her
  // page wasn't merely left standing.
  await second.reload();
  await expect(second.getByRole('button', { name: `User menu: ${nora.firstName}` })).toBeVisible();
});

test("logging out also logs out the user's other windows, and asks first if a window has a call", async ({
  page,
  cloud,
  logIn,
  context,
}) => {
  const { guid: userGuid } = await logIn('TenantAgent');
  await waitForLine(cloud);
  const client = '+15125558001';
  cloud.telephony.placeCall({ userGuid, from: client, businessNumber: '+15125550100' });
  await press(page, 'Answer');
  const questions: string[] = [];
  // With a listener, Playwright no longer closes dialogs itself, so each one must be answered or
  // the page hangs. Dismissing this question means staying on the page.
  page.on('dialog', (dialog) => {
    questions.push(dialog.type());
    void dialog.dismiss();
  });

  const [idle, leaving] = [await context.newPage(), await context.newPage()];
  for (const window of [idle, leaving]) {
    await window.goto(`${cloud.address}/ContactCenter/#/agent`);
    await window.locator('app-agent-workplace-page').waitFor();
  }
  await logOut(leaving);
  await expect(idle.getByLabel('Password')).toBeVisible();
  // Only the window with the call asks, and only once, while the idle window has already gone to
  // the login. After the call ends, the window that stayed must follow without another click.
  await expect.poll(() => questions).toEqual(['beforeunload']);
  await press(page, 'Hang up');
  await expect(page.getByLabel('Password')).toBeVisible();
});

test('a window that starts while the browser asks whether to log out stays open until the user leaves', async ({
  page,
  cloud,
  logIn,
  context,
}) => {
  const { guid: userGuid } = await logIn('TenantAgent');
  await waitForLine(cloud);
  const client = '+15125558001';
  cloud.telephony.placeCall({ userGuid, from: client, businessNumber: '+15125550100' });
  await press(page, 'Answer');
  const second = await context.newPage();
  // The blank page in between forces a real start. Going to an address that differs at most after
  // the # would not load the page again.
  const startSecond = async () => {
    await second.goto('about:blank');
    await second.goto(`${cloud.address}/ContactCenter/#/agent`);
    await second.locator('app-agent-workplace-page').waitFor();
  };
  // The wait for the dialog starts before the click, and the click isn't awaited, because it ends
  // only after the answer. It is returned inside an object, since an async function that returned
  // the promise directly would wait for it, and the caller could never answer the question.
  const askForLogout = async () => {
    const question = page.waitForEvent('dialog');
    const click = logOut(page); // Ends when the question is answered.
    return { question: await question, click };
  };

  const { question: firstQuestion, click: firstClick } = await askForLogout();
  // The second window starts while the question is still open. It must neither log in anew nor
  // close, since the user may decide to stay.
  await startSecond();
  await firstQuestion.dismiss();
  await firstClick;
  // The call can still be controlled after the user has stayed, and a further start of the second
  // window still finds the session.
  await press(page, 'Hold');
  await startSecond();

  const { question: secondQuestion } = await askForLogout();
  // Accepting lets the page leave, and now the second window must go to the login as well.
  await secondQuestion.accept();
  for (const window of [page, second]) {
    await expect(window.getByLabel('Password')).toBeVisible();
  }
});

test("after a log-out, the Back button doesn't show the user's page, and the next user stays logged in", async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn('TenantAgent');
  await logOut(page);
  await expect(page.getByLabel('Password')).toBeVisible();
  await page.goBack();
  await expect(page.getByLabel('Password')).toBeVisible();

  await signIn(page, cloud, 'TenantAgent');
  await page.locator('app-agent-workplace-page').waitFor();
  await logOut(page);
  const nora = await signIn(page, cloud, 'TenantAdmin');
  const menuOfNora = page.getByRole('button', { name: `User menu: ${nora.firstName}` });
  await expect(menuOfNora).toBeVisible();
  // Returns to the agent's page, which was open before the login page.
  const reload = page.waitForEvent('load');
  // The wait for the load event began before this jump, because the call itself returns without
  // waiting for the other page.
  await page.evaluate(() => history.go(-2));
  await reload;
  await expect(menuOfNora).toBeVisible();
});

test('a link from the desktop client opens its page, even if the user must log in first', async ({
  page,
  cloud,
}) => {
  await page.goto(`${cloud.address}/ContactCenter/legacy/numbers`);
  await signIn(page, cloud);
  await expect(page).toHaveURL(/#\/legacy\/numbers$/);
  await expect(page.locator('iframe[title="Web console"]')).toBeVisible();

  // The address from the link counts for one login only. The next login must lead to a workplace
  // again.
  await logOut(page);
  await signIn(page, cloud);
  await expect(page).toHaveURL(/#\/(agent|supervisor)$/);
});

test("after a logout that didn't reach the console, the next start asks for the password", async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  cloud.control.addRule({ path: '/Panel/*', disconnect: true });
  await logOut(page);
  // This is the address of Chromium's own error page, so the browser did try to reach the console
  // and failed.
  await expect(page).toHaveURL('chrome-error://chromewebdata/');
  cloud.control.removeRules();
  // The console knows nothing of the logout and could send the user straight back with a new
  // token. The password field shows that this doesn't happen.
  await page.goto(`${cloud.address}/ContactCenter/`);
  await expect(page.getByLabel('Password')).toBeVisible();
});
