/*
 * Gives read access to one card's state and joins it with the data of the call that the card
 * shows. The callid in the store is the link: streams about the call switch to another source
 * whenever it changes. Most values exist as streams, and those that templates or computed values
 * need are also offered as signals.
 */
import { computed, inject, Service, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { StoreQuery } from '@core/store/store-query';
import { anyTrue } from '@core/utils/stream-operators.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import type { Campaign } from '@data/campaigns/campaign.model';
import { UsersQuery } from '@data/users/users.query';
import { combineLatest, distinctUntilChanged, map, type Observable, of, switchMap } from 'rxjs';
import { isCallIdle } from '../../calls/call-rules.model';
import type { SessionCall } from '../../calls/webphone-call.model';
import { WebphoneCallQuery } from '../../calls/webphone-call.query';
import { WebphoneStateQuery } from '../../state/webphone-state.query';
import {
  type WebphoneItemCallState,
  type WebphoneItemState,
  WebphoneItemStore,
} from './webphone-item.store';

@Service({ autoProvided: false })
export class WebphoneItemQuery extends StoreQuery<WebphoneItemState> {
  /**
   * Has to stay above the fields that use it, because field initialisers run in the order of
   * declaration. They run right after `super()` returns, so `select` can already reach the store.
   */
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);

  readonly $state = this.select('state');
  readonly $dialpadState = this.select('dialpadState');
  readonly $hover = this.select('hover');
  readonly $callid = this.select('callid');
  readonly $callState = this.select('callState');
  readonly contactScreenItems$ = this.select('contactScreenItems');

  /**
   * Whether this card's buttons are enabled. False after the call, and while another call is
   * active.
   */
  readonly isActiveCall$ = combineLatest([
    this.$callid,
    this.webphoneCallQuery.selectActive(),
  ]).pipe(
    map(([callid, active]) => !active || (active.callid === callid && !isCallIdle(active))),
    distinctUntilChanged(),
  );

  /** True while data that is needed for calls is loading. */
  readonly webphoneLoading$ = combineLatest([
    inject(ConfigStateQuery).selectLoading(),
    inject(BusinessNumbersQuery).selectLoading(),
    inject(WebphoneStateQuery).userAgent$.pipe(map((userAgent) => !userAgent)),
    inject(UsersQuery).selectLoading(),
  ]).pipe(anyTrue(), distinctUntilChanged());

  readonly item: Signal<WebphoneItemState> = this.selectSignal((query) => query.getValue());
  readonly call = toSignal(this.selectCall(), { initialValue: null });
  /**
   * False until there is a first result, so the buttons start out disabled.
   */
  readonly isActiveCall = toSignal(this.isActiveCall$, { initialValue: false });
  /**
   * Reduced to the callid, because a change in another field of the active call does not matter
   * for which card is in front.
   */
  private readonly activeCallid = this.webphoneCallQuery.selectSignal(
    (calls) => calls.getActive()?.callid,
  );
  /** Whether this card is in front. Unlike `isActiveCall`, this stays true after the call. */
  readonly isInFront = computed(() => {
    // Without an active call, every card counts as being in front. If the active call 'a' has
    // ended, its card is still in front although `isActiveCall` is false.
    const active = this.activeCallid();
    return active === undefined || active === this.item().callid;
  });
  /**
   * Counts as muted while the card has no call.
   */
  readonly isMuted = toSignal(
    this.$callid.pipe(
      switchMap((callid) => (callid ? this.webphoneCallQuery.selectMuted(callid) : of(true))),
    ),
    { initialValue: true },
  );

  constructor() {
    super(inject(WebphoneItemStore));
  }

  /**
   * The getters return the value at the moment of access, for code that needs it once. Use the
   * streams or signals to follow changes.
   */
  get callid(): string | null {
    return this.getValue().callid;
  }
  get phoneNumber(): string {
    return this.getValue().phoneNumber;
  }
  get callState(): WebphoneItemCallState | null {
    return this.getValue().callState;
  }

  /**
   * Emits null for the idle card. `switchMap` drops the previous call when the callid changes, so
   * later updates of that call no longer reach the card.
   */
  selectCall(): Observable<SessionCall | null> {
    return this.$callid.pipe(
      switchMap((callid) =>
        callid === null ? of(null) : this.webphoneCallQuery.selectCall(callid),
      ),
    );
  }

  selectCallCampaign(): Observable<Campaign | null> {
    return this.$callid.pipe(
      switchMap((callid) =>
        callid === null ? of(null) : this.webphoneCallQuery.selectCallCampaign(callid),
      ),
    );
  }
}
