import { dialog, type BrowserWindow, type Event } from 'electron';
import { fromEvent, type Subscription } from 'rxjs';
import { TrayState } from '../tray/tray-state';
import { WindowExtensions } from './window-extensions';

const [leaveButton, stayButton] = [0, 1];

/**
 * Asks the user whether to leave a page with a call or unsaved work. By default, Electron would
 * keep the page open without asking.
 */
export function askBeforeUnload(window: BrowserWindow): Subscription {
  return fromEvent(window.webContents, 'will-prevent-unload', (event: Event) => event).subscribe(
    (event) => {
      WindowExtensions.focusWindow(window); // The dialog of a hidden window would be hidden too.
      const clickedButton = dialog.showMessageBoxSync(window, {
        type: 'question',
        message: 'Leave this page?',
        detail: 'Any call in progress will end, and any unsaved work will be lost.',
        buttons: ['Leave', 'Stay'],
        defaultId: stayButton,
        cancelId: stayButton,
      });
      const leavePage = () => event.preventDefault();
      const cancelQuitting = () => TrayState.updateIsQuit(false);
      if (clickedButton === leaveButton) leavePage();
      else cancelQuitting();
    },
  );
}
