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
  tap,
  timer,
} from 'rxjs';

const HIGHLIGHT_MS = 5000;

/**
 * Selects the call or message that the thread scrolls to and highlights. This is the target of a
 * link, or the call whose recording is in the player.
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
    switchMap((guid) => (guid ? this.loadLinkedGuid(guid) : EMPTY)),
  );
  private readonly playedGuid$ = this.openedId$.pipe(switchMap(() => this.findPlayedGuid()));
  /** The guid of the highlighted call or message, or null. */
  readonly guid = toSignal(
    merge(this.linkedGuid$, this.playedGuid$).pipe(
      switchMap((guid) => concat(of(guid), timer(HIGHLIGHT_MS).pipe(map(() => null)))),
    ),
    { initialValue: null },
  );

  /** Call this when the user has opened another client or colleague. */
  announceOpening(id: string | null): void {
    this.openedId$.next(id);
  }

  /** Emits the guid if the call or message exists. */
  private loadLinkedGuid(guid: string): Observable<string> {
    return defer(() => this.loadRequest(guid)).pipe(
      switchMap((isFound) => {
        const foundGuid$ = isFound ? of(guid) : EMPTY;
        // `finishRequest` unsubscribes from this observable, so the guid must be emitted first.
        const finishRequest = () => this.workplaceLinksService.finishRequest(isFound);
        return foundGuid$.pipe(tap({ complete: finishRequest }));
      }),
    );
  }

  /** Returns whether the call or message has been found. */
  private async loadRequest(guid: string): Promise<boolean> {
    await this.waitForOpenThread();
    const isHistoryLoading$ = this.communicationsQuery.selectLoading();
    await firstValueFrom(isHistoryLoading$.pipe(filterFalsy()));

    const isAlreadyLoaded = this.communicationsQuery.hasEntity(guid);
    if (isAlreadyLoaded) return true;
    const isContactOpen = !!this.communicationsQuery.getValue().activeContact;
    if (!isContactOpen) return false;

    this.communicationsService.load([guid]);
    const isRequestLoading$ = this.communicationsQuery.select(({ wantedGuids }) =>
      wantedGuids.includes(guid),
    );
    await firstValueFrom(isRequestLoading$.pipe(filterFalsy()));
    return this.communicationsQuery.hasEntity(guid);
  }

  private waitForOpenThread(): Promise<unknown> {
    const isOpen$ = this.openedId$.pipe(
      filter((openedId) => openedId === this.interactionsQuery.getActiveId()),
    );
    // Waits until the users are loaded, because the thread is empty until then.
    return firstValueFrom(this.usersQuery.withLoading(isOpen$));
  }

  private findPlayedGuid(): Observable<string> {
    return this.communicationsQuery.selectLoading().pipe(
      first((isLoading) => !isLoading),
      switchMap(() => {
        const playedGuid = this.recordPlayerController.getCurrentState()?.requestGuid;
        const isInHistory = !!playedGuid && this.communicationsQuery.hasEntity(playedGuid);
        return isInHistory ? of(playedGuid) : EMPTY;
      }),
    );
  }
}
