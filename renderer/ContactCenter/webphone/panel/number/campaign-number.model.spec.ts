/*
 * Checks isCampaignNumber against a table of cases. Each row overrides fields of one shared
 * campaign call, so it shows just the condition that sets it apart.
 */
import type { User } from '@data/users/user.model';
import { createCall, createParty } from '../../calls/testing/create-call';
import type { CallCampaign, WebphoneCall } from '../../calls/webphone-call.model';
import { isCampaignNumber } from './campaign-number.model';

const client = '+15125550001';
const campaignCall: Partial<WebphoneCall> = {
  direction: 'Outcamp',
  campaign: { id: 'campaign' } as CallCampaign,
  startedParty: createParty(client),
};

// The rows with 101 fail for different reasons. In the first, the started party is still the
// client, so the numbers differ; in the second they match, but the party has a user.
it.each<[string, string, Partial<WebphoneCall>, boolean]>([
  ['the client whom the campaign has called', client, {}, true],
  ['the same client, stored without the country prefix', '5125550001', {}, true],
  ['a colleague who has joined the call', '101', {}, false],
  [
    'a colleague whom the campaign has called',
    '101',
    { startedParty: createParty('101', { user: {} as User }) },
    false,
  ],
  ['a client outside any campaign', client, { direction: 'Outgoing', campaign: null }, false],
])('decides whether the agent can exclude %s from further calls', (_, number, fields, may) => {
  expect(isCampaignNumber(createCall({ ...campaignCall, ...fields }), number)).toBe(may);
});
