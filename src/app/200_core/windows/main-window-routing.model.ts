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

/** Where a navigation of the main page leads: only its own routes stay in the window. */
export function chooseMainRoute(
  address: string,
  { webuiBaseUrl, loginUrl }: WindowConfig,
  whiteList: WhiteList,
): MainRoute {
  if (normalizeUrl(address) === normalizeUrl(webuiBaseUrl)) return 'login';
  if (normalizeUrl(address) === normalizeUrl(loginUrl)) return 'logout';
  return isAllowedUrl(address, whiteList) ? 'stay' : 'external';
}

/** The address under `appUrl` that a login has ended on; its query carries the web token. */
export type LoginData = { url: string };

/** The path below the main page's folder becomes the route: /ContactCenter/agent?a=1 opens /#/agent?a=1. */
export function toPageAddress(
  { url }: LoginData,
  internalOrigin: string,
  rendererName: string,
): string {
  const { pathname, search } = new URL(url);
  return `${internalOrigin}/#${pathname.slice(`/${rendererName}`.length)}${search}`;
}
