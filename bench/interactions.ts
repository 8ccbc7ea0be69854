import { Injector, runInInjectionContext } from '@angular/core';
import { type Browser, chromium, type Page } from 'playwright-core';
import { startCloud, type Cloud } from '../dev/cloud/index.ts';
import { simulatedDevices } from '../dev/cloud/switches.ts';
import { ConfigStateQuery } from '../renderer/ContactCenter/core/config/config-state.query';
import { StorageService } from '../renderer/ContactCenter/core/platform/storage.service';
import { InteractionDraftStorage } from '../renderer/ContactCenter/data/interactions/interaction-draft.storage';
import { InteractionsStore } from '../renderer/ContactCenter/data/interactions/interactions.store';
import { buildApplication } from '../tools/build.ts';
import { findChromium } from '../dev/chromium/find-chromium.ts';
import { type Figure, measure } from '../tools/figures.ts';
import { measureContactSearch } from './support/contact-search.ts';
import { fillAgentPage, openAgentPage } from './support/large-tenant.ts';

const INTERACTIONS = 50_000;
const EVENTS_PER_SECOND = 30;
const SECONDS = 20;

type Measurements = { events: number[]; longTasks: number[]; clientsShownAt: number };
declare global {
  interface Window {
    measurements: Measurements;
  }
}

/** Runs in the page before its own scripts. */
function observe(): void {
  const measurements: Measurements = { events: [], longTasks: [], clientsShownAt: 0 };
  window.measurements = measurements;
  new PerformanceObserver((list) =>
    measurements.longTasks.push(...list.getEntries().map(({ duration }) => duration)),
  ).observe({ type: 'longtask' });

  // All that a message starts in the stores ends before the next task.
  const measureTask = () => {
    const start = performance.now();
    const end = () => void measurements.events.push(performance.now() - start);
    void scheduler.postTask(end, { priority: 'user-blocking' });
  };
  const property = Object.getOwnPropertyDescriptor(WebSocket.prototype, 'onmessage');
  Object.defineProperty(WebSocket.prototype, 'onmessage', {
    ...property,
    set(handler: (event: MessageEvent) => void) {
      property?.set?.call(this, (event: MessageEvent) => {
        if (String(event.data).includes('requests_resolved_event')) measureTask();
        handler.call(this, event);
      });
    },
  });

  const clientsTab = () =>
    [...document.querySelectorAll<HTMLElement>('[role=tab]')].find(
      ({ textContent }) => textContent?.trim() === 'Clients',
    );
  new MutationObserver(() => {
    const tab = clientsTab();
    if (measurements.clientsShownAt || !tab) return;
    if (tab.ariaSelected !== 'true') tab.click();
    else if (document.querySelector('[role=listitem] .name')) {
      measurements.clientsShownAt = performance.now();
    }
  }).observe(document, { childList: true, subtree: true, attributes: true });
}

async function openPage(browser: Browser, cloud: Cloud): Promise<Page> {
  const page = await browser.newPage({ ignoreHTTPSErrors: true });
  await page.addInitScript(observe);
  await openAgentPage(page, cloud);
  return page;
}

function measureLookup(): number {
  const storage = { getItem: () => null, setItem: () => undefined, removeItem: () => undefined };
  const injector = Injector.create({
    providers: [
      { provide: StorageService, useValue: { getStorage: () => storage } },
      { provide: InteractionDraftStorage, useValue: {} },
      { provide: ConfigStateQuery, useValue: {} },
    ],
  });
  const store = runInInjectionContext(injector, () => new InteractionsStore());
  const phoneOf = (index: number) => `+1555${String(index).padStart(7, '0')}`;
  store.set(
    Array.from({ length: INTERACTIONS }, (_, index) => ({
      id: String(index),
      channels: [{ channelId: 'a', phone: phoneOf(index) }],
    })),
  );
  const phones = Array.from({ length: 1000 }, (_, index) => phoneOf((index * 7919) % INTERACTIONS));
  return measure((step) => store.findByPhone(phones[step % 1000] ?? ''), { repeat: 1000 });
}

async function measureEvents(page: Page, cloud: Cloud): Promise<Measurements> {
  await page.evaluate(() => {
    window.measurements.events = [];
    window.measurements.longTasks = [];
  });
  cloud.control.setActivity(EVENTS_PER_SECOND);
  await page.waitForTimeout(SECONDS * 1000);
  cloud.control.setActivity(0);
  return page.evaluate(() => window.measurements);
}

export default async function interactionsFigures(): Promise<Figure[]> {
  const lookup = measureLookup();
  await buildApplication('production', 'chromium');
  const cloud = await startCloud({ scenario: 'large' });
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: [
      '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE 127.0.0.1',
      ...simulatedDevices,
    ],
  });
  try {
    const page = await openPage(browser, cloud);
    await page.reload();
    await page.waitForFunction(() => window.measurements.clientsShownAt > 0);
    const { clientsShownAt } = await page.evaluate(() => window.measurements);

    await fillAgentPage(page, cloud);
    const search = await measureContactSearch(page);
    const { events, longTasks } = await measureEvents(page, cloud);
    const sorted = events.sort((a, b) => a - b);
    const ms = (name: string, value: number | undefined, limit: number): Figure => ({
      name,
      value: value ?? NaN,
      unit: 'ms',
      limit,
    });
    return [
      ms('the contact of a number, among 50,000', lookup, 0.02),
      ms('one event, at the median', sorted[Math.floor(sorted.length / 2)], 1),
      ms('one event, at the 99th percentile', sorted[Math.floor(sorted.length * 0.99)], 4),
      {
        name: `tasks over 50 ms during ${sorted.length} events in ${SECONDS} s`,
        value: longTasks.length,
        unit: 'times',
        limit: 0,
      },
      ms('second start, until the cached clients show', clientsShownAt, 1000),
      ms('softphone: contacts for three digits, after the pause', search.digits, 50),
      ms('softphone: all of 10,000 colleagues, after the pause', search.colleagues, 50),
    ];
  } finally {
    await browser.close();
    await cloud.stop();
  }
}
