import type { Page } from 'playwright-core';

declare global {
  interface Window {
    /** For each measured event, how long the page was busy handling it, in ms. */
    eventTimes: number[];
  }
}

/**
 * Runs in the page before the page's own scripts. Measures how long the page takes to handle each
 * realtime event called `name`.
 */
function measureEventTasks(name: string): void {
  window.eventTimes = [];
  const measureUntilNextTask = () => {
    const start = performance.now();
    const recordElapsedTime = () => void window.eventTimes.push(performance.now() - start);
    // `recordElapsedTime` runs as the next task, when the page has completely handled the message.
    void scheduler.postTask(recordElapsedTime, { priority: 'user-blocking' });
  };
  const originalProperty = Object.getOwnPropertyDescriptor(WebSocket.prototype, 'onmessage');
  Object.defineProperty(WebSocket.prototype, 'onmessage', {
    ...originalProperty,
    set(handleMessage: (event: MessageEvent) => void) {
      const measureAndHandleMessage = (event: MessageEvent) => {
        if (String(event.data).includes(name)) measureUntilNextTask();
        handleMessage.call(this, event);
      };
      originalProperty?.set?.call(this, measureAndHandleMessage);
    },
  });
}

/**
 * Measures how long the page takes to handle each realtime event called `name`. Call this before
 * opening the page.
 */
export async function recordEventTimes(page: Page, name: string): Promise<void> {
  await page.addInitScript(measureEventTasks, name);
}

/**
 * Returns how long the page took to handle each realtime event while `act` was running, in ms. The
 * times are in ascending order.
 */
export async function measureEvents(page: Page, act: () => Promise<unknown>): Promise<number[]> {
  await page.evaluate(() => (window.eventTimes = []));
  await act();
  const times = await page.evaluate(() => window.eventTimes);
  return times.sort((a, b) => a - b);
}
