import { type Campaign } from '../campaigns.ts';
import { createCall } from '../calls.ts';
import { type Call, type CallOutcome } from '../journal.ts';
import { createAutomaticContact, type Scenario } from '../scenario.ts';
import { pickMoment } from './conversations.ts';
import { type Dice } from './dice.ts';

/** How calls of campaigns end, with the dialer's disposition; the likely ones stand several times. */
const endings: [CallOutcome, systemDispositionId: string][] = [
  ['connected', '18'],
  ['connected', '18'],
  ['connected', '18'],
  ['connected', '18'],
  ['noAnswer', '12'],
  ['noAnswer', '12'],
  ['noAnswer', '13'],
  ['noAnswer', '24'],
  ['dropped', '21'],
  ['dropped', '7'],
];

function createCampaignCall(scenario: Scenario, campaign: Campaign, dice: Dice, now: Date): Call {
  const { generalSettings, dialerSettings, recordLists } = campaign;
  const rows = scenario.dialer.recordLists.get(recordLists[0] ?? '')?.rows ?? [];
  const agent = dice.pick(generalSettings.agents ?? []).userGuid;
  const outcomes = dialerSettings?.agentDispositionAssignments ?? [];
  const [outcome, systemDispositionId] = dice.pick(endings);
  const isConnected = outcome === 'connected';
  const at = pickMoment(dice, now);
  const answeredAt = new Date(at.getTime() + dice.whole(4, 20) * 1000);
  const durationInSec = isConnected ? dice.whole(20, 300) : 0;
  // Some agents leave the outcome open.
  const hasOutcome = isConnected && outcomes.length > 0 && dice.chance(0.85);
  return createCall({
    guid: dice.guid(),
    origin: 'outcamp',
    state: 'completed',
    outcome,
    at,
    answeredAt: isConnected ? answeredAt : null,
    endedAt: new Date(answeredAt.getTime() + durationInSec * 1000),
    clientNumber: dice.pick(rows).phones[0] ?? '',
    businessNumber: generalSettings.businessNumbers?.[0]?.number ?? '',
    agents: [{ guid: agent, wasConnected: isConnected, hasLeft: true }],
    campaign: {
      id: campaign.campaignId,
      agentDispositionId: hasOutcome ? dice.pick(outcomes).dispositionGuid : null,
      systemDispositionId,
    },
    recording: isConnected ? { file: 'service-call.wav', durationInSec } : null,
    isRead: true,
  });
}

/** The campaigns that have run so far have called people for months. */
export function addCampaignCalls(scenario: Scenario, count: number, dice: Dice, now: Date): void {
  const { dialer, contacts, journal } = scenario;
  const states = ['Running', 'Paused', 'Completed', 'Expired'];
  const campaigns = [...dialer.campaigns.values()].filter(({ state }) => states.includes(state));
  for (let index = 0; index < count; index++) {
    const call = createCampaignCall(scenario, dice.pick(campaigns), dice, now);
    journal.put(call);
    if (!contacts.findByPhone(call.clientNumber)) {
      contacts.put(createAutomaticContact(scenario, call.clientNumber, call.at));
    }
  }
}
