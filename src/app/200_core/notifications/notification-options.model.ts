import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { NotificationConstructorOptions } from 'electron';
import type { PageRecord } from '../../environment.model';
import { fileInside } from '../page-origin/origin.model';

export const getIconsPath = (page: PageRecord, icon: string): string =>
  fileInside(dirname(fileURLToPath(page.pageEntry)), icon);

/**
 * Converts the notification options from the page, which may be missing or
 * invalid, into Electron's options.
 */
export function toNotificationOptions(
  title: unknown,
  options: unknown,
  page: PageRecord,
): NotificationConstructorOptions {
  const { body, icon, silent, actions } = { ...(options as Record<string, unknown>) };
  return {
    title: String(title),
    ...(typeof body === 'string' && { body }),
    ...(typeof icon === 'string' && { icon: getIconsPath(page, icon) }),
    ...(typeof silent === 'boolean' && { silent }),
    ...(Array.isArray(actions) && {
      actions: actions.map((action) => ({ type: 'button', text: String(action?.title) })),
    }),
  };
}
