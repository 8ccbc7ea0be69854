import { inject, Service } from '@angular/core';
import { CALL_CONTROL_CONTENT_TYPE, type WrapUpEndMessage } from '../calls/call-command.model';
import { WebphoneStateQuery } from '../state/webphone-state.query';

/** Sends the outcomes of campaign calls, and retries when they can't be delivered. */
@Service()
export class WrapUpMessages {
  private readonly webphoneStateQuery = inject(WebphoneStateQuery);
  /** Messages to send once the connection is back or the platform is no longer busy. */
  private unsentMessages: string[] = [];

  send(message: WrapUpEndMessage): void {
    this.unsentMessages.push(JSON.stringify(message));
    this.sendUnsentMessages();
  }

  sendUnsentMessages(): void {
    const { isConnected, userAgent, webRtcProxy } = this.webphoneStateQuery;
    if (!isConnected) return;
    const messages = this.unsentMessages;
    this.unsentMessages = [];
    for (const message of messages) {
      userAgent?.sendMessage(`sip:wrapup@${webRtcProxy}`, message, {
        contentType: CALL_CONTROL_CONTENT_TYPE,
        onFailed: ({ status }) => {
          const isTemporaryFailure = status === null || status >= 500;
          if (isTemporaryFailure) this.unsentMessages.push(message);
          else console.error('[SendDispoition]: The platform refused the outcome', status);
        },
      });
    }
  }
}
