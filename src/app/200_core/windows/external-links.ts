import { shell } from 'electron';
import { isOpenable } from './routing-list.model';

/** Opens a URL outside of the application, for example in the user's default browser. */
export async function openExternal(address: string, logTag: string): Promise<void> {
  if (!mayOpenExternally(address, logTag)) return;
  await shell.openExternal(address).catch((error: unknown) => console.error(logTag, error));
}

/** Returns whether a URL may be opened outside of the application. Logs the URL if not. */
export function mayOpenExternally(address: string, logTag: string): boolean {
  if (isOpenable(address)) return true;
  console.warn(logTag, 'Not handed to the system:', address);
  return false;
}
