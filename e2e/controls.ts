import { type Download, type Locator, type Page, test } from '@playwright/test';
import { readFile, writeFile } from 'node:fs/promises';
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

type DraggedFile = { name: string; buffer: Buffer };
type Drag = { moveTo: (target: Locator) => Promise<void>; drop: () => Promise<void> };

/**
 * Drags a file from outside the browser onto an element. These are real drag events, because
 * synthetic ones would also deliver a drop that the browser refuses.
 */
export async function dragFile(target: Locator, { name, buffer }: DraggedFile): Promise<Drag> {
  const path = test.info().outputPath(name);
  await writeFile(path, buffer);
  const data = { items: [], files: [path], dragOperationsMask: 1 };
  const devTools = await target.page().context().newCDPSession(target.page());
  const send = async (type: 'dragEnter' | 'dragOver' | 'drop', position: Position) => {
    await devTools.send('Input.dispatchDragEvent', { type, ...position, data });
  };
  await target.scrollIntoViewIfNeeded();
  const startPosition = await findCenter(target);
  if (!startPosition) throw new Error('The element is not visible');
  let position = startPosition;
  await send('dragEnter', position);
  // The browser reports a drag continuously, even if the pointer doesn't move.
  const reports = setInterval(() => {
    send('dragOver', position).catch(() => clearInterval(reports)); // The page may be closed
  }, 50);
  return {
    moveTo: async (newTarget) => {
      // If the page is just replacing the new target, the pointer stays where it is.
      position = (await findCenter(newTarget)) ?? position;
      await send('dragOver', position);
    },
    drop: () => {
      clearInterval(reports);
      return send('drop', position);
    },
  };
}

type Position = { x: number; y: number };

async function findCenter(element: Locator): Promise<Position | null> {
  const box = await element.boundingBox();
  return box && { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

/** Drops a file on an element. */
export async function drop(target: Locator, file: DraggedFile): Promise<void> {
  const drag = await dragFile(target, file);
  await drag.drop();
}

export const readDownload = async (download: Download): Promise<string> =>
  readFile(await download.path(), 'utf8');
