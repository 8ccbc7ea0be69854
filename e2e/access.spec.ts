/*
 * Checks that an open page follows changes of rights and new messages, even if its realtime
 * connection is cut, fails or starts late. The tests cause these troubles through `cloud.control`
 * and then poll the page and the list of realtime clients. They wait for the intended connection
 * state before they send an event, because the result would otherwise depend on timing.
 */
import type { Cloud } from '../dev/cloud/index.ts';
import { expect, test } from './page.ts';

/**
 * Returns a function instead of a list, so that `expect.poll` reads the current channels at each
 * attempt. The channels of all connected clients end up in one flat list.
 */
const channelsOf = (cloud: Cloud) => () =>
  cloud.control.realtimeClients().flatMap((client) => client.channels);

test('revoked rights disappear from the page without a reload', async ({ page, cloud, logIn }) => {
  const { guid } = await logIn('TenantAdmin');
  await expect.poll(() => cloud.control.realtimeClients()).toHaveLength(1);
  // A reload would replace `window` and lose this mark. The `goto` below only changes the part
  // after `#`, so the mark must still exist at the end.
  await page.evaluate(() => Object.assign(window, { isSamePage: true }));
  const roles = page.getByRole('link', { name: 'Call flow' });
  await expect(roles).toBeVisible();

  cloud.control.changeRole({ userGuid: guid, roleId: 'TenantAgent' });
  await expect(roles).toHaveCount(0);
  await page.goto(`${cloud.address}/ContactCenter/#/roles`);
  await expect(page).toHaveURL(/#\/agent$/);
  expect(await page.evaluate(() => 'isSamePage' in window)).toBe(true);
});

for (const change of ['drop', 'expireTokens', 'fail'] as const) {
  test(`the page receives events again after the realtime connection ended (${change})`, async ({
    page,
    cloud,
    logIn,
  }) => {
    const { guid } = await logIn('TenantAdmin');
    const channels = channelsOf(cloud);
    const ownChannel = expect.stringContaining(guid);
    await expect.poll(channels).toContainEqual(ownChannel);
    // Starts to listen before the connection is disturbed. Otherwise the line could be logged
    // before the test waits for it.
    const connected = page.waitForEvent('console', (line) => line.text().includes(': connected'));
    cloud.control.changeRealtime(change);
    await connected;
    await expect.poll(channels).toContainEqual(ownChannel);
    cloud.control.changeRole({ userGuid: guid, roleId: 'TenantAgent' });
    await expect(page.getByRole('link', { name: 'Call flow' })).toHaveCount(0);
  });
}

test('a supervisor who becomes an agent still receives events after a reconnect', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid } = await logIn('TenantAdmin');
  const channels = channelsOf(cloud);
  await expect.poll(channels).toContainEqual(expect.stringMatching(/^rts_tenant:stat:/));
  cloud.control.changeRole({ userGuid: guid, roleId: 'TenantAgent' });
  await expect(page.getByRole('link', { name: 'Call flow' })).toHaveCount(0);
  cloud.control.changeRealtime('drop');
  // The digit after the colon tells this channel from the one above, which continues with `stat:`.
  const agentChannel = expect.stringMatching(/^rts_tenant:\d/);
  await expect.poll(channels, { timeout: 30_000 }).toContainEqual(agentChannel);
});

test('events during a long disconnect appear after the reconnect', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid } = await logIn('TenantAdmin');
  await page.goto(`${cloud.address}/ContactCenter/#/agent`);
  await expect.poll(() => cloud.control.realtimeClients()).toHaveLength(1);
  // The page opens a new connection, for which the service hasn't stored any events.
  cloud.control.changeRealtime('fail');
  // Nobody may be connected when the message is sent and the role changes. Otherwise both could
  // arrive as ordinary events.
  await expect.poll(() => cloud.control.realtimeClients()).toEqual([]);
  const text = 'Are you still open?';
  cloud.control.receiveMessage({ from: '+13125559876', to: '+15125550100', text });
  cloud.control.changeRole({ userGuid: guid, roleId: 'TenantAgent' });
  await expect(page.getByText(text)).toBeVisible({ timeout: 30_000 });
  await expect(page.getByRole('link', { name: 'Call flow' })).toHaveCount(0);
});

for (const { name, trouble, reads } of [
  { name: 'early connection', trouble: { delayInMs: 3000 }, reads: 1 },
  // The page tries to connect again after 25 s.
  { name: 'late connection', trouble: { answer: { status: 503 } }, reads: 2 },
]) {
  test(`events before the first realtime connection appear afterwards (${name})`, async ({
    page,
    cloud,
    logIn,
  }) => {
    await logIn();
    // Unloads the page, because a mere change of the hash would keep the document and its existing
    // connection.
    await page.goto('about:blank');
    cloud.control.addRule({ path: '/v4/realtime/token', times: 1, ...trouble });
    cloud.control.forgetRequests();
    await page.goto(`${cloud.address}/ContactCenter/#/agent`);
    const lists = () => cloud.control.requests('/v4/interactions').map(({ status }) => status);
    // The list is delivered before the message exists, so this first answer can't contain it.
    await expect.poll(lists).toContain(200);
    const text = 'Is anybody there?';
    cloud.control.receiveMessage({ from: '+13125559876', to: '+15125550100', text });
    await expect(page.getByText(text)).toBeVisible({ timeout: 40_000 });
    // After an early connection, the page doesn't reload data that rarely changes.
    for (const path of ['/v4/tenantservice/*', '/v4/users']) {
      await expect.poll(() => cloud.control.requests(path)).toHaveLength(reads);
    }
    // With one read, the page must not request a token at all; with two reads, it must do so
    // exactly once.
    expect(cloud.control.requests('/v4/auth/token')).toHaveLength(reads - 1);
  });
}
