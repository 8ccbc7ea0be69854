import { dialog, type BrowserWindow, type Event } from 'electron';
import { fromEvent, type Subscription } from 'rxjs';
import { TrayState } from '../tray/tray-state';
import { WindowExtensions } from './window-extensions';

const [leave, stay] = [0, 1];

/**
 * Asks the user when a page prevents its unload because of a call or unsaved work. The platform
 * itself would just keep the page.
 */
export function askBeforeUnload(window: BrowserWindow): Subscription {
  return fromEvent(window.webContents, 'will-prevent-unload', (event: Event) => event).subscribe(
    (event) => {
      WindowExtensions.focusWindow(window); // The question of a hidden window would not be visible.
      const answer = dialog.showMessageBoxSync(window, {
        type: 'question',
        message: 'Leave this page?',
        detail: 'Any call in progress will end, and any unsaved work will be lost.',
        buttons: ['Leave', 'Stay'],
        defaultId: stay,
        cancelId: stay,
      });
      if (answer === leave) event.preventDefault();
      else TrayState.updateIsQuit(false);
    },
  );
}
