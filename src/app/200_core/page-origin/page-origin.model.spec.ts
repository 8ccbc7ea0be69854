/*
 * Tests the mapping from internal URLs to files and to web console addresses, and the evaluation
 * of the page's configuration script. The file cases use a made-up page folder, since mapping only
 * computes paths and reads nothing.
 */
import { expect, it } from 'vitest';
import type { PageRecord } from '../../environment.model';
import { mapPath, toConsoleAddress } from './origin.model';
import { readWindowConfig } from './window-config.model';

const page: PageRecord = {
  title: '',
  partitionName: '',
  rendererName: 'ContactCenter',
  browserFile: 'index.html',
  pageEntry: 'file:///opt/app/ContactCenter/index.html',
};
const origin = 'https://desktop.example';

// The query is kept. "%20" is decoded for the file path and encoded again in the "file:" URL.
it.each([
  ['/?a=1', 'index.html?a=1'],
  ['/ContactCenter', 'index.html'],
  ['/ContactCenter/', 'index.html'],
  ['/ContactCenter/main.js?v=1', 'main.js?v=1'],
  ['/assets/a%20b.png', 'assets/a%20b.png'],
])('serves %s from %s', (path, file) =>
  expect(mapPath(origin + path, page)).toBe(`file:///opt/app/ContactCenter/${file}`),
);

// URL parsing doesn't treat "%2f" as a separator, so these ".." parts survive until the path is
// decoded. For example, "/ContactCenter/..%2fsecret" becomes "../secret", which leads to
// "/opt/app/secret".
it.each(['/..%2f..%2fsecret', '/a/%2e%2e%2f%2e%2e%2fsecret', '/ContactCenter/..%2fsecret', '/%00'])(
  "serves no file outside of the page's folder for %s",
  (path) => expect(() => mapPath(origin + path, page)).toThrow('Outside'),
);

// In the first case "/App" plus "/" plus "#/agent?x=1" gives "/App/#/agent?x=1", and "/#/" then
// shrinks to "/". The third address merely starts with the same text; its origin differs, so it
// stays unchanged.
it.each([
  [`${origin}/#/agent?x=1`, 'https://my.example/App/agent?x=1'],
  [`${origin}/index.html`, 'https://my.example/App/index.html'],
  ['https://desktop.example.evil.example/#/a', 'https://desktop.example.evil.example/#/a'],
  ['https://other.example/#/a', 'https://other.example/#/a'],
])('opens %s in the browser as %s', (address, expected) =>
  expect(toConsoleAddress(address, origin, 'https://my.example/App')).toBe(expected),
);

it("reads the page's configuration without giving its script access to the host", () => {
  const script = (value: string) => `window.config = {
    appUrl: 'https://a.example', webuiBaseUrl: 'https://a.example', loginUrl: 'https://a.example',
    authQueryParam: 'webtoken', webTokenName: 'w', accessTokenName: 'a', refreshTokenName: 'r',
    language: ${value} };`;
  // An expression shows that the script is really run, not just parsed as data.
  expect(readWindowConfig(script("'e' + 'n'")).language).toBe('en');
  const escape = "window.constructor.constructor('return typeof process')()";
  expect(readWindowConfig(script(escape)).language).toBe('undefined');
  expect(() => readWindowConfig('window.config = { appUrl: 1 }')).toThrow('appUrl,webuiBaseUrl');
});
