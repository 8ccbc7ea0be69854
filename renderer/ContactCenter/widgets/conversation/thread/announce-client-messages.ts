import { LiveAnnouncer } from '@angular/cdk/a11y';
import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { getInteractionDisplayName } from '@data/interactions/interaction-rules.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { concatMap } from 'rxjs';

/** Reads to the users of a screen reader what the open client writes, and not what loads. */
export function announceClientMessages(): void {
  const interactionsQuery = inject(InteractionsQuery);
  const liveAnnouncer = inject(LiveAnnouncer);
  inject(CommunicationsQuery)
    .clientMessages$.pipe(
      // Of two at once, only the second would be read.
      concatMap(({ textModel }) => {
        const client = interactionsQuery.getActive();
        const name = client ? ` from ${getInteractionDisplayName(client)}` : '';
        const text = textModel?.text ? `: ${textModel.text}` : '';
        return liveAnnouncer.announce(`New message${name}${text}`);
      }),
      takeUntilDestroyed(),
    )
    .subscribe();
}
