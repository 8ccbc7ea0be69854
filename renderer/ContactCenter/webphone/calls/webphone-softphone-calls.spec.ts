/*
 * Checks which values the supervision and wrap-up streams emit while the calls in the store
 * change. Each test subscribes first, then changes the store step by step and compares the
 * complete list of emissions, so a repeated value fails the test just as a missing one does. Only
 * the campaign query and the campaign call listener are replaced.
 */
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { of } from 'rxjs';
import { CampaignCallListener } from './campaign-call.listener';
import { createCall } from './testing/create-call';
import type { WebphoneCall } from './webphone-call.model';
import { WebphoneCallStore } from './webphone-call.store';
import { WebphoneSoftphoneCalls } from './webphone-softphone-calls';

/**
 * Without `campaign`, the campaign query emits undefined, which is enough for a test that doesn't
 * look at wrap-ups.
 */
function setUp(campaign?: unknown) {
  TestBed.configureTestingModule({
    providers: [
      { provide: CampaignsQuery, useValue: { selectEntity: () => of(campaign) } },
      fake(CampaignCallListener, { init: () => undefined }),
    ],
  });
  return {
    store: TestBed.inject(WebphoneCallStore),
    calls: TestBed.inject(WebphoneSoftphoneCalls),
  };
}

it('reports a supervision until its call ends, even while another call is active', () => {
  const { store, calls } = setUp();
  const supervisions: unknown[] = [];
  calls.supervision$.subscribe((supervision) => supervisions.push(supervision));
  const supervision = { command: 'Spy', parties: {}, interceptorParty: null } as const;
  const call = createCall({ callid: 'own', guid: 'supervised', supervision });
  store.set([call]);
  // Adding and activating a second call must not emit anything, so the expected list has no entry
  // for these steps.
  store.add(createCall({ callid: 'rings', guid: 'other' }));
  store.setActive('rings');
  // The call gets a new id and mode but keeps its guid, so Spy is followed directly by BargeIn,
  // without a null in between.
  store.update('own', {
    callid: 'dialled again',
    supervision: { ...supervision, command: 'BargeIn' },
  });
  store.update('dialled again', { idleDate: new Date() });
  expect(supervisions).toEqual([
    null,
    { guid: 'supervised', command: 'Spy' },
    { guid: 'supervised', command: 'BargeIn' },
    null,
  ]);
});

it('reports a wrap-up from the end of a campaign call until the call is removed', () => {
  const campaign = {
    mode: 'Progressive',
    dialerSettings: { progressiveDialingSettings: { wrapUpTimeSecs: 90 } },
  };
  const { store, calls } = setUp(campaign);
  const wrapUps: unknown[] = [];
  calls.wrapUp$.subscribe((wrapUp) => wrapUps.push(wrapUp));

  const record = { id: 'campaign', mode: 'Progressive' } as WebphoneCall['campaign'] & object;
  const call = createCall({ direction: 'Outcamp', campaign: { ...record, status: 'accepted' } });
  store.set([call]);
  const idleDate = new Date('2026-03-02T10:05:00Z');
  const ended = { ...call, idleDate, campaign: { ...record, status: 'wrapup' as const } };
  store.set([ended]);
  // Muting replaces the call object but leaves the wrap-up equal, so no second entry is expected.
  store.set([{ ...ended, isMuted: true }]);
  store.set([]);
  expect(wrapUps).toEqual([null, { start: '2026-03-02T10:05:00.000Z', timeInSec: 90 }, null]);
});
