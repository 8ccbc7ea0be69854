import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { filterDefined, filterFalsy, filterTruthy } from '@core/utils/stream-operators.model';
import { CommunicationsStore } from '@data/communications/communications.store';
import type { WorkplaceLink } from '@data/communications/request-link.model';
import {
  WorkplaceLinksService,
  type WorkplaceTarget,
} from '@data/communications/workplace-links.service';
import { FileUploadService } from '@data/interactions/file-upload.service';
import { matchesConnectedNumbers } from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { InteractionsDraftController } from '@data/interactions/interactions-draft.controller';
import { type InteractionsTab, isSortedByTime } from '@data/interactions/interactions-tab.model';
import { InteractionsQuery, type TabInteractions } from '@data/interactions/interactions.query';
import { InteractionsService } from '@data/interactions/interactions.service';
import { NEW_CONTACT_ID, NEW_MESSAGE_ID } from '@data/interactions/placeholder-interaction.model';
import { UnsavedTexts } from '@data/interactions/unsaved-texts';
import { MessageOutbox } from '@data/messages/message-outbox';
import { isIncomingCall, isRingingHere } from '@webphone/calls/call-rules.model';
import { newCalls } from '@webphone/calls/call-stream.model';
import type { WebphoneCall } from '@webphone/calls/webphone-call.model';
import { WebphoneCallQuery } from '@webphone/calls/webphone-call.query';
import {
  BehaviorSubject,
  combineLatest,
  concat,
  concatMap,
  defer,
  delay,
  EMPTY,
  filter,
  first,
  map,
  type Observable,
  of,
  Subject,
  switchMap,
  take,
  takeUntil,
  tap,
} from 'rxjs';
import {
  type ClientCall,
  findOngoingClientCall,
  getCurrentClientCall,
  getNextState,
  isLinkPending,
  isSameClientCall,
  isSearchOpen,
  nothingOpen,
  type OngoingCall,
  type OpeningEvent,
  type OpeningState,
  replaceOutdatedIds,
  toClientCall,
} from './opening.model';

/** After loading, the list needs up to this long to show the new entries. */
const LIST_SETTLE_MS = 1000;

/** The editable text fields of the open conversation and its contact. */
const OPEN_TEXT_FIELDS = 'app-communication-thread :read-write, app-contact-info :read-write';

/** Opens tabs and conversations on the agent page. `getNextState` decides what to open. */
@Service({ autoProvided: false })
export class OpeningService {
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);
  private readonly interactionsDraftController = inject(InteractionsDraftController);
  private readonly fileUploadService = inject(FileUploadService);
  private readonly unsavedTexts = inject(UnsavedTexts);
  private readonly communicationsStore = inject(CommunicationsStore);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly links = inject(WorkplaceLinksService);

  /** The latest state. Its `tab` and `openId` may be outdated, so use `getState` to read them. */
  private readonly lastState = new BehaviorSubject<OpeningState>(nothingOpen);
  /** The state to apply if the user agrees to discard unsent files. Null if no dialog is open. */
  private stateAfterDiscardDialog: OpeningState | null = null;
  private list: TabInteractions | null = null;

  /** Emits true when the current tab has loaded, and all clients have loaded or failed to load. */
  private readonly areListsLoaded$ = this.interactionsQuery.selectedTab$.pipe(
    switchMap((tab) =>
      combineLatest([
        this.interactionsQuery.selectLoading(tab),
        this.interactionsQuery.selectLoadFailed(tab),
        this.interactionsQuery.selectClientsLoaded(),
        this.interactionsQuery.selectLoadFailed('Clients'),
      ]),
    ),
    map(
      ([isLoading, hasFailed, areClientsLoaded, haveClientsFailed]) =>
        !isLoading && !hasFailed && (areClientsLoaded || haveClientsFailed),
    ),
  );
  private readonly scrollTargets = new Subject<string | null>();
  /** The id of the row to keep in view until all lists have loaded. Null the rest of the time. */
  readonly idInView = toSignal(
    this.scrollTargets.pipe(
      switchMap((id) => {
        if (id === null) return of(null);
        const settled$ = this.areListsLoaded$.pipe(filterTruthy(), take(1), delay(LIST_SETTLE_MS));
        return concat(of(id), settled$.pipe(map(() => null)));
      }),
    ),
    { initialValue: null },
  );
  readonly isSearchOpen = toSignal(this.lastState.pipe(map(isSearchOpen)), { requireSync: true });

  constructor() {
    void this.handleEvent({ name: 'entered', ongoingCall: this.findOngoingCall() });
    inject(DestroyRef).onDestroy(() => void this.handleEvent({ name: 'left' }));
    this.openRowWhenListed();
    this.closeSearchWhenCallRings();
    this.openClientsOnCalls();
    inject(MessageOutbox)
      .sentTo$.pipe(takeUntilDestroyed())
      .subscribe((id) => {
        const receiverId = this.interactionsQuery.getCurrentId(id);
        void this.handleEvent({ name: 'message-sent', receiverId });
      });
    this.links
      .selectTargets()
      .pipe(
        switchMap((target) => this.openTarget(target)),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /** Opens a conversation by its id, or a search result that isn't in the list yet. */
  open(idOrSearchResult: string | Interaction): void {
    if (typeof idOrSearchResult === 'string') {
      void this.handleEvent({ name: 'picked', id: idOrSearchResult });
    } else {
      void this.handleEvent({ name: 'picked', id: idOrSearchResult.id }, idOrSearchResult);
    }
  }

  pickTab(tab: InteractionsTab): void {
    void this.handleEvent({ name: 'tab-picked', tab });
  }

  switchInternalCalls(tab: InteractionsTab): void {
    void this.handleEvent({ name: 'internal-calls-switched', tab });
  }

  openSearch(): void {
    void this.handleEvent({ name: 'search-opened' });
  }

  async closeSearch(): Promise<void> {
    await this.handleEvent({ name: 'search-closed' });
    // Closing the search recreates the list.
    this.scrollTargets.next(this.interactionsQuery.getActiveId());
  }

  beginClient(): Promise<void> {
    return this.openNewEntry('client-begun', NEW_CONTACT_ID);
  }

  private openRowWhenListed(): void {
    this.interactionsQuery.tabInteractions$.pipe(takeUntilDestroyed()).subscribe((list) => {
      this.list = list;
      this.openRowIfListed();
    });
    // Also react to a successful retry, because `tabInteractions$` doesn't emit if the list was
    // empty before and is still empty.
    const hasLoadFailed$ = this.interactionsQuery.selectedTab$.pipe(
      switchMap((tab) => this.interactionsQuery.selectLoadFailed(tab)),
    );
    const listLoadedByRetry$ = hasLoadFailed$.pipe(filterFalsy(), delay(LIST_SETTLE_MS));
    listLoadedByRetry$.pipe(takeUntilDestroyed()).subscribe(() => this.openRowIfListed());
  }

  private closeSearchWhenCallRings(): void {
    const isIncomingAndRinging = (call: WebphoneCall) =>
      isIncomingCall(call) && isRingingHere(call);
    this.webphoneCallQuery
      .selectAll({ filterBy: isIncomingAndRinging })
      .pipe(newCalls(), takeUntilDestroyed())
      .subscribe(() => void this.returnToListForCall());
  }

  private async returnToListForCall(): Promise<void> {
    const wasSearchOpen = this.isSearchOpen();
    await this.handleEvent({ name: 'call-rang', hasUnfinishedWork: this.hasUnfinishedWork() });
    if (!wasSearchOpen) return;
    // Tabs that are sorted by time show the caller at the top, so they must not scroll to the open
    // client.
    const isCallerAtTop = isSortedByTime(this.interactionsQuery.getActiveTab());
    this.scrollTargets.next(isCallerAtTop ? null : this.interactionsQuery.getActiveId());
  }

  private openClientsOnCalls(): void {
    this.webphoneCallQuery
      .selectActive()
      .pipe(
        map((activeCall) => activeCall && getCurrentClientCall(activeCall)),
        filterDefined(),
        filter((clientCall) => !isSameClientCall(clientCall, this.lastState.value.clientCall)),
        switchMap((clientCall) => {
          const isClientOpen = this.isClientOpen(clientCall);
          return this.handleEvent({ name: 'talk-began', clientCall, isClientOpen });
        }),
        switchMap(() => this.lastState.pipe(first(({ rowToOpen }) => rowToOpen === null))),
        takeUntilDestroyed(),
      )
      // "My recents" moves the client to the top of the list, which may be out of sight.
      .subscribe(({ openId }) => this.scrollTargets.next(openId));
  }

  /** Whether the open conversation has unsent files or any unfinished text. */
  private hasUnfinishedWork(): boolean {
    const openInteraction = this.interactionsQuery.getActive();
    if (!openInteraction) return false;
    const { id, draft, first_name, last_name } = openInteraction;
    if (draft?.message || this.fileUploadService.getContactCache(id)) return true;

    const requestGuids = this.communicationsStore.getAll().map(({ requestGuid }) => requestGuid);
    const hasUnsavedText = (clientOrRequestId: string) =>
      this.unsavedTexts.get(clientOrRequestId) !== null;
    if ([id, ...requestGuids].some(hasUnsavedText)) return true;
    if (this.unsavedTexts.hasChannel(id)) return true;

    const savedName = { firstName: first_name ?? '', lastName: last_name ?? '' };
    return this.unsavedTexts.getName(id, savedName) !== null;
  }

  private findOngoingCall(): OngoingCall | null {
    const call = findOngoingClientCall(
      this.webphoneCallQuery.getAll(),
      this.webphoneCallQuery.getActive(),
    );
    if (!call) return null;
    const clientCall = toClientCall(call);
    const isClientUnknown = clientCall === null;
    if (isClientUnknown) return { clientCall: null };
    return { clientCall, isClientOpen: this.isClientOpen(clientCall) };
  }

  private isClientOpen({ number }: ClientCall): boolean {
    const openInteraction = this.interactionsQuery.getActive();
    return !!openInteraction && matchesConnectedNumbers([number])(openInteraction);
  }

  private openTarget(target: WorkplaceTarget): Observable<unknown> {
    if (target === 'new message')
      return defer(() => this.openNewEntry('message-begun', NEW_MESSAGE_ID));
    if (target === 'new contact') return defer(() => this.beginClient());
    return this.openLink(target);
  }

  private async openNewEntry(name: 'message-begun' | 'client-begun', id: string): Promise<void> {
    await this.handleEvent({ name });
    this.scrollTargets.next(id);
  }

  private openLink(link: WorkplaceLink): Observable<unknown> {
    const { tab, interactionId } = link;
    return defer(() => this.handleEvent({ name: 'linked', tab, id: interactionId })).pipe(
      filter((isTabOpen) => isTabOpen),
      switchMap(() => {
        if (interactionId !== null) return this.openLinkedInteraction(link, interactionId);
        // The link names a tab, but no client, so there must be no warning that the client wasn't
        // found.
        const isInteractionOpen = true;
        this.links.showRequest(link, isInteractionOpen);
        return EMPTY;
      }),
    );
  }

  private openLinkedInteraction(link: WorkplaceLink, id: string): Observable<unknown> {
    const isFound$ = this.isOpen(id) ? of(true) : this.openWhenLoaded(id);
    const isBlockedByUnsentFiles = (isFound: boolean) => isFound && !this.isOpen(id);
    // When all clients have loaded, a cached client may turn out to have been deleted.
    const deletedClientClosed$ = this.areListsLoaded$.pipe(
      filterTruthy(),
      take(1),
      filter(() => this.interactionsQuery.getActiveId() === null),
    );
    return isFound$.pipe(
      filter((isFound) => !isBlockedByUnsentFiles(isFound)),
      tap((isFound) => {
        if (isFound) this.scrollTargets.next(id);
        this.links.showRequest(link, isFound);
      }),
      filter((isFound) => isFound),
      switchMap(() => deletedClientClosed$),
      tap(() => {
        const isInteractionOpen = false;
        this.links.showRequest(link, isInteractionOpen);
      }),
    );
  }

  /**
   * Opens the linked entry as soon as it has loaded, and emits true. Emits false if the entry is
   * missing after all lists have loaded. Completes without a value if the user opens another
   * conversation first.
   */
  private openWhenLoaded(id: string): Observable<boolean> {
    const linkAbandoned$ = this.lastState.pipe(filter((state) => !isLinkPending(state, id)));
    return combineLatest([this.interactionsQuery.selectEntity(id), this.areListsLoaded$]).pipe(
      first(([interaction, areLoaded]) => !!interaction || areLoaded),
      takeUntil(linkAbandoned$),
      concatMap(async ([interaction]) => {
        const isFound = !!interaction;
        await this.handleEvent({ name: isFound ? 'link-found' : 'link-missed', id });
        return isFound;
      }),
    );
  }

  private isOpen(id: string): boolean {
    return this.interactionsQuery.getActiveId() === id;
  }

  private getState(): OpeningState {
    const { interactionsQuery, stateAfterDiscardDialog } = this;
    const shownConversation = {
      tab: interactionsQuery.getActiveTab(),
      openId: interactionsQuery.getActiveId(),
    };
    const { tab, openId } = stateAfterDiscardDialog ?? shownConversation;
    const findCurrentId = (id: string) => {
      const currentId = interactionsQuery.getCurrentId(id);
      return interactionsQuery.hasEntity(currentId) ? currentId : null;
    };
    return replaceOutdatedIds({ ...this.lastState.value, tab, openId }, findCurrentId);
  }

  /**
   * Opens the tab and conversation that the event requires. Returns false if the user stays in the
   * open conversation because of unsent files.
   */
  private async handleEvent(event: OpeningEvent, unlistedResult?: Interaction): Promise<boolean> {
    const previousState = this.getState();
    const nextState = getNextState(previousState, event);
    if (nextState === previousState) return true;
    this.lastState.next(nextState);
    const openId = this.interactionsQuery.getActiveId();
    if (openId !== null && this.willDiscardFiles(openId, nextState)) {
      this.stateAfterDiscardDialog = nextState;
      const mayDiscardFiles = await this.interactionsDraftController.exitFromInteraction(openId);
      const hasNewerEvent = this.stateAfterDiscardDialog !== nextState;
      if (hasNewerEvent) return false;
      this.stateAfterDiscardDialog = null;
      if (!mayDiscardFiles) {
        this.lastState.next({ ...this.lastState.value, rowToOpen: null });
        return false;
      }
    }
    this.applyState(nextState, unlistedResult);
    this.openRowIfListed();
    return true;
  }

  /** Whether the new state would close the open conversation while it has unsent files. */
  private willDiscardFiles(openId: string, nextState: OpeningState): boolean {
    const willTabChange = nextState.tab !== this.interactionsQuery.getActiveTab();
    const willRowOfNewTabOpen = willTabChange && nextState.rowToOpen !== null;
    const willClose = nextState.openId !== openId || willRowOfNewTabOpen;
    return willClose && !!this.fileUploadService.getContactCache(openId);
  }

  private applyState({ tab, openId }: OpeningState, unlistedResult: Interaction | undefined): void {
    const previousId = this.interactionsQuery.getActiveId();
    if (tab !== this.interactionsQuery.getActiveTab()) this.interactionsService.setActiveTab(tab);
    if (openId === previousId) return;
    if (openId === NEW_CONTACT_ID) void this.interactionsService.newContact();
    else if (openId === NEW_MESSAGE_ID) void this.interactionsService.newMessage();
    else if (unlistedResult) void this.interactionsService.setActive(unlistedResult);
    else void this.interactionsService.setActive(openId);
  }

  /** Opens the row in `rowToOpen` if the list already contains that row. */
  private openRowIfListed(): void {
    const { rowToOpen } = this.lastState.value;
    const isOpenedByLink = rowToOpen?.type === 'entry';
    if (!rowToOpen || isOpenedByLink) return;
    const { list } = this;
    const isDiscardDialogOpen = this.stateAfterDiscardDialog !== null;
    if (!list || isDiscardDialogOpen || this.isNotLoaded(list)) return;
    const { tab, interactions } = list;
    const isUserWriting = !!document.activeElement?.matches(OPEN_TEXT_FIELDS);
    void this.handleEvent({ name: 'listed', tab, interactions, isUserWriting });
  }

  /** Whether the list is empty only because it is still loading or failed to load. */
  private isNotLoaded({ tab, interactions }: TabInteractions): boolean {
    const { loadingState, failedTabs } = this.interactionsQuery.getValue();
    return interactions.length === 0 && (loadingState[tab] || failedTabs.includes(tab));
  }
}
