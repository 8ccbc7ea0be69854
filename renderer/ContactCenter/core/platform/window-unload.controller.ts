import { inject, Service } from '@angular/core';
import { LocationService } from './location.service';
import { WINDOW } from './window';

/**
 * Warns users before they leave unfinished work. Runs callbacks when the page closes, and reloads
 * the page if the user returns to it with the Back button.
 */
@Service()
export class WindowUnloadController {
  private readonly window = inject(WINDOW);
  private readonly locationService = inject(LocationService);
  private readonly unfinishedWork = new Set<string>();
  private readonly unloadCallbacks = new Set<() => void>();
  private leavePage?: () => void;

  constructor() {
    // Cancelling the event makes the browser or the desktop host ask whether to leave the page.
    this.window.onbeforeunload = (event) => {
      if (this.unfinishedWork.size > 0) event.preventDefault();
    };
    // Uses "pagehide", because browsers are deprecating the "unload" event.
    this.window.onpagehide = () => this.runUnloadCallbacks();
    this.window.onpageshow = ({ persisted: isRestored }) => {
      if (isRestored) this.reloadRestoredPage();
    };
  }

  /** Records whether the user has unfinished work of one kind, such as "message-editor". */
  updateBeforeUnloadValue(name: string, isUnfinished: boolean): void {
    if (isUnfinished) this.unfinishedWork.add(name);
    else this.unfinishedWork.delete(name);
    if (this.unfinishedWork.size === 0) this.leavePage?.();
  }

  /**
   * Calls `leavePage`. If the user decides to stay because of unfinished work, `leavePage` is
   * called again when that work is finished, unless the returned function is called first.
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

  /**
   * For the Back button, browsers keep closed pages in memory. After a log-out, such a page would
   * show the user's clients to the next person at the computer. Its softphone no longer works
   * either.
   */
  private reloadRestoredPage(): void {
    // The user has already agreed to leave unfinished work, so the reload must not ask again.
    this.window.onbeforeunload = null;
    // The callbacks have already run. After a log-out, a second run would end the next user's
    // session.
    this.window.onpagehide = null;
    // Hides the clients while the reload is waiting for the server.
    this.window.document.documentElement.hidden = true;
    this.locationService.reload();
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
