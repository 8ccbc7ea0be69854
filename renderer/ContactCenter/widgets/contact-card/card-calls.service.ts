import { computed, inject, Service, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { normalizePhone } from '@core/utils/phone-utils.model';
import { WebphoneCallQuery } from '@webphone/calls/webphone-call.query';
import { WebphoneCallMethodsController } from '@webphone/controllers/webphone-call-methods.controller';
import { carryOut } from '@webphone/state/webphone-error.model';

/** Places the calls of the contact card, one at a time. */
@Service()
export class CardCallsService {
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  private readonly hasCallsInProgress = toSignal(inject(WebphoneCallQuery).hasCallsInProgress$);
  private readonly isCalling = signal(false);
  readonly isDisabled = computed(() => this.isCalling() || !!this.hasCallsInProgress());

  async call(number: string): Promise<void> {
    this.isCalling.set(true);
    await carryOut(this.webphoneCallMethodsController.call({ number: normalizePhone(number) }));
    this.isCalling.set(false);
  }
}
