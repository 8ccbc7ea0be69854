import type { Page } from 'playwright-core';

declare global {
  interface Window {
    /** For each measured event, how long the page was busy handling it, in ms. */
    eventTimes: number[];
  }
}

/** Runs in the page before its own scripts. */
function measureEventTasks(name: string): void {
  window.eventTimes = [];
  // The stores handle a message completely before the browser starts the next task.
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

/**
 * Call this before opening a page, so that the page measures the realtime events with this name.
 */
export async function recordEventTimes(page: Page, name: string): Promise<void> {
  await page.addInitScript(measureEventTasks, name);
}

/** Returns the times of the events that arrive during an action, the shortest first. */
export async function measureEvents(page: Page, act: () => Promise<unknown>): Promise<number[]> {
  await page.evaluate(() => (window.eventTimes = []));
  await act();
  const times = await page.evaluate(() => window.eventTimes);
  return times.sort((a, b) => a - b);
}
