import { setImmediate as settle } from 'node:timers/promises';
import log from 'electron-log/node';
import { afterEach, expect, it, vi } from 'vitest';

log.transports.console.level = false; // The host writes its console output into the log file.
// Each test loads the host again.
const patience = 20_000;
vi.setConfig({ testTimeout: patience });
afterEach(() => vi.restoreAllMocks());

/** Loads the host like the operating system. It continues once the platform is ready. */
async function load(platform: NodeJS.Platform, ...args: string[]) {
  vi.spyOn(process, 'platform', 'get').mockReturnValue(platform);
  vi.spyOn(process, 'argv', 'get').mockReturnValue(['/opt/brevane/brevane', ...args]);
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
  }, patience);
}
const release = [{}, '', '1.1.0', new Date(0), ''];

it('dials the link that has started it on macOS', async () => {
  const electron = await load('darwin');
  electron.app.emit('open-url', { preventDefault: () => undefined }, 'tel:+15550000011');
  const window = await becomeReady(electron);
  electron.ipcMain.receive(window, 'init:webphone');
  expect(window.webContents.sent).toEqual([['webphone:number', '+15550000011']]);
  expect(electron.app.schemes).toEqual(['tel', 'callto', 'brevane']);
});

it('opens its windows again on macOS when the dock is clicked after all were closed', async () => {
  const electron = await load('darwin');
  await becomeReady(electron);
  for (const window of electron.BrowserWindow.getAllWindows()) window.destroy();
  expect(electron.app.exits).toEqual([]);
  electron.app.emit('activate');
  await becomeReady(electron);
});

it('leaves a second start to the first', async () => {
  const electron = await load('linux');
  electron.app.isFirstInstance = false;
  electron.app.ready.resolve();
  await vi.waitFor(() => expect(electron.app.exits).toEqual(['quit']), patience);
  expect(electron.BrowserWindow.getAllWindows()).toEqual([]);
});

it('opens nothing without the configuration of its page', async () => {
  const electron = await load('linux');
  vi.spyOn(electron.net, 'fetch').mockRejectedValue(new Error('net::ERR_FILE_NOT_FOUND'));
  electron.app.ready.resolve();
  await vi.waitFor(() => expect(electron.app.exits).toEqual([78]), patience);
  expect(electron.BrowserWindow.getAllWindows()).toEqual([]);
});

it('announces a downloaded release to the page on Windows, which has it installed', async () => {
  const electron = await load('win32');
  const { autoUpdater, ipcMain, shell, app } = electron;
  shell.shortcut = { target: 'Brevane.exe' };
  const window = await becomeReady(electron);
  expect(shell.shortcut).toEqual({ target: 'Brevane.exe', appUserModelId: 'Nortide.Brevane' });
  expect(app.userModelId).toBe('Nortide.Brevane');
  expect(autoUpdater.feed).toMatch(/^https:/);
  await vi.waitFor(() => expect(autoUpdater.checks).toBe(1));

  ipcMain.receive(window, 'updater:update');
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

it('offers a release once on macOS, and closes for its installation', async () => {
  const electron = await load('darwin');
  const { autoUpdater, dialog } = electron;
  const window = await becomeReady(electron);
  dialog.answer = 1; // Later
  for (let check = 0; check < 2; check++) {
    autoUpdater.emit('update-downloaded', ...release);
    await settle();
  }
  await window.close();
  expect([dialog.questions, autoUpdater.installations]).toEqual([1, 0]);
  expect(window.isDestroyed()).toBe(false);

  dialog.answer = 0; // Restart
  autoUpdater.emit('update-downloaded', {}, '', '1.2.0', new Date(0), '');
  await settle();
  expect(autoUpdater.installations).toBe(1);
  await window.close();
  expect(window.isDestroyed()).toBe(true);
});
