/*
 * Keeps the sessions with their protocol handlers, and offers a `net.fetch` that works together
 * with them. `answer` runs a handler in an async context that carries the held request. If the
 * handler fetches that request's URL with `bypassCustomProtocolHandlers`, `net.fetch` finds the
 * request in the context and forwards it instead of sending a new one.
 */
import type { Net, Protocol, Session as ElectronSession } from 'electron';
import { AsyncLocalStorage } from 'node:async_hooks';
import { readFile } from 'node:fs/promises';
import { extname } from 'node:path';
import { fileURLToPath } from 'node:url';

type Handler = Parameters<Protocol['handle']>[1];

/** A page's request that is waiting for the session's protocol handler. */
export type HeldRequest = {
  url: string;
  forward: () => Promise<Response>;
  /** Set when the handler has forwarded the request to the server. */
  forwardedResponse?: Promise<Response>;
};
/**
 * Each handler call sees its own request here, even after an `await`, so calls that overlap don't
 * mix up their requests.
 */
const heldRequests = new AsyncLocalStorage<HeldRequest>();

class SessionProtocol implements Pick<Protocol, 'handle' | 'unhandle' | 'isProtocolHandled'> {
  private readonly handlers = new Map<string, Handler>();

  handle(scheme: string, handler: Handler): void {
    if (this.handlers.has(scheme)) throw new Error('Failed to register protocol: ' + scheme);
    this.handlers.set(scheme, handler);
  }
  unhandle(scheme: string): void {
    if (!this.handlers.delete(scheme)) throw new Error('Failed to unhandle protocol: ' + scheme);
  }
  isProtocolHandled(scheme: string): boolean {
    return this.handlers.has(scheme);
  }

  /**
   * Calls the protocol handler. If the handler calls `net.fetch` with the request's own URL, the
   * original request is forwarded.
   */
  answer(request: Request, heldRequest: HeldRequest): Promise<Response> | undefined {
    const handler = this.handlers.get(new URL(request.url).protocol.slice(0, -1));
    // Without a handler, the result is undefined and not a promise. The `async` wrapper turns an
    // exception that the handler throws synchronously into a rejection.
    return handler && heldRequests.run(heldRequest, async () => handler(request));
  }
}

export class Session implements Pick<
  ElectronSession,
  'setPermissionCheckHandler' | 'setPermissionRequestHandler'
> {
  private static readonly sessions = new Map<string, Session>();

  static readonly fromPartition = (partition: string): Session => {
    // The same partition name gives the same session each time, so handlers registered on it are
    // found again later.
    const session = Session.sessions.get(partition) ?? new Session(partition);
    Session.sessions.set(partition, session);
    return session;
  };

  readonly protocol = new SessionProtocol();
  readonly partition: string;

  private constructor(partition: string) {
    this.partition = partition;
  }

  /** Does nothing, because Chromium decides about permissions without the host. */
  setPermissionRequestHandler(): void {}
  setPermissionCheckHandler(): void {}
}

const contentTypes: Record<string, string> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.mjs': 'text/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.map': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.gif': 'image/gif',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
  '.csv': 'text/csv',
};

async function readFileUrl(address: string): Promise<Response> {
  const { protocol, host, pathname } = new URL(address);
  const urlWithoutQuery = `${protocol}//${host}${pathname}`;
  const path = fileURLToPath(urlWithoutQuery);
  // Any read error gets this text, for example also when the path is a directory.
  const content = await readFile(path).catch(() => {
    throw new Error('net::ERR_FILE_NOT_FOUND');
  });
  // The extension is lowercased, so "LOGO.PNG" is found as ".png". An unknown extension gets no
  // content type.
  const contentType = contentTypes[extname(path).toLowerCase()];
  return new Response(content, { headers: contentType ? { 'content-type': contentType } : {} });
}

export const net = {
  fetch: async (input, init) => {
    const address = typeof input === 'string' ? input : input.url;
    if (address.startsWith('file:')) return readFileUrl(address);
    const heldRequest = heldRequests.getStore();
    if (init?.bypassCustomProtocolHandlers && heldRequest?.url === new URL(address).href) {
      // The request is forwarded only once. If the handler fetches the URL again, it gets the same
      // promise.
      heldRequest.forwardedResponse ??= heldRequest.forward();
      return heldRequest.forwardedResponse;
    }
    return fetch(input, init);
  },
  isOnline: () => true,
} satisfies Pick<Net, 'fetch' | 'isOnline'>;

export const session = { fromPartition: Session.fromPartition };
