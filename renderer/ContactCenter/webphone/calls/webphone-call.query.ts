import { inject, Service } from '@angular/core';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { isSameList } from '@core/store/read-on-change';
import type { CampaignSession } from '@data/campaigns/campaigns-api.service';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import type { Campaign } from '@data/campaigns/campaign.model';
import { distinctUntilChanged, map, type Observable, of, switchMap } from 'rxjs';
import { findOtherSide } from './call-rules.model';
import { CampaignCallListener } from './campaign-call.listener';
import type { SessionCall, WebphoneCall } from './webphone-call.model';
import { type WebphoneCallState, WebphoneCallStore } from './webphone-call.store';

/** The softphone's calls. They come from the SIP connection, so nothing has to be loaded. */
@Service()
export class WebphoneCallQuery extends BaseQueryEntity<WebphoneCall, WebphoneCallState> {
  private readonly callStore = inject(WebphoneCallStore);
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly campaignCallListener = inject(CampaignCallListener);

  /** True while there are any calls, including ended calls that still need an outcome. */
  readonly hasCallsInProgress$ = this.selectCount().pipe(
    map((count) => count > 0),
    distinctUntilChanged(),
  );

  constructor() {
    super(inject(WebphoneCallStore), () => true);
    this.campaignCallListener.init(this.selectAll());
  }

  /** A supervisor who is only listening always counts as muted. */
  selectMuted(callid: string): Observable<boolean> {
    const isMuted$ = this.selectEntity(
      callid,
      ({ isMuted, supervision }) => isMuted || supervision.command === 'Spy',
    );
    return isMuted$.pipe(map((isMuted) => isMuted ?? false));
  }

  selectPreviousCall(): Observable<WebphoneCall | null> {
    return this.select('previousCall');
  }

  getPreviousCall(): WebphoneCall | null {
    return this.getValue().previousCall;
  }

  /**
   * Accepts a call id or a guid. A consultation has the same guid as its main call, so a guid finds
   * only the main call.
   */
  selectCall(id: string): Observable<SessionCall | null> {
    return this.selectValue(() => this.findByIdOrGuid(id)).pipe(
      map((call) => this.withSession(call)),
    );
  }

  /** Accepts a call id or a guid. The returned call may already have ended. */
  getCall(id: string | null): SessionCall | null {
    return this.withSession(id === null ? undefined : this.findByIdOrGuid(id));
  }

  /**
   * Emits the phone number of the other side of each call, sorted and without duplicates. This
   * includes ringing calls and calls in wrap-up.
   */
  selectConnectedPhoneNumbers(
    filterBy?: (call: WebphoneCall) => boolean,
  ): Observable<readonly string[]> {
    return this.selectAll({ filterBy }).pipe(
      map((calls) => {
        const numbers = new Set<string>();
        for (const call of calls) {
          const otherSide = findOtherSide(call);
          if (otherSide) numbers.add(otherSide.number);
        }
        return [...numbers].sort();
      }),
      distinctUntilChanged(isSameList),
    );
  }

  selectCallCampaign(callid: string): Observable<Campaign | null> {
    return this.selectCampaignId(callid).pipe(
      switchMap((id) =>
        id ? this.campaignsQuery.selectEntity(id, { preventReload: false }) : of(null),
      ),
      map((campaign) => campaign ?? null),
    );
  }

  /** Emits the dialer's data about the client, or null if there is none or it can't be loaded. */
  selectCallCampaignSession(callid: string): Observable<CampaignSession | null> {
    const sessionId$ = this.selectEntity(callid, ({ campaign }) => campaign?.sessionId);
    const sessionChanged$ = sessionId$.pipe(distinctUntilChanged());
    return sessionChanged$.pipe(
      switchMap(async () => {
        const campaign = this.getEntity(callid)?.campaign;
        return campaign ? this.campaignCallListener.getSession(campaign).catch(() => null) : null;
      }),
    );
  }

  /**
   * Emits the campaign's current name, or the name from the call data if the campaign can't be
   * found.
   */
  selectCallCampaignName(callid: string): Observable<string | undefined> {
    return this.selectCallCampaign(callid).pipe(
      map((campaign) => campaign?.name ?? this.getEntity(callid)?.campaign?.name),
    );
  }

  protected override _withInit<Value>(selection$: Observable<Value>): Observable<Value> {
    return selection$;
  }

  private selectCampaignId(callid: string): Observable<string | undefined> {
    return this.selectEntity(callid, ({ campaign }) => campaign?.id).pipe(distinctUntilChanged());
  }

  private findByIdOrGuid(id: string): WebphoneCall | undefined {
    return this.getEntity(id) ?? this.getAll().find(({ guid }) => guid === id);
  }

  private withSession(call: WebphoneCall | undefined): SessionCall | null {
    const session = call && this.callStore.webphoneSessions.get(call.callid);
    return session ? { ...call, session } : null;
  }
}
