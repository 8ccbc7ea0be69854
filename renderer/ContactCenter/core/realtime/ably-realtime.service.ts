import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { InteractionDataEvent } from './interaction-event.model';
import type { ActiveStatusesEvent, CatalogEvent } from './status-events.model';
import type { ClientOptions, ConnectionStateChange } from 'ably';
import {
  buffer,
  debounceTime,
  defer,
  map,
  retry,
  share,
  shareReplay,
  startWith,
  Subject,
  switchMap,
  take,
  timer,
  type Observable,
} from 'rxjs';
import { AccessControlService } from '../access-control/access-control.service';
import type { ConfigDocument } from '../config/config-document.model';
import { ConfigStateQuery } from '../config/config-state.query';
import { WINDOW, WINDOW_CONFIG } from '../platform/window';
import { getRandomInt } from '../utils/number-utils.model';
import { filterDefined } from '../utils/stream-operators.model';
import { AblyConfigService } from './ably-config.service';
import { connectToAbly, retryPauseMs } from './ably-connection';
import { createRealtimeChannels, type RealtimeChannels } from './realtime-channels.model';
import {
  RealtimeEventsService,
  type AuthEventMessage,
  type ContactOperationMessage,
  type MissedEvents,
  type RealtimeConnectionEvent,
} from './realtime-events.service';
import { RealtimeSession, type MessageSource } from './realtime-session';

const PRESENCE_CHANNEL_INDEX_KEY = '_bv_presence_channel_index';
/** Unused channels stay attached this long, because the next screen often needs them again. */
const detachDelayMs = 3000;
/** Roughly how long it takes to attach all channels. */
const attachTimeMs = 1000;
/** If the first connection takes longer than this, the page reloads its data. */
const maxDataAgeMs = 10_000;

type InteractionDataMessage = { interactionsData?: InteractionDataEvent; publishedAt?: number };

/**
 * If connecting takes a long time, the client contacts external servers to find out whether the
 * computer is online. This option delays that check. The library's types don't include it.
 */
const onlineCheckOptions = { webSocketSlowTimeout: 60_000 };

/** Receives realtime events through Ably. The first subscription opens the connection. */
@Service({ autoProvided: false })
export class AblyRealtimeService extends RealtimeEventsService {
  private readonly accessControlService = inject(AccessControlService);
  private readonly ablyConfigService = inject(AblyConfigService);
  private readonly localStorage = inject(WINDOW).localStorage;
  private readonly realtimeOptions = inject(WINDOW_CONFIG).realtimeOptions;

  private readonly _connectionState$ = new Subject<RealtimeConnectionEvent>();
  readonly connectionState$ = this._connectionState$.asObservable();
  private connectionState?: ConnectionStateChange['current'];
  private connectionId?: string;
  private startedAt = 0;
  private readonly _missedEvents$ = new Subject<MissedEvents>();
  /**
   * Emits after events were missed, but only when the channels have had time to attach. If stores
   * reloaded their data earlier, they could miss more events.
   */
  readonly missedEvents$ = this._missedEvents$.pipe(
    buffer(this._missedEvents$.pipe(debounceTime(attachTimeMs))),
    map((missedEvents) => (missedEvents.includes('break') ? 'break' : 'start')),
    share(),
  );
  private readonly restart$ = new Subject<void>();

  /** Emits a session for each new Ably client. All streams switch to the latest session. */
  private readonly session$ = inject(ConfigStateQuery).$config.pipe(
    take(1),
    switchMap((document) => {
      this.startedAt = Date.now();
      const presenceIndex = this.getPresenceIndex(document);
      const channels = createRealtimeChannels({
        tenantIdx: document.authInfo.tenantIdx,
        userGuid: document.profile.userGuid,
        presenceIndex,
      });
      return this.restart$.pipe(
        startWith(undefined),
        switchMap(() =>
          connectToAbly(this.getOptions(presenceIndex), (change, id) =>
            this.reportState(change, id),
          ),
        ),
        map((client) => ({ session: new RealtimeSession(client), channels })),
      );
    }),
    takeUntilDestroyed(),
    shareReplay(1),
  );

  private readonly interactionData$ = this.listen<InteractionDataMessage>(
    'requests_resolved_event',
    ({ rtsData, rtsStatData, rtsGlobal }) => {
      const isSupervisor = this.accessControlService.isAllowed('view', 'contactcenter:supervisor');
      return {
        channels: [isSupervisor ? rtsStatData : rtsData],
        presence: rtsGlobal,
        onAttached: () => this._missedEvents$.next('start'),
      };
    },
  ).pipe(
    map(
      ({ interactionsData, publishedAt }) =>
        interactionsData && { ...interactionsData, publishedAt },
    ),
    filterDefined(),
  );

  /** Enters the presence channel, because the service then sends the current statuses. */
  private readonly activeStatuses$ = this.listen<ActiveStatusesEvent>(
    'status_batch_update',
    ({ tenant, user, unsGlobal }) => ({ channels: [tenant, user], presence: unsGlobal }),
  );

  private readonly mainStatuses$ = this.listen<CatalogEvent>(
    'statuses_config_update',
    ({ tenant, unsGlobal }) => ({ channels: [tenant], presence: unsGlobal }),
  );

  private readonly contactUpdates$ = this.listen<ContactOperationMessage>(
    'contact_operation_event',
    ({ tenant }) => ({ channels: [tenant] }),
  );

  private readonly accessUpdates$ = this.listen<AuthEventMessage>('auth_event', ({ user }) => ({
    channels: [user],
  }));

  subscribeForInteractionData(): Observable<InteractionDataEvent> {
    return this.interactionData$;
  }

  subscribeForActiveStatuses(): Observable<ActiveStatusesEvent> {
    return this.activeStatuses$;
  }

  subscribeForMainStatuses(): Observable<CatalogEvent> {
    return this.mainStatuses$;
  }

  subscribeForContactUpdates(): Observable<ContactOperationMessage> {
    return this.contactUpdates$;
  }

  subscribeForAccessUpdates(): Observable<AuthEventMessage> {
    return this.accessUpdates$;
  }

  async restart(): Promise<void> {
    const isDown = ['disconnected', 'suspended', 'closed', 'failed'].includes(
      this.connectionState ?? '',
    );
    if (isDown) this.restart$.next();
    else console.info('[AblyRealtimeService.restart]: Not a valid state:', this.connectionState);
  }

  private listen<Payload>(
    messageName: string,
    selectSource: (channels: RealtimeChannels) => Omit<MessageSource, 'name'>,
  ): Observable<Payload> {
    return this.session$.pipe(
      switchMap(({ session, channels }) => {
        // Selects the channels for each attempt, because the user's rights may have changed.
        const messages$ = defer(() =>
          session.listen<Payload>({ name: messageName, ...selectSource(channels) }),
        );
        return messages$.pipe(retry({ delay: () => timer(retryPauseMs) }));
      }),
      share({ resetOnRefCountZero: () => timer(detachDelayMs) }),
    );
  }

  private getOptions(presenceIndex: string): ClientOptions {
    return {
      closeOnUnload: false,
      ...onlineCheckOptions,
      ...this.realtimeOptions,
      authCallback: async (_tokenParams, returnToken) => {
        // Some errors would stop the Ably client permanently, so the client isn't told about them.
        // Without a response, it retries later.
        const letClientRetry = () => undefined;
        await this.ablyConfigService
          .loadConfig(presenceIndex)
          .then((token) => returnToken(null, token))
          .catch(letClientRetry);
      },
    };
  }

  private reportState(
    { current: newState, reason }: ConnectionStateChange,
    connectionId?: string,
  ): void {
    this.connectionState = newState;
    const message = reason?.message ?? '';
    console.info('[AblyRealtimeService.reportState]:', newState, message);
    const isLongInterruption = newState === 'suspended' || newState === 'failed';
    const isOutcomeUnknown = newState === 'connecting';
    // "disconnected" counts as ok, because the client reconnects by itself. If that takes too long,
    // the state becomes "suspended", which counts as failed.
    if (isLongInterruption) this._connectionState$.next({ state: 'failed', message });
    else if (!isOutcomeUnknown) this._connectionState$.next({ state: 'ok', message });
    if (newState === 'connected') this.detectMissedEvents(connectionId);
  }

  /**
   * If the connection was down for a short time, the client keeps its connection id and still
   * receives the missed events. A new id means that events were lost.
   */
  private detectMissedEvents(newConnectionId?: string): void {
    const isFirstConnection = !this.connectionId;
    const dataAgeMs = Date.now() - this.startedAt;
    const hasMissedEvents = isFirstConnection
      ? dataAgeMs > maxDataAgeMs
      : newConnectionId !== this.connectionId;
    if (hasMissedEvents) this._missedEvents$.next('break');
    this.connectionId = newConnectionId;
  }

  /** Stores the index, so that the user always enters the same presence channel. */
  private getPresenceIndex({ presenceChannelGranularity = 1 }: ConfigDocument): string {
    const storedIndex = this.localStorage.getItem(PRESENCE_CHANNEL_INDEX_KEY);
    if (storedIndex) return storedIndex;
    const index = String(getRandomInt(0, presenceChannelGranularity));
    this.localStorage.setItem(PRESENCE_CHANNEL_INDEX_KEY, index);
    return index;
  }
}
