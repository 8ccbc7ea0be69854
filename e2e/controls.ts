import type { Download, Locator, Page } from '@playwright/test';
import { readFile } from 'node:fs/promises';
import { expect } from './page.ts';

export const button = (scope: Page | Locator, name: string | RegExp): Locator =>
  scope.getByRole('button', { name, exact: true });

export const toast = (page: Page, hasText?: string): Locator =>
  page.locator('app-toast-notification', { hasText });

/** Clicks a button in the open dialog, and waits until the dialog is closed. */
export async function answerDialog(page: Page, name: string): Promise<void> {
  const dialog = page.getByRole('dialog');
  await button(dialog, name).click();
  await expect(dialog).toBeHidden();
}

export type DraggedFile = { name: string; mimeType: string; buffer: Buffer };

async function drag(target: Locator, event: 'dragover' | 'drop', file: DraggedFile): Promise<void> {
  const { name, mimeType: type, buffer } = file;
  const dataTransfer = await target.page().evaluateHandle(
    ({ name, type, text }) => {
      const data = new DataTransfer();
      data.items.add(new File([text], name, { type }));
      return data;
    },
    { name, type, text: buffer.toString() },
  );
  await target.dispatchEvent(event, { dataTransfer });
}

/** Drags a text file over an element without dropping it. */
export const dragOver = (target: Locator, file: DraggedFile): Promise<void> =>
  drag(target, 'dragover', file);

/** Drops a text file on an element. */
export async function drop(target: Locator, file: DraggedFile): Promise<void> {
  await drag(target, 'dragover', file);
  await drag(target, 'drop', file);
}

export const readDownload = async (download: Download): Promise<string> =>
  readFile(await download.path(), 'utf8');
