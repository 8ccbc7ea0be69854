import { createServer } from 'node:https';
import { type WebSocket, WebSocketServer } from 'ws';
import type { Certificate } from '../certificate.ts';
import { listen, type Listening } from '../http/listen.ts';
import { branchOf, formatSip, isRequest, parseSip, sequenceOf } from './sip-message.ts';
import {
  type SipLogEntry,
  type SipMessage,
  type SipRequest,
  type SipResponse,
} from './telephony.model.ts';

const logLimit = 20_000;

/** Removes the digest of the password from a message, because the message will be logged. */
const withoutCredentials = <Message extends SipMessage>(message: Message): Message => ({
  ...message,
  headers: message.headers.map(([name, value]) => [
    name,
    /^(proxy-)?authorization$/i.test(name) ? '…' : value,
  ]),
});

/** Receives SIP requests over secure WebSockets, and matches responses to its own requests. */
export class SipServer {
  readonly log: SipLogEntry[] = [];
  private listeners: Listening[] = [];
  /** The keys are transactions, not sockets, because a response can arrive over a newer socket. */
  private readonly pendingRequests = new Map<string, (response: SipResponse) => void>();
  private readonly onRequest: (request: SipRequest, socket: SipSocket) => void;

  constructor(onRequest: (request: SipRequest, socket: SipSocket) => void) {
    this.onRequest = onRequest;
  }

  /** Starts a server on each port, where 0 means any free port. Returns the actual ports. */
  async listen(ports: number[], certificate: Certificate): Promise<number[]> {
    this.listeners = await Promise.all(
      ports.map((port) => {
        const server = createServer(certificate);
        const sockets = new WebSocketServer({
          server,
          handleProtocols: (protocols) => (protocols.has('sip') ? 'sip' : false),
        });
        sockets.on('connection', (socket) => this.accept(socket));
        return listen(server, port);
      }),
    );
    return this.listeners.map(({ port }) => port);
  }

  async close(): Promise<void> {
    await Promise.all(this.listeners.map((listener) => listener.close()));
  }

  private accept(webSocket: WebSocket): void {
    const socket = new SipSocket(webSocket, (message) => this.record('sent', message));
    webSocket.on('message', (data) => {
      const text = data.toString();
      if (socket.isSilent || text.trim() === '') return; // Empty messages are keep-alives.
      const message = parseSip(text);
      this.record('received', message);
      if (isRequest(message)) this.onRequest(message, socket);
      else this.pendingRequests.get(transactionOf(message))?.(message);
    });
  }

  /** Sends a request, and resolves with the final response. */
  request(socket: SipSocket, request: SipRequest): Promise<SipResponse> {
    const transaction = transactionOf(request);
    return new Promise((resolve) => {
      this.pendingRequests.set(transaction, (response) => {
        const isProvisional = response.status < 200;
        if (isProvisional) return;
        this.pendingRequests.delete(transaction);
        resolve(response);
      });
      socket.send(request);
    });
  }

  private record(direction: SipLogEntry['direction'], message: SipMessage): void {
    this.log.push({ at: Date.now(), direction, message: withoutCredentials(message) });
    if (this.log.length > logLimit) this.log.splice(0, logLimit / 10);
  }
}

const transactionOf = (message: SipMessage): string =>
  `${branchOf(message)} ${sequenceOf(message).method}`;

export class SipSocket {
  readonly closed: Promise<void>;
  /** If true, the connection stays open but nothing gets through, as in a broken network. */
  isSilent = false;
  private readonly webSocket: WebSocket;
  private readonly onSent: (message: SipMessage) => void;

  constructor(webSocket: WebSocket, onSent: (message: SipMessage) => void) {
    this.webSocket = webSocket;
    this.onSent = onSent;
    this.closed = new Promise((resolve) => webSocket.on('close', () => resolve()));
  }

  get isOpen(): boolean {
    return this.webSocket.readyState === this.webSocket.OPEN;
  }

  send(message: SipMessage): void {
    if (!this.isOpen || this.isSilent) return;
    this.onSent(message);
    this.webSocket.send(formatSip(message));
  }

  /** Cuts the connection without a closing handshake, as a broken network does. */
  drop(): void {
    this.webSocket.terminate();
  }
}
