import type { WindowConfig } from '@bridge/window-config.model';
import { isAllowedUrl, normalizeUrl, type WhiteList } from './routing-list.model';

export const createMainWhiteList = (protocol: string, domain: string): WhiteList => ({
  tel: '*',
  callto: '*',
  brevane: '*',
  mailto: '*',
  about: '*',
  blob: '*',
  [protocol]: {
    [domain]: [
      { path: '/', equal: true },
      '/#/components',
      '/#/agent',
      '/#/supervisor',
      '/#/reports',
      '/#/dialer',
    ],
    'www.googletagmanager.com': ['/static/service_worker'],
  },
});

export type MainRoute = 'login' | 'logout' | 'stay' | 'external';

/**
 * Decides what happens when the main window navigates to a URL. `loginUrl` is treated as a log-out,
 * because opening it ends the session in the web console.
 */
export function chooseMainRoute(
  address: string,
  { webuiBaseUrl, loginUrl }: WindowConfig,
  whiteList: WhiteList,
): MainRoute {
  const isSentToConsoleForLogin = normalizeUrl(address) === normalizeUrl(webuiBaseUrl);
  if (isSentToConsoleForLogin) return 'login';
  const doesPageEndSession = normalizeUrl(address) === normalizeUrl(loginUrl);
  if (doesPageEndSession) return 'logout';
  return isAllowedUrl(address, whiteList) ? 'stay' : 'external';
}

/**
 * The URL under `appUrl` to which a successful login redirects. Its query contains the web token.
 */
export type LoginData = { url: string };

/**
 * Converts the URL of a successful login into a route: /ContactCenter/agent?a=1 becomes
 * /#/agent?a=1.
 */
export function toPageAddress(
  { url }: LoginData,
  internalOrigin: string,
  rendererName: string,
): string {
  const { pathname, search } = new URL(url);
  const route = pathname.slice(`/${rendererName}`.length);
  return `${internalOrigin}/#${route}${search}`;
}
