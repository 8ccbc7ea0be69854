import type { AgentPhone, PhoneEvents } from './agent-phone.ts';
import { AudioPeer } from './audio-peer.ts';
import type { Registrar, Registration } from './registrar.ts';
import { addressOf, headerValue, newToken, createResponse, tagOf } from './sip-message.ts';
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
const CANCELLED = 487;

/** Thrown when a call is declined or not answered. */
export class CallRefusedError extends Error {
  readonly status: number;
  constructor(status: number) {
    super(`the softphone answered ${status}`);
    this.status = status;
  }
}

/**
 * Identifies a call in the platform's requests to the softphone. `local` is the From header,
 * `remote` is the To header, and `target` is the softphone's address.
 */
type Dialog = { callId: string; local: string; remote: string; target: string };
type Identities = { from: string; to: string; headers: SipHeader[] };

const sdpBody: SipHeader = ['Content-Type', 'application/sdp'];

/** One call between the platform and a softphone: its SIP dialog and its audio. */
export class SoftphoneSession implements AgentPhone {
  readonly audio = new AudioPeer();
  events: PhoneEvents = { command: () => 480, ended: () => undefined };
  isOver = false;
  private readonly signalling: Signalling;
  private readonly dialog: Dialog;
  private sequence = 0;
  private lastRequest: Promise<unknown> = Promise.resolve();
  private isAcknowledged = false;

  private constructor(signalling: Signalling, dialog: Dialog) {
    this.signalling = signalling;
    this.dialog = dialog;
    signalling.sessions.set(dialog.callId, this);
  }

  /** Creates the session for a call that a softphone makes. `answerOffer` accepts the call. */
  static forInvite(signalling: Signalling, invite: SipRequest): SoftphoneSession {
    return new SoftphoneSession(signalling, {
      callId: headerValue(invite, 'Call-ID') ?? '',
      local: `${headerValue(invite, 'To')};tag=${newToken()}`,
      remote: headerValue(invite, 'From') ?? '',
      target: addressOf(headerValue(invite, 'Contact')),
    });
  }

  /** Calls several softphones. When one of them answers or declines, the others stop ringing. */
  static ringSoftphones(
    signalling: Signalling,
    softphones: Registration[],
    identities: Identities,
    signal: AbortSignal,
  ): Promise<SoftphoneSession> {
    const calls = softphones.map((softphone) => ({
      softphone,
      cancellation: new AbortController(),
    }));
    const cancelOthers = (decidingSoftphone: Registration) => {
      const otherCalls = calls.filter(({ softphone }) => softphone !== decidingSoftphone);
      otherCalls.forEach(({ cancellation }) => cancellation.abort());
    };
    const sessions = calls.map(({ softphone, cancellation }) =>
      SoftphoneSession.ringSoftphone(
        signalling,
        softphone,
        identities,
        AbortSignal.any([signal, cancellation.signal]),
        () => cancelOthers(softphone),
      ),
    );
    return Promise.any(sessions);
  }

  private static async ringSoftphone(
    signalling: Signalling,
    { contact: target, socket }: Registration,
    { from, to, headers }: Identities,
    signal: AbortSignal,
    cancelOthers: () => void,
  ): Promise<SoftphoneSession> {
    const session = new SoftphoneSession(signalling, {
      callId: newToken(),
      local: `${from};tag=${newToken()}`,
      remote: to,
      target,
    });
    const invite = session.createRequest(
      'INVITE',
      [...headers, session.contact, sdpBody],
      await session.audio.offer(),
    );
    if (signal.aborted) {
      await session.close();
      throw new CallRefusedError(CANCELLED);
    }
    const cancel = () => socket.send(createInSameTransaction(invite, 'CANCEL'));
    signal.addEventListener('abort', cancel, { once: true });
    const response = await Promise.race([signalling.server.request(socket, invite), socket.closed]);
    signal.removeEventListener('abort', cancel);
    if (!response) {
      await session.close();
      throw new CallRefusedError(TEMPORARILY_UNAVAILABLE);
    }
    const hasAgentDecided = response.status !== TEMPORARILY_UNAVAILABLE;
    if (hasAgentDecided && !signal.aborted) cancelOthers();
    const isDeclined = response.status >= 300;
    if (isDeclined) {
      socket.send(createInSameTransaction(invite, 'ACK', headerValue(response, 'To')));
      await session.close();
      throw new CallRefusedError(response.status);
    }
    session.dialog.remote = headerValue(response, 'To') ?? to;
    session.dialog.target = addressOf(headerValue(response, 'Contact'));
    socket.send(session.createRequest('ACK'));
    await session.audio.accept(response.body);
    if (signal.aborted) {
      await session.end(); // The softphone answered before the cancellation arrived.
      throw new CallRefusedError(CANCELLED);
    }
    return session;
  }

  async answerOffer(invite: SipRequest, socket: SipSocket): Promise<void> {
    const body = await this.audio.answer(invite.body).catch((error: unknown) => {
      if (!this.isOver) throw error;
      return ''; // The softphone has cancelled the call, which closes the audio.
    });
    if (this.isOver) return socket.send(createResponse(invite, CANCELLED));
    const localTag = tagOf(this.dialog.local);
    socket.send(createResponse(invite, 200, { localTag, headers: [this.contact, sdpBody], body }));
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
        return socket.send(createResponse(request, this.events.command(request.body)));
      case 'CANCEL': {
        // The response to the INVITE comes from `answerOffer`.
        socket.send(createResponse(request, 200));
        const isTooLate = this.isAcknowledged;
        return isTooLate ? undefined : this.leave();
      }
      case 'BYE':
        socket.send(createResponse(request, 200));
        return this.leave();
      default:
        return socket.send(createResponse(request, 481));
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
    const { server, registrar } = this.signalling;
    const sendUntilAnswered = async (): Promise<SipResponse> => {
      const request = this.createRequest(method, headers, body);
      for (;;) {
        const { socket } = await registrar.waitForSoftphone(this.dialog.target);
        const response = await Promise.race([server.request(socket, request), socket.closed]);
        if (response) return response;
      }
    };
    const pendingResponse = this.lastRequest.then(sendUntilAnswered);
    this.lastRequest = pendingResponse;
    return pendingResponse;
  }

  private createRequest(method: string, headers: SipHeader[] = [], body = ''): SipRequest {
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

/** Creates a CANCEL or ACK that belongs to the same SIP transaction as the INVITE. */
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
