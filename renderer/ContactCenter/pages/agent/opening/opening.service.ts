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
import type { InteractionsTab } from '@data/interactions/interactions-tab.model';
import { InteractionsQuery, type TabInteractions } from '@data/interactions/interactions.query';
import { InteractionsService } from '@data/interactions/interactions.service';
import { NEW_CONTACT_ID, NEW_MESSAGE_ID } from '@data/interactions/placeholder-interaction.model';
import { UnsavedTexts } from '@data/interactions/unsaved-texts';
import { MessageOutbox } from '@data/messages/message-outbox';
import { isIncomingCall, isRingingHere } from '@webphone/calls/call-rules.model';
import { newCalls } from '@webphone/calls/call-stream.model';
import { WebphoneCallQuery } from '@webphone/calls/webphone-call.query';
import {
  BehaviorSubject,
  combineLatest,
  concat,
  concatMap,
  defer,
  delay,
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
  decideOpening,
  findRunningCall,
  replaceOldIds,
  type RunningTalk,
  isAwaited,
  isSameTalk,
  toTalk,
  nothingOpen,
  type Opening,
  type OpeningEvent,
  readTalk,
  type Talk,
} from './opening.model';

/** The list takes at most this long to show entries that have just loaded. */
const LIST_SETTLE_MS = 1000;

/**
 * Opens the conversations and tabs of the agent page by the rules of `decideOpening`. No other class on
 * the page may open them.
 */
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

  /** The latest state, except for the current tab and conversation, which are always read from the store. */
  private readonly lastState = new BehaviorSubject<Opening>(nothingOpen);
  /** The state to apply if the user agrees to discard unsent files. Null if the user isn't being asked. */
  private pendingState: Opening | null = null;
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
  private readonly scrollTargets = new Subject<string>();
  /**
   * The entry to keep in view while rows are loading: one that was opened by a link or just created, or
   * the open conversation after a search.
   */
  readonly idInView = toSignal(
    this.scrollTargets.pipe(
      switchMap((id) => {
        const settled$ = this.areListsLoaded$.pipe(filterTruthy(), take(1), delay(LIST_SETTLE_MS));
        return concat(of(id), settled$.pipe(map(() => null)));
      }),
    ),
    { initialValue: null },
  );
  readonly isSearchOpen = toSignal(this.lastState.pipe(map(({ beforeSearch }) => !!beforeSearch)), {
    requireSync: true,
  });

  constructor() {
    void this.handleEvent({ name: 'entered', talk: this.findRunningTalk() });
    inject(DestroyRef).onDestroy(() => void this.handleEvent({ name: 'left' }));
    this.handleLists();
    this.handleCalls();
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
  open(target: string | Interaction): void {
    const id = typeof target === 'string' ? target : target.id;
    void this.handleEvent({ name: 'picked', id }, target);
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

  closeSearch(): void {
    void this.returnToList({ name: 'search-closed' });
  }

  beginClient(): Promise<void> {
    return this.openNewEntry('client-begun', NEW_CONTACT_ID);
  }

  private handleLists(): void {
    this.interactionsQuery.tabInteractions$.pipe(takeUntilDestroyed()).subscribe((list) => {
      this.list = list;
      this.openAwaitedRow();
    });
    // If a retry loads an empty list, `tabInteractions$` doesn't emit, because the list was empty
    // before. So check the list here.
    this.interactionsQuery.selectedTab$
      .pipe(
        switchMap((tab) => this.interactionsQuery.selectLoadFailed(tab)),
        filterFalsy(),
        delay(LIST_SETTLE_MS),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.openAwaitedRow());
  }

  private handleCalls(): void {
    const isRinging = (call: Parameters<typeof isRingingHere>[0]) =>
      isIncomingCall(call) && isRingingHere(call);
    this.webphoneCallQuery
      .selectAll({ filterBy: isRinging })
      .pipe(newCalls(), takeUntilDestroyed())
      .subscribe(() => {
        void this.returnToList({ name: 'call-rang', hasUnfinishedWork: this.hasUnfinishedWork() });
      });
    this.webphoneCallQuery
      .selectActive()
      .pipe(
        map((call) => call && readTalk(call)),
        filterDefined(),
        filter((talk) => !isSameTalk(talk, this.lastState.value.client)),
        takeUntilDestroyed(),
      )
      .subscribe((client) => {
        void this.handleEvent({ name: 'talk-began', client, isOpen: this.isOpen(client) });
      });
  }

  /** Whether the open conversation has unsent files, or an unfinished message, comment, note or name. */
  private hasUnfinishedWork(): boolean {
    const open = this.interactionsQuery.getActive();
    if (!open) return false;
    const requests = this.communicationsStore.getAll().map(({ requestGuid }) => requestGuid);
    const isUnsaved = (id: string) => this.unsavedTexts.get(id) !== null;
    const name = { firstName: open.first_name ?? '', lastName: open.last_name ?? '' };
    return (
      !!open.draft?.message ||
      !!this.fileUploadService.getContactCache(open.id) ||
      [open.id, ...requests].some(isUnsaved) ||
      this.unsavedTexts.getName(open.id, name) !== null
    );
  }

  private findRunningTalk(): RunningTalk | null {
    const call = findRunningCall(
      this.webphoneCallQuery.getAll(),
      this.webphoneCallQuery.getActive(),
    );
    if (!call) return null;
    const client = toTalk(call);
    return client ? { client, isOpen: this.isOpen(client) } : 'unnamed';
  }

  private isOpen({ number }: Talk): boolean {
    const open = this.interactionsQuery.getActive();
    return !!open && matchesConnectedNumbers([number])(open);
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

  /**
   * Handles an event that closes the search. Then scrolls to the open conversation, because closing the
   * search recreates the list.
   */
  private async returnToList(event: OpeningEvent): Promise<void> {
    const wasSearchOpen = this.isSearchOpen();
    await this.handleEvent(event);
    const openId = this.interactionsQuery.getActiveId();
    if (wasSearchOpen && openId !== null) this.scrollTargets.next(openId);
  }

  private openLink(link: WorkplaceLink): Observable<unknown> {
    const { tab, interactionId: id } = link;
    return defer(() => this.handleEvent({ name: 'linked', tab, id })).pipe(
      filter((isShown) => isShown),
      switchMap(() => (id === null || this.isShown(id) ? of(id) : this.openWhenLoaded(id))),
      // The user may have stayed in another conversation because of unsent files.
      filter((foundId) => foundId === null || this.isShown(foundId)),
      tap((foundId) => {
        if (foundId !== null) this.scrollTargets.next(foundId);
        this.links.showRequest(link, foundId !== null || id === null);
      }),
      filter((foundId) => foundId !== null),
      // A linked client from the cache may have been deleted since. This is certain only when all
      // clients have loaded.
      switchMap(() => this.areListsLoaded$.pipe(filterTruthy(), take(1))),
      filter(() => this.interactionsQuery.getActiveId() === null),
      tap(() => this.links.showRequest(link, false)),
    );
  }

  /**
   * Opens the entry as soon as it is loaded. Emits null if everything has loaded without the entry.
   * Completes without a value if another conversation opens instead.
   */
  private openWhenLoaded(id: string): Observable<string | null> {
    return combineLatest([this.interactionsQuery.selectEntity(id), this.areListsLoaded$]).pipe(
      first(([interaction, areLoaded]) => !!interaction || areLoaded),
      takeUntil(this.lastState.pipe(filter((state) => !isAwaited(state, id)))),
      concatMap(async ([interaction]) => {
        await this.handleEvent({ name: interaction ? 'link-found' : 'link-missed', id });
        return interaction ? id : null;
      }),
    );
  }

  private isShown(id: string): boolean {
    return this.interactionsQuery.getActiveId() === id;
  }

  private getState(): Opening {
    const { interactionsQuery: query } = this;
    const { tab, open } = this.pendingState ?? {
      tab: query.getActiveTab(),
      open: query.getActiveId(),
    };
    return replaceOldIds({ ...this.lastState.value, tab, open }, (id) => {
      const currentId = query.getCurrentId(id);
      return query.hasEntity(currentId) ? currentId : null;
    });
  }

  /**
   * Opens the tab and conversation that the event requires. Returns false if the user stays in the open
   * conversation because of unsent files.
   */
  private async handleEvent(event: OpeningEvent, target?: string | Interaction): Promise<boolean> {
    const previousState = this.getState();
    const nextState = decideOpening(previousState, event);
    if (nextState === previousState) return true;
    this.lastState.next(nextState);
    const leftId = this.findUnsentConversation(nextState);
    if (leftId !== null) {
      this.pendingState = nextState;
      const mayLeave = await this.interactionsDraftController.exitFromInteraction(leftId);
      if (this.pendingState !== nextState) return false; // A newer event has replaced this state
      this.pendingState = null;
      if (!mayLeave) {
        this.lastState.next({ ...this.lastState.value, wait: null });
        return false;
      }
    }
    this.applyState(nextState, target);
    this.openAwaitedRow();
    return true;
  }

  /** Returns the id of the open conversation if it has unsent files and the new state would close it. */
  private findUnsentConversation({ tab, open, wait }: Opening): string | null {
    const openId = this.interactionsQuery.getActiveId();
    const isLeft =
      open !== openId || (wait !== null && tab !== this.interactionsQuery.getActiveTab());
    return openId !== null && isLeft && this.fileUploadService.getContactCache(openId)
      ? openId
      : null;
  }

  private applyState({ tab, open }: Opening, target: string | Interaction | null = open): void {
    const openId = this.interactionsQuery.getActiveId();
    if (tab !== this.interactionsQuery.getActiveTab()) this.interactionsService.setActiveTab(tab);
    if (open === openId) return;
    if (open === NEW_CONTACT_ID) void this.interactionsService.newContact();
    else if (open === NEW_MESSAGE_ID) void this.interactionsService.newMessage();
    else void this.interactionsService.setActive(target);
  }

  /** Opens the row that the page is waiting for, if the list already contains it. */
  private openAwaitedRow(): void {
    const { list } = this;
    const { wait } = this.lastState.value;
    if (!list || !wait || wait.for === 'entry' || this.pendingState || this.isMissing(list)) return;
    void this.handleEvent({ name: 'listed', tab: list.tab, interactions: list.interactions });
  }

  /** Whether the list is empty only because it is still loading or failed to load. */
  private isMissing({ tab, interactions }: TabInteractions): boolean {
    const { loadingState, failedTabs } = this.interactionsQuery.getValue();
    return interactions.length === 0 && (loadingState[tab] || failedTabs.includes(tab));
  }
}
