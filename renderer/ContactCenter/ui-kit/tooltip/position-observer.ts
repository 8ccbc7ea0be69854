/** Calls a handler when an element has moved within the window. */
export class PositionObserver {
  private intervalId?: ReturnType<typeof setInterval>;

  start(element: Element, handler: () => void, { intervalInMs = 1000 } = {}): void {
    this.stop();
    let previous = element.getBoundingClientRect();
    this.intervalId = setInterval(() => {
      const current = element.getBoundingClientRect();
      if (current.top !== previous.top || current.left !== previous.left) handler();
      previous = current;
    }, intervalInMs);
  }

  stop(): void {
    clearInterval(this.intervalId);
  }
}
