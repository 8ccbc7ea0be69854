/** Calls a handler when an element has moved within the window. */
export class PositionObserver {
  private intervalId?: ReturnType<typeof setInterval>;

  start(element: Element, handleMove: () => void, { intervalInMs = 1000 } = {}): void {
    // Without this, a second start would leave the earlier interval running with no way to stop
    // it.
    this.stop();
    let previousBox = element.getBoundingClientRect();
    this.intervalId = setInterval(() => {
      const box = element.getBoundingClientRect();
      // Compares with the previous tick, so a single move is reported once. A change of size alone
      // doesn't count.
      const hasMoved = box.top !== previousBox.top || box.left !== previousBox.left;
      if (hasMoved) handleMove();
      previousBox = box;
    }, intervalInMs);
  }

  stop(): void {
    clearInterval(this.intervalId);
  }
}
