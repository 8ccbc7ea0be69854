/*
 * Places sample calls in the journal so that an agent's calls don't overlap. A call given to put
 * is first moved to a free time, then gets details such as rung agents and a joining colleague,
 * and is finally reserved and stored. The reserved spans, kept by user and starting hour, are the
 * state that these steps share. The constructor reads the live calls once, so they must be in the
 * journal before the book is created.
 */
import { presenceOf } from '../call-times.ts';
import { toFormerAgent } from '../calls.ts';
import { type Call, type CallTimes, type RungAgent } from '../journal.ts';
import { type Scenario, type Workgroup } from '../scenario.ts';
import { type Dice } from './dice.ts';

/**
 * Both times are in milliseconds since the epoch. The end is Infinity while a call is live.
 */
type Span = { start: number; end: number };

/**
 * The shortest gap between two calls of the same agent.
 */
const PAUSE_MS = 60_000;
const HOUR_IN_MS = 3600_000;
/**
 * Calls in the book must not last longer, because findConflict looks back only this far for calls
 * that are still going on.
 */
const LONGEST_CALL_MS = HOUR_IN_MS;
/**
 * An entry that is listed twice is twice as likely to be picked.
 */
const rungResults: RungAgent['result'][] = [
  'noResponse',
  'noResponse',
  'declined',
  'busy',
  'doNotDisturb',
  'notDialed',
];

/** Adds sample calls to the journal. Delays a call if one of its agents is on another call. */
export class CallBook {
  private readonly scenario: Scenario;
  private readonly dice: Dice;
  private readonly now: number;
  /** The times of all calls, by user and starting hour. */
  private readonly spansByAgentAndHour = new Map<string, Span[]>();
  /** When each user's last call ended, by the user's guid. Infinity if the call is live. */
  readonly lastCallEnds = new Map<string, number>();

  /** The workgroup of each user, by the user's guid. */
  private readonly workgroups: Map<string, Workgroup>;

  constructor(scenario: Scenario, dice: Dice, now: Date) {
    this.scenario = scenario;
    this.dice = dice;
    this.now = now.getTime();
    // A user who belongs to several workgroups keeps the last one, because later entries replace
    // earlier ones in the map.
    this.workgroups = new Map(
      scenario.workgroups.flatMap((group) => group.memberGuids.map((guid) => [guid, group])),
    );
    // Live calls are reserved first, so that no sample call is put on top of them.
    scenario.journal.liveCalls().forEach((call) => this.reserveAgents(call));
  }

  /**
   * The order matters: addDetails checks whether a colleague is free, which needs the call's final
   * time, and the reservation must include that colleague.
   */
  put(call: Call): void {
    this.putComplete(this.addDetails(this.moveToFreeTime(call)));
  }

  /** Adds the call unchanged. The call's agents must be free at that time. */
  putComplete(call: Call): void {
    this.reserveAgents(call);
    this.scenario.journal.put(call);
  }

  private reserveAgents(call: Call): void {
    for (const agent of call.agents) {
      const presence = presenceOf(call, agent);
      if (!presence) continue;
      const { guid } = agent;
      const isLive = call.endedAt === null;
      const span = {
        start: presence.start.getTime(),
        end: isLive ? Infinity : presence.end.getTime(),
      };
      // A span is stored only under the hour in which it starts, so a search must also look at
      // earlier hours.
      const key = toKey(guid, span.start);
      const spans = this.spansByAgentAndHour.get(key);
      if (spans) spans.push(span);
      else this.spansByAgentAndHour.set(key, [span]);
      // Taking the maximum allows calls to be added in any order, and keeps Infinity once a user
      // has a live call.
      this.lastCallEnds.set(guid, Math.max(span.end, this.lastCallEnds.get(guid) ?? 0));
    }
  }

  private isFree(userGuid: string, { start, end }: Span): boolean {
    return !this.findConflict(userGuid, start, end);
  }

  private findConflict(userGuid: string, start: number, end: number): Span | undefined {
    const earliestStart = start - LONGEST_CALL_MS;
    // The extra hour makes sure that the hour of the end is searched. For a call from 10:50 to
    // 11:05, the steps are 9:50, 10:50 and 11:50. Without it, the loop would stop before 11:50 and
    // miss spans that start at 11:00.
    for (let hour = earliestStart; hour < end + HOUR_IN_MS; hour += HOUR_IN_MS) {
      const spansInHour = this.spansByAgentAndHour.get(toKey(userGuid, hour)) ?? [];
      // The pause applies on both sides. A span that ends at 10:19:30 conflicts with a start at
      // 10:20:00, but one that ends at 10:19:00 doesn't.
      const conflict = spansInHour.find(
        (span) => start < span.end + PAUSE_MS && span.start < end + PAUSE_MS,
      );
      if (conflict) return conflict;
    }
    return undefined;
  }

  /**
   * Moves a call to a time when its agents are free. If there is no such time in the past, the call
   * becomes unanswered.
   */
  private moveToFreeTime(call: Call): Call {
    // A call without an end counts as ended here and is returned unmoved below.
    const hasEnded = (call.endedAt?.getTime() ?? 0) < this.now;
    const pastCall = hasEnded ? call : move(call, -HOUR_IN_MS);
    const { answeredAt, endedAt } = pastCall;
    // Unanswered calls are not checked for conflicts.
    if (!answeredAt || !endedAt) return pastCall;
    let delay = 0;
    for (;;) {
      const start = answeredAt.getTime() + delay;
      const end = endedAt.getTime() + delay;
      const conflict = pastCall.agents
        .map(({ guid }) => this.findConflict(guid, start, end))
        .find((span) => span !== undefined);
      if (!conflict) return move(pastCall, delay);
      // If the call starts at 10:00 and the conflict ends at 10:03, the delay becomes four
      // minutes. The loop then checks again, because the new time can meet another call. A
      // conflict with a live call makes the delay infinite, which ends the loop below.
      delay += conflict.end + PAUSE_MS - start;
      const wouldEndInFuture = endedAt.getTime() + delay >= this.now;
      // The call without the delay is used, so it keeps its planned time.
      if (wouldEndInFuture) return toUnanswered(pastCall);
    }
  }

  private addDetails(call: Call): Call {
    const { dice } = this;
    const ownerGuid = call.agents[0]?.guid ?? '';
    const ownersWorkgroup = this.workgroups.get(ownerGuid);
    const wasWorkgroupCalled = call.application !== null && dice.chance(0.8);
    const calledWorkgroup = wasWorkgroupCalled ? ownersWorkgroup : undefined;
    const detailedCall = {
      ...call,
      workgroupGuid: calledWorkgroup?.guid ?? null,
      rung: calledWorkgroup ? this.pickRungAgents(calledWorkgroup, ownerGuid) : [],
      times: this.createTimes(call),
    };
    const isBetweenColleagues = call.agents.length > 1;
    const isLong = secondsBetween(call.answeredAt, call.endedAt) > 60;
    // The minimum length leaves more than 30 seconds after the middle of the call, enough for the
    // longest consultation of 25 seconds.
    const canColleagueJoin = ownersWorkgroup && isLong && !isBetweenColleagues;
    const isColleagueJoining = canColleagueJoin && dice.chance(0.06);
    return isColleagueJoining
      ? this.addColleague(detailedCall, dice.pick(ownersWorkgroup.memberGuids))
      : detailedCall;
  }

  /** Picks up to two other agents of the workgroup who didn't take the call. */
  private pickRungAgents({ memberGuids }: Workgroup, ownerGuid: string): RungAgent[] {
    // The result can be shorter than this count, because the same member can be picked twice and
    // the owner is removed at the end.
    const count = this.dice.whole(0, 2);
    const rungAgents = new Map<string, RungAgent>();
    for (let index = 0; index < count; index++) {
      const guid = this.dice.pick(memberGuids);
      rungAgents.set(guid, { guid, result: this.dice.pick(rungResults) });
    }
    rungAgents.delete(ownerGuid);
    return [...rungAgents.values()];
  }

  /** Adds a colleague who gives the agent advice or takes over the call. */
  private addColleague(call: Call, guid: string): Call {
    const { answeredAt, endedAt, times } = call;
    const [owner] = call.agents;
    if (!answeredAt || !endedAt || !owner) return call;
    const halfOfCallInSec = Math.floor(secondsBetween(answeredAt, endedAt) / 2);
    const joinedAt = new Date(answeredAt.getTime() + halfOfCallInSec * 1000);
    const isOnThisCall = call.agents.some((agent) => agent.guid === guid);
    // Only the second half of the call has to be free, because the colleague joins in the middle.
    const isFree = this.isFree(guid, { start: joinedAt.getTime(), end: endedAt.getTime() });
    // The call stays as it was, so fewer colleagues join than the probability in addDetails
    // suggests.
    if (isOnThisCall || !isFree) return call;
    const colleague = { ...toFormerAgent(guid), joinedAt };
    const isConsultation = this.dice.chance(0.6);
    if (isConsultation) {
      // The consultation also counts as hold time: 20 seconds of hold and a consultation of 15
      // give 35.
      const durationInSec = this.dice.whole(10, 25);
      const leftAt = new Date(joinedAt.getTime() + durationInSec * 1000);
      return {
        ...call,
        agents: [owner, { ...colleague, leftAt, role: 'consultant' }],
        times: { ...times, hold: times.hold + durationInSec },
      };
    }
    // The owner leaves at the moment when the colleague joins, so the two presences don't overlap.
    return {
      ...call,
      agents: [
        { ...owner, leftAt: joinedAt },
        { ...colleague, role: 'transferReceiver' },
      ],
      times: { ...times, hold: 0, transfer: this.dice.whole(4, 20) },
    };
  }

  private createTimes({ at, answeredAt, endedAt, application, campaign }: Call): CallTimes {
    const { dice } = this;
    // An unanswered call rings until it ends. The other times are limited by this value: 2 seconds
    // of ringing allow a greeting of 2 instead of 3.
    const ringingSecs = secondsBetween(at, answeredAt ?? endedAt);
    return {
      greeting: application ? Math.min(3, ringingSecs) : 0,
      preview: campaign ? Math.min(dice.whole(0, 12), Math.floor(ringingSecs / 2)) : 0,
      hold: dice.chance(0.25) ? Math.round(secondsBetween(answeredAt, endedAt) * 0.2) : 0,
      transfer: 0,
      wrapUp: campaign && answeredAt ? dice.whole(5, 30) : 0,
    };
  }
}

const secondsBetween = (from: Date | null, to: Date | null): number =>
  from && to ? (to.getTime() - from.getTime()) / 1000 : 0;

/**
 * Numbers the hours since the epoch, so 5,400,000 ms falls into hour 1. Storing and searching must
 * both use this key.
 */
const toKey = (guid: string, time: number): string => `${guid} ${Math.floor(time / HOUR_IN_MS)}`;

/**
 * Leaves the agents' own joining and leaving times unchanged, so a call has to be moved before a
 * colleague is added.
 */
const move = (call: Call, delay: number): Call => {
  const shift = (time: Date) => new Date(time.getTime() + delay);
  return {
    ...call,
    at: shift(call.at),
    answeredAt: call.answeredAt && shift(call.answeredAt),
    endedAt: call.endedAt && shift(call.endedAt),
  };
};

/**
 * The call now ends when it would have been answered, so only the ringing remains. Expects an
 * answered call.
 */
const toUnanswered = (call: Call): Call => ({
  ...call,
  outcome: call.origin === 'incoming' ? 'missed' : 'noAnswer',
  answeredAt: null,
  endedAt: call.answeredAt,
  agents: call.agents.map((agent) => ({ ...agent, wasConnected: false })),
  recording: null,
  isRead: true,
});
