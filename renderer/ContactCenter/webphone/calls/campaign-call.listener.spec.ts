/*
 * Checks that `CampaignCallListener` caches client records by campaign and session id together,
 * using a fake controller that returns the campaign id as the first name.
 */
import { TestBed } from '@angular/core/testing';
import { CampaignsController } from '@data/campaigns/campaigns.controller';
import { CampaignCallListener } from './campaign-call.listener';
import type { CallCampaign } from './webphone-call.model';

it('loads one client record for each campaign, even if their session ids are equal', async () => {
  const getSession = vi.fn(async (campaignId: string) => ({ firstName: campaignId }));
  TestBed.configureTestingModule({
    providers: [{ provide: CampaignsController, useValue: { getSession } }],
  });
  const listener = TestBed.inject(CampaignCallListener);
  const read = (id: string) => listener.getSession({ id, sessionId: '3' } as CallCampaign);
  expect(await read('renewals')).toEqual({ firstName: 'renewals' });
  expect(await read('tune-up')).toEqual({ firstName: 'tune-up' });
  // Repeats the first read and is answered from the cache, so three reads make only two requests.
  await read('renewals');
  expect(getSession).toHaveBeenCalledTimes(2);
});
