import { inject, Service } from '@angular/core';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { isSameList } from '@core/store/select-value';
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

/** A burst of events redraws the dashboards at most twice a second. */
const DEBOUNCE_TIME = 500;

@Service()
export class RealtimeInteractionsQuery extends BaseQueryEntity<
  InteractionDataEvent,
  LiveCallsState
> {
  private readonly realtimeInteractionsStore = inject(RealtimeInteractionsStore);
  private readonly campaignsQuery = inject(CampaignsQuery);

  /** Emits the calls in which an agent talks to a client. */
  readonly connectedCallsWithoutInternal$ = this.selectHeldBack(isClientConnected);
  readonly regularCalls$ = this.connectedCallsWithoutInternal$.pipe(
    map((calls) => calls.filter((call) => !isCampaignCall(call))),
  );
  readonly campaignCalls$ = this.connectedCallsWithoutInternal$.pipe(
    map((calls) => calls.filter(isCampaignCall)),
  );
  readonly waitingCalls$ = this.selectHeldBack(isClientWaiting);
  readonly completeCall$ = this.realtimeInteractionsStore.completeCall$.pipe(
    auditTime(DEBOUNCE_TIME),
  );
  /** Emits the call that the supervisor has joined. */
  readonly activatedCall$: Observable<ActivatedCall> = this.select(({ active, command }) => ({
    guid: active,
    command,
  })).pipe(distinctUntilChanged((a, b) => a.guid === b.guid && a.command === b.command));
  readonly lastUpdate$ = this.select(({ lastUpdateByRealtime, lastUpdateBySnapshot }) =>
    // Both texts have the same format and clock, so they can be compared as texts.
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

  /** Also waits for the campaigns, which the dashboards show, unless their load has failed. */
  override selectLoading(): Observable<boolean> {
    const campaignsLoading$ = this.campaignsQuery.select(({ loading, error }) => loading && !error);
    return combineLatest([super.selectLoading(), campaignsLoading$]).pipe(
      anyTrue(),
      distinctUntilChanged(),
    );
  }

  /** Returns whole seconds. The start was set by the clock of the server. */
  getSecondsSince(start: string, now = Date.now()): number {
    const seconds = (now - Date.parse(start)) / MS_IN_SECOND - this.getValue().deltaInSeconds;
    return Math.max(0, Math.floor(seconds) || 0);
  }

  /** Emits nothing before the first snapshot: then nobody knows how many calls there are. */
  private selectHeldBack(filterBy: (call: InteractionDataEvent) => boolean) {
    const list$ = this.realtimeInteractionsStore.changes$.pipe(
      startWith(undefined),
      auditTime(DEBOUNCE_TIME),
      filter(() => this.getHasCache()),
      map(() => this.getAll({ filterBy })),
      distinctUntilChanged(isSameList),
    );
    return this._withInit(list$);
  }
}
