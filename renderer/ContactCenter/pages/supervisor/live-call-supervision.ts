/*
 * Starts the supervision of a live call through the softphone and keeps the mark of the active
 * call in step with it. A request goes from `supervise` through the `SingleRun` to `placeCall`,
 * which ends other supervision, marks the requested call and then places it. Whatever the outcome,
 * the last step sets the mark again from the softphone's own calls. Errors on the way are logged
 * and shown as a toast instead of reaching the caller.
 */
import { inject, Service } from '@angular/core';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { SingleRun } from '@core/utils/task-queues.model';
import { RealtimeInteractionsQuery } from '@data/live-calls/realtime-interactions.query';
import { RealtimeInteractionsService } from '@data/live-calls/realtime-interactions.service';
import { isCallIdle } from '@webphone/calls/call-rules.model';
import { WebphoneCallQuery } from '@webphone/calls/webphone-call.query';
import { WebphoneCallMethodsController } from '@webphone/controllers/webphone-call-methods.controller';
import { WebphoneCallInProgressError } from '@webphone/state/webphone-error.model';
import type { SuperviseRequest } from './call-row/live-call-row.model';

/** Supervises live calls with the softphone. Ignores clicks while a request is in progress. */
@Service({ autoProvided: false })
export class LiveCallSupervision {
  private readonly toast = inject(ToastNotificationsService);
  private readonly realtimeInteractionsQuery = inject(RealtimeInteractionsQuery);
  private readonly realtimeInteractionsService = inject(RealtimeInteractionsService);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  /**
   * Shared by all rows, so a click on one call is also ignored while the request for another call
   * is running.
   */
  private readonly placing = new SingleRun();

  async supervise(request: SuperviseRequest): Promise<void> {
    await this.placing.run(() => this.placeCall(request));
  }

  private async placeCall(request: SuperviseRequest): Promise<void> {
    try {
      this.throwIfEnded(request.guid);
      await this.webphoneCallMethodsController.endOtherSupervision(request.guid);
      // Checked again, because the call may have ended during the wait above. Without this, an
      // ended call would be marked as active and dialled.
      this.throwIfEnded(request.guid);
      // Marks the call before the softphone has connected. If the next step fails, `finally`
      // replaces this mark with the real state.
      this.realtimeInteractionsService.activateCall(request.guid, request.command);
      await this.webphoneCallMethodsController.superviseCall(request);
    } catch (error) {
      console.error('[LiveCallSupervision.supervise]:', request.guid, error);
      // Only this error has a message meant for the user. Others, including the one from
      // `throwIfEnded`, get the default text.
      if (error instanceof WebphoneCallInProgressError) this.toast.openError(error.message);
      else this.toast.openDefaultError();
    } finally {
      this.syncActiveCallWithSoftphone();
    }
  }

  /** The row of an ended call stays visible for a moment, so the user may click its buttons. */
  private throwIfEnded(guid: string): void {
    if (!this.realtimeInteractionsQuery.hasEntity(guid)) throw new Error('The call has ended');
  }

  /**
   * Marks the call that the user is actually supervising, because the platform may have refused to
   * start the requested supervision.
   */
  private syncActiveCallWithSoftphone(): void {
    // A call counts only if it has a supervision command and is not idle. For example, if ending
    // the supervision of call A fails on a request for call B, A is still found here and stays
    // marked.
    const supervisedCall = this.webphoneCallQuery
      .getAll()
      .find((call) => !!call.supervision.command && !isCallIdle(call));
    const guid = supervisedCall?.guid;
    const command = supervisedCall?.supervision.command;
    if (guid && command) this.realtimeInteractionsService.activateCall(guid, command);
    else this.realtimeInteractionsService.deactivateCall();
  }
}
