/*
 * Generates past calls for campaigns that have already dialed, and saves unknown numbers as
 * automatic contacts. addCampaignCalls first collects the existing and deleted campaigns in one
 * common form, then creates each call from a randomly picked campaign. The system disposition is
 * drawn first and decides the outcome, the duration and whether there is a recording. Calls go
 * through the CallBook, which can move them or make them unanswered if the agent is busy.
 */
import { type ListRow } from '../campaigns.ts';
import { createCall, toFormerAgent } from '../calls.ts';
import { dispositions, type SystemDisposition, systemDispositions } from '../dispositions.ts';
import { type Call, type CallOutcome } from '../journal.ts';
import { createAutomaticContact, type Scenario } from '../scenario.ts';
import { type CallBook } from './call-book.ts';
import { pickMoment } from './conversations.ts';
import { type Dice } from './dice.ts';

/** The probabilities of the common dispositions. In all other cases, any disposition is picked. */
const commonDispositions: [disposition: SystemDisposition, probability: number][] = [
  [dispositions.connected, 0.45],
  [dispositions.noAnswer, 0.2],
  [dispositions.busy, 0.1],
  [dispositions.answeringMachine, 0.08],
  [dispositions.abandonedByContact, 0.05],
  [dispositions.invalidNumber, 0.04],
];

/**
 * Subtracts each probability from the roll until the rest falls within one. A roll of 0.6 is above
 * 0.45, which leaves 0.15, and that is below 0.2, so the result is "no answer".
 */
function pickDisposition(dice: Dice): SystemDisposition {
  let roll = dice.roll();
  for (const [disposition, probability] of commonDispositions) {
    if (roll < probability) return disposition;
    roll -= probability;
  }
  // The listed probabilities add up to 0.92, so about 8 in 100 calls get here. The pick can also
  // return one of the common dispositions.
  return dice.pick(systemDispositions);
}

/**
 * The common form of existing and deleted campaigns, so that createCampaignCall needn't
 * distinguish them.
 */
type DialedCampaign = {
  id: string;
  /** When the campaign was deleted, or the current time if the campaign still exists. */
  until: Date;
  /**
   * The guids of the users who can get the campaign's calls.
   */
  agents: string[];
  /** The dispositions that agents can choose after a call. */
  agentDispositionIds: string[];
  /**
   * The rows that supply the client numbers. For an existing campaign, they come from its first
   * record list only.
   */
  records: ListRow[];
};

/** Lists all campaigns that have made calls, including deleted ones. */
function listDialedCampaigns({ dialer, users }: Scenario, now: Date): DialedCampaign[] {
  // Campaigns in other states, such as "Scheduled" or "Ready", get no calls.
  const statesAfterStart = ['Running', 'Paused', 'Completed', 'Expired'];
  const existingCampaigns = [...dialer.campaigns.values()]
    .filter(({ state }) => statesAfterStart.includes(state))
    .map(({ campaignId, generalSettings, dialerSettings, recordLists }) => ({
      id: campaignId,
      until: now,
      agents: generalSettings.agents?.map(({ userGuid }) => userGuid) ?? [],
      agentDispositionIds:
        dialerSettings?.agentDispositionAssignments?.map(
          ({ dispositionGuid }) => dispositionGuid,
        ) ?? [],
      records: dialer.recordLists.get(recordLists[0] ?? '')?.rows ?? [],
    }));
  // The agents and records of deleted campaigns aren't stored, so this function picks some.
  const [firstList] = dialer.recordLists.values();
  // All deleted campaigns share the same agents and records, and differ in their id and end date.
  const deletedCampaigns = [...dialer.archived.values()].map(({ id, whenArchived }) => ({
    id,
    until: new Date(whenArchived),
    agents: [...users.keys()].slice(0, 12),
    agentDispositionIds: dialer.agentDispositions.slice(0, 5).map(({ guid }) => guid),
    records: firstList?.rows ?? [],
  }));
  return [...existingCampaigns, ...deletedCampaigns];
}

/**
 * Compares object identity, so the argument must be the object from the dispositions table. A copy
 * with the same id would end up in the default case.
 */
function toOutcome(disposition: SystemDisposition): CallOutcome {
  switch (disposition) {
    case dispositions.connected:
      return 'connected';
    case dispositions.abandonedByContact:
    case dispositions.droppedByContact:
      return 'dropped';
    // Busy lines, answering machines and invalid numbers also count as unanswered.
    default:
      return 'noAnswer';
  }
}

function createCampaignCall(
  { id, until, agents, agentDispositionIds, records }: DialedCampaign,
  dice: Dice,
): Call {
  // This draw comes first, because the connection, the duration and the recording depend on it.
  const disposition = pickDisposition(dice);
  const isConnected = disposition === dispositions.connected;
  const at = pickMoment(dice, until);
  // With 8 seconds of ringing and 100 seconds of talk, the call is answered after 8 seconds and
  // ends after 108. If nobody is connected, the duration is 0 and the call ends with the ringing.
  const ringingEndedAt = new Date(at.getTime() + dice.whole(4, 20) * 1000);
  const durationInSec = isConnected ? dice.whole(20, 300) : 0;
  // Some agents don't choose a disposition.
  const hasAgentDisposition = isConnected && agentDispositionIds.length > 0 && dice.chance(0.85);
  return createCall({
    guid: dice.guid(),
    origin: 'outcamp',
    state: 'completed',
    outcome: toOutcome(disposition),
    at,
    answeredAt: isConnected ? ringingEndedAt : null,
    endedAt: new Date(ringingEndedAt.getTime() + durationInSec * 1000),
    clientNumber: dice.pick(records).phones[0] ?? '',
    businessNumber: '+15125550177',
    agents: [toFormerAgent(dice.pick(agents), isConnected)],
    campaign: {
      id,
      agentDispositionId: hasAgentDisposition ? dice.pick(agentDispositionIds) : null,
      systemDispositionId: String(disposition.id),
    },
    recording: isConnected ? { file: 'service-call.wav', durationInSec } : null,
    isRead: true,
  });
}

/** Adds the calls that campaigns made in the past months. */
export function addCampaignCalls(
  scenario: Scenario,
  book: CallBook,
  count: number,
  dice: Dice,
  now: Date,
): void {
  const { contacts } = scenario;
  // Collected once, because adding calls doesn't change the campaigns.
  const campaigns = listDialedCampaigns(scenario, now);
  for (let index = 0; index < count; index++) {
    const call = createCampaignCall(dice.pick(campaigns), dice);
    book.put(call);
    // Saved clients and numbers that were called before already have a contact, so each new number
    // is added once.
    if (!contacts.findByPhone(call.clientNumber)) {
      contacts.put(createAutomaticContact(scenario, call.clientNumber, call.at));
    }
  }
}
