import { computed, inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { UserDayService } from '@core/utils/user-day.service';
import { matchesConnectedNumbers } from '@data/interactions/interaction-rules.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { WebphoneCampaignCallUtils } from '@webphone/calls/call-rules.model';
import type { WebphoneCall } from '@webphone/calls/webphone-call.model';
import { WebphoneCallQuery } from '@webphone/calls/webphone-call.query';
import { map } from 'rxjs';
import { createRequestTimeFormat } from './request-text.model';

const { isCampaignCallPreview, isCampaignCallWrapUp } = WebphoneCampaignCallUtils;
const isConversation = (call: WebphoneCall): boolean =>
  !isCampaignCallPreview(call) && !isCampaignCallWrapUp(call);

/** What all rows need, prepared once for the list. */
@Service()
export class RowContextService {
  private readonly userDay = inject(UserDayService);

  readonly formatTime = computed(() => {
    this.userDay.day(); // decides how much of the date is shown
    return createRequestTimeFormat();
  });
  /** Only the Unanswered tab is updated by hand. */
  readonly lastUpdate = toSignal(inject(InteractionsQuery).unansweredLastTimeUpdate$);
  /** Tells whether the user has somebody on the phone. */
  readonly isConnected = toSignal(
    inject(WebphoneCallQuery)
      .selectConnectedPhoneNumbers(isConversation)
      .pipe(map((numbers) => matchesConnectedNumbers(numbers))),
    { initialValue: () => false },
  );
}
