import { createServer } from 'node:http';
import { text } from 'node:stream/consumers';
import { app } from './app.ts';
import { BrowserWindow } from './browser-window.ts';
import { getDebuggingPort } from './browser/chromium.ts';
import { controlPort } from './desktop.ts';
import { emitEvent } from './events.ts';
import { answers, questions } from './system/dialog.ts';
import { shownNotifications, type Notification } from './system/notification.ts';
import { autoUpdater, openedAddresses } from './system/services.ts';
import { Tray } from './system/tray.ts';

/**
 * Returns what the user sees outside the pages, such as windows and notifications, and what the
 * application has registered in the operating system.
 */
const readState = () => ({
  windows: BrowserWindow.getAllWindows().map((window) => ({
    id: window.id,
    title: window.getTitle(),
    url: window.webContents.getURL(),
    isVisible: window.isVisible(),
    isMaximized: window.isMaximized(),
  })),
  /** The port for Playwright's `connectOverCDP`. Null before the first window. */
  debuggingPort: getDebuggingPort(),
  tray: Tray.current && {
    toolTip: Tray.current.toolTip,
    menu: Tray.current.menu?.describe() ?? [],
  },
  notifications: [...shownNotifications].map(({ options }) => options),
  questions,
  openedAddresses,
  schemes: [...app.schemes],
  loginItems: Object.fromEntries(app.loginItems),
  updater: {
    feed: autoUpdater.getFeedURL(),
    checks: autoUpdater.checks,
    isInstalling: autoUpdater.isInstalling,
  },
});
export type DesktopState = ReturnType<typeof readState>;

function findWindow(id: string): BrowserWindow {
  const window = BrowserWindow.getAllWindows().find((candidate) => candidate.id === Number(id));
  if (!window?.isVisible()) throw new Error(`No window ${id} is to be seen.`);
  return window;
}
function findNotification(title: string): Notification {
  const notification = [...shownNotifications].find((candidate) => candidate.title === title);
  if (!notification) throw new Error(`No notification "${title}" is to be seen.`);
  return notification;
}

/**
 * Simulates actions by the user or the operating system. Each action takes a string, such as a menu
 * label.
 */
const simulatedActions = {
  clickCloseBox: (id: string) => findWindow(id).close(),
  clickTray: () => Tray.current?.emit('click'),
  clickTrayMenu: (label: string) => Tray.current?.menu?.click(label),
  clickNotification: (title: string) => emitEvent(findNotification(title), 'click'),
  closeNotification: (title: string) => findNotification(title).close(),
  /** Call this before the dialog opens. While it is open, the host can't receive the answer. */
  answerNextQuestion: (button: string) => answers.push(button),
  openAddress: (address: string) => emitEvent(app, 'open-url', {}, address),
  activate: () => emitEvent(app, 'activate', {}, BrowserWindow.getAllWindows().length > 0),
  downloadRelease: (name: string) =>
    emitEvent(autoUpdater, 'update-downloaded', {}, '', name, new Date(), autoUpdater.getFeedURL()),
};
export type DesktopAct = keyof typeof simulatedActions;

/**
 * Starts an HTTP server through which tests control the application. `GET /` returns the state.
 * `POST /ACT` performs the action ACT with the body as its argument, and returns the new state.
 */
export function startControlServer(): void {
  if (controlPort === undefined) return;
  createServer(async (request, response) => {
    try {
      if (request.method === 'POST') {
        const performAction = simulatedActions[request.url?.slice(1) as DesktopAct];
        if (!performAction) throw new Error(`There is no act ${request.url}.`);
        performAction(await text(request));
      }
      response.setHeader('content-type', 'application/json').end(JSON.stringify(readState()));
    } catch (error) {
      response.writeHead(400).end(String(error));
    }
  }).listen(Number(controlPort), '127.0.0.1');
}
