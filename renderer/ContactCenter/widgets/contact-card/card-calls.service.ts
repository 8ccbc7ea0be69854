/*
 * Passes a number from the contact card to the webphone in normalized form. A SingleRun guards the
 * time while a call is being started, and the webphone's own state covers the time after that.
 */
import { computed, inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { normalizePhone } from '@core/utils/phone-utils.model';
import { SingleRun } from '@core/utils/task-queues.model';
import { WebphoneCallQuery } from '@webphone/calls/webphone-call.query';
import { WebphoneCallMethodsController } from '@webphone/controllers/webphone-call-methods.controller';
import { logFailure } from '@webphone/state/webphone-error.model';

/** Starts calls from the contact card. Ignores further clicks until the call has started. */
@Service()
export class CardCallsService {
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  private readonly hasCallsInProgress = toSignal(inject(WebphoneCallQuery).hasCallsInProgress$);
  private readonly dialling = new SingleRun();
  /**
   * Both parts are needed, as a call in progress may have been started elsewhere. Before the first
   * value arrives, hasCallsInProgress is undefined and counts as no call.
   */
  readonly isDisabled = computed(() => this.dialling.isRunning() || !!this.hasCallsInProgress());

  async call(number: string): Promise<void> {
    await this.dialling.run(() =>
      logFailure(this.webphoneCallMethodsController.call({ number: normalizePhone(number) })),
    );
  }
}
