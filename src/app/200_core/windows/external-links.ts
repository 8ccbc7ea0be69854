import { shell } from 'electron';
import { isOpenable } from './routing-list.model';

/** Opens an address in the user's own browser or telephone program. */
export async function openExternal(address: string, tag: string): Promise<void> {
  if (!isOpenable(address)) return console.warn(tag, 'Not handed to the system:', address);
  await shell.openExternal(address).catch((error: unknown) => console.error(tag, error));
}
