import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { filterFalsy } from '@core/utils/stream-operators.model';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { CommunicationsService } from '@data/communications/communications.service';
import { WorkplaceLinksService } from '@data/communications/workplace-links.service';
import { RecordPlayerController } from '@widgets/recordings/record-player.controller';
import {
  concat,
  defer,
  EMPTY,
  first,
  firstValueFrom,
  map,
  merge,
  type Observable,
  of,
  Subject,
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
  private readonly opened = new Subject<void>();

  private readonly linked$ = this.workplaceLinksService.requestGuid$.pipe(
    switchMap((guid) => (guid ? this.findLinked(guid) : EMPTY)),
  );
  private readonly played$ = this.opened.pipe(switchMap(() => this.findPlayed()));
  /** Null when nothing is highlighted, or no longer. */
  readonly guid = toSignal(
    merge(this.linked$, this.played$).pipe(
      switchMap((guid) => concat(of(guid), timer(HIGHLIGHT_MS).pipe(map(() => null)))),
    ),
    { initialValue: null },
  );

  /** To be called when another interaction has been opened. */
  announceOpening(): void {
    this.opened.next();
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
