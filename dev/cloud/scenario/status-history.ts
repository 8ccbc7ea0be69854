import { presenceOf } from './call-times.ts';
import { Dice } from './company/dice.ts';
import { type Call } from './journal.ts';
import { type Scenario } from './scenario.ts';
import { type ActiveStatus, statusIdOf } from './statuses.ts';

const MINUTE_IN_MS = 60_000;
/**
 * How long users are "Available" before and after a call outside working hours. Must be less than
 * half the shortest break between two calls of the same agent.
 */
const MARGIN_MS = 20_000;
const DAY_IN_MS = 24 * 60 * MINUTE_IN_MS;

/** A period that a user spent in one status. Periods without a gap between them share a session. */
export type StatusSpan = {
  userGuid: string;
  sessionId: string;
  statusId: string;
  start: number;
  end: number;
};
type Span = Pick<StatusSpan, 'statusId' | 'start' | 'end'>;

/** Combines two lists of spans. Where they overlap, the spans of `above` win. */
function overlaySpans(below: Span[], above: Span[]): Span[] {
  const rest = above.reduce(
    (spans, { start, end }) =>
      spans.flatMap((span) =>
        span.end <= start || span.start >= end
          ? [span]
          : [
              { ...span, end: start },
              { ...span, start: end },
            ].filter((part) => part.end > part.start),
      ),
    below,
  );
  return [...rest, ...above].sort((a, b) => a.start - b.start);
}

/**
 * Returns the past statuses of users. Status changes are recorded while the cloud is running.
 * Earlier statuses are invented to match the sample calls.
 */
export class StatusHistory {
  private readonly scenario: Scenario;
  /** The recorded changes by user. The first is the status when the cloud started. */
  private changes = new Map<string, ActiveStatus[]>();
  /** The statuses at startup, by name. `until` is the time when a status was deleted. */
  private statusesAtStart = new Map<string, { id: string; until: number }>();

  constructor(scenario: Scenario) {
    this.scenario = scenario;
    const begin = () => {
      const { active: statuses, catalog, updatedAt } = scenario.statuses;
      this.changes = new Map([...statuses].map(([guid, active]) => [guid, [active]]));
      this.statusesAtStart = new Map(
        catalog.map(({ id, name, isDeleted }) => [
          name,
          { id, until: isDeleted ? updatedAt.getTime() : Infinity },
        ]),
      );
    };
    begin();
    scenario.events.on('replaced', begin);
    scenario.events.on('statuses', (guids) => {
      for (const guid of guids) {
        const active = scenario.statuses.active.get(guid);
        if (active) this.changes.set(guid, [...(this.changes.get(guid) ?? []), active]);
      }
    });
  }

  /** Returns the users' statuses in the period. Spans that extend beyond the period are cut off. */
  between(from: number, to: number, userGuids: string[]): StatusSpan[] {
    const calls = this.groupCalls(from, to);
    return userGuids.flatMap((guid) => {
      const changes = this.changes.get(guid) ?? [];
      const recordedSpans = this.toSpans(changes);
      const begin = changes[0]?.changedAt.getTime() ?? to;
      const earlierSpans = this.reconstruct(guid, calls.get(guid) ?? [], from, Math.min(begin, to));
      return toSessions(guid, [...earlierSpans, ...recordedSpans])
        .filter(({ start, end }) => end > from && start < to)
        .map((span) => ({
          ...span,
          start: Math.max(span.start, from),
          end: Math.min(span.end, to),
        }));
    });
  }

  private groupCalls(from: number, to: number): Map<string, Call[]> {
    const calls = new Map<string, Call[]>();
    for (const entry of this.scenario.journal.all()) {
      if (entry.kind !== 'call' || !entry.answeredAt || !entry.endedAt) continue;
      if (entry.endedAt.getTime() < from - DAY_IN_MS || entry.at.getTime() > to) continue;
      for (const { guid, wasConnected } of entry.agents) {
        if (!wasConnected) continue;
        const own = calls.get(guid);
        if (own) own.push(entry);
        else calls.set(guid, [entry]);
      }
    }
    return calls;
  }

  private toSpans(changes: ActiveStatus[]): Span[] {
    const offline = statusIdOf('offline');
    return changes
      .map(({ statusId, changedAt }, index) => ({
        statusId,
        start: changedAt.getTime(),
        end: changes[index + 1]?.changedAt.getTime() ?? Date.now(),
      }))
      .filter(({ statusId, start, end }) => statusId !== offline && end > start);
  }

  /** Invents working days with breaks. The user is "On a call" exactly during the sample calls. */
  private reconstruct(guid: string, calls: Call[], from: number, to: number): Span[] {
    const spans: Span[] = [];
    for (let day = Math.floor(from / DAY_IN_MS) * DAY_IN_MS; day < to; day += DAY_IN_MS) {
      const talks = calls.flatMap((call) => this.toTalk(guid, call, day, to));
      if (talks.length > 0 || new Date(day).getUTCDay() % 6 !== 0) {
        spans.push(...overlaySpans(this.planDay(guid, day, talks), talks));
      }
    }
    return spans.flatMap((span) =>
      span.start < to ? { ...span, end: Math.min(span.end, to) } : [],
    );
  }

  private toTalk(guid: string, call: Call, day: number, to: number): Span[] {
    const agent = call.agents.find((candidate) => candidate.guid === guid);
    const presence = agent && presenceOf(call, agent);
    if (!presence) return [];
    const [start, end] = [presence.start.getTime(), presence.end.getTime()];
    if (start < day || start >= day + DAY_IN_MS || start >= to) return [];
    const talk = { statusId: statusIdOf('onCall'), start, end };
    const wrapUpMs = end === call.endedAt?.getTime() ? call.times.wrapUp * 1000 : 0;
    const wrapUp = { statusId: statusIdOf('wrapUp'), start: end, end: end + wrapUpMs };
    return wrapUpMs > 0 ? [talk, wrapUp] : [talk];
  }

  private planDay(guid: string, day: number, talks: Span[]): Span[] {
    const dice = new Dice(Number.parseInt(guid.slice(0, 8), 16) + day / DAY_IN_MS);
    const available = statusIdOf('available');
    const at = (minutes: number) => day + minutes * MINUTE_IN_MS;
    // Users work from 8 am to 6 pm in Texas, or longer if they had calls outside these hours.
    const start = at(dice.whole(13 * 60 + 30, 14 * 60));
    const end = at(dice.whole(23 * 60 + 40, 24 * 60 - 1));
    const early = talks.filter((talk) => talk.start < start);
    const present = [
      { start, end: Math.max(end, ...talks.map((talk) => talk.end + MARGIN_MS)) },
      ...(early.length > 0
        ? [
            {
              start: Math.min(...early.map((talk) => talk.start)) - MARGIN_MS,
              end: Math.max(...early.map((talk) => talk.end)) + MARGIN_MS,
            },
          ]
        : []),
    ].map((span) => ({ ...span, statusId: available }));
    const plan: [name: string, from: number, minutes: number][] = [
      [dice.pick(['Coffee break', 'Do not disturb']), 15 * 60 + 30, dice.whole(5, 15)],
      ['Lunch', dice.whole(17 * 60 + 30, 19 * 60), dice.whole(30, 55)],
      [dice.pick(['Training', 'Team meeting', 'Showroom']), 21 * 60, dice.whole(15, 45)],
      ['Home office', 22 * 60 + 30, dice.whole(20, 60)],
    ];
    const breaks = plan.flatMap(([name, from, minutes]) => {
      const status = this.statusesAtStart.get(name);
      const isPossible = status && day < status.until;
      return isPossible ? [{ statusId: status.id, start: at(from), end: at(from + minutes) }] : [];
    });
    return overlaySpans(
      present.reduce<Span[]>((spans, span) => overlaySpans(spans, [span]), []),
      breaks,
    );
  }
}

function toSessions(userGuid: string, spans: Span[]): StatusSpan[] {
  let sessionId = '';
  return spans.map((span, index) => {
    const isGoingOn = spans[index - 1]?.end === span.start;
    if (!isGoingOn) sessionId = `${userGuid} ${span.start}`;
    return { ...span, userGuid, sessionId };
  });
}
