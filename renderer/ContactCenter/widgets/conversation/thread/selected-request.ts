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
 * The request that the thread brings into view: that of a link, or else the record in the player
 * when its client is opened.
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

  private readonly linked$ = this.workplaceLinksService.requestGuid$.pipe(
    switchMap((guid) => (guid ? this.findLinked(guid) : EMPTY)),
  );
  private readonly played$ = this.openedId$.pipe(switchMap(() => this.findPlayed()));
  /** Null when nothing is highlighted, or no longer. */
  readonly guid = toSignal(
    merge(this.linked$, this.played$).pipe(
      switchMap((guid) => concat(of(guid), timer(HIGHLIGHT_MS).pipe(map(() => null)))),
    ),
    { initialValue: null },
  );

  /** To be called when the history of another interaction has been opened. */
  announceOpening(id: string | null): void {
    this.openedId$.next(id);
  }

  private findLinked(guid: string): Observable<string> {
    return defer(() => this.loadRequest(guid)).pipe(
      switchMap((isFound) => {
        // Ends this search, so what it has found is told first.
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
    // Before the users have loaded, the thread shows nothing.
    await firstValueFrom(this.usersQuery.withLoading(isOpen$));
    const isLoading$ = this.communicationsQuery.selectLoading();
    await firstValueFrom(isLoading$.pipe(filterFalsy()));
    const isThere = () => this.communicationsQuery.hasEntity(guid);
    if (isThere() || !this.communicationsQuery.getValue().activeContact) return isThere();
    // The request is older than the loaded ones.
    this.communicationsService.load([guid]);
    const isWanted$ = this.communicationsQuery.select(({ wantedGuids }) =>
      wantedGuids.includes(guid),
    );
    await firstValueFrom(isWanted$.pipe(filterFalsy()));
    return isThere();
  }

  private findPlayed(): Observable<string> {
    return this.communicationsQuery.selectLoading().pipe(
      first((isLoading) => !isLoading),
      switchMap(() => {
        const guid = this.recordPlayerController.getCurrentState()?.requestGuid;
        return guid && this.communicationsQuery.hasEntity(guid) ? of(guid) : EMPTY;
      }),
    );
  }
}
