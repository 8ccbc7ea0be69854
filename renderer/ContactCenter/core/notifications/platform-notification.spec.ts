/*
 * Checks that a `close` requested while `show` is still pending reaches the host once the id
 * arrives.
 */
import type { PlatformBridge } from '@bridge/channels.model';
import { PlatformNotification } from './platform-notification';

it('closes a notification even if the host returns its id only afterwards', async () => {
  const { promise, resolve } = Promise.withResolvers<string>();
  const close = vi.fn();
  const notification = { show: () => promise, onclick: vi.fn(), close };
  const shown = new PlatformNotification({ notification } as unknown as PlatformBridge, 'Call');
  shown.close();
  resolve('n-1');
  // The id passes through promise callbacks first, so the assertion has to wait.
  await vi.waitFor(() => expect(close).toHaveBeenCalledWith('n-1'));
});
