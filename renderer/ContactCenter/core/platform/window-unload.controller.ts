import { inject, Service } from '@angular/core';
import { WINDOW } from './window';

/** Holds the page while leaving it would lose work, and lets features end well when it goes. */
@Service()
export class WindowUnloadController {
  private readonly unfinished = new Set<string>();
  private readonly unloadCallbacks = new Set<() => void>();

  constructor() {
    const window = inject(WINDOW);
    // A cancelled event makes the browser, or the desktop host, ask the user.
    window.onbeforeunload = (event) => {
      if (this.unfinished.size > 0) event.preventDefault();
    };
    // Browsers are giving up the unload event in favour of this one.
    window.onpagehide = () => this.runUnloadCallbacks();
  }

  /** Each piece of work has its own name. */
  updateBeforeUnloadValue(name: string, isUnfinished: boolean): void {
    if (isUnfinished) this.unfinished.add(name);
    else this.unfinished.delete(name);
  }

  /** Answers the function that takes the callback out again. */
  registerUnload(callback: () => void): () => void {
    this.unloadCallbacks.add(callback);
    return () => this.unloadCallbacks.delete(callback);
  }

  private runUnloadCallbacks(): void {
    for (const callback of this.unloadCallbacks) {
      try {
        callback();
      } catch (error) {
        // The others still have calls to hang up or drafts to save.
        console.error('[WindowUnloadController.runUnloadCallbacks]:', error);
      }
    }
  }
}
