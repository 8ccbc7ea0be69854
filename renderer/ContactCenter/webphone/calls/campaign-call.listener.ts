import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { CampaignSession } from '@data/campaigns/campaigns-api.service';
import { CampaignNotesService } from '@data/campaigns/campaign-notes.service';
import { CampaignsController } from '@data/campaigns/campaigns.controller';
import { toLoggedError } from '@core/http/logged-error.model';
import { pairwiseWithStart } from '@core/utils/stream-operators.model';
import type { Observable } from 'rxjs';
import type { CallCampaign, WebphoneCall } from './webphone-call.model';

type Calls = readonly WebphoneCall[];

/** During a campaign call, loads the campaign's notes about the client. */
@Service()
export class CampaignCallListener {
  private readonly campaignsController = inject(CampaignsController);
  private readonly campaignNotesService = inject(CampaignNotesService);
  private readonly destroyRef = inject(DestroyRef);
  /**
   * The dialer's data about the client of each current call. The key contains both the campaign id
   * and the session id, because two campaigns can use the same session id.
   */
  private readonly sessions = new Map<string, Promise<CampaignSession>>();

  init(calls$: Observable<Calls>): void {
    const noCalls: Calls = [];
    calls$
      .pipe(pairwiseWithStart(noCalls), takeUntilDestroyed(this.destroyRef))
      .subscribe(([previousCalls, calls]) => {
        const callids = new Set(calls.map(({ callid }) => callid));
        const removedCalls = previousCalls.filter(({ callid }) => !callids.has(callid));
        this.discardSessionsAndNotes(removedCalls);
        const remainingCalls = previousCalls.filter(({ callid }) => callids.has(callid));
        const previousSessionKeys = new Set(remainingCalls.map(findSessionKey));
        for (const call of calls) {
          const hasNewSession = !previousSessionKeys.has(findSessionKey(call));
          if (hasNewSession) void this.saveNotes(call);
        }
      });
  }

  /**
   * Loads the dialer's data about the client, such as notes, and caches it until the call is
   * removed.
   */
  getSession(campaign: CallCampaign): Promise<CampaignSession> {
    const key = toSessionKey(campaign);
    const cachedSession = this.sessions.get(key);
    if (cachedSession) return cachedSession;
    const session = this.campaignsController.getSession(campaign.id, campaign.sessionId);
    this.sessions.set(key, session);
    session.catch(() => this.sessions.delete(key));
    return session;
  }

  private discardSessionsAndNotes(calls: Calls): void {
    if (calls.length === 0) return;
    for (const { campaign } of calls) {
      if (campaign) this.sessions.delete(toSessionKey(campaign));
    }
    const phoneNumbers = calls.flatMap(({ parties }) => parties.map(({ number }) => number));
    this.campaignNotesService.resetNotes(phoneNumbers);
  }

  private async saveNotes({ campaign, startedParty, startDate, callid }: WebphoneCall) {
    if (!campaign || !startedParty) return;
    try {
      const session = await this.getSession(campaign);
      const wasCallRemoved = !this.sessions.has(toSessionKey(campaign));
      if (wasCallRemoved || !session.notes) return;
      this.campaignNotesService.saveNotes(
        startedParty.number,
        session.notes,
        startDate.toISOString(),
      );
    } catch (error) {
      console.error('[CampaignCallListener.saveNotes]:', callid, toLoggedError(error));
    }
  }
}

const toSessionKey = ({ id, sessionId }: CallCampaign): string => `${id}/${sessionId}`;

/** Returns undefined until the campaign and the client of the call are known. */
const findSessionKey = ({ campaign, startedParty }: WebphoneCall): string | undefined =>
  startedParty && campaign ? toSessionKey(campaign) : undefined;
