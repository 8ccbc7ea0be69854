import { dialog, type BrowserWindow, type Event } from 'electron';
import { fromEvent, type Subscription } from 'rxjs';
import { TrayState } from '../tray/tray-state';
import { WindowExtensions } from './window-extensions';

const [leave, stay] = [0, 1];

/** A page may hold its unload for a call or unsent work; the platform asks nobody and just stays. */
export function askBeforeUnload(window: BrowserWindow): Subscription {
  return fromEvent(window.webContents, 'will-prevent-unload', (event: Event) => event).subscribe(
    (event) => {
      WindowExtensions.focusWindow(window); // a question on a hidden window would be hidden too
      const answer = dialog.showMessageBoxSync(window, {
        type: 'question',
        message: 'Leave this page?',
        detail: 'A call in progress will end, and unsaved work will be lost.',
        buttons: ['Leave', 'Stay'],
        defaultId: stay,
        cancelId: stay,
      });
      if (answer === leave) event.preventDefault();
      else TrayState.updateIsQuit(false);
    },
  );
}
