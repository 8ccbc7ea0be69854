import { inject, Service } from '@angular/core';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { isSameList } from '@core/store/follow';
import type { CampaignSession } from '@data/campaigns/campaigns-api.service';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import type { Campaign } from '@data/campaigns/campaign.model';
import { distinctUntilChanged, map, type Observable, of, switchMap } from 'rxjs';
import { CampaignCallListener } from './campaign-call.listener';
import type { SessionCall, WebphoneCall } from './webphone-call.model';
import { type WebphoneCallState, WebphoneCallStore } from './webphone-call.store';

/** Reads the calls. Nothing is loaded: they come from the line. */
@Service()
export class WebphoneCallQuery extends BaseQueryEntity<WebphoneCall, WebphoneCallState> {
  private readonly callStore = inject(WebphoneCallStore);
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly campaignCallListener = inject(CampaignCallListener);

  /** Also while an ended call waits for its wrap-up. */
  readonly hasCallsInProgress$ = this.selectCount().pipe(
    map((count) => count > 0),
    distinctUntilChanged(),
  );

  constructor() {
    super(inject(WebphoneCallStore), () => true);
    this.campaignCallListener.init(this.selectAll());
  }

  /** A supervisor who only listens is always muted. */
  selectMuted(callid: string): Observable<boolean> {
    return this.selectEntity(
      callid,
      ({ isMuted, supervision }) => isMuted || supervision.command === 'Spy',
    ).pipe(map((isMuted) => isMuted ?? false));
  }

  selectPreviousCall(): Observable<WebphoneCall | null> {
    return this.select('previousCall');
  }

  getPreviousCall(): WebphoneCall | null {
    return this.getValue().previousCall;
  }

  /** By call id or guid. A consultation has its main call's guid, which finds the main call. */
  selectCall(id: string): Observable<SessionCall | null> {
    return this.follow(() => this.find(id)).pipe(map((call) => this.withSession(call)));
  }

  /** By call id or guid, with its live session; a call without one is not there. */
  getCall(id: string | null): SessionCall | null {
    return this.withSession(id === null ? undefined : this.find(id));
  }

  /** Each once, sorted. */
  selectConnectedPhoneNumbers(
    filterBy?: (call: WebphoneCall) => boolean,
  ): Observable<readonly string[]> {
    return this.selectAll({ filterBy }).pipe(
      map((calls) =>
        [...new Set(calls.flatMap(({ startedParty }) => startedParty?.number ?? []))].sort(),
      ),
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

  /** What the dialer knows of the client; null for a call without campaign, or when it cannot be read. */
  selectCallCampaignSession(callid: string): Observable<CampaignSession | null> {
    return this.selectEntity(callid, ({ campaign }) => campaign?.sessionId).pipe(
      distinctUntilChanged(),
      switchMap(async () => {
        const campaign = this.getEntity(callid)?.campaign;
        return campaign ? this.campaignCallListener.getSession(campaign).catch(() => null) : null;
      }),
    );
  }

  /** As the campaign is called now, or as the call named it. */
  selectCallCampaignName(callid: string): Observable<string | undefined> {
    return this.selectCallCampaign(callid).pipe(
      map((campaign) => campaign?.name ?? this.getEntity(callid)?.campaign?.name),
    );
  }

  /** There is nothing to wait for. */
  protected override _withInit<Value>(selection$: Observable<Value>): Observable<Value> {
    return selection$;
  }

  private selectCampaignId(callid: string): Observable<string | undefined> {
    return this.selectEntity(callid, ({ campaign }) => campaign?.id).pipe(distinctUntilChanged());
  }

  private find(id: string): WebphoneCall | undefined {
    return this.getEntity(id) ?? this.getAll().find(({ guid }) => guid === id);
  }

  private withSession(call: WebphoneCall | undefined): SessionCall | null {
    const session = call && this.callStore.webphoneSessions.get(call.callid);
    return session ? { ...call, session } : null;
  }
}
