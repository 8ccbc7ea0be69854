import { shell } from 'electron';
import { isOpenable } from './routing-list.model';

/** Opens a URL in the user's own browser or phone program. */
export async function openExternal(address: string, tag: string): Promise<void> {
  if (!mayOpenExternally(address, tag)) return;
  await shell.openExternal(address).catch((error: unknown) => console.error(tag, error));
}

/**
 * Returns whether a link may be opened in another program. Otherwise, a page or frame could start
 * any program that handles links.
 */
export function mayOpenExternally(address: string, tag: string): boolean {
  if (isOpenable(address)) return true;
  console.warn(tag, 'Not handed to the system:', address);
  return false;
}
