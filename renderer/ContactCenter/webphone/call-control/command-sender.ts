import { inject, Service } from '@angular/core';
import {
  CALL_CONTROL_CONTENT_TYPE,
  type CallCommand,
  toCommandBody,
} from '../calls/call-command.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import type { SipSession } from '../sip/sip.model';

type SentCommand = { body: string; sentAt: number; isReported: boolean; accepted: Promise<void> };
/** How long a repeated click counts once, before and after the platform has reported what it did. */
const repetitionMs = { unreported: 5000, reported: 500 };

/**
 * Sends a command once for several clicks, because the platform carries out the first one only after
 * a moment, sometimes seconds, and then refuses the second.
 */
@Service()
export class CommandSender {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly lastCommands = new WeakMap<SipSession, SentCommand>();

  async send(session: SipSession, command: CallCommand): Promise<void> {
    const body = toCommandBody(command);
    const last = this.lastCommands.get(session);
    const patienceMs = repetitionMs[last?.isReported ? 'reported' : 'unreported'];
    if (last?.body === body && Date.now() - last.sentAt < patienceMs) return last.accepted;
    const accepted = session.sendInfo(CALL_CONTROL_CONTENT_TYPE, body);
    this.lastCommands.set(session, { body, sentAt: Date.now(), isReported: false, accepted });
    try {
      await accepted;
    } catch (error) {
      this.lastCommands.delete(session); // the user may try again at once
      throw error;
    }
  }

  /** The platform has reported on the call, so its last command has been carried out or refused. */
  settle(callid: string): void {
    const session = this.webphoneCallQuery.getCall(callid)?.session;
    const last = session && this.lastCommands.get(session);
    if (last) last.isReported = true;
  }
}
