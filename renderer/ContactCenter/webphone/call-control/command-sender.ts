import { inject, Service } from '@angular/core';
import {
  CALL_CONTROL_CONTENT_TYPE,
  type CallCommand,
  toCommandBody,
} from '../calls/call-command.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import type { SipSession } from '../sip/sip.model';

type SentCommand = { body: string; sentAt: number; hasResult: boolean; response: Promise<void> };
/**
 * How long a repeated command is ignored. The time is shorter if the platform has already reported
 * the result of the first command.
 */
const ignoreRepetitionMs = { withoutResult: 5000, withResult: 500 };

/**
 * Sends a command only once if the user clicks repeatedly. The platform can take seconds to carry
 * out a command, and would then refuse the duplicate.
 */
@Service()
export class CommandSender {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly lastCommands = new WeakMap<SipSession, SentCommand>();

  async send(session: SipSession, command: CallCommand): Promise<void> {
    const body = toCommandBody(command);
    const lastCommand = this.lastCommands.get(session);
    if (lastCommand && isRepetition(body, lastCommand)) return lastCommand.response;
    const response = session.sendInfo(CALL_CONTROL_CONTENT_TYPE, body);
    this.lastCommands.set(session, { body, sentAt: Date.now(), hasResult: false, response });
    try {
      await response;
    } catch (error) {
      this.lastCommands.delete(session); // The user may retry immediately
      throw error;
    }
  }

  /**
   * Records that the platform has carried out or refused the last command. Call this whenever the
   * platform sends a message about the call.
   */
  markCommandReported(callid: string): void {
    const session = this.webphoneCallQuery.getCall(callid)?.session;
    const lastCommand = session && this.lastCommands.get(session);
    if (lastCommand) lastCommand.hasResult = true;
  }
}

function isRepetition(body: string, lastCommand: SentCommand): boolean {
  const { withoutResult, withResult } = ignoreRepetitionMs;
  const ignoreMs = lastCommand.hasResult ? withResult : withoutResult;
  return body === lastCommand.body && Date.now() - lastCommand.sentAt < ignoreMs;
}
