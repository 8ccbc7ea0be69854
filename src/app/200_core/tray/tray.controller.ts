import type { BrowserWindow, Event } from 'electron';
import { fromEvent, type Subscription } from 'rxjs';
import { TrayState } from './tray-state';

export class TrayController {
  /** Hides the window instead of closing it, unless the application is quitting. */
  static include(window: BrowserWindow): Subscription {
    return fromEvent(window, 'close', (event: Event) => event).subscribe((event) => {
      if (TrayState.getValue().isQuit) return;
      event.preventDefault();
      window.hide();
    });
  }
}
