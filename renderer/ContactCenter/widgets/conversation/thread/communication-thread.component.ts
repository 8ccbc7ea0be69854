/*
 * Turns the streams about the open interaction, its history and the users into signals for the
 * template, and starts the work that goes with opening an interaction. In the constructor, each
 * value of `interaction$` selects the history to show, and a change of id is then announced to
 * `selectedRequest`. A second pipeline combines the same stream with the manager info and the
 * items to mark unread messages as read. The editor relies on the stricter `interaction` signal,
 * which must match the active id.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { delayFirstDefined, filterDefined } from '@core/utils/stream-operators.model';
import { SharedTasks } from '@core/utils/task-queues.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { isSmsCapableNumber } from '@data/business-numbers/business-number-rules.model';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { CommunicationsService } from '@data/communications/communications.service';
import {
  getInteractionPhones,
  isColleagueInteraction,
} from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { InteractionsService } from '@data/interactions/interactions.service';
import { isNewMessageId, isPlaceholderId } from '@data/interactions/placeholder-interaction.model';
import { isSyntheticInteraction } from '@data/interactions/synthetic-interaction.model';
import { MessageOutbox } from '@data/messages/message-outbox';
import type { CommunicationMessageInterface } from '@data/messages/message.model';
import { UsersQuery } from '@data/users/users.query';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { frameDurationMs } from '@ui-kit/theme/theme-constants.model';
import { combineLatest, distinctUntilChanged, map, switchMap, tap } from 'rxjs';
import { MessageEditorComponent } from '../editor/message-editor.component';
import { CommunicationItemSkeletonComponent } from '../item/communication-item-skeleton.component';
import { announceClientMessages } from './announce-client-messages';
import { CommunicationListComponent } from './communication-list.component';
import { SelectedRequest } from './selected-request';

const ignoreVerification = true;

/** The calls and messages with the open client or colleague, and the editor for new messages. */
@Component({
  selector: 'app-communication-thread',
  imports: [
    CommunicationItemSkeletonComponent,
    CommunicationListComponent,
    LoadFailureComponent,
    MessageEditorComponent,
  ],
  templateUrl: './communication-thread.component.html',
  styleUrl: './communication-thread.component.scss',
  providers: [SelectedRequest],
})
export class CommunicationThreadComponent {
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);
  private readonly communicationsQuery = inject(CommunicationsQuery);
  protected readonly communicationsService = inject(CommunicationsService);
  private readonly messageOutbox = inject(MessageOutbox);
  /**
   * Tasks are keyed by request guid, or by interaction id if there is no guid, so repeated
   * triggers for the same message use the same key.
   */
  private readonly readMarks = new SharedTasks<string>();
  private readonly managerInfo$ = inject(ConfigStateQuery).$managerInfo;
  private readonly interaction$ = this.interactionsQuery.selectActiveInteractionWithInfo();

  private readonly activeId = toSignal(this.interactionsQuery.selectActiveId());
  /** Delayed by one frame when the page opens, so that the list of clients appears first. */
  private readonly lastInteraction = toSignal(
    this.interaction$.pipe(delayFirstDefined(frameDurationMs)),
  );
  /**
   * The open client or colleague. Undefined if the user has opened a deleted colleague, so that the
   * editor can't send a message to the previous client by mistake.
   */
  protected readonly interaction = computed(() => {
    const interaction = this.lastInteraction();
    // If the active id is already B while the last interaction is still A, the ids differ and the
    // result is undefined until B arrives.
    return interaction?.id === this.activeId() ? interaction : undefined;
  });
  private readonly usersQuery = inject(UsersQuery);
  private readonly areUsersLoading = toSignal(this.usersQuery.selectLoading());
  /** Undefined until the users are loaded, because the thread shows their names. */
  protected readonly items = toSignal(
    this.usersQuery
      .selectHugeFlag()
      .pipe(switchMap((auditing) => this.communicationsQuery.selectCommunication$({ auditing }))),
  );
  private readonly isHistoryLoading = toSignal(this.communicationsQuery.selectLoading());
  private readonly isInteractionLoading = toSignal(
    this.interactionsQuery.selectInteractionLoading(),
  );
  protected readonly showLoader = computed(() => {
    // Loaded items take priority over the loading flags, and even an empty array counts as loaded.
    // Loading more history therefore doesn't bring the loader back over a thread that is already
    // there.
    if (this.items()) return false;
    if (this.isHistoryLoading() || this.isInteractionLoading()) return true;
    const id = this.activeId();
    // Loading users matter only for a real id. With no active id or a placeholder id, the loader
    // stays hidden.
    return !!id && !isPlaceholderId(id) && !!this.areUsersLoading();
  });
  protected readonly hasFailed = toSignal(
    this.communicationsQuery.selectError().pipe(map((error) => error !== null)),
  );

  /**
   * Starts at 0, so the editor for an existing client stays hidden until the numbers have been
   * counted.
   */
  private readonly businessNumberCountForText = toSignal(
    inject(BusinessNumbersQuery).selectCount((number) =>
      isSmsCapableNumber(number, ignoreVerification),
    ),
    { initialValue: 0 },
  );
  protected readonly isNewInteraction = computed(() => isNewMessageId(this.activeId() ?? ''));
  /**
   * The order of the checks matters. A new interaction gets the editor even if the count is 0,
   * while an existing one must not be a colleague and needs at least one number that can send
   * texts.
   */
  protected readonly showMessageEditor = computed(() => {
    const interaction = this.interaction();
    if (!interaction) return false;
    if (this.isNewInteraction()) return true;
    return !isColleagueInteraction(interaction) && this.businessNumberCountForText() > 0;
  });

  /**
   * Provided by this component, so each thread has its own instance, which is destroyed together
   * with the thread.
   */
  protected readonly selectedRequest = inject(SelectedRequest);
  /**
   * Undefined while the template doesn't show the list, hence the optional call in `sendMessage`.
   */
  private readonly list = viewChild(CommunicationListComponent);

  constructor() {
    // Must be called in the constructor, as must `markMessagesAsRead`, because `inject` and
    // `takeUntilDestroyed` without an argument need an injection context.
    announceClientMessages();
    // `tap` comes before `distinctUntilChanged`, so the history is selected again even if the same
    // interaction arrives with other data, such as new phones. For the ids A, A, B, `openHistory`
    // runs three times but `announceOpening` only twice.
    this.interaction$
      .pipe(
        tap((interaction) => this.openHistory(interaction)),
        map((interaction) => interaction?.id ?? null),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe((id) => this.selectedRequest.announceOpening(id));
    this.markMessagesAsRead();
  }

  private markMessagesAsRead(): void {
    const unreadInteraction$ = combineLatest([this.interaction$, this.managerInfo$]).pipe(
      map(([interaction, managerInfo]) => {
        // A manager who is signed in on behalf of the tenant must not mark messages as read,
        // because the tenant's users haven't read them yet.
        const isManager = !!managerInfo;
        // Null means that there is nothing to mark. It is passed on instead of being filtered out
        // here, so that `combineLatest` forgets the previous unread interaction. Otherwise the
        // next change of the items would mark that one again.
        return interaction && !isManager && hasUnreadMessage(interaction) ? interaction : null;
      }),
      distinctUntilChanged((previous, current) => previous?.requestGuid === current?.requestGuid),
    );
    // If marking a message as read fails, the next change in the thread triggers a retry.
    const retryTrigger$ = toObservable(this.items);
    combineLatest([unreadInteraction$, retryTrigger$])
      .pipe(
        map(([unreadInteraction]) => unreadInteraction),
        filterDefined(),
        takeUntilDestroyed(),
      )
      .subscribe(({ id, requestGuid }) => {
        const markAsRead = () => this.interactionsService.markAsRead(id);
        void this.readMarks.run(requestGuid ?? id, markAsRead);
      });
  }

  protected sendMessage(message: CommunicationMessageInterface, interaction: Interaction): void {
    // Not awaited, so the list scrolls to the bottom at once instead of waiting for the message to
    // be sent.
    void this.messageOutbox.send(message, interaction);
    this.list()?.scrollToEnd();
  }

  private openHistory(interaction: Interaction | undefined): void {
    // A user guid takes priority over phone numbers. The early return keeps `setActiveClient` from
    // running right after `setActiveUser`.
    if (interaction?.userGuid) {
      this.communicationsService.setActiveUser(interaction.userGuid);
      return;
    }
    const phones = interaction && getInteractionPhones(interaction);
    // `phones` is undefined if no interaction is open. The call is still made, so that the service
    // learns about it.
    this.communicationsService.setActiveClient(phones);
  }
}

/**
 * An unread request of another type doesn't count. Placeholder and synthetic ids are excluded too,
 * so `markAsRead` isn't called with them.
 */
const hasUnreadMessage = ({ id, lastRequestType, isLastRequestRead }: Interaction): boolean =>
  lastRequestType === 'Message' &&
  !isLastRequestRead &&
  !isPlaceholderId(id) &&
  !isSyntheticInteraction(id);
