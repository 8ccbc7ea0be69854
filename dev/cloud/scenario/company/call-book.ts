import { type Call, type CallTimes, type RungAgent } from '../journal.ts';
import { type Scenario, type Workgroup } from '../scenario.ts';
import { type Dice } from './dice.ts';

type Span = { start: number; end: number };

const PAUSE_MS = 60_000;
const HOUR_IN_MS = 3600_000;
const results: RungAgent['result'][] = ['noResponse', 'noResponse', 'declined', 'busy'];

/** Writes past calls into the journal, with what reports know of them. Nobody talks in two calls at once. */
export class CallBook {
  private readonly scenario: Scenario;
  private readonly dice: Dice;
  private readonly now: number;
  /** When each user talks, by user and the hour in which the call began. None is longer than an hour. */
  private readonly busy = new Map<string, Span[]>();
  /** When the last call of each user ended. */
  readonly lastEnds = new Map<string, number>();

  /** By member. */
  private readonly workgroups: Map<string, Workgroup>;

  constructor(scenario: Scenario, dice: Dice, now: Date) {
    this.scenario = scenario;
    this.dice = dice;
    this.now = now.getTime();
    this.workgroups = new Map(
      scenario.workgroups.flatMap((group) => group.memberGuids.map((guid) => [guid, group])),
    );
    scenario.journal.liveCalls().forEach((call) => this.occupy(call));
  }

  put(call: Call): void {
    const complete = this.addFacts(this.findTime(call));
    this.occupy(complete);
    this.scenario.journal.put(complete);
  }

  private occupy({ agents, answeredAt, endedAt }: Call): void {
    if (!answeredAt) return;
    const span = { start: answeredAt.getTime(), end: endedAt?.getTime() ?? Infinity };
    for (const { guid, wasConnected } of agents) {
      if (!wasConnected) continue;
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

  /** Moves a call to when its agents are free; where that is too late, nobody answers it. */
  private findTime(call: Call): Call {
    const { at, answeredAt, endedAt } = call;
    if (!answeredAt || !endedAt) return call;
    let delay = 0;
    for (;;) {
      const [start, end] = [answeredAt.getTime() + delay, endedAt.getTime() + delay];
      const conflict = call.agents
        .map(({ guid }) => this.findConflict(guid, start, end))
        .find((span) => span !== undefined);
      if (!conflict) break;
      delay += conflict.end + PAUSE_MS - start;
      if (endedAt.getTime() + delay >= this.now) return toUnanswered(call);
    }
    const shift = (time: Date) => new Date(time.getTime() + delay);
    return { ...call, at: shift(at), answeredAt: shift(answeredAt), endedAt: shift(endedAt) };
  }

  private addFacts(call: Call): Call {
    const { dice } = this;
    const [owner] = call.agents;
    const isGroupCall = call.application !== null && dice.chance(0.8);
    const workgroup = isGroupCall ? this.workgroups.get(owner?.guid ?? '') : undefined;
    const rung = Array.from({ length: workgroup ? dice.whole(0, 2) : 0 }, () => ({
      guid: dice.pick(workgroup?.memberGuids ?? []),
      result: dice.pick(results),
    }));
    const others = new Map(rung.map((agent) => [agent.guid, agent]));
    others.delete(owner?.guid ?? '');
    return {
      ...call,
      agents: this.addColleague(call, workgroup?.memberGuids ?? []),
      workgroupGuid: workgroup?.guid ?? null,
      rung: [...others.values()],
      times: this.createTimes(call),
    };
  }

  /** Now and then a colleague is asked or takes over. */
  private addColleague(call: Call, members: string[]): Call['agents'] {
    const { answeredAt, endedAt, agents } = call;
    if (!answeredAt || !endedAt || members.length === 0 || !this.dice.chance(0.06)) return agents;
    const guid = this.dice.pick(members);
    const span = { start: answeredAt.getTime(), end: endedAt.getTime() };
    if (agents.some((agent) => agent.guid === guid) || !this.isFree(guid, span)) return agents;
    const role = this.dice.chance(0.6) ? 'consultant' : 'transferReceiver';
    return [...agents, { guid, wasConnected: true, hasLeft: true, role }];
  }

  private createTimes({ at, answeredAt, endedAt, application, campaign }: Call): CallTimes {
    const { dice } = this;
    const secondsBetween = (from: Date | null, to: Date | null) =>
      from && to ? (to.getTime() - from.getTime()) / 1000 : 0;
    const talked = secondsBetween(answeredAt, endedAt);
    const rungFor = secondsBetween(at, answeredAt ?? endedAt);
    return {
      greeting: application ? Math.min(3, rungFor) : 0,
      preview: campaign ? Math.min(dice.whole(0, 12), Math.floor(rungFor / 2)) : 0,
      hold: dice.chance(0.25) ? Math.round(talked * 0.2) : 0,
      transfer: dice.chance(0.04) ? Math.round(talked * 0.05) : 0,
      wrapUp: campaign && answeredAt ? dice.whole(5, 30) : 0,
    };
  }
}

const toKey = (guid: string, time: number): string => `${guid} ${Math.floor(time / HOUR_IN_MS)}`;

const toUnanswered = (call: Call): Call => ({
  ...call,
  outcome: call.origin === 'incoming' ? 'missed' : 'noAnswer',
  answeredAt: null,
  endedAt: call.answeredAt,
  agents: call.agents.map((agent) => ({ ...agent, wasConnected: false })),
  recording: null,
  isRead: true,
});
