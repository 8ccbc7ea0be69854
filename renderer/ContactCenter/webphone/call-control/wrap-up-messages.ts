import { inject, Service } from '@angular/core';
import { CALL_CONTROL_CONTENT_TYPE, type WrapUpEndMessage } from '../calls/call-command.model';
import { WebphoneStateQuery } from '../state/webphone-state.query';

/** Sends the outcomes of campaign calls, and retries when they can't be delivered. */
@Service()
export class WrapUpMessages {
  private readonly webphoneStateQuery = inject(WebphoneStateQuery);
  /** Messages to send once the connection is back or the platform is no longer busy. */
  private readonly keptMessages: string[] = [];

  send(message: WrapUpEndMessage): void {
    this.keptMessages.push(JSON.stringify(message));
    this.sendKept();
  }

  sendKept(): void {
    const { isConnected, userAgent, webRtcProxy } = this.webphoneStateQuery;
    if (!isConnected) return;
    for (const message of this.keptMessages.splice(0)) {
      userAgent?.sendMessage(`sip:wrapup@${webRtcProxy}`, message, {
        contentType: CALL_CONTROL_CONTENT_TYPE,
        onFailed: ({ status }) => {
          if (status === null || status >= 500) this.keptMessages.push(message);
          else console.error('[SendDispoition]: The platform refused the outcome', status);
        },
      });
    }
  }
}
