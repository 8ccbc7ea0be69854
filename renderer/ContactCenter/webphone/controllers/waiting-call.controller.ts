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
  holdFailedText,
  platformTimeoutMs,
  WebphoneCallMethodsController,
} from './webphone-call-methods.controller';

/** Answers an incoming call while the user is on another call. */
@Service()
export class WaitingCallController {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallMethodsService = inject(WebphoneCallMethodsService);
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  private readonly answerTasks = new SharedTasks<string>();

  /** Answers the ringing call after holding the current one, or ending it if it can't be held. */
  holdAndAnswer({ callid }: { callid: string }): Promise<void> {
    return this.leaveAndAnswer(callid, async (currentCall) => {
      if (!canBeHeld(currentCall)) return this.endBeforeAnswering(callid, currentCall);
      if (!currentCall.isHold) await this.putOnHold(currentCall.callid);
    });
  }

  /** Ends the current call and then answers the ringing one. */
  hangupAndAnswer({ callid }: { callid: string }): Promise<void> {
    return this.leaveAndAnswer(callid, (currentCall) =>
      this.endBeforeAnswering(callid, currentCall),
    );
  }

  /** Calls `leaveCall` to hold or end the current call, and then answers the ringing call. */
  private leaveAndAnswer(
    ringingCallid: string,
    leaveCall: (currentCall: WebphoneCall) => Promise<void>,
  ): Promise<void> {
    return this.answerTasks.run(ringingCallid, async () => {
      await this.waitForOtherAnswer(ringingCallid);
      const calls = this.webphoneCallQuery.getAll();
      const previousCallid = this.webphoneCallQuery.getPreviousCall()?.callid;
      const currentCall = findCallToLeave(calls, ringingCallid, previousCallid);
      if (currentCall) await leaveCall(currentCall);
      await this.webphoneCallMethodsController.answer({ callid: ringingCallid });
    });
  }

  /**
   * Waits until a call that the user has just answered is connected, because only a connected call
   * can be put on hold.
   */
  private async waitForOtherAnswer(ringingCallid: string): Promise<void> {
    const isOtherCallBeingAnswered = (call: WebphoneCall) =>
      call.callid !== ringingCallid && this.webphoneCallMethodsService.isBeingAnswered(call);
    const otherCall = this.webphoneCallQuery.getAll().find(isOtherCallBeingAnswered);
    if (!otherCall) return;
    const isReadyForHold = (call: WebphoneCall) => canBeHeld(call) && call.isCallControlEnabled;
    await this.waitUntil(otherCall.callid, isReadyForHold, holdFailedText);
  }

  /**
   * Ends the current call before the ringing one is answered. If the current call is a
   * consultation, the platform then resumes its main call, and this method puts the main call on
   * hold again.
   */
  private async endBeforeAnswering(
    ringingCallid: string,
    { callid, parentReferenceId: mainCallid }: WebphoneCall,
  ): Promise<void> {
    await this.webphoneCallMethodsController.hangup({ callid });
    if (!mainCallid) return;
    const hasPlatformResumed = (mainCall: WebphoneCall) =>
      !hasConsultativeCall(mainCall) && !mainCall.isHold;
    const resumedCall = await this.waitUntil(mainCallid, hasPlatformResumed);
    const isStillRinging = this.webphoneCallQuery.getCall(ringingCallid)?.session.isRinging;
    if (resumedCall && !isCallIdle(resumedCall) && isStillRinging) await this.putOnHold(mainCallid);
  }

  /**
   * Puts the call on hold, and waits until the platform has done so. Otherwise the client would
   * hear the user greet the next caller.
   */
  private async putOnHold(callid: string): Promise<void> {
    await this.webphoneCallMethodsController.showCommandFailure(
      this.webphoneCallMethodsService.hold(callid),
      holdFailedText,
    );
    await this.waitUntil(callid, ({ isHold }) => isHold, holdFailedText);
  }

  /**
   * Resolves with the call when `isReady` returns true or the call has ended. Shows `errorText` if
   * this takes too long.
   */
  private waitUntil(
    callid: string,
    isReady: (call: WebphoneCall) => boolean,
    errorText?: string,
  ): Promise<WebphoneCall | undefined> {
    const readyOrEnded$ = this.webphoneCallQuery.selectEntity(callid).pipe(
      filter((call) => !call || isCallIdle(call) || isReady(call)),
      timeout(platformTimeoutMs),
    );
    const callWhenReady = firstValueFrom(readyOrEnded$);
    return this.webphoneCallMethodsController.showCommandFailure(callWhenReady, errorText);
  }
}
