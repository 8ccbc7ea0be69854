/*
 * Builds Electron notification options from untyped page input. Each optional field is copied only
 * if it has the expected type, and icon names are resolved against the folder of the page's entry
 * file.
 */
import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { NotificationConstructorOptions } from 'electron';
import type { PageRecord } from '../../environment.model';
import { fileInside } from '../page-origin/origin.model';

/**
 * Throws if the icon leads outside the page's folder, so a bad icon rejects the whole
 * notification.
 */
export const getIconsPath = (page: PageRecord, icon: string): string =>
  fileInside(dirname(fileURLToPath(page.pageEntry)), icon);

/**
 * Converts the notification options from the page, which may be missing or invalid, into Electron's
 * options.
 */
export function toNotificationOptions(
  title: unknown,
  options: unknown,
  page: PageRecord,
): NotificationConstructorOptions {
  // Spreading undefined or null gives an empty object, so a call without options doesn't fail
  // here.
  const { body, icon, silent, actions } = { ...(options as Record<string, unknown>) };
  const electronOptions: NotificationConstructorOptions = { title: String(title) };
  if (typeof body === 'string') electronOptions.body = body;
  if (typeof icon === 'string') electronOptions.icon = getIconsPath(page, icon);
  if (typeof silent === 'boolean') electronOptions.silent = silent;
  if (Array.isArray(actions)) {
    electronOptions.actions = actions.map((action) => ({
      type: 'button',
      text: String(action?.title),
    }));
  }
  return electronOptions;
}
