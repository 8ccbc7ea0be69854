/*
 * Connects the dashboard with the conversation thread, the softphone and the cards beside them.
 * The main path begins with the activated call: its guid is resolved to a conversation id, and
 * that conversation is made active. The active id then comes back from the store and decides
 * whether the thread is drawn and the dashboard collapsed. Two things can delay this path: a
 * client who hasn't loaded yet, and unsent files in the conversation that is open. The chosen tab
 * is kept in storage between visits.
 */
import { Component, computed, effect, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { AnalyticsScreenName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { StorageService } from '@core/platform/storage.service';
import { filterDefined } from '@core/utils/stream-operators.model';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { FileUploadService } from '@data/interactions/file-upload.service';
import type { Interaction } from '@data/interactions/interaction.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { InteractionsService } from '@data/interactions/interactions.service';
import { RealtimeInteractionsQuery } from '@data/live-calls/realtime-interactions.query';
import { MessageOutbox } from '@data/messages/message-outbox';
import { WritingDirective } from '@ui-kit/directives/writing.directive';
import { WebphoneThirdMethodsController } from '@webphone/controllers/webphone-third-methods.controller';
import type { WebphoneItemSize } from '@webphone/panel/ui-state/webphone-ui-state.store';
import { WebphoneComponent } from '@webphone/panel/webphone.component';
import { ContactInfoComponent } from '@widgets/contact-card/contact-info.component';
import { ImageGalleryComponent } from '@widgets/conversation/gallery/image-gallery.component';
import { CommunicationThreadComponent } from '@widgets/conversation/thread/communication-thread.component';
import { RecordPlayerComponent } from '@widgets/recordings/record-player.component';
import { SupervisorStatisticsComponent } from '@widgets/statistics/supervisor-statistics.component';
import {
  concat,
  defer,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  of,
  switchMap,
  take,
} from 'rxjs';
import { UserStatusCardComponent } from './agent-card/user-status-card.component';
import { RealtimeDashboardWidgetComponent } from './dashboard/realtime-dashboard-widget.component';
import type { DashboardMode } from './dashboard-mode.model';
import { LiveCallSupervision } from './live-call-supervision';
import { SupervisorClock } from './supervisor-clock';
import { SupervisorDashboardAnalytics } from './supervisor-dashboard-analytics';

/**
 * Used for both reading and writing, so a new value would make the page forget the tabs that users
 * have saved.
 */
const SELECTED_TAB_KEY = 'bv_rt_selected_tab';

/** The supervisors' main page, with the company's live calls and the statuses of its agents. */
@Component({
  selector: 'app-supervisor-workplace-page',
  imports: [
    CommunicationThreadComponent,
    ContactInfoComponent,
    ImageGalleryComponent,
    RealtimeDashboardWidgetComponent,
    RecordPlayerComponent,
    SupervisorStatisticsComponent,
    UserStatusCardComponent,
    WebphoneComponent,
    WritingDirective,
  ],
  providers: [LiveCallSupervision, SupervisorClock, SupervisorDashboardAnalytics],
  templateUrl: './supervisor-workplace-page.component.html',
  styleUrl: './supervisor-workplace-page.component.scss',
})
export class SupervisorWorkplacePageComponent {
  private readonly fileUploadService = inject(FileUploadService);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);
  private readonly messageOutbox = inject(MessageOutbox);
  private readonly realtimeInteractionsQuery = inject(RealtimeInteractionsQuery);
  private readonly storageService = inject(StorageService);
  private readonly webphoneMethodsController = inject(WebphoneThirdMethodsController);
  /**
   * Provided by this component, so it lives as long as the page, and the components inside share
   * the same instance and its guard against parallel requests.
   */
  protected readonly supervision = inject(LiveCallSupervision);

  /**
   * Restores the tab of the last visit, or 'default' if nothing is stored.
   */
  protected readonly dashboardMode = signal<DashboardMode>(
    this.storageService.getItem<DashboardMode>(SELECTED_TAB_KEY) || 'default',
  );
  protected readonly statusesMode = computed(() => this.dashboardMode() === 'statuses');
  /** The agent who is selected on the status board. */
  protected readonly selectedUserGuid = signal<string | null>(null);
  protected readonly webphoneState = signal<WebphoneItemSize>('small');
  /**
   * Undefined while no contact card is rendered. `isCardCovered` then depends only on the size of
   * the softphone.
   */
  private readonly contact = viewChild(WritingDirective);
  /**
   * Whether the expanded softphone covers the agent or contact card. The contact card stays visible
   * while the user is editing the contact.
   */
  protected readonly isCardCovered = computed(
    () => this.webphoneState() === 'large' && !this.contact()?.isWriting(),
  );
  private readonly openId = toSignal(this.interactionsQuery.selectActiveId(), {
    initialValue: null,
  });
  /**
   * Follows the store rather than the activated call, so the thread stays while an old
   * conversation is waiting for its files.
   */
  protected readonly drawThread = computed(() => this.openId() !== null);
  protected readonly threadViewMode = computed(() => (this.drawThread() ? 'collapsed' : 'full'));

  /**
   * Created here and not in `openConversation`, because `toObservable` needs an injection context
   * and that method also runs later, outside of one.
   */
  private readonly hasUnsentFiles$ = toObservable(
    computed(() => {
      const id = this.openId();
      // Without an open conversation there is nothing to wait for.
      if (id === null) return false;
      // Files count as unsent both while they are in the upload cache and while the outbox is
      // sending them, so either one is enough to wait.
      return !!this.fileUploadService.getContactCache(id) || this.messageOutbox.isSending(id);
    }),
  );

  constructor() {
    // Set first, because the dashboard's analytics add this value to every event that they send.
    inject(AnalyticsScreen).value = AnalyticsScreenName.SWS;
    // Also runs once at the start, when it writes the restored tab back.
    effect(() => this.storageService.setItem(SELECTED_TAB_KEY, this.dashboardMode()));
    // The first subscription starts the realtime updates of the open conversation.
    inject(CommunicationsQuery).selectAll().pipe(takeUntilDestroyed()).subscribe();
    // A null guid closes the conversation. When another call is activated, each `switchMap` drops
    // what is still pending for the former one, so a client who loads late or files that finish
    // late can't open the conversation of a call that is no longer active.
    this.realtimeInteractionsQuery.activatedCall$
      .pipe(
        // Ignore changes to the supervision mode, because the client's conversation is already
        // open.
        map(({ guid }) => guid),
        distinctUntilChanged(),
        switchMap((guid) => (guid === null ? of(null) : this.selectConversationId(guid))),
        switchMap((id) => this.openConversation(id)),
        takeUntilDestroyed(),
      )
      .subscribe();
    inject(AnalyticsService).sendPageView(AnalyticsScreenName.SWS);
  }

  protected changeMode(mode: DashboardMode): void {
    this.dashboardMode.set(mode);
    // The selection belongs to the status board, so it is cleared on leaving. Returning to the
    // board starts with no agent selected.
    if (mode !== 'statuses') this.selectedUserGuid.set(null);
  }

  protected collapseWebphone(): void {
    void this.webphoneMethodsController.collapse();
  }

  /** If the client on the call hasn't loaded yet, emits null first. */
  private selectConversationId(callGuid: string): Observable<string | null> {
    const conversationId = this.findConversationId(callGuid);
    if (conversationId !== null) return of(conversationId);
    console.error('[SupervisorWorkspace.OpenThread]: TargetInteraction is null');
    // Waits until the client can be found and takes only that first result. Without `take(1)`,
    // later changes in the store could open the conversation again.
    const loadedClient$ = this.interactionsQuery
      .select(() => this.findClient(callGuid))
      .pipe(filterDefined(), take(1));
    // The leading null asks to close the former call's conversation, so that it isn't left next to
    // the new call. The id is looked up afresh once the client has loaded, because a direct match
    // by request guid may exist by then.
    return concat(of(null), loadedClient$.pipe(map(() => this.findConversationId(callGuid))));
  }

  private findConversationId(callGuid: string): string | null {
    // A match by request guid is exact, so it goes before the search by phone number. If the
    // client has sent a message during the call, the guid no longer matches, and `findClient`
    // takes over.
    const [interactionOfCall] = this.interactionsQuery.getAll({
      filterBy: ({ requestGuid }) => requestGuid === callGuid,
    });
    const interaction = interactionOfCall ?? this.findClient(callGuid);
    return interaction?.id ?? null;
  }

  /**
   * Searches by phone number, because the list of clients knows only the guid of each client's last
   * request. That may be a message that was sent during the call.
   */
  private findClient(callGuid: string): Interaction | undefined {
    // The call may have left the store or have no address, and then no client is searched for. If
    // several clients match the number, the first one is taken.
    const liveCall = this.realtimeInteractionsQuery.getEntity(callGuid);
    const clientAddress = liveCall?.interaction?.clientAddress;
    return clientAddress ? this.interactionsQuery.getAllByPhone(clientAddress)[0] : undefined;
  }

  /**
   * Opens the conversation, or closes the open one if `id` is null. If the open conversation has
   * unsent files, it stays open until the files have been sent or removed.
   */
  private openConversation(id: string | null): Observable<unknown> {
    // A function, because the attempt may have to be made twice: at once, and again after the
    // files are gone.
    const tryToOpen = () => this.interactionsService.setActive(id);
    // Read before the attempt, so that the check below can tell whether anything has changed.
    const previousId = this.interactionsQuery.getActiveId();
    // Tells whether the attempt was refused. With 'a' open and 'b' requested, it is true if 'a' is
    // still active afterwards, and false if 'b' is. Requesting 'a' again gives false, so there is
    // no pointless wait.
    const isPreviousStillOpen = () =>
      previousId !== id && this.interactionsQuery.getActiveId() === previousId;
    // Completes after the first false, so the opening is retried once and not after each later
    // upload.
    const filesSentOrRemoved$ = this.hasUnsentFiles$.pipe(
      filter((hasUnsentFiles) => !hasUnsentFiles),
      take(1),
    );
    // If the first attempt succeeds, the filter stops the chain here. Otherwise it waits for the
    // files and tries the same id again.
    return defer(tryToOpen).pipe(
      filter(isPreviousStillOpen),
      switchMap(() => filesSentOrRemoved$),
      switchMap(tryToOpen),
    );
  }
}
