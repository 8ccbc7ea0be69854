/*
 * Keeps a scenario busy by simulating one random event per timer tick: an inbound message, a new
 * call or the next step of a live call. `setPace` starts the timer, and `simulateEvent` decides
 * what happens. New calls are stored with `putCall` and advanced with `stepCall` and the
 * supervision functions, which change the call object in place and publish the change. The list
 * `calls` therefore has to hold the same objects as the journal. Signed-in users are never picked
 * as agents, and calls they supervise are left alone.
 */
import { type Campaign } from './campaigns.ts';
import {
  createCall,
  endSupervision,
  putCall,
  startSupervision,
  stepCall,
  toCallAgent,
  toCampaignPart,
} from './calls.ts';
import { applications } from './company/conversations.ts';
import { Dice } from './company/dice.ts';
import { dialogues } from './company/phrases.ts';
import { SIGNED_IN_USERS } from './company/staff.ts';
import { phonesOf } from './contacts.ts';
import { type Call, type CampaignPart, createInboundMessage } from './journal.ts';
import { recordCommunication, type Scenario } from './scenario.ts';

/** The maximum number of live calls, unless the sample data already contains more. */
const MAX_CALLS = 18;

const MAIN_NUMBER = '+18005550142';

/** Simulates the calls and messages of a working day. */
export class Activity {
  private readonly scenario: Scenario;
  private readonly dice = new Dice(7);
  private timer: NodeJS.Timeout | undefined;
  /**
   * The calls that the simulation may advance. Completed calls stay in the list until the next
   * tick that isn't a message.
   */
  private calls: Call[] = [];
  private maxCalls = MAX_CALLS;
  /** The users that developers and tests sign in as. */
  private signedInGuids = new Set<string>();

  constructor(scenario: Scenario) {
    this.scenario = scenario;
    // Runs now and again whenever the scenario is replaced. Without the second run, the simulation
    // would go on with calls and users of the previous data.
    const begin = () => {
      this.calls = scenario.journal.liveCalls();
      // With 25 live calls in the data the limit is 25, and with 10 it is 18.
      this.maxCalls = Math.max(MAX_CALLS, this.calls.length);
      this.signedInGuids = new Set([...scenario.users.keys()].slice(0, SIGNED_IN_USERS));
    };
    begin();
    scenario.events.on('replaced', begin);
  }

  /** Sets how many events per second are simulated. 0 stops the simulation. */
  setPace(eventsPerSecond: number): void {
    // Clearing first lets a new pace replace the old one. Otherwise, two timers would run side by
    // side.
    clearInterval(this.timer);
    // A pace of 4 gives a tick every 250 ms. `unref` keeps the timer from holding the process
    // open.
    if (eventsPerSecond > 0)
      this.timer = setInterval(() => this.simulateEvent(), 1000 / eventsPerSecond).unref();
  }

  private simulateEvent(): void {
    const roll = this.dice.roll();
    const isMessage = roll < 0.15;
    if (isMessage) return this.receiveMessage();
    this.calls = this.calls.filter(({ state }) => state !== 'completed');
    const isQuiet = this.calls.length < this.maxCalls / 2;
    const canAddCall = this.calls.length < this.maxCalls;
    // Rolls below 0.15 have already returned, so between half the limit and the limit, a new call
    // starts for rolls from 0.15 to 0.4. Below half, which is 9 calls for a limit of 18, every
    // tick that isn't a message tries to start one.
    const isNewCall = isQuiet || (canAddCall && roll < 0.4);
    if (isNewCall) return this.startCall();
    const unwatchedCalls = this.calls.filter((call) => !this.isWatched(call));
    // If all calls are watched, the tick passes without an event.
    if (unwatchedCalls.length > 0) this.advanceCall(this.dice.pick(unwatchedCalls));
  }

  /** Whether a signed-in user supervises the call. The simulation never changes watched calls. */
  private isWatched({ supervisors }: Call): boolean {
    return supervisors.some(({ guid }) => this.signedInGuids.has(guid));
  }

  /** Picks a free agent, preferably one of the given agents. Returns null if everyone is busy. */
  private pickAgent(preferredGuids: string[] = []): string | null {
    const unavailableGuids = new Set(this.signedInGuids);
    // Reads the journal instead of `this.calls`, so that agents in calls started outside the
    // simulation count as busy too.
    for (const { agents, supervisors } of this.scenario.journal.liveCalls()) {
      // Agents who are still being rung are busy as well. Those who left, for example after a
      // transfer, can be picked again.
      agents.filter(({ hasLeft }) => !hasLeft).forEach(({ guid }) => unavailableGuids.add(guid));
      supervisors.forEach(({ guid }) => unavailableGuids.add(guid));
    }
    const freeGuids = [...this.scenario.users.values()]
      .filter(({ guid, isDeleted }) => !isDeleted && !unavailableGuids.has(guid))
      .map(({ guid }) => guid);
    if (freeGuids.length === 0) return null;
    const preferred = new Set(preferredGuids);
    const freePreferredGuids = freeGuids.filter((guid) => preferred.has(guid));
    // Preferred agents are only a preference: if none of them is free, any other free agent is
    // picked.
    return this.dice.pick(freePreferredGuids.length > 0 ? freePreferredGuids : freeGuids);
  }

  private pickClient(): string {
    const { contacts } = this.scenario;
    const saved = contacts.all().filter(({ isDeleted, isAutomatic }) => !isDeleted && !isAutomatic);
    return phonesOf(this.dice.pick(saved))[0] ?? '+15125559999';
  }

  private startCall(): void {
    const call = this.createRandomCall();
    // Without a free agent there is no call, and the tick passes without an event.
    if (!call) return;
    this.calls.push(call);
    putCall(this.scenario, call, 'initial');
  }

  /** Returns null if no agent is free to make the call. Incoming calls can wait for an agent. */
  private createRandomCall(): Call | null {
    const runningCampaigns = [...this.scenario.dialer.campaigns.values()].filter(
      ({ state }) => state === 'Running',
    );
    // A new roll, independent of the one that led to this call. With a running campaign, about 30%
    // are campaign calls, 45% incoming and 25% outgoing. Without one, the first 30% become
    // incoming calls too.
    const roll = this.dice.roll();
    const isCampaignCall = roll < 0.3 && runningCampaigns.length > 0;
    if (isCampaignCall) return this.createCampaignCall(this.dice.pick(runningCampaigns));
    const isIncoming = roll < 0.75;
    return isIncoming ? this.createIncomingCall() : this.createOutgoingCall();
  }

  private createOutgoingCall(): Call | null {
    const clientNumber = this.pickClient();
    const agentGuid = this.pickAgent();
    if (agentGuid === null) return null;
    const agents = [toCallAgent(agentGuid)];
    return createCall({ origin: 'outgoing', clientNumber, businessNumber: MAIN_NUMBER, agents });
  }

  private createIncomingCall(): Call {
    const clientNumber = this.pickClient();
    const { guid: workgroupGuid, memberGuids } = this.dice.pick(this.scenario.workgroups);
    const call = createCall({
      origin: 'incoming',
      clientNumber,
      businessNumber: MAIN_NUMBER,
      application: this.dice.pick(applications),
      workgroupGuid,
      times: { greeting: 2, preview: 0, hold: 0, transfer: 0, wrapUp: 0 },
    });
    const isQueued = this.dice.chance(0.4);
    // About 40% of calls are queued on purpose. The others ring an agent, preferably a member of
    // the workgroup, and are queued only if nobody is free.
    const agentGuid = isQueued ? null : this.pickAgent(memberGuids);
    if (agentGuid) return { ...call, agents: [toCallAgent(agentGuid)] };
    return { ...call, state: 'queued', waitingSince: new Date() };
  }

  private createCampaignCall({ campaignId, generalSettings, recordLists }: Campaign): Call | null {
    const records = this.scenario.dialer.recordLists.get(recordLists[0] ?? '')?.rows ?? [];
    // Prefers the campaign's own agents. If the campaign lists none, any free agent can be picked.
    const agent = this.pickAgent(generalSettings.agents?.map(({ userGuid }) => userGuid));
    if (!agent) return null;
    return createCall({
      origin: 'outcamp',
      clientNumber: this.dice.pick(records).phones[0] ?? '',
      businessNumber: generalSettings.businessNumbers?.[0]?.number ?? '',
      agents: [toCallAgent(agent)],
      campaign: toCampaignPart(campaignId),
    });
  }

  private advanceCall(call: Call): void {
    const { scenario } = this;
    const [supervisor] = call.supervisors;
    const roll = this.dice.roll();
    // Supervision ends before anything else happens to the call. Watched calls were filtered out
    // earlier, so this never removes a signed-in user.
    if (supervisor) return endSupervision(scenario, call, supervisor.guid);
    switch (call.state) {
      case 'hold':
        return stepCall(scenario, call, 'unhold');
      case 'transfer':
        return stepCall(scenario, call, 'connected');
      case 'connected':
        return this.advanceConnectedCall(call, roll);
      default:
        return this.advanceUnansweredCall(call, roll);
    }
  }

  /**
   * The limits for `roll` are cumulative: below 0.3 is a hold, below 0.4 a transfer, below 0.5 a
   * supervision, and the rest ends the call. A roll of 0.35 means a transfer, but if no agent is
   * free, it ends the call.
   */
  private advanceConnectedCall(call: Call, roll: number): void {
    const { scenario } = this;
    const isPutOnHold = roll < 0.3;
    if (isPutOnHold) return stepCall(scenario, call, 'hold');
    // Can't return an agent who is still on this call, because `pickAgent` treats agents of live
    // calls as unavailable.
    const guid = this.pickAgent();
    const isTransferred = roll < 0.4;
    if (guid && isTransferred) return stepCall(scenario, call, 'transfer', guid);
    const isSupervised = roll < 0.5;
    if (guid && isSupervised) return startSupervision(scenario, call, { guid, mode: 'BargeIn' });
    this.endCall(call);
  }

  private advanceUnansweredCall(call: Call, roll: number): void {
    // About 15% of the steps for unanswered calls end the call without an answer.
    const hasClientGivenUp = roll >= 0.85;
    if (hasClientGivenUp) return this.endCall(call);
    const isRinging = call.agents.length > 0;
    if (isRinging) return stepCall(this.scenario, call, 'connected');
    const agentGuid = this.pickAgent();
    // If nobody is free, the client keeps waiting, and a later tick tries again.
    if (agentGuid) stepCall(this.scenario, call, 'connected', agentGuid);
  }

  private endCall(call: Call): void {
    // Must happen before the step to `completed`, which publishes the call. Only answered campaign
    // calls get a disposition from an agent and wrap-up time.
    if (call.campaign && call.answeredAt) this.closeCampaignCall(call, call.campaign);
    stepCall(this.scenario, call, 'completed');
  }

  /**
   * Writes to the call's own `times` and `campaign` objects, so the caller needs no return value.
   * If the campaign is gone or offers no dispositions, `agentDispositionId` stays as it is.
   */
  private closeCampaignCall({ times }: Call, campaign: CampaignPart): void {
    const settings = this.scenario.dialer.campaigns.get(campaign.id)?.dialerSettings;
    const choices = settings?.agentDispositionAssignments ?? [];
    if (choices.length > 0) campaign.agentDispositionId = this.dice.pick(choices).dispositionGuid;
    times.wrapUp = this.dice.whole(5, 30);
  }

  private receiveMessage(): void {
    // Only dialogues whose first line is by `c` qualify, because that line becomes the text of a
    // message from a client.
    const [line] = this.dice.pick(dialogues.filter(([first]) => first?.by === 'c'));
    const message = createInboundMessage(this.pickClient(), '+15125550100', line?.text ?? '');
    recordCommunication(this.scenario, message, 'smsMms');
  }
}
