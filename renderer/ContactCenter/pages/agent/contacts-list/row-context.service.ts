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

/** Data that all rows need, calculated only once for the whole list. */
@Service()
export class RowContextService {
  private readonly userDay = inject(UserDayService);

  readonly formatTime = computed(() => {
    this.userDay.day(); // Recalculates when a new day begins
    return createRequestTimeFormat();
  });
  /** When the Unanswered tab was last refreshed. */
  readonly lastUpdate = toSignal(inject(InteractionsQuery).unansweredLastTimeUpdate$);
  /** Returns whether the user has a call with the client or colleague of an interaction. */
  readonly isConnected = toSignal(
    inject(WebphoneCallQuery)
      .selectConnectedPhoneNumbers(isConversation)
      .pipe(map((numbers) => matchesConnectedNumbers(numbers))),
    { initialValue: () => false },
  );
}
