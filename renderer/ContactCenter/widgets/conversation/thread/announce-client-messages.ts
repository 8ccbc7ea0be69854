import { LiveAnnouncer } from '@angular/cdk/a11y';
import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { getInteractionDisplayName } from '@data/interactions/interaction-rules.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { concatMap } from 'rxjs';

/**
 * Makes screen readers announce each new message from the open client, but not the older messages
 * in the thread.
 */
export function announceClientMessages(): void {
  const interactionsQuery = inject(InteractionsQuery);
  const liveAnnouncer = inject(LiveAnnouncer);
  inject(CommunicationsQuery)
    .clientMessages$.pipe(
      // Waits until an announcement has started, because the next announcement would cancel it.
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
