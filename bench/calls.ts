import type { CDPSession, Page } from 'playwright-core';
import type { Cloud } from '../dev/cloud/index.ts';
import type { Figure } from '../tools/figures.ts';
import { fillAgentPage, openAgentPage } from './support/large-tenant.ts';
import { measureInPage } from './support/workplace.ts';

const ROUNDS = 50;
/** The SIP library keeps ended calls for up to this long, in case late messages arrive. */
const ENDED_CALLS_RELEASED_AFTER_MS = 35_000;
const client = '+15125558001';

type Measurements = {
  clickedAt: number;
  /** How long the page waited for the microphone and network addresses, in ms. */
  waitingMs: number;
  invitationSentAt: number;
  invitationReceivedAt: number;
  /** Infinity while the browser is still painting the ringing call. */
  ringShownAt: number;
};
declare global {
  interface Window {
    callMeasurements: Measurements;
  }
}

/**
 * Runs in the page before the page's own scripts. Records when the user places a call, and when an
 * incoming call arrives and is shown.
 */
function recordCallTimes(): void {
  const measurements = {
    clickedAt: 0,
    waitingMs: 0,
    invitationSentAt: 0,
    invitationReceivedAt: 0,
    ringShownAt: 0,
  };
  window.callMeasurements = measurements;
  const startMeasurement = () => {
    measurements.clickedAt = performance.now();
    measurements.waitingMs = 0;
  };
  document.addEventListener('click', startMeasurement, true);

  const isInvitation = (data: unknown) => typeof data === 'string' && data.startsWith('INVITE ');
  window.WebSocket = class extends WebSocket {
    constructor(address: string | URL, protocols?: string | string[]) {
      super(address, protocols);
      this.addEventListener('message', ({ data }) => {
        if (isInvitation(data)) measurements.invitationReceivedAt = performance.now();
      });
    }
    override send(data: string): void {
      if (isInvitation(data)) measurements.invitationSentAt = performance.now();
      super.send(data);
    }
  };

  const { mediaDevices } = navigator;
  const getUserMedia = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (constraints) => {
    const start = performance.now();
    const stream = await getUserMedia(constraints);
    measurements.waitingMs += performance.now() - start;
    return stream;
  };
  window.RTCPeerConnection = class extends RTCPeerConnection {
    constructor(configuration?: RTCConfiguration) {
      super(configuration);
      let start = 0;
      this.addEventListener('icegatheringstatechange', () => {
        if (this.iceGatheringState === 'gathering') start = performance.now();
        else measurements.waitingMs += performance.now() - start;
      });
    }
  };

  new MutationObserver(() => {
    const isRinging = document.querySelector('app-webphone [aria-label=Answer]') !== null;
    const isMeasured = measurements.ringShownAt > measurements.invitationReceivedAt;
    if (!isRinging || isMeasured) return;
    measurements.ringShownAt = Infinity;
    requestAnimationFrame(() => setTimeout(() => (measurements.ringShownAt = performance.now())));
  }).observe(document, { childList: true, subtree: true });
}

async function openSoftphone(page: Page, cloud: Cloud): Promise<void> {
  await page.addInitScript(recordCallTimes);
  // Playwright delays clicks on a button until its animation has ended.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await openAgentPage(page, cloud);
  await fillAgentPage(page, cloud);
}

const press = (page: Page, name: string): Promise<void> =>
  page
    .locator('app-webphone-item')
    .getByRole('button', { name, exact: true })
    .and(page.locator(':not([role=listitem] *)')) // Leaves out the buttons of the contacts.
    .click();

async function hangUp(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Hold', exact: true }).waitFor(); // Waits for the answer.
  await press(page, 'Hang up');
  await page.locator('app-webphone-call').waitFor({ state: 'detached' });
}

/**
 * Calls the client. Returns the time in ms from the click until the page sends the SIP invitation.
 */
async function callClient(page: Page): Promise<number> {
  await press(page, 'Dial pad');
  await page.locator('app-webphone').getByRole('textbox', { name: 'Phone number' }).fill(client);
  await press(page, 'Call');
  const delay = await page.waitForFunction(() => {
    const { clickedAt, invitationSentAt, waitingMs } = window.callMeasurements;
    const isSent = invitationSentAt > clickedAt;
    return isSent ? invitationSentAt - clickedAt - waitingMs : false;
  });
  await hangUp(page);
  return Number(await delay.jsonValue());
}

/**
 * Simulates an incoming call. Returns the time in ms from its SIP invitation until the "Answer"
 * button is on screen.
 */
async function answerCall(page: Page, cloud: Cloud): Promise<number> {
  const [userGuid = ''] = cloud.scenario.users.keys();
  cloud.telephony.placeCall({ userGuid, from: client, businessNumber: '+15125550100' });
  const delay = await page.waitForFunction(() => {
    const { invitationReceivedAt, ringShownAt } = window.callMeasurements;
    const isRingOfThisCall = ringShownAt > invitationReceivedAt;
    const isPainted = Number.isFinite(ringShownAt);
    return isRingOfThisCall && isPainted ? ringShownAt - invitationReceivedAt : false;
  });
  await press(page, 'Answer');
  await hangUp(page);
  return Number(await delay.jsonValue());
}

/** Collects garbage twice, because some objects only become garbage during the first collection. */
async function collectAllGarbage(session: CDPSession): Promise<void> {
  await session.send('HeapProfiler.collectGarbage');
  await session.send('HeapProfiler.collectGarbage');
}

/** Measures the connections, listeners and memory that remain after all calls have ended. */
async function measureMemory(page: Page, session: CDPSession, otherClient: string) {
  await page.getByRole('listitem').filter({ hasText: otherClient }).first().click();
  await page.waitForTimeout(ENDED_CALLS_RELEASED_AFTER_MS);
  await collectAllGarbage(session);
  const { metrics } = await session.send('Performance.getMetrics');
  const readMetric = (name: string) => metrics.find((metric) => metric.name === name)?.value ?? NaN;
  return {
    connections: readMetric('RTCPeerConnections'),
    listenersAndSounds: readMetric('JSEventListeners') + readMetric('AudioHandlers'),
    memory: readMetric('JSHeapUsedSize'),
  };
}

export default async function callsFigures(): Promise<Figure[]> {
  return measureInPage(async ({ cloud, page }) => {
    cloud.telephony.setHabit({ number: client, habit: { kind: 'answers', afterMs: 50 } });
    cloud.telephony.setReactionMs(10);
    await openSoftphone(page, cloud);
    const session = await page.context().newCDPSession(page);
    await session.send('Performance.enable');
    const outgoingTimes: number[] = [];
    const incomingTimes: number[] = [];
    const makeCalls = async (rounds: number) => {
      for (let round = 0; round < rounds; round += 1) {
        outgoingTimes.push(await callClient(page));
        incomingTimes.push(await answerCall(page, cloud));
      }
    };
    await makeCalls(5);
    // The caller's conversation grows with each call, so another client is open while memory is
    // measured.
    const otherClient = await page.getByRole('listitem').nth(1).locator('.name').innerText();
    const memoryBefore = await measureMemory(page, session, otherClient);
    await makeCalls(ROUNDS);
    const memoryAfter = await measureMemory(page, session, otherClient);

    const callCount = 2 * ROUNDS;
    return [
      // Other programs on the machine can only slow calls down, so the fastest call is reported.
      { name: 'click to invitation', value: Math.min(...outgoingTimes), unit: 'ms', limit: 50 },
      {
        name: 'invitation to ring on screen',
        value: Math.min(...incomingTimes),
        unit: 'ms',
        limit: 100,
      },
      {
        name: `connections left by ${callCount} calls`,
        value: memoryAfter.connections,
        unit: 'times',
        limit: 0,
      },
      {
        name: `listeners and sounds after ${callCount} calls against before`,
        value: memoryAfter.listenersAndSounds / memoryBefore.listenersAndSounds,
        unit: 'times',
        limit: 1,
      },
      {
        name: `memory after ${callCount} calls against before`,
        value: memoryAfter.memory / memoryBefore.memory,
        unit: 'times',
        limit: 1.05,
      },
    ];
  });
}
