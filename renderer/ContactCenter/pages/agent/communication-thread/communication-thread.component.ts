/*
 * Follows the active interaction and shows its history grouped by day. Each interaction that
 * arrives selects whose communications the store holds, and opening one with an unread message
 * marks it as read. Scrolling near the oldest item asks for older ones, repeatedly while the user
 * stays there. The template reads signals derived from these streams, and the subscriptions end
 * with the component.
 */
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { filterDefined } from '@core/utils/stream-operators.model';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import type { CommunicationItem } from '@data/communications/communication-item.model';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { CommunicationsService } from '@data/communications/communications.service';
import {
  getInteractionDisplayName,
  getInteractionPhones,
  isColleagueInteraction,
} from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { InteractionsService } from '@data/interactions/interactions.service';
import {
  isNewContactId,
  isNewMessageId,
  isPlaceholderId,
} from '@data/interactions/placeholder-interaction.model';
import { isSyntheticInteraction } from '@data/interactions/synthetic-interaction.model';
import { InlineLoaderMediumComponent } from '@ui-kit/loaders/inline-loader.component';
import { DateTime } from 'luxon';
import { distinctUntilChanged, map, Subject, switchMap, takeWhile, timer } from 'rxjs';
import { CommunicationItemComponent } from '@widgets/conversation/item/communication-item.component';
import { MessageEditorComponent } from './message-editor.component';

/** How near to the oldest item the user scrolls before older ones load. */
const LOAD_AHEAD_PX = 200;
/**
 * Pause between repeated requests near the oldest item. Each scroll starts the timer again from 0.
 */
const LOAD_PERIOD_MS = 1000;

/** What was said with whoever is open, oldest first, and the place to go on writing. */
@Component({
  selector: 'app-communication-thread',
  imports: [
    CommunicationItemComponent,
    InlineLoaderMediumComponent,
    MessageEditorComponent,
    PhonePipe,
  ],
  templateUrl: './communication-thread.component.html',
  styleUrl: './communication-thread.component.scss',
})
export class CommunicationThreadComponent {
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);
  private readonly communicationsQuery = inject(CommunicationsQuery);
  protected readonly communicationsService = inject(CommunicationsService);
  private readonly interaction$ = this.interactionsQuery.selectActiveInteractionWithInfo();

  private readonly activeId = toSignal(this.interactionsQuery.selectActiveId());
  private readonly lastInteraction = toSignal(this.interaction$);
  /** Of a deleted colleague nothing comes, and messages must not go on to whoever was open before. */
  protected readonly interaction = computed(() => {
    // The two streams needn't change together. If the last interaction is 'a' and the active id is
    // already 'b', nothing is shown until the interaction of 'b' arrives.
    const interaction = this.lastInteraction();
    return interaction?.id === this.activeId() ? interaction : undefined;
  });
  protected readonly isLoading = toSignal(this.communicationsQuery.selectLoading());
  protected readonly hasFailed = toSignal(
    this.communicationsQuery.selectError().pipe(map((error) => error !== null)),
  );
  private readonly items = toSignal(this.communicationsQuery.selectCommunication$());
  protected readonly days = computed(() => groupByDay(this.items() ?? []));

  protected readonly name = computed(() => {
    const interaction = this.interaction();
    return interaction && getInteractionDisplayName(interaction);
  });
  /** Nothing for somebody who goes by the number alone. */
  protected readonly phones = computed(() => {
    const interaction = this.interaction();
    const hasName = interaction && getInteractionDisplayName(interaction, false);
    return hasName ? getInteractionPhones(interaction) : [];
  });

  /**
   * Carries the scrolling element itself, because `wantsOlder` measures it afresh at each tick.
   */
  protected readonly scrolls = new Subject<Element>();
  /**
   * Templates reach only members of the class, so the imported functions are exposed here.
   */
  protected readonly isNewContactId = isNewContactId;
  protected readonly isNewMessageId = isNewMessageId;
  protected readonly isColleague = isColleagueInteraction;

  constructor() {
    this.interaction$.pipe(takeUntilDestroyed()).subscribe((interaction) => this.open(interaction));
    // An open interaction can emit many times for one message, so it is marked once per
    // `requestGuid`. Read ones become null before the comparison and are dropped only after it, so
    // that they reset it: the guids g1, g1, null, g1 lead to two calls.
    this.interaction$
      .pipe(
        map((interaction) => (interaction && isUnreadMessage(interaction) ? interaction : null)),
        distinctUntilChanged((a, b) => a?.requestGuid === b?.requestGuid),
        filterDefined(),
        takeUntilDestroyed(),
      )
      .subscribe(({ id }) => void this.interactionsService.markAsRead(id));
    // A load too soon after another is left out, so whoever stays at the top has it asked for again.
    this.scrolls
      .pipe(
        switchMap((history) =>
          timer(0, LOAD_PERIOD_MS).pipe(takeWhile(() => this.wantsOlder(history))),
        ),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.communicationsService.load());
  }

  /**
   * Decides at each tick whether to ask again; false ends the timer until the next scroll. With a
   * height of 2000, a view of 500 and `scrollTop` at -1350, 150 px are hidden above, which is
   * under the limit. At `scrollTop` 0 it is 1500, so nothing loads.
   */
  private wantsOlder(history: Element): boolean {
    // The list begins at its end, from where it scrolls to negative places.
    const hiddenAbove = history.scrollHeight - history.clientHeight + history.scrollTop;
    const { activeContact, error } = this.communicationsQuery.getValue();
    // An element removed from the page measures 0 everywhere and would seem to be at the top,
    // hence `isConnected`. An error stops the repetition, so a failing load isn't requested every
    // second.
    return history.isConnected && hiddenAbove < LOAD_AHEAD_PX && !!activeContact && !error;
  }

  /**
   * A user guid decides for the colleague's history, even if there are phones too. Otherwise the
   * client is identified by phones, or by undefined when nothing is open.
   */
  private open(interaction: Interaction | undefined): void {
    if (interaction?.userGuid) this.communicationsService.setActiveUser(interaction.userGuid);
    else
      this.communicationsService.setActiveClient(interaction && getInteractionPhones(interaction));
  }
}

/**
 * Only messages count: opening an interaction whose last request is of another type doesn't mark
 * it. Placeholder and synthetic ids are never passed to `markAsRead`.
 */
const isUnreadMessage = ({ id, lastRequestType, isLastRequestRead }: Interaction): boolean =>
  lastRequestType === 'Message' &&
  !isLastRequestRead &&
  !isPlaceholderId(id) &&
  !isSyntheticInteraction(id);

type Day = { date: string; items: CommunicationItem[] };

/** Goes by the user's zone. */
function groupByDay(items: readonly CommunicationItem[]): Day[] {
  // Compares each item with the last group only, so the items must already be in order of time.
  // Monday, Monday, Tuesday gives two groups, but Monday, Tuesday, Monday would give three.
  const days: Day[] = [];
  for (const item of items) {
    // This format includes the year, so the same day of two years doesn't fall into one group.
    const date = DateTime.fromISO(item.time).toLocaleString(DateTime.DATE_MED_WITH_WEEKDAY);
    const day = days.at(-1);
    if (day?.date === date) day.items.push(item);
    else days.push({ date, items: [item] });
  }
  return days;
}
