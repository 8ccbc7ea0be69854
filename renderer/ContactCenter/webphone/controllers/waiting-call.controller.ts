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

/** Answers an incoming call while the user is on another one. */
@Service()
export class WaitingCallController {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallMethodsService = inject(WebphoneCallMethodsService);
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  private readonly answers = new SharedTasks<string>();

  /** Answers the ringing call after holding the current one, or ending it if it can't be held. */
  holdAndAnswer({ callid }: { callid: string }): Promise<void> {
    return this.leaveAndAnswer(callid, async (call) => {
      if (!canBeHeld(call)) return this.endBeforeAnswering(callid, call);
      if (!call.isHold) await this.putOnHold(call.callid);
    });
  }

  /** Ends the current call and then answers the ringing one. */
  hangupAndAnswer({ callid }: { callid: string }): Promise<void> {
    return this.leaveAndAnswer(callid, (call) => this.endBeforeAnswering(callid, call));
  }

  private leaveAndAnswer(
    callid: string,
    leave: (call: WebphoneCall) => Promise<void>,
  ): Promise<void> {
    return this.answers.run(callid, async () => {
      await this.waitForOtherAnswer(callid);
      const previous = this.webphoneCallQuery.getPreviousCall()?.callid;
      const call = findCallToLeave(this.webphoneCallQuery.getAll(), callid, previous);
      if (call) await leave(call);
      await this.webphoneCallMethodsController.answer({ callid });
    });
  }

  /**
   * If the user has just answered another call, waits until that call is connected. It can't be put on
   * hold before its microphone is open, which can take seconds.
   */
  private async waitForOtherAnswer(callid: string): Promise<void> {
    const isBeingAnswered = (call: WebphoneCall) =>
      call.callid !== callid && this.webphoneCallMethodsService.isBeingAnswered(call);
    const other = this.webphoneCallQuery.getAll().find(isBeingAnswered);
    const isReady = (call: WebphoneCall) => canBeHeld(call) && call.isCallControlEnabled;
    if (other) await this.waitFor(other.callid, isReady, notHeld);
  }

  /**
   * Ends a call before the next one is answered. If that call was a consultation, puts its main call on
   * hold. Otherwise the client on the main call would hear the next caller.
   */
  private async endBeforeAnswering(answeredCallid: string, call: WebphoneCall): Promise<void> {
    const { callid, parentReferenceId } = call;
    await this.webphoneCallMethodsController.hangup({ callid });
    if (!parentReferenceId) return;
    const isResumed = (main: WebphoneCall) => !hasConsultativeCall(main) && !main.isHold;
    const main = await this.waitFor(parentReferenceId, isResumed);
    const isStillRinging = this.webphoneCallQuery.getCall(answeredCallid)?.session.isRinging;
    if (main && !isCallIdle(main) && isStillRinging) await this.putOnHold(parentReferenceId);
  }

  /**
   * Puts the call on hold, and waits until the platform has done so. Otherwise the client would hear
   * the user greet the next caller.
   */
  private async putOnHold(callid: string): Promise<void> {
    await this.webphoneCallMethodsController.showCommandFailure(
      this.webphoneCallMethodsService.hold(callid),
      notHeld,
    );
    await this.waitFor(callid, ({ isHold }) => isHold, notHeld);
  }

  /** Resolves when `isReady` returns true or the call has ended. Shows `message` if this takes too long. */
  private waitFor(
    callid: string,
    isReady: (call: WebphoneCall) => boolean,
    message?: string,
  ): Promise<WebphoneCall | undefined> {
    const isDone = (call: WebphoneCall | undefined) => !call || isCallIdle(call) || isReady(call);
    const call$ = this.webphoneCallQuery.selectEntity(callid);
    const done = firstValueFrom(call$.pipe(filter(isDone), timeout(platformPatienceMs)));
    return this.webphoneCallMethodsController.showCommandFailure(done, message);
  }
}
