import type { WebContents } from 'electron';
import type { WindowConfig } from '@bridge/window-config.model';

/** Deletes the page's tokens, but keeps the rest of its stored data. */
export async function removeAuthData(
  { webTokenName, accessTokenName, refreshTokenName }: WindowConfig,
  contents: WebContents,
): Promise<void> {
  const names = JSON.stringify([webTokenName, accessTokenName, refreshTokenName]);
  await contents.executeJavaScript(`${names}.forEach((name) => localStorage.removeItem(name))`);
}
