import type { WindowConfig } from '@bridge/window-config.model';
import { isUnder } from '../page-origin/origin.model';
import { isAllowedUrl, type WhiteList } from '../windows/routing-list.model';

const loginPages = [
  '/Panel/Login/Culture',
  '/Panel/Login/2fa',
  '/Panel/Login/2fa-reset-request',
  '/Panel/Login/2fa-reset',
  '/Panel/Login/2fa-reset-confirm',
  '/Panel/Login/2fa-new-password',
];

/** Returns the login pages that the window may open, including each parent path of `loginUrl`. */
export function RoutingWhiteList({ loginUrl }: WindowConfig): WhiteList {
  const { protocol, host, pathname } = new URL(loginUrl);
  const scheme = protocol.slice(0, -1);
  const segments = pathname.split('/').filter((segment) => segment !== '');
  const loginPathAndParents = segments.map(
    (_, index) => `/${segments.slice(0, index + 1).join('/')}`,
  );
  const permittedPaths = [...loginPathAndParents, ...loginPages];
  return {
    about: '*',
    [scheme]: {
      'www.google.com': ['/recaptcha/api2/anchor'],
      [host]: permittedPaths.map((path) => ({ path, equal: true })),
    },
  };
}

export type LoginRoute = 'logged-in' | 'stay' | 'external';
export type LoginExit = { route: Exclude<LoginRoute, 'stay'>; url: string };

/**
 * Decides where to open a URL that the login window navigates to. A URL under `appUrl` means that
 * the login has succeeded.
 */
export function chooseLoginRoute(address: string, config: WindowConfig): LoginRoute {
  if (isUnder(address, config.appUrl)) return 'logged-in';
  return isAllowedUrl(address, RoutingWhiteList(config)) ? 'stay' : 'external';
}
