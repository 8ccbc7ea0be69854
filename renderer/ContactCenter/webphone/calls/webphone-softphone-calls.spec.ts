import { TestBed } from '@angular/core/testing';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { of } from 'rxjs';
import { CampaignCallListener } from './campaign-call.listener';
import { createCall } from './testing/create-call';
import type { WebphoneCall } from './webphone-call.model';
import { WebphoneCallStore } from './webphone-call.store';
import { WebphoneSoftphoneCalls } from './webphone-softphone-calls';

it('reports the wrap-up of a campaign call from its end until it leaves', () => {
  const campaign = {
    mode: 'Progressive',
    dialerSettings: { progressiveDialingSettings: { wrapUpTimeSecs: 90 } },
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: CampaignsQuery, useValue: { selectEntity: () => of(campaign) } },
      { provide: CampaignCallListener, useValue: { init: () => undefined } },
    ],
  });
  const store = TestBed.inject(WebphoneCallStore);
  const wrapUps: unknown[] = [];
  TestBed.inject(WebphoneSoftphoneCalls).wrapUp$.subscribe((wrapUp) => wrapUps.push(wrapUp));

  const record = { id: 'campaign', mode: 'Progressive' } as WebphoneCall['campaign'] & object;
  const call = createCall({ direction: 'Outcamp', campaign: { ...record, status: 'accepted' } });
  store.set([call]);
  const idleDate = new Date('2026-03-02T10:05:00Z');
  const ended = { ...call, idleDate, campaign: { ...record, status: 'wrapup' as const } };
  store.set([ended]);
  store.set([{ ...ended, isMuted: true }]);
  store.set([]);
  expect(wrapUps).toEqual([null, { start: '2026-03-02T10:05:00.000Z', timeInSec: 90 }, null]);
});
