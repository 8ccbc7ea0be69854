import { inject, Service } from '@angular/core';
import { WINDOW } from './window';

/** Warns users before they leave unfinished work. Runs callbacks when the page closes. */
@Service()
export class WindowUnloadController {
  private readonly unfinishedWork = new Set<string>();
  private readonly unloadCallbacks = new Set<() => void>();
  private leavePage?: () => void;

  constructor() {
    const window = inject(WINDOW);
    // Cancelling the event makes the browser or the desktop host ask whether to leave the page.
    window.onbeforeunload = (event) => {
      if (this.unfinishedWork.size > 0) event.preventDefault();
    };
    // Uses "pagehide", because browsers are deprecating the "unload" event.
    window.onpagehide = () => this.runUnloadCallbacks();
  }

  /** Records whether the user has unfinished work of one kind, such as "message-editor". */
  updateBeforeUnloadValue(name: string, isUnfinished: boolean): void {
    if (isUnfinished) this.unfinishedWork.add(name);
    else this.unfinishedWork.delete(name);
    if (this.unfinishedWork.size === 0) this.leavePage?.();
  }

  /**
   * Leaves the page. If the user decides to stay because of unfinished work, leaves as soon as that
   * work is finished. Call the returned function to stay after all.
   */
  leaveWhenWorkIsFinished(leavePage: () => void): () => void {
    this.leavePage = leavePage;
    leavePage();
    return () => (this.leavePage = undefined);
  }

  /** Calls `callback` when the page closes. The returned function removes the callback. */
  registerUnload(callback: () => void): () => void {
    this.unloadCallbacks.add(callback);
    return () => this.unloadCallbacks.delete(callback);
  }

  private runUnloadCallbacks(): void {
    for (const callback of this.unloadCallbacks) {
      try {
        callback();
      } catch (error) {
        // An error must not prevent the other callbacks from hanging up calls or saving drafts.
        console.error('[WindowUnloadController.runUnloadCallbacks]:', error);
      }
    }
  }
}
