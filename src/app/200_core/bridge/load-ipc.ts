import type { WebContents } from 'electron';
import { WebphoneSendNumberIpc } from '../associated-protocol/webphone-send-number.ipc';
import { WebphoneHandlerIpc } from '../associated-protocol/webphone.handler-ipc';
import { BrowserConsoleHandlerIpc } from '../log/browser-console.handler-ipc';
import { AuthHandlerIpc } from '../login/auth.handler-ipc';
import { NotificationHandlerIpc } from '../notifications/notification.handler-ipc';
import { UpdaterEventsIpc } from '../version-update-tool/updater-events.ipc';
import { VersionUpdaterToolHandlerIpc } from '../version-update-tool/version-updater-tool.handler-ipc';
import { NavigationHandlerIpc } from '../windows/navigation.handler-ipc';
import { BrowserFocusHandlerIpc } from './browser-focus.handler-ipc';

/** Registers the handlers for messages from the page. Called once per process. */
export function loadIpcHandlers(): void {
  VersionUpdaterToolHandlerIpc.init();
  AuthHandlerIpc.init();
  NavigationHandlerIpc.init();
  NotificationHandlerIpc.init();
  BrowserFocusHandlerIpc.init();
  BrowserConsoleHandlerIpc.init();
  WebphoneHandlerIpc.init();
}

/** Starts the services that send messages to the new main page. */
export function loadIpcWebContents(contents: WebContents): void {
  new UpdaterEventsIpc(contents);
  new WebphoneSendNumberIpc(contents);
}
