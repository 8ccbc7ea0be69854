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
  findGoingCall,
  followSuccessors,
  type GoingTalk,
  isAwaited,
  isSameTalk,
  nameClient,
  nothingOpen,
  type Opening,
  type OpeningEvent,
  readTalk,
  type Talk,
} from './opening.model';

/** The list shows what has loaded with a delay. */
const LIST_SETTLE_MS = 1000;

/**
 * Opens conversations and tabs of the agent's page, as `decideOpening` has it, for as long as the page
 * is shown. Nothing else on the page does.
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

  /** The store has the tab and the conversation that are shown. */
  private readonly memory = new BehaviorSubject<Opening>(nothingOpen);
  /** What is to be shown once the user has agreed to lose unsent files. */
  private wanted: Opening | null = null;
  private list: TabInteractions | null = null;

  /** Emits whether the shown tab has loaded, and all clients as far as they could. */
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
  private readonly linked = new Subject<string>();
  /**
   * Whoever was opened by a link, was just begun, or is open when the search closes. Rows that come
   * later don't push them out of view.
   */
  readonly idInView = toSignal(
    this.linked.pipe(
      switchMap((id) => {
        const settled$ = this.areListsLoaded$.pipe(filterTruthy(), take(1), delay(LIST_SETTLE_MS));
        return concat(of(id), settled$.pipe(map(() => null)));
      }),
    ),
    { initialValue: null },
  );
  readonly isSearchOpen = toSignal(this.memory.pipe(map(({ beforeSearch }) => !!beforeSearch)), {
    requireSync: true,
  });

  constructor() {
    void this.decide({ name: 'entered', talk: this.findGoingTalk() });
    inject(DestroyRef).onDestroy(() => void this.decide({ name: 'left' }));
    this.followLists();
    this.followCalls();
    inject(MessageOutbox)
      .sentTo$.pipe(takeUntilDestroyed())
      .subscribe((id) => {
        const receiverId = this.interactionsQuery.getCurrentId(id);
        void this.decide({ name: 'message-sent', receiverId });
      });
    this.links
      .selectTargets()
      .pipe(
        switchMap((target) => this.follow(target)),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /** Expects a result of the search if the list doesn't know them yet. */
  open(target: string | Interaction): void {
    const id = typeof target === 'string' ? target : target.id;
    void this.decide({ name: 'picked', id }, target);
  }

  pickTab(tab: InteractionsTab): void {
    void this.decide({ name: 'tab-picked', tab });
  }

  switchInternalCalls(tab: InteractionsTab): void {
    void this.decide({ name: 'internal-calls-switched', tab });
  }

  openSearch(): void {
    void this.decide({ name: 'search-opened' });
  }

  closeSearch(): void {
    void this.returnToList({ name: 'search-closed' });
  }

  beginClient(): Promise<void> {
    return this.begin('client-begun', NEW_CONTACT_ID);
  }

  private followLists(): void {
    this.interactionsQuery.tabInteractions$.pipe(takeUntilDestroyed()).subscribe((list) => {
      this.list = list;
      this.readList();
    });
    // A retry that finds an empty list changes nothing, so the list doesn't emit again.
    this.interactionsQuery.selectedTab$
      .pipe(
        switchMap((tab) => this.interactionsQuery.selectLoadFailed(tab)),
        filterFalsy(),
        delay(LIST_SETTLE_MS),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.readList());
  }

  private followCalls(): void {
    const isRinging = (call: Parameters<typeof isRingingHere>[0]) =>
      isIncomingCall(call) && isRingingHere(call);
    this.webphoneCallQuery
      .selectAll({ filterBy: isRinging })
      .pipe(newCalls(), takeUntilDestroyed())
      .subscribe(() => {
        void this.returnToList({ name: 'call-rang', isBegun: this.isBegun() });
      });
    this.webphoneCallQuery
      .selectActive()
      .pipe(
        map((call) => call && readTalk(call)),
        filterDefined(),
        filter((talk) => !isSameTalk(talk, this.memory.value.client)),
        takeUntilDestroyed(),
      )
      .subscribe((client) => {
        void this.decide({ name: 'talk-began', client, isOpen: this.isOpen(client) });
      });
  }

  /** Whether the open conversation has unsent files, or a message, comment, note or name that was begun. */
  private isBegun(): boolean {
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

  private findGoingTalk(): GoingTalk | null {
    const call = findGoingCall(this.webphoneCallQuery.getAll(), this.webphoneCallQuery.getActive());
    if (!call) return null;
    const client = nameClient(call);
    return client ? { client, isOpen: this.isOpen(client) } : 'unnamed';
  }

  private isOpen({ number }: Talk): boolean {
    const open = this.interactionsQuery.getActive();
    return !!open && matchesConnectedNumbers([number])(open);
  }

  private follow(target: WorkplaceTarget): Observable<unknown> {
    if (target === 'new message') return defer(() => this.begin('message-begun', NEW_MESSAGE_ID));
    if (target === 'new contact') return defer(() => this.beginClient());
    return this.openLink(target);
  }

  private async begin(name: 'message-begun' | 'client-begun', id: string): Promise<void> {
    await this.decide({ name });
    this.linked.next(id);
  }

  /** The list comes anew when the search closes, and has whoever is open in view. */
  private async returnToList(event: OpeningEvent): Promise<void> {
    const wasSearchOpen = this.isSearchOpen();
    await this.decide(event);
    const openId = this.interactionsQuery.getActiveId();
    if (wasSearchOpen && openId !== null) this.linked.next(openId);
  }

  private openLink(link: WorkplaceLink): Observable<unknown> {
    const { tab, interactionId: id } = link;
    return defer(() => this.decide({ name: 'linked', tab, id })).pipe(
      filter((isShown) => isShown),
      switchMap(() => (id === null || this.isShown(id) ? of(id) : this.find(id))),
      // The user may have stayed because of unsent files.
      filter((found) => found === null || this.isShown(found)),
      tap((found) => {
        if (found !== null) this.linked.next(found);
        this.links.showRequest(link, found !== null || id === null);
      }),
      filter((found) => found !== null),
      // Until all clients have loaded, the cache shows those too who were deleted since.
      switchMap(() => this.areListsLoaded$.pipe(filterTruthy(), take(1))),
      filter(() => this.interactionsQuery.getActiveId() === null),
      tap(() => this.links.showRequest(link, false)),
    );
  }

  /**
   * Opens the entry as soon as it is known. Emits null if nobody has the id when the tab and all
   * clients have loaded, and ends without a result when somebody else is to open.
   */
  private find(id: string): Observable<string | null> {
    return combineLatest([this.interactionsQuery.selectEntity(id), this.areListsLoaded$]).pipe(
      first(([interaction, areLoaded]) => !!interaction || areLoaded),
      takeUntil(this.memory.pipe(filter((state) => !isAwaited(state, id)))),
      concatMap(async ([interaction]) => {
        await this.decide({ name: interaction ? 'link-found' : 'link-missed', id });
        return interaction ? id : null;
      }),
    );
  }

  private isShown(id: string): boolean {
    return this.interactionsQuery.getActiveId() === id;
  }

  private getState(): Opening {
    const { interactionsQuery: query } = this;
    const { tab, open } = this.wanted ?? { tab: query.getActiveTab(), open: query.getActiveId() };
    return followSuccessors({ ...this.memory.value, tab, open }, (id) => {
      const currentId = query.getCurrentId(id);
      return query.hasEntity(currentId) ? currentId : null;
    });
  }

  /** Returns false if the user stays because of unsent files. */
  private async decide(event: OpeningEvent, target?: string | Interaction): Promise<boolean> {
    const before = this.getState();
    const next = decideOpening(before, event);
    if (next === before) return true;
    this.memory.next(next);
    const leftId = this.findFilesLeftBehind(next);
    if (leftId !== null) {
      this.wanted = next;
      const mayLeave = await this.interactionsDraftController.exitFromInteraction(leftId);
      if (this.wanted !== next) return false; // something newer is to be shown
      this.wanted = null;
      if (!mayLeave) {
        this.memory.next({ ...this.memory.value, wait: null });
        return false;
      }
    }
    this.show(next, target);
    this.readList();
    return true;
  }

  /** Returns the open conversation if it has unsent files, and gives way to another one. */
  private findFilesLeftBehind({ tab, open, wait }: Opening): string | null {
    const openId = this.interactionsQuery.getActiveId();
    const isLeft =
      open !== openId || (wait !== null && tab !== this.interactionsQuery.getActiveTab());
    return openId !== null && isLeft && this.fileUploadService.getContactCache(openId)
      ? openId
      : null;
  }

  private show({ tab, open }: Opening, target: string | Interaction | null = open): void {
    const openId = this.interactionsQuery.getActiveId();
    if (tab !== this.interactionsQuery.getActiveTab()) this.interactionsService.setActiveTab(tab);
    if (open === openId) return;
    if (open === NEW_CONTACT_ID) void this.interactionsService.newContact();
    else if (open === NEW_MESSAGE_ID) void this.interactionsService.newMessage();
    else void this.interactionsService.setActive(target);
  }

  /** Looks for whoever is waited for. Nobody else costs a look through the list. */
  private readList(): void {
    const { list } = this;
    const { wait } = this.memory.value;
    if (!list || !wait || wait.for === 'entry' || this.wanted || this.isMissing(list)) return;
    void this.decide({ name: 'listed', tab: list.tab, interactions: list.interactions });
  }

  /** Whether the list is empty only because it is still loading, or couldn't be loaded. */
  private isMissing({ tab, interactions }: TabInteractions): boolean {
    const { loadingState, failedTabs } = this.interactionsQuery.getValue();
    return interactions.length === 0 && (loadingState[tab] || failedTabs.includes(tab));
  }
}
