import { inject, Service } from '@angular/core';
import { SharedTasks } from '@core/utils/task-queues.model';
import { filter, firstValueFrom, timeout } from 'rxjs';
import { WebphoneCallMethodsService } from '../call-control/webphone-call-methods.service';
import {
  canBeHeld,
  findCallToLeave,
  hasConsultativeCall,
  isCallIdle,
} from '../calls/call-rules.model';
import type { WebphoneCall } from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import {
  notHeld,
  platformPatienceMs,
  WebphoneCallMethodsController,
} from './webphone-call-methods.controller';

/** Answers a call that rings during another one. */
@Service()
export class WaitingCallController {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallMethodsService = inject(WebphoneCallMethodsService);
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  private readonly answers = new SharedTasks<string>();

  /** Holds the call that the user talks in, and then answers; a call that cannot be held ends. */
  holdAndAnswer({ callid }: { callid: string }): Promise<void> {
    return this.leaveAndAnswer(callid, async (call) => {
      if (!canBeHeld(call)) return this.endBefore(callid, call);
      if (!call.isHold) await this.putOnHold(call.callid);
    });
  }

  /** Ends the call that the user talks in, and then answers. */
  hangupAndAnswer({ callid }: { callid: string }): Promise<void> {
    return this.leaveAndAnswer(callid, (call) => this.endBefore(callid, call));
  }

  private leaveAndAnswer(
    callid: string,
    leave: (call: WebphoneCall) => Promise<void>,
  ): Promise<void> {
    return this.answers.run(callid, async () => {
      await this.finishOtherAnswer(callid);
      const previous = this.webphoneCallQuery.getPreviousCall()?.callid;
      const call = findCallToLeave(this.webphoneCallQuery.getAll(), callid, previous);
      if (call) await leave(call);
      await this.webphoneCallMethodsController.answer({ callid });
    });
  }

  /** Some microphones take seconds to open. Until then the call that the user answered first can't be held. */
  private async finishOtherAnswer(callid: string): Promise<void> {
    const isBegun = (call: WebphoneCall) =>
      call.callid !== callid && this.webphoneCallMethodsService.isBeingAnswered(call);
    const other = this.webphoneCallQuery.getAll().find(isBegun);
    const isReady = (call: WebphoneCall) => canBeHeld(call) && call.isCallControlEnabled;
    if (other) await this.waitFor(other.callid, isReady, notHeld);
  }

  /**
   * The end of a consultation takes its main call off hold, where its client would hear the next
   * caller.
   */
  private async endBefore(answered: string, call: WebphoneCall): Promise<void> {
    const { callid, parentReferenceId } = call;
    await this.webphoneCallMethodsController.hangup({ callid });
    if (!parentReferenceId) return;
    const isBack = (main: WebphoneCall) => !hasConsultativeCall(main) && !main.isHold;
    const main = await this.waitFor(parentReferenceId, isBack);
    const isStillRinging = this.webphoneCallQuery.getCall(answered)?.session.isRinging;
    if (main && !isCallIdle(main) && isStillRinging) await this.putOnHold(parentReferenceId);
  }

  /** Until the platform has done it, the client would hear how the next caller is greeted. */
  private async putOnHold(callid: string): Promise<void> {
    await this.webphoneCallMethodsController.tellCommandFailure(
      this.webphoneCallMethodsService.hold(callid),
      notHeld,
    );
    await this.waitFor(callid, ({ isHold }) => isHold, notHeld);
  }

  /** Resolves too when the call ends. Tells the user if the platform does not do it in time. */
  private waitFor(
    callid: string,
    isReady: (call: WebphoneCall) => boolean,
    message?: string,
  ): Promise<WebphoneCall | undefined> {
    const isDone = (call: WebphoneCall | undefined) => !call || isCallIdle(call) || isReady(call);
    const call$ = this.webphoneCallQuery.selectEntity(callid);
    const done = firstValueFrom(call$.pipe(filter(isDone), timeout(platformPatienceMs)));
    return this.webphoneCallMethodsController.tellCommandFailure(done, message);
  }
}
