/*
 * Tests the host from outside: each test starts the fixture application on a new data folder and
 * drives it through its pages, its log and its simulated desktop. The helpers record applications
 * and folders in shared arrays, so the last hook can clean up even after a failed test. A local
 * server answers the requests whose redirect or body a test needs to control.
 */
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buffer } from 'node:stream/consumers';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { StartedApplication } from './started-application.ts';

// Vitest's defaults of 5 seconds for a test and 10 for a hook are short for tests that start a
// browser, some of them more than once.
vi.setConfig({ testTimeout: 60_000, hookTimeout: 60_000 });

const host = join(import.meta.dirname, 'fixture', 'host.ts');
const started: StartedApplication[] = [];
const folders: string[] = [];
let server: Server;

async function createFolder(): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'chromium-spec-'));
  folders.push(folder);
  return folder;
}
/**
 * Passing the same folder again simulates a restart or a second instance, depending on whether the
 * earlier application has ended.
 */
async function start(folder: string, ...partitions: string[]): Promise<StartedApplication> {
  const application = await StartedApplication.start(
    host,
    `--user-data-dir=${folder}`,
    ...partitions,
  );
  started.push(application);
  return application;
}
const findPage = (application: StartedApplication, partition: string) =>
  application.findPage((url) => url === `https://fixture.example/${partition}`);
const lines = (application: StartedApplication) => application.log.trim().split('\n');

beforeAll(async () => {
  server = createServer(async (request, response) => {
    // The redirect also runs into the echo below, which ends the response; without that call the
    // browser would wait.
    if (request.url === '/moved') response.writeHead(302, { location: '/forbidden' });
    response.end(await buffer(request));
  });
  // Port 0 lets the system choose a free port, which the test reads from the server's address.
  await once(server.listen(0, '127.0.0.1'), 'listening');
});
afterAll(async () => {
  server.close();
  // The applications end first, because a running browser could still write to its folder. The
  // retries allow for files that are released late.
  await Promise.all(started.map((application) => application.end()));
  const options = { recursive: true, force: true, maxRetries: 20, retryDelay: 100 };
  await Promise.all(folders.map((folder) => rm(folder, options)));
});

it('stays on the page when the host cancels a navigation, and forwards other requests unchanged', async () => {
  const application = await start(await createFolder(), 'persist:one');
  const page = await findPage(application, 'persist:one');
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  // The assignment only begins the navigation, and `void` keeps its value from being returned.
  // Each caller therefore waits for a log line or an address afterwards.
  const go = (to: string) => page.evaluate((url) => void (location.href = url), to);

  await go('https://forbidden.example/');
  await vi.waitFor(() =>
    expect(lines(application)).toContain('will-navigate https://forbidden.example/'),
  );
  await go(`${address}/moved`);
  await vi.waitFor(() =>
    expect(lines(application)).toContain(`will-redirect ${address}/forbidden`),
  );
  // This is checked after both log lines have arrived, so neither the direct navigation nor the
  // redirect has replaced the page.
  expect(page.url()).toBe('https://fixture.example/persist:one');

  await go(`${address}/`);
  await page.waitForURL(`${address}/`);
  const length = await page.evaluate(async () => {
    // The pattern repeats every 251 bytes, which fits no power of two. Losing a block of 65,536
    // bytes would shift it by 25, so the comparison would notice.
    const sent = new Uint8Array(3_000_000).map((_, index) => index % 251);
    const response = await fetch('/echo', { method: 'POST', body: sent });
    const received = new Uint8Array(await response.arrayBuffer());
    // Comparing inside the page avoids sending the bytes to the test; 0 stands for a difference.
    return received.every((byte, index) => byte === sent[index]) ? received.length : 0;
  });
  expect(length).toBe(3_000_000);
});

it('passes values between page and host, and keeps the bridge script apart from the page', async () => {
  const application = await start(await createFolder(), 'persist:one');
  const page = await findPage(application, 'persist:one');
  // Dates, undefined and NaN would not survive JSON, so this shows that values keep their types
  // both ways.
  const answer = await page.evaluate('host.ask(new Date(5), undefined, { list: [1, NaN] })');
  expect(answer).toEqual({
    values: [new Date(5), undefined, { list: [1, NaN] }],
    from: 'https://fixture.example/persist:one',
  });
  await page.getByText('1970-01-01T00:00:00.000Z').waitFor(); // The value is a date, not a string.
  await expect(page.evaluate("host.ask('fail')")).rejects.toThrow('refused');
  await expect(page.evaluate('host.ask(() => 1)')).rejects.toThrow('could not be cloned');
  expect(await page.evaluate('greet()')).toBe('Hello from Fixture');
  // A built-in function prints as native code, while a replacement written in script would print
  // its source.
  expect(await page.evaluate('String(console.log)')).toContain('native code');
});

it('asks before it closes a page with unsaved changes, and emits the quit events in order', async () => {
  const application = await start(await createFolder(), 'persist:one');
  const page = await findPage(application, 'persist:one');
  await page.evaluate(() => {
    window.addEventListener('beforeunload', (event) => event.preventDefault());
  });

  await application.desktop.act('answerNextQuestion', 'Stay');
  await application.desktop.act('clickTrayMenu', 'Quit');
  // The question is recorded once it has been answered, so only then does the page check show that
  // Stay kept the page open.
  await vi.waitFor(async () =>
    expect((await application.desktop.read()).questions).toHaveLength(1),
  );
  expect(await page.textContent('h1')).toBe('Page');
  await application.desktop.act('answerNextQuestion', 'Leave');
  await application.desktop.act('clickTrayMenu', 'Quit');

  expect(await application.ended).toBe(0);
  const quit = ['before-quit', 'close', 'closed', 'will-quit', 'quit'];
  // The cancelled attempt logs the first two events and the second attempt all five, seven lines
  // in total. Comparing the whole log also rules out extra events.
  expect(lines(application)).toEqual([...quit.slice(0, 2), ...quit]);
});

it('separates the data of partitions, and keeps only that of persistent ones after a restart', async () => {
  const folder = await createFolder();
  const partitions = ['persist:one', 'persist:two', 'three'];
  const first = await start(folder, ...partitions);
  // The pages share one origin, so only the partition can separate their storage. If two shared
  // it, the later page would find the earlier owner instead of null.
  for (const partition of partitions) {
    const page = await findPage(first, partition);
    expect(await page.evaluate(() => localStorage.getItem('owner'))).toBeNull();
    await page.evaluate((owner) => localStorage.setItem('owner', owner), partition);
  }
  await first.desktop.act('clickTrayMenu', 'Quit');
  // The first instance must be gone before the next start, which would otherwise be handed over to
  // it.
  expect(await first.ended).toBe(0);

  const second = await start(folder, ...partitions);
  const owners = partitions.map(async (partition) =>
    (await findPage(second, partition)).evaluate(() => localStorage.getItem('owner')),
  );
  expect(await Promise.all(owners)).toEqual(['persist:one', 'persist:two', null]);
});

it('passes a second start to the first instance, unless that has crashed', async () => {
  const folder = await createFolder();
  const first = await start(folder, 'persist:one');
  await findPage(first, 'persist:one');
  const second = await start(folder, 'tel:+15550000011');
  expect(await second.ended).toBe(0);
  await vi.waitFor(() => expect(lines(first)).toContain('second tel:+15550000011'));

  await first.end();
  // This start finds the folder as the ended instance left it, and must open its own page instead
  // of handing over.
  const third = await start(folder, 'persist:one');
  await findPage(third, 'persist:one');
});
