import type { Page } from 'playwright-core';

declare global {
  interface Window {
    /** How long each event of the observed name has kept the page busy, in ms. */
    eventTimes: number[];
  }
}

/** Runs in the page before its own scripts. */
function observe(name: string): void {
  window.eventTimes = [];
  // All that a message starts in the stores ends before the next task.
  const measureTask = () => {
    const start = performance.now();
    const end = () => void window.eventTimes.push(performance.now() - start);
    void scheduler.postTask(end, { priority: 'user-blocking' });
  };
  const property = Object.getOwnPropertyDescriptor(WebSocket.prototype, 'onmessage');
  Object.defineProperty(WebSocket.prototype, 'onmessage', {
    ...property,
    set(handler: (event: MessageEvent) => void) {
      property?.set?.call(this, (event: MessageEvent) => {
        if (String(event.data).includes(name)) measureTask();
        handler.call(this, event);
      });
    },
  });
}

/** Lets the next pages measure the realtime events of that name. */
export async function observeEvents(page: Page, name: string): Promise<void> {
  await page.addInitScript(observe, name);
}

/** Returns the times of the events that come during an action, the shortest first. */
export async function measureEvents(page: Page, act: () => Promise<unknown>): Promise<number[]> {
  await page.evaluate(() => (window.eventTimes = []));
  await act();
  const times = await page.evaluate(() => window.eventTimes);
  return times.sort((a, b) => a - b);
}
