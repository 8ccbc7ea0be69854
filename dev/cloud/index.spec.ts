/*
 * Tests a running cloud from outside, with real HTTP requests and sockets on free ports. The tests
 * share one cloud, so tokens, traffic rules and the request log carry over from one test to the
 * next, and a test that adds lasting rules has to remove them. Most requests build on `signIn`,
 * whose web token is exchanged for the access token that loads the configuration. The last test
 * starts a cloud of its own, because it stops it.
 */
import { once } from 'node:events';
import { connect } from 'node:net';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { connectControl } from './control/connect.ts';
import { type Cloud, startCloud } from './index.ts';

let cloud: Cloud;
beforeAll(async () => {
  cloud = await startCloud();
});
afterAll(() => cloud.stop());

/**
 * Redirects aren't followed, so that tests can read the location and the cookies of the redirect
 * itself.
 */
const post = (path: string, body: string, headers: Record<string, string> = {}) =>
  fetch(cloud.address + path, {
    method: 'POST',
    redirect: 'manual',
    headers: { 'content-type': 'application/x-www-form-urlencoded', ...headers },
    body,
  });

async function signIn(): Promise<{ webToken: string; cookies: string }> {
  const response = await post(
    '/Panel/Login',
    'email=nora.whitfield%40cedarfinch.example&password=brevane',
  );
  // `new URL` throws on an empty text, so a login without a redirect fails here. The location must
  // be an absolute URL.
  const target = new URL(response.headers.get('location') ?? '');
  expect(target.pathname).toBe('/ContactCenter/');
  // Keeps the `name=value` part of each cookie, because attributes such as `Path` don't belong in
  // a request's `cookie` header.
  const cookies = response.headers.getSetCookie().map((cookie) => cookie.split(';')[0]);
  return { webToken: target.searchParams.get('webtoken') ?? '', cookies: cookies.join('; ') };
}

const byWebToken = (token: string) =>
  post('/v4/auth/token', 'grant_type=web_token', { 'x-api-webtoken': token });
const byRefreshToken = (token: string) =>
  post('/v4/auth/token', `grant_type=refresh_token&refresh_token=${token}`);
const loadConfig = (token: string) =>
  fetch(`${cloud.address}/v4/tenantservice/api/contactcenter/config`, {
    headers: { authorization: `Bearer ${token}` },
  });

it('loads the configuration after a login, and refuses revoked tokens', async () => {
  const { webToken } = await signIn();
  const first = await (await byWebToken(webToken)).json();
  const second = await (await byRefreshToken(first.refresh_token)).json();
  const config = await (await loadConfig(second.access_token)).json();
  expect(config.profile.login).toBe('nora.whitfield@cedarfinch.example');
  expect(config.endpoints.getUsersUrl).toBe(`${cloud.address}/v4/users`);
  expect(config.accessControl.userScopes.split(' ')).toContain('contactcenter:supervisor.full');

  // A refresh token must not work in place of an access token.
  expect((await loadConfig(first.refresh_token)).status).toBe(401);
  // Revokes two kinds of token. The web token isn't among them, so it can still be exchanged at
  // the end of the test.
  cloud.control.refuseTokens(['access', 'refresh']);
  expect((await loadConfig(second.access_token)).status).toBe(401);
  expect((await byRefreshToken(second.refresh_token)).status).toBe(401);
  expect((await byWebToken(webToken)).status).toBe(200);
});

it('opens the application without a new login until the user logs out', async () => {
  const { cookies } = await signIn();
  const open = (path: string, cookie: string) =>
    fetch(cloud.address + path, { redirect: 'manual', headers: { cookie } });
  expect((await open('/Panel', cookies)).headers.get('location')).toContain('webtoken=');
  const logout = await open('/Panel/Login/Redirect', cookies);
  expect(logout.headers.getSetCookie().join()).toContain(
    'brevane_session=; Path=/Panel; Max-Age=0',
  );
  // `fetch` doesn't store cookies here, so the empty header stands for a browser that has deleted
  // its session cookie.
  expect((await open('/Panel', '')).headers.get('location')).toBe('/Panel/Login');
});

it('the page that confirms that two-step login is off can switch its language', async () => {
  const user = [...cloud.scenario.users.values()].find(({ hasTwoFactor }) => hasTwoFactor);
  const form = new URLSearchParams({ email: user?.email ?? '', password: 'brevane' });
  const login = await post('/Panel/Login', form.toString());
  const [pending = ''] = login.headers.getSetCookie().map((cookie) => cookie.split(';')[0]);
  const path = '/Panel/Login/2fa-reset-confirm';
  await post(path, '', { cookie: pending });
  const cookie = `${pending}; brevane_culture=es`;
  const page = await fetch(cloud.address + path, { headers: { cookie } });
  expect(await page.text()).toContain('La verificación está desactivada');
});

it('lets another process delay, refuse and change requests, and read their log', async () => {
  const control = connectControl(cloud.address);
  const { webToken } = await signIn();
  const { access_token: token } = await (await byWebToken(webToken)).json();
  // The test above has loaded the configuration too, and its entries would upset the counts below.
  await control.forgetRequests();

  const path = '/v4/tenantservice/*';
  // With `times: 1`, the rule is used up by the next request. Otherwise it would keep taking
  // precedence over the rule added after it.
  await control.addRule({ path, times: 1, answer: { status: 503, body: { message: 'Busy' } } });
  expect((await loadConfig(token)).status).toBe(503);

  await control.addRule({ path, change: { authInfo: { accountName: 'Another name' } } });
  const { authInfo } = await (await loadConfig(token)).json();
  // The tenant index shows that the change is merged deeply and leaves the other fields of
  // `authInfo` in place.
  expect(authInfo).toMatchObject({ accountName: 'Another name', tenantIdx: 318 });
  await control.removeRules();

  await control.addRule({ path, delayInMs: 60_000 });
  // Not awaited, because the response is held back until the rule is removed.
  const held = loadConfig(token);
  // Requests are logged before their delay, so the third entry shows that the cloud has received
  // the held request. Removing the rule sooner could let the request through without any delay.
  await vi.waitFor(async () => expect(await control.requests(path)).toHaveLength(3));
  await control.removeRules();
  expect((await held).status).toBe(200);

  await control.addRule({ path, disconnect: true });
  await expect(loadConfig(token)).rejects.toThrow();
  await control.removeRules();
  const statuses = (await control.requests(path)).map(({ status }) => status);
  // In order: the refused, the changed, the held and the cut request. A cut request keeps the
  // initial status 0.
  expect(statuses).toEqual([503, 200, 200, 0]);
});

it('stops at once, even while clients are still connecting', async () => {
  const other = await startCloud();
  const ports = [
    new URL(other.secureAddress).port,
    other.scenario.telephony.proxies[0]?.split(':')[1],
  ];
  // These sockets connect over TCP but send nothing, so the secure server is left waiting for a
  // TLS handshake. `stop` has to resolve regardless, or the test times out.
  const sockets = ports.map((port) => connect({ host: '127.0.0.1', port: Number(port) }));
  await Promise.all(sockets.map((socket) => once(socket, 'connect')));
  await other.stop();
});
