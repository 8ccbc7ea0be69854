/*
 * Runs the realtime client library in a Chromium page against the cloud and checks what arrives
 * there. The page connects with a token and appends connection states and received messages to an
 * array on its window. Tests trigger events through `cloud.control` and then poll that array until
 * the expected text appears. One bundle, cloud and browser serve the whole suite, while each test
 * gets a new page and connection. Nothing here resets the shared cloud between tests, so a test
 * has to undo changes that later ones depend on.
 */
import { build } from 'esbuild';
import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { findChromium } from '../../chromium/find-chromium.ts';
import { type Cloud, startCloud } from '../index.ts';

// Runs the real client library in a page that reaches this cloud instead of the real service.
const client = `
import { BaseRealtime, FetchRequest, RealtimePresence, WebSocketTransport } from 'ably/modular';
const log = (window.log = []);
window.connect = (accessToken) => {
  const authCallback = async (_, answer) => {
    const response = await fetch('https://api.brevane.example/v4/realtime/token?presenceIndex=3', {
      headers: { authorization: 'Bearer ' + accessToken },
    });
    answer(null, await response.json());
  };
  const plugins = { WebSocketTransport, FetchRequest, RealtimePresence };
  window.client = new BaseRealtime({
    plugins, authCallback, webSocketSlowTimeout: 60000, disconnectedRetryTimeout: 200, logLevel: 0,
  });
  window.client.connection.on(({ current }) => log.push(current));
};
window.enter = (name) => window.client.channels.get(name).presence.enter();
window.subscribe = (name) =>
  window.client.channels.get(name).subscribe(({ name: kind, data }) =>
    log.push(name + ' ' + kind + ' ' + data)).then((change) => change.current, (error) => error.code);
`;

let clientScript: string;
let cloud: Cloud;
let browser: Browser;
let page: Page;
let userGuid: string;

type TestWindow = {
  log: string[];
  connect(accessToken: string): void;
  subscribe(channel: string): Promise<string | number>;
  enter(channel: string): Promise<void>;
};
/**
 * Sends the function to the page as source text and calls it there, so `run` must not use
 * variables from this file. Its only input is `argument`, which `JSON.stringify` turns into a
 * quoted literal. If the function returns a promise, `evaluate` waits for its result.
 */
const inPage = <T>(
  run: (window: TestWindow, argument: string) => T,
  argument = '',
): Promise<Awaited<T>> => page.evaluate(`(${run})(window, ${JSON.stringify(argument)})`);

/**
 * Resolves to the channel's state, such as 'attached', or to the numeric error code if attaching
 * is refused, so tests can compare both without catching anything.
 */
const subscribe = (channel: string) => inPage((window, name) => window.subscribe(name), channel);
const log = () => inPage((window) => window.log);
/**
 * Retries for up to 5 seconds, because messages reach the page asynchronously. The text may be any
 * part of an entry, and an entry logged earlier in the same test also satisfies the check.
 */
const expectInLog = (text: string) =>
  vi.waitFor(async () => expect(await log()).toContainEqual(expect.stringContaining(text)), 5000);

beforeAll(async () => {
  const { outputFiles } = await build({
    stdin: { contents: client, resolveDir: import.meta.dirname },
    bundle: true,
    write: false,
    format: 'iife',
  });
  clientScript = outputFiles[0]?.text ?? '';
  cloud = await startCloud();
  // The cloud must be running first, because it supplies the browser's command line switches.
  browser = await chromium.launch({ executablePath: findChromium(), args: cloud.switches });
}, 30_000);
afterAll(async () => {
  await browser.close();
  await cloud.stop();
});

beforeEach(async () => {
  page = await browser.newPage();
  await page.goto('https://my.brevane.example/Panel/Login');
  // The script goes in after the navigation, which would otherwise discard `window.connect` and
  // the log.
  await page.addScriptTag({ content: clientScript });
  const agent = [...cloud.scenario.users.values()].find(({ roleId }) => roleId === 'TenantAgent');
  userGuid = agent?.guid ?? '';
  const accessToken = cloud.control.issueToken({ email: agent?.email ?? '', kind: 'access' });
  await inPage((window, token) => window.connect(token), accessToken);
  // Vitest calls a function returned by `beforeEach` after the test, so this closes the page and
  // its connection.
  return () => page.close();
});

it('delivers the company’s events, and all statuses to a user who enters the presence channel', async () => {
  const userChannel = `tenant_318:user_${userGuid}`;
  expect(await subscribe('rts_tenant:318')).toBe('attached');
  expect(await subscribe(userChannel)).toBe('attached');
  expect(await subscribe('tenant_318')).toBe('attached');
  await inPage((window) => window.enter('uns_global3'));
  await expectInLog(`${userChannel} status_batch_update {"agents":[`);

  cloud.control.changeRole({ userGuid, roleId: 'TenantManager' });
  await expectInLog(
    `${userChannel} auth_event {"AuthEvent":{"Data":{"Scopes":"contactcenter:agent.full`,
  );
  // Gives the user back the role that `beforeEach` searches for.
  cloud.control.changeRole({ userGuid, roleId: 'TenantAgent' });

  const guid = cloud.control.startCall({
    origin: 'incoming',
    clientNumber: '+13125550123',
    businessNumber: '+15125550100',
    agentGuid: userGuid,
  });
  // A log entry is the channel, the event name and the data, joined by spaces. The expected texts
  // stop partway through the JSON, so they depend on the order of its first keys.
  const event = 'rts_tenant:318 requests_resolved_event {"interactionsData":{"requestGuid":';
  await expectInLog(`${event}"${guid}","interaction":{"requestGuid":"${guid}","evt":"initial"`);
  cloud.control.stepCall({ guid, step: 'connected' });
  await expectInLog(`${event}"${guid}","interaction":{"requestGuid":"${guid}","evt":"connected"`);
  await expectInLog(
    `tenant_318 status_batch_update {"agents":[{"id":"${userGuid.replaceAll('-', '')}","s":"3"`,
  );
});

it('stops agents from subscribing to the statistics and to other users’ channels', async () => {
  // 40160 is the code of `ERRORS.NOT_ALLOWED`.
  expect(await subscribe('rts_tenant:stat:318')).toBe(40160);
  expect(await subscribe('tenant_318:user_somebody')).toBe(40160);
});

it('keeps subscriptions over lost connections and new tokens, and delivers missed messages', async () => {
  await subscribe('tenant_318');
  const publish = (data: string) =>
    cloud.control.publish({ channel: 'tenant_318', name: 'note', data });
  const connections = async () => (await log()).filter((line) => line === 'connected').length;

  cloud.control.changeRealtime('offline');
  // Waiting for the disconnection ensures that the message is published while the page is away, so
  // its arrival proves catching up and not ordinary delivery.
  await expectInLog('disconnected');
  publish('missed');
  cloud.control.changeRealtime('online');
  await expectInLog('tenant_318 note "missed"');

  cloud.control.changeRealtime('renewTokens');
  await vi.waitFor(() =>
    expect(cloud.control.requests('/v4/realtime/token').length).toBeGreaterThan(2),
  );
  cloud.control.changeRealtime('expireTokens');
  await vi.waitFor(async () => expect(await connections()).toBeGreaterThan(2), 5000);
  publish('after');
  await expectInLog('tenant_318 note "after"');

  // This step comes last because the client does not reconnect by itself from the 'failed' state.
  cloud.control.changeRealtime('fail');
  await expectInLog('failed');
});
