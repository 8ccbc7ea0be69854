/*
 * Gives the page its `window.platform`, built on Electron's IPC. Small helpers cover sending
 * without an answer, requesting with one and listening to the host, and the channel types tie each
 * channel to its payload. The bridge is exposed before the page hooks are installed, so that it
 * already exists when they run.
 */
import { contextBridge, ipcRenderer } from 'electron';
import {
  IpcChannel,
  parseIpcError,
  type HostMessages,
  type PageMessages,
  type PageRequests,
  type PlatformBridge,
} from './channels.model';
import { installPageHooks } from './page-hooks';

function send<C extends keyof PageMessages>(channel: C, ...payload: PageMessages[C]): void {
  ipcRenderer.send(channel, ...payload);
}

async function request<C extends keyof PageRequests>(
  channel: C,
  ...payload: PageRequests[C]['payload']
): Promise<PageRequests[C]['answer']> {
  const answer: PageRequests[C]['answer'] = await ipcRenderer.invoke(channel, ...payload);
  // Only text can carry an error code. "error:401" rejects with the number 401, while "1.0.0" and
  // a boolean are returned as they are.
  if (typeof answer !== 'string') return answer;
  const errorCode = parseIpcError(answer);
  if (errorCode !== undefined) throw errorCode; // Callers expect the bare code, not an `Error`.
  return answer;
}

function listen<C extends keyof HostMessages>(
  channel: C,
  callback: (...payload: HostMessages[C]) => void,
): void {
  // Leaves out Electron's event object, so callbacks receive just the payload. Nothing removes the
  // listener, so each call adds another one.
  ipcRenderer.on(channel, (_event, ...payload) => callback(...(payload as HostMessages[C])));
}

const initChannels = { app: IpcChannel.InitApp, webphone: IpcChannel.InitWebphone } as const;

// All notifications share one listener, because there can be hundreds of them.
const clickCallbacks = new Map<string, (() => void)[]>();
listen(IpcChannel.NotificationClick, (id) => clickCallbacks.get(id)?.forEach((click) => click()));

const platform: PlatformBridge = {
  type: 'Desktop',
  updater: {
    getVersion: () => request(IpcChannel.Version),
    requestUpdate: () => send(IpcChannel.RequestUpdate),
    updatePlatform: () => send(IpcChannel.Update),
    isFirstrunAfterUpdate: (version) => request(IpcChannel.FirstrunAfterUpdate, version),
    onNewRelease: (callback) => listen(IpcChannel.NewRelease, callback),
  },
  notification: {
    show: (title, options) => request(IpcChannel.NotificationShow, title, options),
    onclick: (id, callback) => {
      // Keeps earlier callbacks for the same id; they run in the order in which they were added.
      clickCallbacks.set(id, [...(clickCallbacks.get(id) ?? []), callback]);
    },
    close: (id) => {
      // After this, a late click on the closed notification finds no callbacks and does nothing.
      clickCallbacks.delete(id);
      send(IpcChannel.NotificationClose, id);
    },
  },
  console: {
    info: (...data) => send(IpcChannel.ConsoleInfo, ...data),
    log: (...data) => send(IpcChannel.ConsoleLog, ...data),
    warn: (...data) => send(IpcChannel.ConsoleWarn, ...data),
    error: (...data) => send(IpcChannel.ConsoleError, ...data),
  },
  init: (kind) => {
    // The type isn't checked at run time. `Object.hasOwn` also rejects inherited names such as
    // "toString", which a plain lookup would find.
    if (!Object.hasOwn(initChannels, kind)) throw new Error('[Preload]: Unknown init type');
    send(initChannels[kind]);
  },
  focus: () => send(IpcChannel.WindowFocus),
  navigationDeclined: (routePath) => send(IpcChannel.NavigationDeclined, routePath),
  reload: () => send(IpcChannel.Reload),
  onNumberTransferred: (callback) => listen(IpcChannel.Number, callback),
};

contextBridge.exposeInMainWorld('platform', platform);
// Electron serializes this function to run it in the page, so it can't use imports or variables
// from outside its own body.
contextBridge.executeInMainWorld({ func: installPageHooks });
