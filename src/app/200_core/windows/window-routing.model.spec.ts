/*
 * Checks how the main window and the login window sort URLs into routes, and how the URL of a
 * successful login becomes a route of the page. The URLs in `config` share one host, so only their
 * paths tell them apart.
 */
import { expect, it } from 'vitest';
import type { WindowConfig } from '@bridge/window-config.model';
import { chooseLoginRoute } from '../login/auth-window-routing.model';
import { chooseMainRoute, createMainWhiteList, toPageAddress } from './main-window-routing.model';

const config = {
  appUrl: 'https://my.example/ContactCenter',
  loginUrl: 'https://my.example/Panel/Login/Redirect',
  webuiBaseUrl: 'https://my.example/Panel',
} as WindowConfig;
const whiteList = createMainWhiteList('https', 'desktop.example');

// A trailing slash is ignored in the comparison with `loginUrl`, but a query is not:
// `Redirect?a=1` falls through to the white list, which lacks that host. `/?a=1#/roles` stays
// because the rule for `/` also matches the path without its fragment.
it.each([
  ['https://my.example/Panel/', 'login'],
  ['https://my.example/Panel/Login/Redirect/', 'logout'],
  ['https://my.example/Panel/Login/Redirect?a=1', 'external'],
  ['https://desktop.example/?a=1#/roles', 'stay'],
  ['https://desktop.example/index.html', 'external'],
  ['https://desktop.example:8443/', 'external'],
  ['mailto:ann@example.com', 'stay'],
  ['file:///etc/passwd', 'external'],
  ['constructor:name', 'external'],
])('decides for the main window that %s is: %s', (address, route) =>
  expect(chooseMainRoute(address, config, whiteList)).toBe(route),
);

// A path or host that merely begins with the expected text must not count as a match.
it.each([
  ['https://my.example/Panel', 'stay'],
  ['https://my.example/Panel/Login/2fa?code=1', 'stay'],
  ['https://my.example/Panel/Users', 'external'],
  ['https://my.example/ContactCenter/agent?webtoken=1', 'logged-in'],
  ['https://my.example/ContactCenter', 'logged-in'],
  ['https://my.example/ContactCenterNews', 'external'],
  ['https://my.example.evil.example/ContactCenter', 'external'],
])('decides for the login window that %s is: %s', (address, route) =>
  expect(chooseLoginRoute(address, config)).toBe(route),
);

it('converts the address after a login into a route of the page', () => {
  const open = (url: string) => toPageAddress({ url }, 'https://desktop.example', 'ContactCenter');
  expect(open(`${config.appUrl}/agent?a=1`)).toBe('https://desktop.example/#/agent?a=1');
  // Nothing is left of the path after `/ContactCenter` is cut off, so the query directly follows
  // the `#`.
  expect(open(`${config.appUrl}?a=1`)).toBe('https://desktop.example/#?a=1');
});
