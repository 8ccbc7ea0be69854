import type { ContextBridge, IpcRenderer, IpcRendererEvent } from 'electron';
import { createValueCodec, type ValueCodec } from './value-codec.ts';

/** Page to host: a message on a channel; an `id` makes it a request, which is answered under that id. */
export type BridgeMessage = { channel: string; values: unknown[]; id?: number };
/** Page to host: what the page wants or changes by itself. */
export type PageReport = { newWindow: string } | { title: string };
/** Host to page: a message on a channel, or the outcome of a request. */
export type HostMessage =
  { channel: string; values: unknown[] } | { id: number; value?: unknown; error?: string };

export const pageBinding = 'sendToDesktopHost';
export const pageReceiver = 'receiveFromDesktopHost';

type Listener = Parameters<IpcRenderer['on']>[1];
type BridgeScript = (
  require: (name: string) => object,
  module: { exports: object },
  exports: object,
  window: object,
  globalThis: object,
  console: object,
) => void;

/** Runs in every frame before the page's own scripts. It is sent as text, so it uses nothing from outside. */
function startPage(
  { encode, decode }: ValueCodec,
  names: { binding: string; receiver: string },
  runScript: BridgeScript | null,
): void {
  const page = window as unknown as Record<string, unknown>;
  const post = page[names.binding] as ((text: string) => void) | undefined;
  delete page[names.binding];
  if (post === undefined) return;

  // Chromium would open the window first and let us close it: it would flash up and load its page.
  window.open = (address = '') => {
    post(encode({ newWindow: new URL(address, document.baseURI).href }));
    return null;
  };
  window.addEventListener('click', (event) => {
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement);
    if (link?.target !== '_blank' || event.defaultPrevented) return;
    event.preventDefault();
    window.open(link.href);
  });

  if (window.top !== window) return; // what follows is for the page itself

  let title = '';
  const reportTitle = () => {
    if (document.title === title) return;
    title = document.title;
    post(encode({ title }));
  };
  window.addEventListener('DOMContentLoaded', () => {
    reportTitle();
    const changes = { childList: true, subtree: true, characterData: true };
    new MutationObserver(reportTitle).observe(document.head, changes);
  });

  if (runScript === null) return;

  const listeners = new Map<string, Listener[]>();
  const requests = new Map<
    number,
    { resolve: (value: unknown) => void; reject: (error: Error) => void }
  >();
  let lastId = 0;

  Object.defineProperty(page, names.receiver, {
    value: (text: string) => {
      const message = decode(text) as HostMessage;
      if ('id' in message) {
        const request = requests.get(message.id);
        requests.delete(message.id);
        if (message.error === undefined) request?.resolve(message.value);
        else request?.reject(new Error(message.error));
        return;
      }
      for (const listener of listeners.get(message.channel)?.slice() ?? []) {
        listener({ sender: ipcRenderer } as IpcRendererEvent, ...message.values);
      }
    },
  });

  const send = (message: BridgeMessage) => post(encode(message));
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
      const others = listeners.get(channel)?.filter((other) => other !== listener) ?? [];
      listeners.set(channel, others);
      return this as IpcRenderer;
    },
  };

  /** What crosses from one world to the other is copied; only functions and promises stay connected. */
  const across = (value: unknown): unknown => {
    if (typeof value === 'function') {
      return (...values: unknown[]) => across(value(...values.map(across)));
    }
    if (value instanceof Promise)
      return value.then(across, (reason) => Promise.reject(across(reason)));
    if (Array.isArray(value)) return value.map(across);
    if (Object.prototype.toString.call(value) !== '[object Object]') return value;
    return Object.fromEntries(
      Object.entries(value as object).map(([key, item]) => [key, across(item)]),
    );
  };
  const contextBridge = {
    exposeInMainWorld(key: string, api: unknown) {
      Object.defineProperty(page, key, { value: across(api), enumerable: true });
    },
    executeInMainWorld({
      func,
      args = [],
    }: {
      func: (...values: never[]) => unknown;
      args?: unknown[];
    }) {
      // The text alone goes over: the function sees the page's world and nothing of the script's.
      const inPage = (0, eval)(`(${func})`) as (...values: unknown[]) => unknown;
      return across(inPage(...args.map(across)));
    },
  } satisfies Pick<ContextBridge, 'exposeInMainWorld' | 'executeInMainWorld'>;

  // The script has a world of its own: what it changes on its window or console never shows in the page.
  const own = new Map<PropertyKey, unknown>();
  const ownWindow: object = new Proxy(window, {
    get(_, key) {
      if (own.has(key)) return own.get(key);
      const value = Reflect.get(window, key);
      return typeof value === 'function' && !('prototype' in value) ? value.bind(window) : value;
    },
    set: (_, key, value) => !!own.set(key, value),
  });
  const module = { exports: {} };
  const require = (name: string) => {
    if (name === 'electron') return { contextBridge, ipcRenderer };
    throw new Error(`module not found: ${name}`); // a sandboxed script has no others
  };
  runScript(require, module, module.exports, ownWindow, ownWindow, Object.create(console));
}

/** The text of a page's first script, which runs the host's bridge script if there is one. */
export function pageSource(bridgeScript: string | undefined): string {
  const names = JSON.stringify({ binding: pageBinding, receiver: pageReceiver });
  const runScript =
    bridgeScript === undefined
      ? null
      : `function (require, module, exports, window, globalThis, console) {${bridgeScript}\n}`;
  return `(${startPage})((${createValueCodec})(), ${names}, ${runScript});`;
}
