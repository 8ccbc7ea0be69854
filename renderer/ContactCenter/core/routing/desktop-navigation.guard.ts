import { inject } from '@angular/core';
import { Router, type CanMatchFn } from '@angular/router';
import { IPC_PLATFORM, isDesktopPlatform } from '../platform/window';

/**
 * In the desktop application, cancels navigations to pages of the web console. Instead, the host
 * opens these pages in the user's browser.
 */
export const DesktopNavigationGuard: CanMatchFn = (_route, segments) => {
  const ipcPlatform = inject(IPC_PLATFORM);
  if (!isDesktopPlatform(ipcPlatform)) return true;
  ipcPlatform.navigationDeclined(`/${segments.map(({ path }) => path).join('/')}`);
  // Returns the current URL, because `false` would only make the router try the next route.
  const router = inject(Router);
  return router.parseUrl(router.url);
};
