import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import type { CDPSession } from 'playwright-core';

/**
 * Exists only for its types, because Playwright doesn't export the types of the DevTools protocol.
 */
export declare const typed: CDPSession;
export type PausedRequest = Parameters<Parameters<typeof typed.on<'Fetch.requestPaused'>>[1]>[0];
type Method = Parameters<typeof typed.send>[0];
type PendingCommand = {
  method: Method;
  sessionId: string | undefined;
  resolve: (result: never) => void;
  reject: (error: Error) => void;
};
type Message = {
  id?: number;
  sessionId?: string;
  method?: string;
  params?: object;
  result?: never;
  error?: { message: string };
};

/** Thrown if the page, frame or browser has been closed. */
export class DisconnectedError extends Error {}

/** Logs an error from a command whose result nobody awaits, unless the page was closed. */
export function ignoreDisconnection(error: unknown): void {
  if (!(error instanceof DisconnectedError)) console.error('[Chromium]:', error);
}

/** Keeps Node from ending the process when a promise is rejected before anything awaits it. */
export function preventUnhandledRejection(promise: Promise<unknown>): void {
  promise.catch(() => undefined);
}

function toCommandError(method: string, message: string): Error {
  const isTargetGone = /with given id|window not found/.test(message);
  const text = `${method}: ${message}`;
  return isTargetGone ? new DisconnectedError(text) : new Error(text);
}

/**
 * A DevTools session with a page, a frame, a worker or the browser itself. Its methods are typed
 * like those of Playwright's `CDPSession`.
 */
export class DevToolsSession {
  private readonly events = new EventEmitter();
  private readonly connection: DevToolsConnection;
  readonly id: string | undefined;

  constructor(connection: DevToolsConnection, id?: string) {
    this.connection = connection;
    this.id = id;
  }

  readonly send: CDPSession['send'] = (method, params) =>
    this.connection.send(method, params, this.id);

  readonly on = ((event: string, listener: (payload: unknown) => void) => {
    this.events.on(event, listener);
    return this;
  }) as unknown as CDPSession['on'];

  emit(event: string, payload: unknown): void {
    this.events.emit(event, payload);
  }
}

/**
 * The connection to Chromium's debugging pipe. Each message is JSON text that ends with a zero
 * byte. Chromium quits when the pipe is closed.
 */
export class DevToolsConnection {
  readonly browser = new DevToolsSession(this);
  private readonly sessions = new Map<string, DevToolsSession>();
  private readonly pendingCommands = new Map<number, PendingCommand>();
  private readonly output: Writable;
  private lastId = 0;
  private isClosed = false;

  constructor(output: Writable, input: Readable) {
    this.output = output;
    let unfinishedMessage: string[] = [];
    input.setEncoding('utf8').on('data', (data: string) => {
      const [continuation = '', ...newMessages] = data.split('\0');
      unfinishedMessage.push(continuation);
      for (const newMessage of newMessages) {
        this.receive(JSON.parse(unfinishedMessage.join('')));
        unfinishedMessage = [newMessage];
      }
    });
    input.on('close', () => this.close());
    output.on('error', () => this.close()); // The browser quit during a write.
  }

  attach(sessionId: string): DevToolsSession {
    const session = new DevToolsSession(this, sessionId);
    this.sessions.set(sessionId, session);
    return session;
  }

  send<T extends Method>(
    method: T,
    params: object | undefined,
    sessionId: string | undefined,
  ): ReturnType<typeof typed.send<T>> {
    if (this.isClosed || (sessionId !== undefined && !this.sessions.has(sessionId))) {
      return Promise.reject(new DisconnectedError(`${method}: already closed`));
    }
    const id = ++this.lastId;
    this.output.write(`${JSON.stringify({ id, method, params, sessionId })}\0`);
    return new Promise((resolve, reject) => {
      this.pendingCommands.set(id, { method, sessionId, resolve, reject });
    });
  }

  private receive({ id, sessionId, method, params, result, error }: Message): void {
    if (id !== undefined) {
      const command = this.pendingCommands.get(id);
      this.pendingCommands.delete(id);
      if (error) command?.reject(toCommandError(command.method, error.message));
      else command?.resolve(result as never);
      return;
    }
    if (method === 'Target.detachedFromTarget' && params && 'sessionId' in params) {
      this.endSession(String(params.sessionId));
    }
    const session = sessionId === undefined ? this.browser : this.sessions.get(sessionId);
    if (method !== undefined) session?.emit(method, params);
  }

  private endSession(endedSessionId: string): void {
    for (const [id, { method, sessionId, reject }] of this.pendingCommands) {
      if (sessionId !== endedSessionId) continue;
      this.pendingCommands.delete(id);
      reject(new DisconnectedError(`${method}: closed meanwhile`));
    }
    this.sessions.get(endedSessionId)?.emit('close', undefined);
    this.sessions.delete(endedSessionId);
  }

  private close(): void {
    if (this.isClosed) return;
    this.isClosed = true;
    for (const sessionId of this.sessions.keys()) this.endSession(sessionId);
    for (const { method, reject } of this.pendingCommands.values()) {
      reject(new DisconnectedError(`${method}: the browser ended`));
    }
    this.browser.emit('close', undefined);
  }
}
