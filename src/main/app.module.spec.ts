/*
 * Runs the whole host against a simulated Electron and checks which windows exist and which are
 * visible. Each test starts its own host, then plays the part of the pages and the user: `receive`
 * delivers a page's message, `navigate` a navigation, and `settle` lets pending work and the fake
 * clock run on. `main()`, `login()` and `loading()` look up the current window and give undefined
 * if there's none, so the tests call them again after a step.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { startHost } from '../testing/start-host';

const loginUrl = 'https://my.brevane.example/Panel/Login/Redirect';
const panelUrl = 'https://my.brevane.example/Panel';
/**
 * The part after `/ContactCenter/` moves into the fragment of the main page's address, so `agent`
 * with its token becomes `#/agent` with the same token.
 */
const endOfLogin = 'https://my.brevane.example/ContactCenter/agent?webtoken=secret';
const page = 'https://desktop.brevane.example';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('shows the loading window until the page is ready', async () => {
  const { main, loading, receive } = await startHost();
  expect([loading()?.isVisible(), main()?.isVisible()]).toEqual([true, false]);
  await receive('init:app');
  expect([loading(), main()?.isVisible()]).toEqual([undefined, true]);
});

it('opens the login window after a log-out, and a new page after the next login', async () => {
  const { main, login, loading, receive, navigate, settle } = await startHost();
  await receive('init:app');
  const oldPage = main();
  const hungUp = Promise.withResolvers<void>();
  if (oldPage) oldPage.webContents.unload = () => hungUp.promise;

  expect(await navigate(oldPage, loginUrl)).toBe(true);
  expect(oldPage?.webContents.scripts.join()).toContain('contact-center-web-token');
  expect(login()?.webContents.mainFrame.url).toBe(loginUrl);
  expect(oldPage?.isVisible()).toBe(false);

  // The login succeeds while the old page is still unloading.
  expect(await navigate(login(), endOfLogin)).toBe(true);
  // The states are handled one at a time, so the new main window waits until the old one is
  // destroyed.
  expect(main()).toBe(oldPage);
  hungUp.resolve();
  await settle();
  expect(main()).not.toBe(oldPage);
  expect(main()?.webContents.mainFrame.url).toBe(`${page}/#/agent?webtoken=secret`);
  expect([login(), loading()?.isVisible()]).toEqual([undefined, true]);
});

it('destroys the main window if its page never finishes unloading', async () => {
  const { main, receive, navigate, settle } = await startHost();
  await receive('init:app');
  const oldPage = main();
  // This promise never settles, so the window only disappears if the host stops waiting within the
  // two seconds below.
  if (oldPage) oldPage.webContents.unload = () => new Promise(() => undefined);
  await navigate(oldPage, loginUrl);
  await settle(2000);
  expect(main()).toBeUndefined();
});

it("retries automatically while the login page can't be loaded", async () => {
  const { main, login, loading, navigate, settle } = await startHost();
  await navigate(main(), panelUrl);
  login()?.webContents.emit('did-fail-load', {}, -102, 'ERR_CONNECTION_REFUSED', panelUrl, true);
  await settle();
  expect([main(), login(), loading()?.isVisible()]).toEqual([undefined, undefined, true]);
  // The first retry starts after at most one second, and begins with the main page instead of the
  // login address that failed.
  await settle(1000);
  expect(main()?.webContents.mainFrame.url).toBe(page);
  // Each call to `show` would take the focus away from the user's other work.
  expect(loading()?.timesShown).toBe(1);
});

it("doesn't show a proxy's error page as the login page", async () => {
  const { main, login, loading, navigate, settle } = await startHost();
  await navigate(main(), panelUrl);
  const contents = login()?.webContents;
  // A proxy's answer still leads to a finished load in Electron, so only the status 502 tells that
  // this isn't the login page.
  contents?.emit('did-navigate', {}, panelUrl, 502);
  contents?.emit('did-finish-load');
  await settle();
  expect([login(), loading()?.isVisible()]).toEqual([undefined, true]);

  await settle(1000);
  await navigate(main(), panelUrl);
  login()?.webContents.emit('did-navigate', {}, panelUrl, 200);
  login()?.webContents.emit('did-finish-load');
  await settle();
  expect([login()?.isVisible(), loading()]).toEqual([true, undefined]);
});

it("opens a network's own login page once in the browser, and retries until that login is done", async () => {
  const { electron, main, login, loading, navigate, settle } = await startHost();
  // The address differs for each attempt, so recognising a repeated redirect can't depend on the
  // whole address.
  const hotel = (room: number) => `http://hotel.example/welcome?room=${room}`;
  for (const room of [1, 2]) {
    await navigate(main(), panelUrl);
    expect(login()?.webContents.navigate('will-redirect', hotel(room))).toBe(true);
    await settle();
    expect([login(), loading()?.isVisible()]).toEqual([undefined, true]);
    await settle(2000);
  }
  expect(electron.shell.opened).toEqual([hotel(1)]);

  await navigate(main(), panelUrl);
  login()?.webContents.emit('did-finish-load');
  const terms = 'https://www.example/terms';
  // Links that the user clicks on a loaded login page open each time. The second between the
  // clicks matters, because equal links in immediate succession open only once.
  for (let click = 0; click < 2; click++) {
    await navigate(login(), terms);
    await settle(1000);
  }
  expect(electron.shell.opened).toEqual([hotel(1), terms, terms]);
  expect(login()?.isVisible()).toBe(true);
});

it('retries the login page after a minute without an answer, and shows the loading window', async () => {
  const { main, login, loading, receive, navigate, settle } = await startHost();
  await receive('init:app');
  await navigate(main(), loginUrl);
  const first = login();
  // After `slowLoginMs`, the loading window appears, although a first attempt at a login doesn't
  // show one at once.
  await settle(2000);
  expect([main(), loading()?.isVisible()]).toEqual([undefined, true]);
  // Brings the total to 61 seconds: one minute without an answer, and one second of pause before
  // the retry.
  await settle(59_000);
  expect(login()).not.toBe(first);
  // An answer from the server ends the time limit, so even two more minutes leave this window in
  // place.
  login()?.webContents.emit('did-navigate', {}, loginUrl, 200);
  const second = login();
  await settle(120_000);
  expect(login()).toBe(second);
});

it('can quit at the same moment as a retry starts', async () => {
  const { electron, main, login, navigate, settle } = await startHost();
  await navigate(main(), panelUrl);
  login()?.webContents.emit('did-fail-load', {}, -102, 'ERR_CONNECTION_REFUSED', panelUrl, true);
  await settle();
  // Fires the retry timer without letting promises continue, so the click on Quit falls between
  // the start of the retry and the creation of its window. `arrangeWindows` notices it because it
  // checks `isQuit` again after waiting for the old window.
  vi.advanceTimersByTime(1000);
  electron.Menu.items.find(({ label }) => label === 'Quit')?.click?.();
  await settle();
  expect([main(), login(), electron.app.exits]).toEqual([undefined, undefined, ['quit']]);
});

it('shows no window after a hidden start until the user opens the application', async () => {
  const { electron, main, login, loading, navigate, receive } = await startHost('--hidden');
  await navigate(main(), panelUrl);
  login()?.webContents.emit('did-finish-load');
  await navigate(main(), panelUrl);
  expect([main(), loading(), login()?.isVisible()]).toEqual([undefined, undefined, false]);
  electron.app.emit('second-instance', {}, ['/opt/brevane/brevane']);
  expect(login()?.isVisible()).toBe(true);

  // The visible login window makes `arrangeWindows` show the loading window, and that in turn
  // makes `showLoadedPage` show the main window in spite of the hidden start.
  await navigate(login(), endOfLogin);
  await receive('init:app');
  expect([login(), main()?.isVisible()]).toEqual([undefined, true]);
});

it('only quits during a call if the user agrees to end the call', async () => {
  const { electron, main, receive, settle } = await startHost();
  await receive('init:app');
  const window = main();
  // Makes the page object to being closed, as during a call, so the host has to ask the user.
  if (window) window.webContents.holdsUnload = true;
  const quit = electron.Menu.items.find(({ label }) => label === 'Quit');

  electron.dialog.answer = 1; // Stay
  quit?.click?.();
  // The refused quit must be forgotten by now: closing only hides the window instead of ending the
  // application.
  await window?.close();
  expect([main() === window, window?.isVisible()]).toEqual([true, false]);

  electron.dialog.answer = 0; // Leave
  quit?.click?.();
  await settle();
  expect(electron.app.exits).toEqual(['quit']);
});

it('opens external links once in another program, and ignores navigations of frames', async () => {
  const { electron, main, receive, settle } = await startHost();
  await receive('init:app');
  const contents = main()?.webContents;
  expect(contents?.navigate('will-navigate', 'https://chat.example/frame', false)).toBe(false);
  const article = 'https://support.brevane.example/article';
  expect(contents?.navigate('will-navigate', article)).toBe(true);
  // A repeat right after the first click is stopped as well, but neither it nor the `file:`
  // address opens another program.
  expect(contents?.navigate('will-navigate', article)).toBe(true);
  expect(contents?.navigate('will-navigate', 'file:///etc/passwd')).toBe(true);
  expect(contents?.navigate('will-navigate', 'mailto:ann@example.com')).toBe(false);
  expect(electron.shell.opened).toEqual([article]);
  // Without the host's check, Electron would open these links by itself, even for a frame.
  const mayOpen = (externalURL: string) =>
    contents?.session.isGranted('openExternal', { requestingUrl: page, externalURL });
  expect(['tel:101', 'ms-settings:'].map(mayOpen)).toEqual([true, false]);
  // Electron reports a failed load for a scheme it can't show. The page itself is intact, so the
  // window must be kept.
  contents?.emit('did-fail-load', {}, -302, 'ERR_UNKNOWN_URL_SCHEME', 'callto:1', true);
  await settle();
  expect(main()?.webContents).toBe(contents);
});

it.each([
  ['media', true, false],
  ['notifications', true, false],
  ['fullscreen', true, true],
])('grants "%s" to the application: %s, and to other pages: %s', async (permission, ...granted) => {
  const { main } = await startHost();
  const addresses = [`${page}/ContactCenter#/agent`, 'https://my.brevane.example/Panel/Login'];
  const isGranted = (requestingUrl: string) =>
    main()?.webContents.session.isGranted(permission, { requestingUrl });
  expect(addresses.map(isGranted)).toEqual(granted);
});

it('sends the number of a link to the page only when its softphone is ready', async () => {
  const { electron, main, receive } = await startHost('tel:+1 (555) 000-0011');
  const numbers = () =>
    main()?.webContents.sent.filter(([channel]) => channel === 'webphone:number');
  await receive('init:app');
  expect(numbers()).toEqual([]);
  await receive('init:webphone');
  expect(numbers()).toEqual([['webphone:number', '+15550000011']]);

  // A reload ends the softphone's readiness, so 101 has to wait and the count stays at 1.
  main()?.webContents.reload();
  electron.app.emit('second-instance', {}, ['/opt/brevane/brevane', 'callto://101']);
  expect(numbers()).toHaveLength(1);
  await receive('init:webphone');
  expect(numbers()?.at(-1)).toEqual(['webphone:number', '101']);

  main()?.webContents.reload();
  electron.app.emit('second-instance', {}, ['/opt/brevane/brevane', 'callto://102']);
  // Makes the waiting number 102 appear 11 minutes old, which is too old to be sent, so the count
  // stays at 2.
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 11 * 60_000);
  await receive('init:webphone');
  now.mockRestore();
  expect(numbers()).toHaveLength(2);
});

it('ignores messages from a different page in the main window', async () => {
  const { main, receive } = await startHost();
  const window = main();
  // The message comes from the right window but from a foreign address, so it must not count as
  // `init:app`.
  if (window) window.webContents.mainFrame.url = 'https://elsewhere.example/';
  await receive('init:app');
  expect(window?.isVisible()).toBe(false);
});
