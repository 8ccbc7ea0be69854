import { shell, type Session } from 'electron';
import { isOpenable } from './routing-list.model';

/** Opens an address in the user's own browser or telephone program. */
export async function openExternal(address: string, tag: string): Promise<void> {
  if (!mayLeave(address, tag)) return;
  await shell.openExternal(address).catch((error: unknown) => console.error(tag, error));
}

/**
 * Limits which links the platform may pass to other programs. It would otherwise open every link of
 * a page or frame.
 */
export function limitExternalLinks(session: Session): void {
  session.setPermissionRequestHandler((_contents, permission, answer, details) => {
    const address = 'externalURL' in details ? details.externalURL : undefined;
    const tag = '[ExternalLinks.LimitExternalLinks]:';
    answer(permission !== 'openExternal' || mayLeave(address ?? '', tag));
  });
}

function mayLeave(address: string, tag: string): boolean {
  if (isOpenable(address)) return true;
  console.warn(tag, 'Not handed to the system:', address);
  return false;
}
