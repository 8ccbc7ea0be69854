import type { ContextBridge, IpcRenderer, IpcRendererEvent } from 'electron';

/**
 * A message from the page to the host. If it has an `id`, it is a request that expects a response.
 */
export type BridgeMessage = { channel: string; values: unknown[]; id?: number };
/** A message from the host to the page, or the response to a request. */
export type HostMessage =
  { channel: string; values: unknown[] } | { id: number; value?: unknown; error?: string };

type Listener = Parameters<IpcRenderer['on']>[1];
type Request = { resolve: (value: unknown) => void; reject: (error: Error) => void };
type BridgeScript = (
  require: (name: string) => object,
  module: { exports: object },
  exports: object,
  window: object,
  globalThis: object,
  console: object,
) => void;

/**
 * Runs the host's bridge script with a replacement for Electron's preload API. Pass the host's
 * messages to the returned function. `startBridge` is sent to the page as text, so it can't use
 * imports or outer variables.
 */
export function startBridge(
  send: (message: BridgeMessage) => void,
  runScript: BridgeScript,
): (message: HostMessage) => void {
  const listeners = new Map<string, Listener[]>();
  const requests = new Map<number, Request>();
  let lastId = 0;

  const ipcRenderer: Pick<IpcRenderer, 'send' | 'invoke' | 'on' | 'removeListener'> = {
    send: (channel: string, ...values: unknown[]) => send({ channel, values }),
    invoke: (channel: string, ...values: unknown[]) =>
      new Promise((resolve, reject) => {
        const id = ++lastId;
        send({ channel, values, id });
        requests.set(id, { resolve, reject });
      }),
    on(channel, listener) {
      listeners.set(channel, [...(listeners.get(channel) ?? []), listener]);
      return this as IpcRenderer;
    },
    removeListener(channel, listener) {
      const otherListeners = listeners.get(channel)?.filter((other) => other !== listener) ?? [];
      listeners.set(channel, otherListeners);
      return this as IpcRenderer;
    },
  };

  /**
   * Copies a value from the bridge script to the page, or back. Wraps functions and promises,
   * because they can't be copied.
   */
  const copyAcross = (value: unknown): unknown => {
    if (typeof value === 'function') {
      return (...values: unknown[]) => copyAcross(value(...values.map(copyAcross)));
    }
    if (value instanceof Promise)
      return value.then(copyAcross, (error) => Promise.reject(copyAcross(error)));
    if (Array.isArray(value)) return value.map(copyAcross);
    if (Object.prototype.toString.call(value) !== '[object Object]') return value;
    const copies = Object.entries(value as object).map(([key, item]) => [key, copyAcross(item)]);
    return Object.fromEntries(copies);
  };
  type Script = { func: (...values: never[]) => unknown; args?: unknown[] };
  const contextBridge = {
    exposeInMainWorld: (key: string, api: unknown) =>
      void Object.defineProperty(window, key, { value: copyAcross(api), enumerable: true }),
    executeInMainWorld({ func, args = [] }: Script) {
      // Only the source text is passed, because the function runs in the page's world and can't use
      // the script's variables.
      const inPage = (0, eval)(`(${func})`) as (...values: unknown[]) => unknown;
      return copyAcross(inPage(...args.map(copyAcross)));
    },
  } satisfies Pick<ContextBridge, 'exposeInMainWorld' | 'executeInMainWorld'>;

  // The bridge script gets its own `window` and `console`, so that its changes don't affect the
  // page.
  const ownProperties = new Map<PropertyKey, unknown>();
  const ownWindow: object = new Proxy(window, {
    get(_, key) {
      if (ownProperties.has(key)) return ownProperties.get(key);
      const value = Reflect.get(window, key);
      const isBrowserMethod = typeof value === 'function' && !('prototype' in value);
      return isBrowserMethod ? value.bind(window) : value; // On a proxy, these methods would fail.
    },
    set(_, key, value) {
      ownProperties.set(key, value);
      return true;
    },
  });
  const module = { exports: {} };
  const require = (name: string) => {
    if (name === 'electron') return { contextBridge, ipcRenderer };
    throw new Error(`module not found: ${name}`); // A sandboxed script has no other modules.
  };
  runScript(require, module, module.exports, ownWindow, ownWindow, Object.create(console));

  return (message) => {
    if ('id' in message) {
      const request = requests.get(message.id);
      requests.delete(message.id);
      if (message.error === undefined) request?.resolve(message.value);
      else request?.reject(new Error(message.error));
      return;
    }
    const event = { sender: ipcRenderer } as IpcRendererEvent;
    for (const listener of listeners.get(message.channel) ?? []) listener(event, ...message.values);
  };
}
