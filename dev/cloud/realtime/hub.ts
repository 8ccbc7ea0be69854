/*
 * Speaks a publish-and-subscribe protocol over WebSockets. An HTTP request enters through upgrade,
 * acceptConnection checks the token and registers the connection, and handleMessage answers what
 * the page sends. In the other direction, publish numbers a message in the channel log and sends
 * it to the connections attached to that channel. The rules given to the constructor decide who
 * may connect and attach, and hear when users enter or leave.
 */
import { randomUUID } from 'node:crypto';
import { type IncomingMessage } from 'node:http';
import { type Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { ChannelLog } from './channel-log.ts';
import { ACTIONS, ERRORS, FLAGS, isEntering, type WireError, type WireMessage } from './wire.ts';

const MAX_IDLE_MS = 15_000;
/** A user whose page reconnects within this time stays online. */
const GONE_AFTER_MS = 5000;

export type HubRules = {
  /** Returns the user's guid, or null if the token is invalid. */
  readToken: (token: string) => string | null;
  mayAttach: (userGuid: string, channel: string) => boolean;
  /** Called when the user enters the channel's presence set. Subscribing alone isn't enough. */
  onEnter: (userGuid: string, channel: string) => void;
  /** Called when the user's last connection has been closed for a few seconds. */
  onLeave: (userGuid: string) => void;
};

type Connection = {
  id: string;
  key: string;
  userGuid: string;
  socket: WebSocket;
  channels: Set<string>;
};

export type RealtimeClient = { userGuid: string; channels: string[] };

/** Implements the realtime service with its connections, channels and presence. */
export class RealtimeHub {
  /**
   * Has no server of its own: whoever owns the HTTP server must pass its upgrade requests to
   * upgrade().
   */
  private readonly sockets = new WebSocketServer({ noServer: true });
  private readonly connections = new Set<Connection>();
  /** The connection ids by key. A page that reconnects with its old key keeps its id. */
  private readonly connectionIdsByKey = new Map<string, string>();
  private readonly log = new ChannelLog();
  private readonly rules: HubRules;
  private readonly heartbeat: NodeJS.Timeout;
  private isOffline = false;

  constructor(rules: HubRules) {
    this.rules = rules;
    const beat = () => this.sendToAll({ action: ACTIONS.HEARTBEAT });
    // Beats every 7.5 seconds, half of the idle time that confirmConnection announces, so a quiet
    // connection doesn't look dead to the page. With unref, the timer doesn't keep the process
    // running.
    this.heartbeat = setInterval(beat, MAX_IDLE_MS / 2).unref();
  }

  publish(channel: string, name: string, data: unknown): void {
    // The data is encoded as JSON here and again with the whole message in send, so pages receive
    // it as a string. The log keeps the message even if nobody is attached, for pages that come
    // back.
    const message = this.log.add(channel, {
      action: ACTIONS.MESSAGE,
      id: randomUUID(),
      timestamp: Date.now(),
      messages: [{ id: randomUUID(), name, data: JSON.stringify(data) }],
    });
    this.sendToChannel(channel, message);
  }

  clients(): RealtimeClient[] {
    return [...this.connections].map(({ userGuid, channels }) => ({
      userGuid,
      channels: [...channels],
    }));
  }

  /** Cuts all connections, as a broken network would. The pages reconnect by themselves. */
  drop(): void {
    this.connections.forEach(({ socket }) => socket.terminate());
  }

  /** Simulates an outage. While offline, the hub has no connections and refuses new ones. */
  setOffline(isOffline: boolean): void {
    this.isOffline = isOffline;
    // Dropping alone wouldn't last, because the pages reconnect. The flag makes upgrade refuse
    // them until it is cleared.
    if (isOffline) this.drop();
  }

  /** Closes all connections with a fatal error, so that the pages don't reconnect. */
  fail(error: WireError): void {
    this.sendToAll({ action: ACTIONS.ERROR, error });
    this.connections.forEach(({ socket }) => socket.close());
  }

  /** Asks every page for a new token. The connections stay open. */
  renewTokens(): void {
    this.sendToAll({ action: ACTIONS.AUTH });
  }

  /** Tells all pages that their token has expired. They reconnect with a new token. */
  expireTokens(): void {
    this.sendToAll({ action: ACTIONS.DISCONNECTED, error: ERRORS.TOKEN_EXPIRED });
    // Uses close rather than terminate, so that the message sent just before still reaches the
    // page.
    this.connections.forEach(({ socket }) => socket.close());
  }

  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    if (this.isOffline) {
      socket.destroy();
      return;
    }
    // The request's URL has only a path and a query. The base just makes it parsable.
    const { searchParams } = new URL(request.url ?? '/', 'ws://localhost');
    this.sockets.handleUpgrade(request, socket, head, (webSocket) =>
      this.acceptConnection(webSocket, searchParams),
    );
  }

  stop(): void {
    clearInterval(this.heartbeat);
    this.drop();
    this.sockets.close();
  }

  private acceptConnection(socket: WebSocket, query: URLSearchParams): void {
    const userGuid = this.rules.readToken(query.get('access_token') ?? '');
    if (!userGuid) {
      // The handshake is already complete here, so the page can read the reason before the socket
      // closes.
      const refusal: WireMessage = { action: ACTIONS.DISCONNECTED, error: ERRORS.TOKEN_EXPIRED };
      socket.send(JSON.stringify(refusal));
      socket.close();
      return;
    }
    const previousKey = query.get('resume') ?? '';
    // A page with key K1 and id A that reconnects with resume=K1 gets id A again, with a new key
    // K2 for the next time. An unknown key gets a new id. Only the id carries over: the channels
    // start empty, so the page must attach again.
    const id = this.connectionIdsByKey.get(previousKey) ?? randomUUID();
    const connection = { id, key: randomUUID(), userGuid, socket, channels: new Set<string>() };
    this.connectionIdsByKey.set(connection.key, id);
    this.connections.add(connection);
    socket.on('close', () => this.removeConnection(connection));
    socket.on('message', (data) => this.handleMessage(connection, JSON.parse(String(data))));
    this.confirmConnection(connection);
  }

  private removeConnection(connection: Connection): void {
    this.connections.delete(connection);
    const { userGuid } = connection;
    const reportIfStillGone = () => {
      // Looks for any connection of the same user, not this one. Closing one of two tabs, or
      // reloading the page within 5 seconds, therefore doesn't count as leaving.
      const isBack = [...this.connections].some((other) => other.userGuid === userGuid);
      if (!isBack) this.rules.onLeave(userGuid);
    };
    setTimeout(reportIfStillGone, GONE_AFTER_MS).unref();
  }

  /**
   * Sent after connecting and again after a token renewal. The second time, the id and key are
   * unchanged.
   */
  private confirmConnection(connection: Connection): void {
    const { id, key, userGuid } = connection;
    const connectionDetails = {
      connectionKey: key,
      clientId: userGuid,
      maxIdleInterval: MAX_IDLE_MS,
      connectionStateTtl: 120_000,
      maxMessageSize: 65_536,
    };
    send(connection, { action: ACTIONS.CONNECTED, connectionId: id, connectionDetails });
  }

  private handleMessage(connection: Connection, message: WireMessage): void {
    const { channel = '', msgSerial } = message;
    // Actions without a case are ignored without an answer.
    switch (message.action) {
      case ACTIONS.HEARTBEAT:
        return send(connection, { action: ACTIONS.HEARTBEAT, id: message.id });
      case ACTIONS.CLOSE:
        send(connection, { action: ACTIONS.CLOSED });
        return connection.socket.close();
      case ACTIONS.AUTH:
        return this.renewToken(connection, message.auth?.accessToken ?? '');
      case ACTIONS.ATTACH:
        return this.attach(connection, channel, message.channelSerial);
      case ACTIONS.DETACH:
        connection.channels.delete(channel);
        return send(connection, { action: ACTIONS.DETACHED, channel });
      case ACTIONS.PRESENCE:
        return this.changePresence(connection, message);
      case ACTIONS.MESSAGE:
        // Pages can't publish messages over the socket. The refusal repeats msgSerial, so that the
        // page can tell which message it concerns.
        return send(connection, {
          action: ACTIONS.NACK,
          msgSerial,
          count: 1,
          error: ERRORS.NOT_OFFERED,
        });
    }
  }

  private renewToken(connection: Connection, token: string): void {
    // A valid token of another user fails as well as an invalid one, so a connection never changes
    // its user. After the error, the socket stays open.
    const isSameUser = this.rules.readToken(token) === connection.userGuid;
    if (isSameUser) return this.confirmConnection(connection);
    send(connection, { action: ACTIONS.ERROR, error: ERRORS.TOKEN_EXPIRED });
  }

  private attach(connection: Connection, channel: string, lastSerial: string | undefined): void {
    // A refusal concerns this channel alone. The connection and its other channels go on.
    if (!this.rules.mayAttach(connection.userGuid, channel)) {
      return send(connection, { action: ACTIONS.ERROR, channel, error: ERRORS.NOT_ALLOWED });
    }
    connection.channels.add(channel);
    // A page that attaches for the first time sends no serial and gets no old messages. One that
    // last saw serial 7 gets the kept messages of this channel from 8 on.
    const isResumed = lastSerial !== undefined;
    const flags = isResumed ? FLAGS.ALL_MODES + FLAGS.RESUMED : FLAGS.ALL_MODES;
    // Because channels share the counter, the latest serial marks a point in time for this channel
    // too, even if it has had no messages yet.
    const channelSerial = this.log.serial;
    send(connection, { action: ACTIONS.ATTACHED, channel, flags, channelSerial });
    if (!isResumed) return;
    // Nothing here awaits, so no new message can slip in between joining the channel and sending
    // the missed ones.
    const missedMessages = this.log.since(channel, lastSerial);
    missedMessages.forEach((message) => send(connection, message));
  }

  private changePresence(connection: Connection, message: WireMessage): void {
    const { id: connectionId, userGuid } = connection;
    const { channel = '', msgSerial, presence = [] } = message;
    send(connection, { action: ACTIONS.ACK, msgSerial, count: 1 });
    // The connection's own user and id overwrite whatever the page sent, so a page can't appear as
    // someone else. The second entry of message 3 on connection A gets the id "A:3:1".
    const entries = presence.map((entry, index) => ({
      ...entry,
      clientId: userGuid,
      connectionId,
      id: `${connectionId}:${msgSerial}:${index}`,
      timestamp: Date.now(),
    }));
    const published = this.log.add(channel, { action: ACTIONS.PRESENCE, presence: entries });
    this.sendToChannel(channel, published);
    // Several entering entries in one message cause a single call.
    if (presence.some(isEntering)) this.rules.onEnter(userGuid, channel);
  }

  private sendToChannel(channel: string, message: WireMessage): void {
    for (const connection of this.connections) {
      if (connection.channels.has(channel)) send(connection, message);
    }
  }

  private sendToAll(message: WireMessage): void {
    this.connections.forEach((connection) => send(connection, message));
  }
}

function send({ socket }: Connection, message: WireMessage): void {
  socket.send(JSON.stringify(message));
}
