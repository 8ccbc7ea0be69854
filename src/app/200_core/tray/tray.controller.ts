import type { BrowserWindow, Event } from 'electron';
import { fromEvent, type Subscription } from 'rxjs';
import { TrayState } from './tray-state';

export class TrayController {
  /** The tray keeps the application alive, so closing the window hides it unless a quit is under way. */
  static include(window: BrowserWindow): Subscription {
    return fromEvent(window, 'close', (event: Event) => event).subscribe((event) => {
      if (TrayState.getValue().isQuit) return;
      event.preventDefault();
      window.hide();
    });
  }
}
