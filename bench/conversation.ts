import type { CDPSession, Page } from 'playwright-core';
import type { Cloud } from '../dev/cloud/index.ts';
import { createCall } from '../dev/cloud/scenario/calls.ts';
import { createInboundMessage } from '../dev/cloud/scenario/journal.ts';
import type { Figure } from '../tools/figures.ts';
import { openAgentPage } from './support/large-tenant.ts';
import { measureInPage } from './support/workplace.ts';

const PAGE_SIZE = 50;
const ITEMS = 3000;
const KEYS = 40;
const CLIENTS = 100;
const businessNumber = '+15125550100';

type Client = { id: string; phone: string; voicemailGuid: string };
declare global {
  interface Window {
    /** Resolves with the time at which the next conversation's first page of items is on screen. */
    nextConversationShown: Promise<number>;
    watchNextConversation: () => void;
  }
}

/**
 * Runs in the page before the page's own scripts. Defines `watchNextConversation`. Call that
 * function before opening a conversation, and then await `nextConversationShown`.
 */
function defineWatchNextConversation(pageSize: number): void {
  window.watchNextConversation = () => {
    window.nextConversationShown = new Promise((resolve) => {
      const resolveAfterPaint = () =>
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now())));
      new MutationObserver((_changes, observer) => {
        const { length: itemCount } = document.getElementsByTagName('app-communication-item');
        if (itemCount < pageSize) return;
        observer.disconnect();
        resolveAfterPaint();
      }).observe(document, { childList: true, subtree: true });
    });
  };
}

function leaveVoicemail({ scenario }: Cloud, clientNumber: string): string {
  const voicemail = createCall({
    origin: 'incoming',
    clientNumber,
    businessNumber,
    state: 'completed',
    outcome: 'voiceMail',
    endedAt: new Date(),
    voicemail: { file: 'no-hot-water.wav', durationInSec: 47, text: 'No hot water', removed: null },
  });
  scenario.journal.put(voicemail);
  return voicemail.guid;
}

async function openConversation(page: Page, { id }: Client): Promise<void> {
  await page.evaluate((address) => {
    location.hash = address;
  }, `#/agent?interactionTab=Clients&interactionId=${id}`);
}

/**
 * Opens a client's conversation. Returns the time in ms from the backend's response until the first
 * page of items is on screen.
 */
async function measureOpening(page: Page, client: Client): Promise<number> {
  await page.evaluate(() => window.watchNextConversation());
  await openConversation(page, client);
  // Waits for a promise, because polling would run additional scripts during the measured time.
  const shownAt = await page.evaluate(() => window.nextConversationShown);
  const answeredAt = await page.evaluate(() => {
    const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const itemsRequest = requests.findLast(({ name }) => name.includes('/communications'));
    return itemsRequest?.responseEnd ?? NaN;
  });
  return shownAt - answeredAt;
}

async function receiveMessages(page: Page, cloud: Cloud, { phone: from }: Client, count: number) {
  for (let index = 1; index <= count; index += 1) {
    cloud.control.receiveMessage({ from, to: businessNumber, text: `News ${count}/${index}` });
  }
  // Searching all items for the text would take longer than the work that is measured.
  await page.waitForFunction(
    (text) => {
      const items = document.getElementsByTagName('app-communication-item');
      return items[items.length - 1]?.textContent.includes(text);
    },
    `News ${count}/${count}`,
    { polling: 100, timeout: 300_000 },
  );
}

/** Returns how long each key press in the message field keeps the page busy, in ms on average. */
async function measureKeyPress(page: Page, session: CDPSession): Promise<number> {
  const field = page.getByRole('textbox', { name: 'Message' });
  const longMessage = 'Good morning '.repeat(138);
  await field.fill(longMessage);
  await page.waitForTimeout(1000);
  const readBusyMs = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    const kindsOfWork = ['ScriptDuration', 'LayoutDuration', 'RecalcStyleDuration'];
    const busySeconds = metrics
      .filter(({ name }) => kindsOfWork.includes(name))
      .reduce((sum, { value }) => sum + value, 0);
    return busySeconds * 1000;
  };
  const busyMsBefore = await readBusyMs();
  await field.press('End');
  for (let key = 0; key < KEYS; key += 1) await page.keyboard.press('a', { delay: 20 });
  const busyMs = (await readBusyMs()) - busyMsBefore;
  await field.fill('');
  return busyMs / KEYS;
}

/** Counts all audio elements, including those that are not in the document. */
async function countAudioElements(session: CDPSession): Promise<number> {
  const expression = 'HTMLAudioElement.prototype';
  const { result } = await session.send('Runtime.evaluate', { expression });
  const prototypeObjectId = result.objectId ?? '';
  const { objects } = await session.send('Runtime.queryObjects', { prototypeObjectId });
  const { result: count } = await session.send('Runtime.callFunctionOn', {
    objectId: objects.objectId,
    functionDeclaration: 'function () { return this.length; }',
    returnByValue: true,
  });
  return Number(count.value);
}

/**
 * Looks for memory leaks: plays recordings, attaches files without sending them, and returns how
 * many audio elements and event listeners are left, and how much the memory has grown.
 */
async function measureLeftovers(page: Page, session: CDPSession, clients: Client[]) {
  const file = { name: 'one.png', mimeType: 'image/png', buffer: Buffer.from('one') };
  const visitClients = async (visitedClients: Client[]) => {
    for (const client of visitedClients) {
      await openConversation(page, client);
      const record = page.locator(`[id="${client.voicemailGuid}"]`);
      await record.getByRole('button', { name: 'Play' }).click();
      await page.locator('app-message-editor input[type=file]').setInputFiles(file);
      const tile = page.locator('app-message-editor-attachment-item');
      await tile.hover();
      await tile.getByRole('button', { name: 'Delete' }).click();
    }
  };
  const measureUsage = async () => {
    const audioElements = await countAudioElements(session);
    await session.send('HeapProfiler.collectGarbage');
    const { jsEventListeners } = await session.send('Memory.getDOMCounters');
    const { usedSize } = await session.send('Runtime.getHeapUsage');
    return { audioElements, listeners: jsEventListeners, memory: usedSize / 1024 ** 2 };
  };
  const warmUpClients = clients.slice(0, 10);
  const otherClients = clients.slice(10);
  await visitClients(warmUpClients);
  const usageBefore = await measureUsage();
  // Visits the first clients again at the end, so that the same client is open during both
  // measurements.
  await visitClients([...otherClients, ...warmUpClients]);
  const usageAfter = await measureUsage();
  return {
    audioElements: usageAfter.audioElements - usageBefore.audioElements,
    listeners: (usageAfter.listeners - usageBefore.listeners) / clients.length,
    memory: usageAfter.memory / usageBefore.memory,
  };
}

export default async function conversationFigures(): Promise<Figure[]> {
  return measureInPage(async ({ cloud, page }) => {
    const clients = cloud.scenario.contacts
      .all()
      .flatMap(({ id, isAutomatic, channels: [channel] }) =>
        channel?.phone && !isAutomatic ? { id, phone: channel.phone } : [],
      )
      .slice(0, CLIENTS)
      .map(({ id, phone }) => ({ id, phone, voicemailGuid: leaveVoicemail(cloud, phone) }));
    const [client, other] = clients;
    if (!client || !other) throw new Error('The company has no clients');
    for (let index = 0; index < PAGE_SIZE; index += 1) {
      const message = createInboundMessage(client.phone, businessNumber, `Message ${index}`);
      cloud.scenario.journal.put(message);
    }
    cloud.scenario.journal.put(createInboundMessage(other.phone, businessNumber, 'Hello'));
    await page.addInitScript(defineWatchNextConversation, PAGE_SIZE);
    await openAgentPage(page, cloud);
    const session = await page.context().newCDPSession(page);
    await session.send('Performance.enable');

    // The first conversation is not measured, because it also waits for the list of users.
    await openConversation(page, other);
    await page.locator('app-communication-item').first().waitFor();
    const opening = await measureOpening(page, client);
    const keyAmongFew = await measureKeyPress(page, session);
    await receiveMessages(page, cloud, client, ITEMS - PAGE_SIZE);
    const keyAmongMany = await measureKeyPress(page, session);
    await page.evaluate(() => (window.longTasks = []));
    for (let count = 1; count <= 10; count += 1) await receiveMessages(page, cloud, client, count);
    const longTasks = await page.evaluate(() => window.longTasks);
    // Leaves out the first client, whose voicemail is now too old to be on the first page of items.
    const leftovers = await measureLeftovers(page, session, clients.slice(1));
    return [
      { name: 'first 50 items, after their answer', value: opening, unit: 'ms', limit: 100 },
      { name: 'a key in 1,800 characters, 50 items', value: keyAmongFew, unit: 'ms', limit: 8 },
      { name: 'a key in 1,800 characters, 3,000 items', value: keyAmongMany, unit: 'ms', limit: 8 },
      {
        name: 'tasks over 50 ms for new messages among 3,000 items',
        value: longTasks.length,
        unit: 'times',
        limit: 0,
      },
      {
        name: 'listeners left over from a client',
        value: leftovers.listeners,
        unit: 'times',
        limit: 0.5,
      },
      {
        name: 'audio elements left over from 100 clients',
        value: leftovers.audioElements,
        unit: 'times',
        limit: 0,
      },
      {
        name: 'memory after 100 clients against before',
        value: leftovers.memory,
        unit: 'times',
        limit: 1.05,
      },
    ];
  });
}
