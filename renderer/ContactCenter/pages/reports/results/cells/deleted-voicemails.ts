import { inject, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { UsersQuery } from '@data/users/users.query';
import { RecordPlayerController } from '@widgets/recordings/record-player.controller';
import { withLatestFrom } from 'rxjs';

export type VoicemailDeletion = { date: Date; userGuid: string };

/**
 * Remembers the voicemails that the user has deleted in the player, so that the report shows the
 * deletion without a reload.
 */
@Service()
export class DeletedVoicemails {
  private readonly byRequest = signal<ReadonlyMap<string, VoicemailDeletion>>(new Map());

  constructor() {
    inject(RecordPlayerController)
      .voicemailDeleted$.pipe(
        withLatestFrom(inject(UsersQuery).currentUserGuid$),
        takeUntilDestroyed(),
      )
      .subscribe(([requestGuid, userGuid]) => {
        const deletion = { date: new Date(), userGuid };
        this.byRequest.update((deletions) => new Map(deletions).set(requestGuid, deletion));
      });
  }

  find(requestGuid: string): VoicemailDeletion | undefined {
    return this.byRequest().get(requestGuid);
  }
}
