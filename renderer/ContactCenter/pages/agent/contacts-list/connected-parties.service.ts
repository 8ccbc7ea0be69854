/*
 * Maps the stream of connected phone numbers to a signal whose value is itself a function. A row
 * reads the signal and then calls the result with its interaction, and it is evaluated again when
 * the numbers change. Campaign calls in preview or wrap-up are left out.
 */
import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { matchesConnectedNumbers } from '@data/interactions/interaction-rules.model';
import { WebphoneCampaignCallUtils } from '@webphone/calls/call-rules.model';
import type { WebphoneCall } from '@webphone/calls/webphone-call.model';
import { WebphoneCallQuery } from '@webphone/calls/webphone-call.query';
import { map } from 'rxjs';

const { isCampaignCallPreview, isCampaignCallWrapUp } = WebphoneCampaignCallUtils;
const isConversation = (call: WebphoneCall): boolean =>
  !isCampaignCallPreview(call) && !isCampaignCallWrapUp(call);

/** Finds whom the user has on the phone. The numbers are prepared once for all rows. */
@Service()
export class ConnectedPartiesService {
  /**
   * The initial value is a function too, so callers can use the double call before the first
   * numbers arrive and get false.
   */
  readonly isConnected = toSignal(
    inject(WebphoneCallQuery)
      .selectConnectedPhoneNumbers(isConversation)
      .pipe(map((numbers) => matchesConnectedNumbers(numbers))),
    { initialValue: () => false },
  );
}
