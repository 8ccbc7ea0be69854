import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { filterFalsy } from '@core/utils/stream-operators.model';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { CommunicationsService } from '@data/communications/communications.service';
import { WorkplaceLinksService } from '@data/communications/workplace-links.service';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { UsersQuery } from '@data/users/users.query';
import { RecordPlayerController } from '@widgets/recordings/record-player.controller';
import {
  concat,
  defer,
  EMPTY,
  filter,
  first,
  firstValueFrom,
  map,
  merge,
  type Observable,
  of,
  ReplaySubject,
  switchMap,
  timer,
} from 'rxjs';

const HIGHLIGHT_MS = 5000;

/**
 * The request that the thread scrolls to. It comes from a link or, when a client is opened, is the
 * one whose recording is in the player.
 */
@Service({ autoProvided: false })
export class SelectedRequest {
  private readonly communicationsQuery = inject(CommunicationsQuery);
  private readonly communicationsService = inject(CommunicationsService);
  private readonly workplaceLinksService = inject(WorkplaceLinksService);
  private readonly recordPlayerController = inject(RecordPlayerController);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly usersQuery = inject(UsersQuery);
  private readonly openedId$ = new ReplaySubject<string | null>(1);

  private readonly linkedGuid$ = this.workplaceLinksService.requestGuid$.pipe(
    switchMap((guid) => (guid ? this.findLinkedGuid(guid) : EMPTY)),
  );
  private readonly playedGuid$ = this.openedId$.pipe(switchMap(() => this.findPlayedGuid()));
  /** The guid of the highlighted request, or null. */
  readonly guid = toSignal(
    merge(this.linkedGuid$, this.playedGuid$).pipe(
      switchMap((guid) => concat(of(guid), timer(HIGHLIGHT_MS).pipe(map(() => null)))),
    ),
    { initialValue: null },
  );

  /** Call this when the history of another interaction has been opened. */
  announceOpening(id: string | null): void {
    this.openedId$.next(id);
  }

  private findLinkedGuid(guid: string): Observable<string> {
    return defer(() => this.loadRequest(guid)).pipe(
      switchMap((isFound) => {
        // `finishRequest` ends this search, so the guid has to be emitted first.
        const finish$ = defer(() => {
          this.workplaceLinksService.finishRequest(isFound);
          return EMPTY;
        });
        return concat(isFound ? of(guid) : EMPTY, finish$);
      }),
    );
  }

  private async loadRequest(guid: string): Promise<boolean> {
    const isOpen$ = this.openedId$.pipe(
      filter((id) => id === this.interactionsQuery.getActiveId()),
    );
    // Waits for the users, because the thread shows nothing until they are loaded.
    await firstValueFrom(this.usersQuery.withLoading(isOpen$));
    const isLoading$ = this.communicationsQuery.selectLoading();
    await firstValueFrom(isLoading$.pipe(filterFalsy()));
    const isLoaded = () => this.communicationsQuery.hasEntity(guid);
    if (isLoaded() || !this.communicationsQuery.getValue().activeContact) return isLoaded();
    // The request is older than the ones loaded so far, so it has to be loaded by its guid.
    this.communicationsService.load([guid]);
    const isRequested$ = this.communicationsQuery.select(({ wantedGuids }) =>
      wantedGuids.includes(guid),
    );
    await firstValueFrom(isRequested$.pipe(filterFalsy()));
    return isLoaded();
  }

  private findPlayedGuid(): Observable<string> {
    return this.communicationsQuery.selectLoading().pipe(
      first((isLoading) => !isLoading),
      switchMap(() => {
        const guid = this.recordPlayerController.getCurrentState()?.requestGuid;
        return guid && this.communicationsQuery.hasEntity(guid) ? of(guid) : EMPTY;
      }),
    );
  }
}
