/*
 * Tests the start of the host against the fake Electron module of `src/testing`. `load` runs the
 * entry module on a pretended platform, and the host then waits. A test prepares the fake's state
 * at that point, because the host reads it once `becomeReady` or the test itself resolves
 * `app.ready`. Afterwards the test emits events as Electron would, and checks what the fake has
 * recorded.
 */
import { setImmediate as settle } from 'node:timers/promises';
import log from 'electron-log/node';
import { afterEach, expect, it, vi } from 'vitest';

log.transports.console.level = false; // The host writes its console output into the log file.
// Each test loads the host again, which can be slow.
const timeout = 20_000;
vi.setConfig({ testTimeout: timeout });
afterEach(() => vi.restoreAllMocks());

/** Starts the host, which then waits until Electron is ready. */
async function load(platform: NodeJS.Platform, ...args: string[]) {
  vi.spyOn(process, 'platform', 'get').mockReturnValue(platform);
  vi.spyOn(process, 'argv', 'get').mockReturnValue(['/opt/brevane/brevane', ...args]);
  // Empties the module cache, so that the two imports below create a new fake and run the host's
  // start code again. Otherwise, a second test would get the first test's windows and exits.
  vi.resetModules();
  const electron = await import('../testing/electron');
  await import('./index');
  return electron;
}
type Electron = Awaited<ReturnType<typeof load>>;

async function becomeReady({ app, BrowserWindow }: Electron) {
  app.ready.resolve();
  return vi.waitFor(() => {
    const window = BrowserWindow.of('persist:brevane');
    if (!window) throw new Error('There is no main window yet');
    return window;
  }, timeout);
}
/**
 * Arguments of `update-downloaded`. The third is the release's name, which the page receives as
 * `releaseName`.
 */
const release = [{}, '', '1.1.0', new Date(0), ''];

it('dials the number of the link that has started the application on macOS', async () => {
  const electron = await load('darwin');
  // The link comes before `ready` is resolved, so the host has to keep it until the page sends
  // `init:webphone`.
  electron.app.emit('open-url', { preventDefault: () => undefined }, 'tel:+15550000011');
  const window = await becomeReady(electron);
  electron.ipcMain.receive(window, 'init:webphone');
  expect(window.webContents.sent).toEqual([['webphone:number', '+15550000011']]);
  expect(electron.app.schemes).toEqual(['tel', 'callto', 'brevane']);
});

it('opens a new window on macOS when the user clicks the dock icon and no window is left', async () => {
  const electron = await load('darwin');
  await becomeReady(electron);
  for (const window of electron.BrowserWindow.getAllWindows()) window.destroy();
  expect(electron.app.exits).toEqual([]);
  electron.app.emit('activate');
  await becomeReady(electron);
});

it('quits if the application is already running', async () => {
  const electron = await load('linux');
  electron.app.isFirstInstance = false;
  electron.app.ready.resolve();
  await vi.waitFor(() => expect(electron.app.exits).toEqual(['quit']), timeout);
  expect(electron.BrowserWindow.getAllWindows()).toEqual([]);
});

it("exits without opening a window if the page's configuration can't be read", async () => {
  const electron = await load('linux');
  vi.spyOn(electron.net, 'fetch').mockRejectedValue(new Error('net::ERR_FILE_NOT_FOUND'));
  electron.app.ready.resolve();
  await vi.waitFor(() => expect(electron.app.exits).toEqual([78]), timeout);
  expect(electron.BrowserWindow.getAllWindows()).toEqual([]);
});

it('reports a downloaded release to the page on Windows, and installs it on request', async () => {
  const electron = await load('win32');
  const { autoUpdater, ipcMain, shell, app } = electron;
  // Has to exist before the start, where the host adds its ID to the shortcut and keeps the
  // target.
  shell.shortcut = { target: 'Brevane.exe' };
  const window = await becomeReady(electron);
  expect(shell.shortcut).toEqual({ target: 'Brevane.exe', appUserModelId: 'Nortide.Brevane' });
  expect(app.userModelId).toBe('Nortide.Brevane');
  expect(autoUpdater.feed).toMatch(/^https:/);
  await vi.waitFor(() => expect(autoUpdater.checks).toBe(1));

  ipcMain.receive(window, 'updater:update');
  // No release has been downloaded yet, so the request has no effect.
  expect(autoUpdater.installations).toBe(0);
  autoUpdater.emit('update-downloaded', ...release);
  ipcMain.receive(window, 'updater:request-update');
  const announced = ['updater:new-release', expect.objectContaining({ releaseName: '1.1.0' })];
  expect(window.webContents.sent).toEqual([announced, announced]);

  ipcMain.receive(window, 'updater:update');
  expect(autoUpdater.installations).toBe(1);
  await window.close();
  expect(window.isDestroyed()).toBe(true);
});

it('offers each release only once on macOS, and closes the windows to install it', async () => {
  const electron = await load('darwin');
  const { autoUpdater, dialog } = electron;
  const window = await becomeReady(electron);
  dialog.answer = 1; // Later
  for (let check = 0; check < 2; check++) {
    autoUpdater.emit('update-downloaded', ...release);
    // The host handles the answer asynchronously, so this gives it a turn before the next event.
    await settle();
  }
  await window.close();
  expect([dialog.questions, autoUpdater.installations]).toEqual([1, 0]);
  // Without an installation under way, the host cancels `close`, and the window stays.
  expect(window.isDestroyed()).toBe(false);

  dialog.answer = 0; // Restart
  // A different release name leads to a new question, although the user has put off 1.1.0.
  autoUpdater.emit('update-downloaded', {}, '', '1.2.0', new Date(0), '');
  await settle();
  expect(autoUpdater.installations).toBe(1);
  await window.close();
  expect(window.isDestroyed()).toBe(true);
});
