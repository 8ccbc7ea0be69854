import type { AgentPhone, PhoneEvents } from './agent-phone.ts';
import { AudioPeer } from './audio-peer.ts';
import type { Registrar, Registration } from './registrar.ts';
import { addressOf, headerValue, newToken, responseTo, tagOf } from './sip-message.ts';
import type { SipServer, SipSocket } from './sip-server.ts';
import { type SipHeader, type SipRequest, type SipResponse } from './telephony.model.ts';

export type Signalling = {
  server: SipServer;
  registrar: Registrar;
  /** The SIP address of the platform. */
  contact: string;
  /** The open sessions by Call-ID. */
  sessions: Map<string, SoftphoneSession>;
};

/** The status that a softphone sends if its window is closed while the softphone is ringing. */
const TEMPORARILY_UNAVAILABLE = 480;

/** Thrown when a call is declined or not answered. */
export class CallRefusedError extends Error {
  readonly status: number;
  constructor(status: number) {
    super(`the softphone answered ${status}`);
    this.status = status;
  }
}

/** The From and To headers of a call, and the address of the softphone. */
type Dialog = { callId: string; local: string; remote: string; target: string };
type Identities = { from: string; to: string; headers: SipHeader[] };

const sdpBody: SipHeader = ['Content-Type', 'application/sdp'];

/** One call between the platform and a softphone: its SIP dialog and its audio. */
export class SoftphoneSession implements AgentPhone {
  readonly audio = new AudioPeer();
  events: PhoneEvents = { command: () => 480, ended: () => undefined };
  private readonly signalling: Signalling;
  private readonly dialog: Dialog;
  private sequence = 0;
  private lastRequest: Promise<unknown> = Promise.resolve();
  private isAcknowledged = false;
  private isOver = false;

  private constructor(signalling: Signalling, dialog: Dialog) {
    this.signalling = signalling;
    this.dialog = dialog;
    signalling.sessions.set(dialog.callId, this);
  }

  /** Creates the session of a call from a softphone. `answerOffer` then accepts the call. */
  static forInvite(signalling: Signalling, invite: SipRequest): SoftphoneSession {
    return new SoftphoneSession(signalling, {
      callId: headerValue(invite, 'Call-ID') ?? '',
      local: `${headerValue(invite, 'To')};tag=${newToken()}`,
      remote: headerValue(invite, 'From') ?? '',
      target: addressOf(headerValue(invite, 'Contact')),
    });
  }

  /** Calls several softphones. When one of them answers or declines, the others stop ringing. */
  static invite(
    signalling: Signalling,
    softphones: Registration[],
    identities: Identities,
    signal: AbortSignal,
  ): Promise<SoftphoneSession> {
    const calls = softphones.map((softphone) => ({ softphone, end: new AbortController() }));
    const endOthers = (decider: Registration) => {
      for (const { softphone, end } of calls) if (softphone !== decider) end.abort();
    };
    const sessions = calls.map(({ softphone, end }) => {
      const ended = AbortSignal.any([signal, end.signal]);
      const onDecision = () => endOthers(softphone);
      return SoftphoneSession.inviteOne(signalling, softphone, identities, ended, onDecision);
    });
    return Promise.any(sessions);
  }

  private static async inviteOne(
    signalling: Signalling,
    { contact: target, socket }: Registration,
    { from, to, headers }: Identities,
    signal: AbortSignal,
    onDecision: () => void,
  ): Promise<SoftphoneSession> {
    const session = new SoftphoneSession(signalling, {
      callId: newToken(),
      local: `${from};tag=${newToken()}`,
      remote: to,
      target,
    });
    const invite = session.request(
      'INVITE',
      [...headers, session.contact, sdpBody],
      await session.audio.offer(),
    );
    if (signal.aborted) {
      await session.close();
      throw new CallRefusedError(487);
    }
    const cancel = () => socket.send(createInSameTransaction(invite, 'CANCEL'));
    signal.addEventListener('abort', cancel, { once: true });
    const response = await Promise.race([signalling.server.request(socket, invite), socket.closed]);
    signal.removeEventListener('abort', cancel);
    const isDecision = !!response && response.status !== TEMPORARILY_UNAVAILABLE;
    if (isDecision && !signal.aborted) onDecision();
    if (!response || response.status >= 300) {
      if (response)
        socket.send(createInSameTransaction(invite, 'ACK', headerValue(response, 'To')));
      await session.close();
      throw new CallRefusedError(response?.status ?? 480);
    }
    session.dialog.remote = headerValue(response, 'To') ?? to;
    session.dialog.target = addressOf(headerValue(response, 'Contact'));
    socket.send(session.request('ACK'));
    await session.audio.accept(response.body);
    if (!signal.aborted) return session;
    await session.end(); // The softphone answered before the cancellation arrived.
    throw new CallRefusedError(487);
  }

  async answerOffer(invite: SipRequest, socket: SipSocket): Promise<void> {
    const body = await this.audio.answer(invite.body);
    if (this.isOver) return socket.send(responseTo(invite, 487));
    const localTag = tagOf(this.dialog.local);
    socket.send(responseTo(invite, 200, { localTag, headers: [this.contact, sdpBody], body }));
  }

  /** Sends a message about the state of the call. Messages arrive in order. */
  sendMessage(message: object): Promise<SipResponse> {
    return this.send('INFO', [['Content-Type', 'application/json']], JSON.stringify(message));
  }

  /** Sends a re-INVITE, which softphones must refuse. */
  reinvite(): Promise<SipResponse> {
    return this.send('INVITE', [this.contact]);
  }

  /** Ends the call from the platform's side. */
  async end(headers: SipHeader[] = []): Promise<void> {
    if (this.isOver) return;
    this.isOver = true;
    await this.send('BYE', headers);
    await this.close();
  }

  async receive(request: SipRequest, socket: SipSocket): Promise<void> {
    switch (request.method) {
      case 'ACK':
        this.isAcknowledged = true;
        return;
      case 'INVITE': // The user has changed the microphone.
        return this.answerOffer(request, socket);
      case 'INFO':
        return socket.send(responseTo(request, this.events.command(request.body)));
      case 'CANCEL': // The INVITE needs no response, because softphones would ignore it.
        socket.send(responseTo(request, 200));
        return this.isAcknowledged ? undefined : this.leave();
      case 'BYE':
        socket.send(responseTo(request, 200));
        return this.leave();
      default:
        return socket.send(responseTo(request, 481));
    }
  }

  /** Called when the softphone has left the call. */
  async leave(): Promise<void> {
    if (this.isOver) return;
    this.isOver = true;
    this.events.ended();
    await this.close();
  }

  private async close(): Promise<void> {
    this.signalling.sessions.delete(this.dialog.callId);
    await this.audio.close();
  }

  private get contact(): SipHeader {
    return ['Contact', `<${this.signalling.contact}>`];
  }

  /** Sends a request to the softphone. Repeats it if the connection breaks before the response. */
  private send(method: string, headers: SipHeader[], body = ''): Promise<SipResponse> {
    const response = this.lastRequest.then(async () => {
      const request = this.request(method, headers, body);
      for (;;) {
        const { socket } = await this.signalling.registrar.waitForSoftphone(this.dialog.target);
        const answer = await Promise.race([
          this.signalling.server.request(socket, request),
          socket.closed,
        ]);
        if (answer) return answer;
      }
    });
    this.lastRequest = response;
    return response;
  }

  private request(method: string, headers: SipHeader[] = [], body = ''): SipRequest {
    const { callId, local, remote, target } = this.dialog;
    if (method !== 'ACK') this.sequence += 1;
    return {
      method,
      uri: target,
      headers: [
        ['Via', `SIP/2.0/WSS localhost;branch=z9hG4bK${newToken()}`],
        ['Max-Forwards', '70'],
        ['From', local],
        ['To', remote],
        ['Call-ID', callId],
        ['CSeq', `${this.sequence} ${method}`],
        ...headers,
      ],
      body,
    };
  }
}

/** Creates a CANCEL, or the ACK of a refusal. Both must have the same transaction as the INVITE. */
const createInSameTransaction = (invite: SipRequest, method: string, to?: string): SipRequest => ({
  ...invite,
  method,
  headers: invite.headers
    .filter(([name]) => /^(via|max-forwards|from|to|call-id|cseq)$/i.test(name))
    .map(([name, value]): SipHeader => {
      if (name === 'CSeq') return [name, value.replace('INVITE', method)];
      return [name, name === 'To' && to ? to : value];
    }),
  body: '',
});
