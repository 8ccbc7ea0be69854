import { inject, Service } from '@angular/core';
import type { WebphoneCall } from '../../calls/webphone-call.model';
import { WebphoneCallQuery } from '../../calls/webphone-call.query';
import { WebphoneCallMethodsController } from '../../controllers/webphone-call-methods.controller';
import { findCallToLeave, mayHold } from './waiting-call.model';

/**
 * Answers a call that waits behind another one. Only when the platform has accepted that the other call
 * is held or over, or else both would hear the agent.
 */
@Service()
export class WaitingCallService {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);

  async holdAndAnswer(callid: string): Promise<void> {
    const other = this.findOther(callid);
    if (other && !mayHold(other)) await this.end(other);
    else if (other && !other.isHold) await this.webphoneCallMethodsController.hold(other.callid);
    await this.webphoneCallMethodsController.answer({ callid });
  }

  async hangUpAndAnswer(callid: string): Promise<void> {
    const other = this.findOther(callid);
    if (other) await this.end(other);
    await this.webphoneCallMethodsController.answer({ callid });
  }

  private findOther(callid: string): WebphoneCall | undefined {
    const previous = this.webphoneCallQuery.getPreviousCall();
    return findCallToLeave(this.webphoneCallQuery.getAll(), callid, previous?.callid);
  }

  /** The end of a consultation would bring its client back to the agent. */
  private async end({ callid, parentReferenceId }: WebphoneCall): Promise<void> {
    await this.webphoneCallMethodsController.hangup({ callid });
    if (parentReferenceId) await this.webphoneCallMethodsController.hold(parentReferenceId);
  }
}
