import { inject, Service } from '@angular/core';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { isSameList } from '@core/store/read-on-change';
import { anyTrue } from '@core/utils/stream-operators.model';
import { MS_IN_SECOND } from '@core/utils/time-units.model';
import {
  auditTime,
  combineLatest,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  startWith,
} from 'rxjs';
import { CampaignsQuery } from '../campaigns/campaigns.query';
import type { InteractionDataEvent } from '@core/realtime/interaction-event.model';
import {
  type ActivatedCall,
  isCampaignCall,
  isClientConnected,
  isClientWaiting,
} from './live-call.model';
import { RealtimeInteractionsService } from './realtime-interactions.service';
import { type LiveCallsState, RealtimeInteractionsStore } from './realtime-interactions.store';

/** During a burst of events, the dashboards are updated at most twice a second. */
const DEBOUNCE_TIME = 500;

@Service()
export class RealtimeInteractionsQuery extends BaseQueryEntity<
  InteractionDataEvent,
  LiveCallsState
> {
  private readonly realtimeInteractionsStore = inject(RealtimeInteractionsStore);
  private readonly campaignsQuery = inject(CampaignsQuery);

  /** Emits the calls in which an agent is talking to a client or has put them on hold. */
  readonly connectedCallsWithoutInternal$ = this.selectThrottled(isClientConnected);
  readonly regularCalls$ = this.connectedCallsWithoutInternal$.pipe(
    map((calls) => calls.filter((call) => !isCampaignCall(call))),
  );
  readonly campaignCalls$ = this.connectedCallsWithoutInternal$.pipe(
    map((calls) => calls.filter(isCampaignCall)),
  );
  readonly waitingCalls$ = this.selectThrottled(isClientWaiting);
  readonly completeCall$ = this.realtimeInteractionsStore.completeCall$.pipe(
    auditTime(DEBOUNCE_TIME),
  );
  /** Emits the call that the supervisor has joined. */
  readonly activatedCall$: Observable<ActivatedCall> = this.select(({ active, command }) => ({
    guid: active,
    command,
  })).pipe(distinctUntilChanged((a, b) => a.guid === b.guid && a.command === b.command));
  readonly lastUpdate$ = this.select(({ lastUpdateByRealtime, lastUpdateBySnapshot }) =>
    // Both times are ISO strings in the same format, so they can be sorted as strings.
    [lastUpdateByRealtime ?? '', lastUpdateBySnapshot ?? ''].sort().at(-1),
  ).pipe(map((text) => (text ? new Date(text) : null)));
  readonly realtimeError$ = this.select(
    ({ customError }) => customError?.errorType === 'realtime_failed',
  );

  constructor() {
    const realtimeInteractionsService = inject(RealtimeInteractionsService);
    super(inject(RealtimeInteractionsStore), () => {
      realtimeInteractionsService.init();
      return true;
    });
  }

  /** Emits true while the calls or the campaigns are loading, because the dashboards show both. */
  override selectLoading(): Observable<boolean> {
    const campaignsLoading$ = this.campaignsQuery.select(({ loading, error }) => loading && !error);
    return combineLatest([super.selectLoading(), campaignsLoading$]).pipe(
      anyTrue(),
      distinctUntilChanged(),
    );
  }

  /** Returns the number of whole seconds since `start`, a time on the server's clock. */
  getSecondsSince(start: string, now = Date.now()): number {
    const seconds = (now - Date.parse(start)) / MS_IN_SECOND - this.getValue().deltaInSeconds;
    return Math.max(0, Math.floor(seconds) || 0);
  }

  /** Emits nothing before the first snapshot, so that the dashboards don't show an empty list. */
  private selectThrottled(filterBy: (call: InteractionDataEvent) => boolean) {
    const hasFirstSnapshot = () => this.getHasCache();
    const list$ = this.realtimeInteractionsStore.changes$.pipe(
      startWith(undefined),
      auditTime(DEBOUNCE_TIME),
      filter(hasFirstSnapshot),
      map(() => this.getAll({ filterBy })),
      distinctUntilChanged(isSameList),
    );
    return this._withInit(list$);
  }
}
