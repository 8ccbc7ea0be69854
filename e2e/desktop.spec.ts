/*
 * Starts the desktop application and follows it through login, logout, quitting, telephone links,
 * network failures and updates. The tests act on two sides: on the pages in its windows, and
 * through application.desktop on what lies outside them, such as the tray menu, questions and
 * window states. Rules on the cloud simulate failures and must be added before the step that
 * should fail. Since much happens in the background, the tests poll the log and the window states,
 * and wait for the exit code before they start the application again.
 */
import { readFile } from 'node:fs/promises';
import { expect, test, type Application } from './application.ts';
import { logOut } from './cloud.ts';

/**
 * Reads the state anew at each call, so it can be polled.
 */
const windows = async (application: Application) => (await application.desktop.read()).windows;

test('a user logs in, out and in again, and the log contains no token', async ({
  startApplication,
}) => {
  const application = await startApplication();
  const main = await application.logIn();
  // The array must match in length too, so this also requires that there is exactly one window.
  await expect.poll(() => windows(application)).toMatchObject([{ isMaximized: true }]);
  await expect(main).toHaveURL(/#\/(agent|supervisor)$/);
  // Collected before the logout, while the tokens are still stored in the page.
  const tokens = await main.evaluate(() =>
    ['web', 'access', 'refresh'].map(
      (name) => JSON.parse(localStorage[`contact-center-${name}-token`]).value,
    ),
  );

  await logOut(main);
  const again = await application.logIn();
  await expect(again).toHaveURL(/#\/(agent|supervisor)$/);

  const [, logFile = ''] = /Initialized log file: (.+)/.exec(application.log) ?? [];
  const log = await readFile(logFile, 'utf8');
  // Proves that the log was written at all, since the checks for missing tokens would also pass on
  // an empty file.
  expect(log).toContain('Logged -> ');
  for (const secret of ['webtoken=', ...tokens]) expect(log).not.toContain(secret);
});

test('a telephone link that starts the application is passed on when the softphone is ready', async ({
  startApplication,
}) => {
  const application = await startApplication('tel:+1 (555) 000-0011');
  const main = await application.logIn();
  await main.evaluate("platform.init('webphone')");
  await expect.poll(() => application.log).toContain('Send called number to renderer process');
});

test('a hidden start shows no window until the user opens a telephone link', async ({
  startApplication,
}) => {
  const first = await startApplication();
  await first.logIn();
  // Ends the first run after a login, so that the hidden start gets to the main window without
  // one.
  await first.desktop.act('clickTrayMenu', 'Quit');
  expect(await first.ended).toBe(0);

  const hidden = await startApplication('--hidden');
  const main = await hidden.mainWindow();
  await main.locator('app-header').waitFor();
  await expect.poll(() => windows(hidden)).toMatchObject([{ isVisible: false }]);

  // The second start ends by itself with code 0, and the window of the instance that is already
  // running appears.
  const second = await startApplication('tel:+1 (555) 000-0011');
  expect(await second.ended).toBe(0);
  await expect.poll(() => windows(hidden)).toMatchObject([{ isVisible: true }]);
});

test('a page with unsaved changes can keep the application from quitting', async ({
  startApplication,
}) => {
  const application = await startApplication();
  const main = await application.logIn();
  await main.evaluate(() => addEventListener('beforeunload', (event) => event.preventDefault()));

  // The answer has to be set before the action that raises the question.
  await application.desktop.act('answerNextQuestion', 'Stay');
  await application.desktop.act('clickTrayMenu', 'Quit');
  await expect
    .poll(async () => (await application.desktop.read()).questions)
    .toMatchObject([{ answer: 'Stay' }]);
  const [window] = await windows(application);
  // Closing the window only hides it. The page lives on, so quitting raises its question again
  // below.
  await application.desktop.act('clickCloseBox', String(window?.id));
  await expect.poll(() => windows(application)).toMatchObject([{ isVisible: false }]);

  await application.desktop.act('answerNextQuestion', 'Leave');
  await application.desktop.act('clickTrayMenu', 'Quit');
  expect(await application.ended).toBe(0);
});

test('a start without the cloud continues as soon as the cloud is available', async ({
  cloud,
  startApplication,
}) => {
  // Added before the start, so that already the first attempt to load the login page fails.
  cloud.control.addRule({ path: '*', disconnect: true });
  const application = await startApplication();
  // The timeout covers the start of the application and the first attempt to load the login page.
  await expect.poll(() => application.log, { timeout: 40_000 }).toMatch(/has failed/);
  cloud.control.removeRules();
  await application.logIn();
});

test("a logout that didn't reach the console is completed at the next start", async ({
  cloud,
  startApplication,
}) => {
  const first = await startApplication();
  const main = await first.logIn();
  cloud.control.addRule({ path: '/Panel/*', disconnect: true });
  await logOut(main);
  // The logout must have failed before the application quits, otherwise there would be nothing
  // left to complete at the next start.
  await expect.poll(() => first.log).toMatch(/login page has failed/);
  await first.desktop.act('clickTrayMenu', 'Quit');
  expect(await first.ended).toBe(0);

  cloud.control.removeRules();
  const second = await startApplication();
  // The console's session is still valid, so without the completed logout anyone could get in.
  await expect((await second.loginWindow()).getByLabel('Password')).toBeVisible();
});

test("the login page replaces a proxy's error page when the console is available again", async ({
  cloud,
  startApplication,
}) => {
  // The proxy's answer arrives as a regular page, so the failure can only be told from its status.
  cloud.control.addRule({ path: '/Panel*', answer: { status: 502, body: 'Bad gateway' } });
  const application = await startApplication();
  await expect.poll(() => application.log, { timeout: 40_000 }).toMatch(/HTTP status 502/);
  cloud.control.removeRules();
  await application.logIn();
});

test('the login page of a public network opens once in the browser, and the login works afterwards', async ({
  cloud,
  startApplication,
}) => {
  const hotel = 'http://hotel.example/welcome';
  cloud.control.addRule({
    path: '/Panel*',
    answer: { status: 302, headers: { location: hotel } },
  });
  const application = await startApplication();
  // Splitting at the text gives one piece more than there are matches: two failures give three
  // pieces, and so 2.
  const countFailures = () => application.log.split('has failed: Redirected').length - 1;
  // At least two attempts must have been redirected. Only then does the single opened address show
  // that repeated attempts don't open the browser again.
  await expect.poll(countFailures, { timeout: 60_000 }).toBeGreaterThan(1);
  const { openedAddresses, windows } = await application.desktop.read();
  expect(openedAddresses).toEqual([hotel]);
  expect(windows.some(({ isVisible }) => isVisible)).toBe(true);

  cloud.control.removeRules();
  await application.logIn();
});

test('the support chat can be opened again after it was closed', async ({ startApplication }) => {
  const application = await startApplication();
  const main = await application.logIn();
  const chat = main.frameLocator('iframe[title="Support chat"]');
  // The second round is the actual test: it only succeeds if closing the chat left it in a state
  // from which it can be opened again.
  for (let time = 0; time < 2; time++) {
    await main.getByRole('button', { name: 'Help' }).click();
    await main.getByRole('menuitem', { name: 'Chat with us' }).click();
    // The closing menu covers the page, and would take the next click.
    await expect(main.locator('.cdk-overlay-backdrop')).toHaveCount(0);
    await chat.getByRole('button', { name: 'Close' }).click();
    // The frame must be gone before the next round, or that round could find the old chat.
    await expect(main.locator('iframe[title="Support chat"]')).toHaveCount(0);
  }
});

test('a notice offers a downloaded update, and "Update" installs it', async ({
  startApplication,
}) => {
  const application = await startApplication('--show-platform=win32');
  const main = await application.logIn();
  await application.desktop.act('downloadRelease', '2.0.0');
  const notice = main.locator('app-header-notification-item', { hasText: 'update' });
  await notice.getByRole('button', { name: 'Update' }).click();
  // Installing means that the application quits by itself, so the test waits for its end without
  // using the tray menu.
  expect(await application.ended).toBe(0);
  expect(application.log).toContain('Before quit for update');
});
