import type { WebContents } from 'electron';
import type { WindowConfig } from '@bridge/window-config.model';

/** Logs the page out: its other stored data stays. */
export async function removeAuthData(
  { webTokenName, accessTokenName, refreshTokenName }: WindowConfig,
  contents: WebContents,
): Promise<void> {
  const names = JSON.stringify([webTokenName, accessTokenName, refreshTokenName]);
  await contents.executeJavaScript(`${names}.forEach((name) => localStorage.removeItem(name))`);
}
