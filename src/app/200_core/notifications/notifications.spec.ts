/*
 * Tests notifications from end to end against a started host with a fake Electron: messages go in
 * as the page would send them, and the fake's list of shown notifications is inspected.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { startHost } from '../../../testing/start-host';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it("reports a click to the page, and only accepts icons from the page's folder", async () => {
  const { electron, main, receive } = await startHost();
  const id = await receive('notification:show', 'Ann Lee', {
    icon: 'assets/ring.png',
    body: 'Calls',
  });
  // Sent without options, which must be accepted too. The click below belongs to the first
  // notification, so its id is expected.
  await receive('notification:show', 'Bob Ray');
  const [call] = electron.Notification.shown;
  // The dots in the icon pattern match either path separator.
  expect(call?.options).toEqual({
    title: 'Ann Lee',
    body: 'Calls',
    icon: expect.stringMatching(/renderer.ContactCenter.assets.ring\.png$/),
  });
  call?.emit('click');
  expect(main()?.webContents.sent).toEqual([['notification:onclick', id]]);
  await expect(
    receive('notification:show', 'Ann Lee', { icon: '../../main/config.json' }),
  ).rejects.toThrow('Outside');
});

it('closes the notifications of a page when the page is reloaded', async () => {
  const { electron, main, receive } = await startHost();
  await receive('notification:show', 'Ann Lee');
  main()?.webContents.reload();
  expect(electron.Notification.shown).toEqual([]);
});
