/*
 * Fills a scenario with calls that are in progress at the start. `startCalls` goes through the
 * scenes, finds a client and free agents for each, and puts the call in the journal. It then adds
 * a contact for an unknown number and sets the agents' status to match. The set of free agents is
 * shared by all rounds of the loop, so that nobody is taken twice.
 */
import { createCall, toCallAgent, toCampaignPart } from '../calls.ts';
import { phonesOf } from '../contacts.ts';
import { type Call, type CallAgent, type CallOrigin } from '../journal.ts';
import { createAutomaticContact, type Scenario } from '../scenario.ts';
import { statusIdOf } from '../statuses.ts';
import { type User } from '../users.ts';
import { applications } from './conversations.ts';
import { type Dice } from './dice.ts';

type Scene = {
  origin: CallOrigin;
  /**
   * Without a state, the call is connected. A queued call has no agents yet.
   */
  state?: Call['state'];
  /** The number of additional agents on the call. */
  colleagues?: number;
  hasOutsider?: boolean;
  isSupervised?: boolean;
};

/** The kinds of live calls to create. If there are more calls than kinds, the list repeats. */
const scenes: Scene[] = [
  { origin: 'incoming' },
  { origin: 'outcamp' },
  { origin: 'incoming', state: 'queued' },
  { origin: 'outgoing' },
  { origin: 'incoming', state: 'hold' },
  { origin: 'incoming', isSupervised: true },
  { origin: 'outcamp' },
  { origin: 'incoming', hasOutsider: true },
  { origin: 'incoming', state: 'queued' },
  { origin: 'outgoing', colleagues: 1 },
  { origin: 'outcamp', state: 'hold' },
  { origin: 'incoming' },
];

/** Creates the calls that are live when the cloud starts. Each agent is on at most one call. */
export function startCalls(
  scenario: Scenario,
  agents: User[],
  count: number,
  dice: Dice,
  now: Date,
): void {
  const { journal, contacts, statuses, dialer } = scenario;
  // Read before the loop, so the automatic contacts that the loop adds are never picked as
  // clients.
  const clients = contacts.all().filter(({ isAutomatic }) => !isAutomatic);
  const campaigns = [...dialer.campaigns.values()].filter(({ state }) => state === 'Running');
  // One pass through the 12 scenes takes 12 agents: queued calls need none, while the supervised
  // call and the one with a colleague need two each.
  const freeGuids = new Set(agents.map(({ guid }) => guid));
  /** Reserves a free agent for a call, preferably one from `preferredGuids`. */
  const takeAgent = (preferredGuids: string[] = []): CallAgent => {
    // Takes the first agent who is still free, in the order of `agents`. This is the fallback if
    // no preferred agent is free.
    const [anyAgent] = freeGuids;
    const guid = preferredGuids.find((candidate) => freeGuids.has(candidate)) ?? anyAgent;
    if (guid === undefined) throw new Error('There are more calls than agents');
    freeGuids.delete(guid);
    return toCallAgent(guid, { wasConnected: true });
  };

  for (let index = 0; index < count; index++) {
    const scene = scenes[index % scenes.length] ?? { origin: 'incoming' };
    const isWaiting = scene.state === 'queued';
    // Needs at least one running campaign as soon as a campaign scene comes up, because
    // `dice.pick` throws on an empty list.
    const campaign = scene.origin === 'outcamp' ? dice.pick(campaigns) : null;
    const records = dialer.recordLists.get(campaign?.recordLists[0] ?? '')?.rows;
    // A campaign call goes to someone from the campaign's first record list, any other call to a
    // client from the contacts.
    const clientNumber = (records ? dice.pick(records).phones : phonesOf(dice.pick(clients)))[0];
    // A client without a phone number is skipped before any agent is reserved, so there can be
    // fewer calls than `count`.
    if (!clientNumber) continue;
    // Starting at least 20 seconds ago leaves room for the answer, which comes after 4 to 18
    // seconds and so is never in the future. Waiting calls are at most 90 seconds old, others up
    // to 15 minutes.
    const at = new Date(now.getTime() - dice.whole(20, isWaiting ? 90 : 900) * 1000);
    // Agents of the campaign are preferred, but when all of them are busy, `takeAgent` uses
    // someone else.
    const campaignAgentGuids = campaign?.generalSettings.agents?.map(({ userGuid }) => userGuid);
    const call = createCall({
      origin: scene.origin,
      clientNumber,
      businessNumber: campaign?.generalSettings.businessNumbers?.[0]?.number ?? '+18005550142',
      state: scene.state ?? 'connected',
      at,
      answeredAt: isWaiting ? null : new Date(at.getTime() + dice.whole(4, 18) * 1000),
      waitingSince: isWaiting ? at : null,
      agents: isWaiting
        ? []
        : Array.from({ length: 1 + (scene.colleagues ?? 0) }, () => takeAgent(campaignAgentGuids)),
      outsiders: scene.hasOutsider
        ? [{ name: 'Luis, plumber on call', phone: '+15125550190', role: 'merged' }]
        : [],
      application: scene.origin === 'incoming' ? dice.pick(applications) : null,
      supervisors: scene.isSupervised ? [{ guid: takeAgent().guid, mode: 'BargeIn' }] : [],
      campaign: campaign && toCampaignPart(campaign.campaignId),
      isRead: true,
    });
    journal.put(call);
    // Record lists also contain strangers, whose numbers have no contact yet.
    if (!contacts.findByPhone(clientNumber)) {
      contacts.put(createAutomaticContact(scenario, clientNumber, at));
    }
    // The status dates from the moment of the answer, so it agrees with the call. For a queued
    // call, this loop has nothing to do.
    for (const { guid } of call.agents) {
      const statusId = statusIdOf('onCall');
      statuses.active.set(guid, {
        statusId,
        changedAt: call.answeredAt ?? at,
        innerPresence: null,
      });
    }
  }
}
