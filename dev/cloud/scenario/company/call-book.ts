import { presenceOf } from '../call-times.ts';
import { toFormerAgent } from '../calls.ts';
import { type Call, type CallTimes, type RungAgent } from '../journal.ts';
import { type Scenario, type Workgroup } from '../scenario.ts';
import { type Dice } from './dice.ts';

type Span = { start: number; end: number };

const PAUSE_MS = 60_000;
const HOUR_IN_MS = 3600_000;
const results: RungAgent['result'][] = [
  'noResponse',
  'noResponse',
  'declined',
  'busy',
  'doNotDisturb',
  'notDialed',
];

/**
 * Adds past calls with all the data that reports show. Moves a call to a later time if one of its
 * agents is already on another call.
 */
export class CallBook {
  private readonly scenario: Scenario;
  private readonly dice: Dice;
  private readonly now: number;
  /** The times of all calls, by user and starting hour. No call is longer than an hour. */
  private readonly busy = new Map<string, Span[]>();
  /** The time when each user's last call ended, by the user's guid. */
  readonly lastEnds = new Map<string, number>();

  /** The workgroup of each user, by the user's guid. */
  private readonly workgroups: Map<string, Workgroup>;

  constructor(scenario: Scenario, dice: Dice, now: Date) {
    this.scenario = scenario;
    this.dice = dice;
    this.now = now.getTime();
    this.workgroups = new Map(
      scenario.workgroups.flatMap((group) => group.memberGuids.map((guid) => [guid, group])),
    );
    scenario.journal.liveCalls().forEach((call) => this.markBusy(call));
  }

  put(call: Call): void {
    this.putComplete(this.addDetails(this.findTime(call)));
  }

  /** Adds a call without changing its time or data. Use this only if the call's agents are free. */
  putComplete(call: Call): void {
    this.markBusy(call);
    this.scenario.journal.put(call);
  }

  private markBusy(call: Call): void {
    for (const agent of call.agents) {
      const presence = presenceOf(call, agent);
      if (!presence) continue;
      const { guid } = agent;
      const span = {
        start: presence.start.getTime(),
        end: call.endedAt ? presence.end.getTime() : Infinity,
      };
      const key = toKey(guid, span.start);
      const spans = this.busy.get(key);
      if (spans) spans.push(span);
      else this.busy.set(key, [span]);
      this.lastEnds.set(guid, Math.max(span.end, this.lastEnds.get(guid) ?? 0));
    }
  }

  private isFree(userGuid: string, { start, end }: Span): boolean {
    return !this.findConflict(userGuid, start, end);
  }

  private findConflict(userGuid: string, start: number, end: number): Span | undefined {
    for (let time = start - HOUR_IN_MS; time < end + HOUR_IN_MS; time += HOUR_IN_MS) {
      const conflict = this.busy
        .get(toKey(userGuid, time))
        ?.find((span) => start < span.end + PAUSE_MS && span.start < end + PAUSE_MS);
      if (conflict) return conflict;
    }
    return undefined;
  }

  /**
   * Moves a call to a time when its agents are free. If there is no such time in the past, the call
   * becomes unanswered.
   */
  private findTime(call: Call): Call {
    const past = (call.endedAt?.getTime() ?? 0) < this.now ? call : move(call, -HOUR_IN_MS);
    const { answeredAt, endedAt } = past;
    if (!answeredAt || !endedAt) return past;
    let delay = 0;
    for (;;) {
      const [start, end] = [answeredAt.getTime() + delay, endedAt.getTime() + delay];
      const conflict = past.agents
        .map(({ guid }) => this.findConflict(guid, start, end))
        .find((span) => span !== undefined);
      if (!conflict) return move(past, delay);
      delay += conflict.end + PAUSE_MS - start;
      if (endedAt.getTime() + delay >= this.now) return toUnanswered(past);
    }
  }

  private addDetails(call: Call): Call {
    const { dice } = this;
    const [owner] = call.agents;
    const team = this.workgroups.get(owner?.guid ?? '');
    const workgroup = call.application !== null && dice.chance(0.8) ? team : undefined;
    const rung = Array.from({ length: workgroup ? dice.whole(0, 2) : 0 }, () => ({
      guid: dice.pick(workgroup?.memberGuids ?? []),
      result: dice.pick(results),
    }));
    const otherAgents = new Map(rung.map((agent) => [agent.guid, agent]));
    otherAgents.delete(owner?.guid ?? '');
    const complete = {
      ...call,
      workgroupGuid: workgroup?.guid ?? null,
      rung: [...otherAgents.values()],
      times: this.createTimes(call),
    };
    // A call between colleagues already has two agents, so no other colleague joins it.
    const hasRoom = call.agents.length === 1 && secondsBetween(call.answeredAt, call.endedAt) > 60;
    return hasRoom && team && dice.chance(0.06)
      ? this.addColleague(complete, dice.pick(team.memberGuids))
      : complete;
  }

  /** Adds a colleague who gives the agent advice or takes over the call. */
  private addColleague(call: Call, guid: string): Call {
    const { answeredAt, endedAt, times } = call;
    const [owner] = call.agents;
    if (!answeredAt || !endedAt || !owner || call.agents.some((agent) => agent.guid === guid))
      return call;
    const half = Math.floor(secondsBetween(answeredAt, endedAt) / 2);
    const joinedAt = new Date(answeredAt.getTime() + half * 1000);
    if (!this.isFree(guid, { start: joinedAt.getTime(), end: endedAt.getTime() })) return call;
    const colleague = { ...toFormerAgent(guid), joinedAt };
    if (this.dice.chance(0.6)) {
      const seconds = this.dice.whole(10, 25);
      const leftAt = new Date(joinedAt.getTime() + seconds * 1000);
      return {
        ...call,
        agents: [owner, { ...colleague, leftAt, role: 'consultant' }],
        times: { ...times, hold: times.hold + seconds },
      };
    }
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
    const rungFor = secondsBetween(at, answeredAt ?? endedAt);
    return {
      greeting: application ? Math.min(3, rungFor) : 0,
      preview: campaign ? Math.min(dice.whole(0, 12), Math.floor(rungFor / 2)) : 0,
      hold: dice.chance(0.25) ? Math.round(secondsBetween(answeredAt, endedAt) * 0.2) : 0,
      transfer: 0,
      wrapUp: campaign && answeredAt ? dice.whole(5, 30) : 0,
    };
  }
}

const secondsBetween = (from: Date | null, to: Date | null): number =>
  from && to ? (to.getTime() - from.getTime()) / 1000 : 0;

const toKey = (guid: string, time: number): string => `${guid} ${Math.floor(time / HOUR_IN_MS)}`;

const move = (call: Call, delay: number): Call => {
  const shift = (time: Date) => new Date(time.getTime() + delay);
  return {
    ...call,
    at: shift(call.at),
    answeredAt: call.answeredAt && shift(call.answeredAt),
    endedAt: call.endedAt && shift(call.endedAt),
  };
};

const toUnanswered = (call: Call): Call => ({
  ...call,
  outcome: call.origin === 'incoming' ? 'missed' : 'noAnswer',
  answeredAt: null,
  endedAt: call.answeredAt,
  agents: call.agents.map((agent) => ({ ...agent, wasConnected: false })),
  recording: null,
  isRead: true,
});
