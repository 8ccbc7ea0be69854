import { presenceOf } from './call-times.ts';
import { Dice } from './company/dice.ts';
import { type Call } from './journal.ts';
import { type Scenario } from './scenario.ts';
import { type ActiveStatus, statusIdOf } from './statuses.ts';

const SUNDAY = 0;
const SATURDAY = 6;
const MINUTE_IN_MS = 60_000;
/**
 * If a user has a call outside working hours, the user becomes "Available" this long before the
 * call, and goes offline this long after the call. Must be less than half the shortest break
 * between two calls of the same agent. Otherwise, these periods would overlap.
 */
const MARGIN_MS = 20_000;
const DAY_IN_MS = 24 * 60 * MINUTE_IN_MS;

const startOfDay = (time: number): number => Math.floor(time / DAY_IN_MS) * DAY_IN_MS;
/** Returns the number of minutes since midnight in UTC. 8 am in Texas is 14:00 in UTC. */
const utcMinuteOfDay = (hour: number, minute = 0): number => hour * 60 + minute;

/**
 * A period that a user spent in one status. A session consists of consecutive periods without a
 * gap.
 */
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
  let uncoveredParts = below;
  for (const cover of above) {
    uncoveredParts = uncoveredParts.flatMap((span) => cutOut(span, cover));
  }
  return [...uncoveredParts, ...above].sort((a, b) => a.start - b.start);
}

/** Removes a period from a span, and returns the parts that remain before and after the period. */
function cutOut(span: Span, removed: Span): Span[] {
  const isOverlapping = span.end > removed.start && span.start < removed.end;
  if (!isOverlapping) return [span];
  const partBefore = { ...span, end: removed.start };
  const partAfter = { ...span, start: removed.end };
  return [partBefore, partAfter].filter(({ start, end }) => end > start);
}

/**
 * Returns the past statuses of users. Status changes are recorded while the cloud is running.
 * Earlier statuses are invented to match the sample calls.
 */
export class StatusHistory {
  private readonly scenario: Scenario;
  /** Each user's recorded statuses. The first entry is the status when the cloud started. */
  private changes = new Map<string, ActiveStatus[]>();
  /** The statuses at startup, by name. `deletedAt` is infinite for statuses that still exist. */
  private statusesAtStart = new Map<string, { id: string; deletedAt: number }>();

  constructor(scenario: Scenario) {
    this.scenario = scenario;
    const begin = () => {
      const { active: statuses, catalog, updatedAt } = scenario.statuses;
      this.changes = new Map([...statuses].map(([guid, active]) => [guid, [active]]));
      this.statusesAtStart = new Map(
        catalog.map(({ id, name, isDeleted }) => [
          name,
          { id, deletedAt: isDeleted ? updatedAt.getTime() : Infinity },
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
  listSpans(from: number, to: number, userGuids: string[]): StatusSpan[] {
    const callsByAgent = this.groupCallsByAgent(from, to);
    return userGuids.flatMap((guid) => {
      const changes = this.changes.get(guid) ?? [];
      const recordedSpans = this.toSpans(changes);
      const recordingStart = changes[0]?.changedAt.getTime() ?? to;
      const calls = callsByAgent.get(guid) ?? [];
      const inventedSpans = this.inventSpans(guid, calls, from, Math.min(recordingStart, to));
      return toSessions(guid, [...inventedSpans, ...recordedSpans])
        .filter(({ start, end }) => end > from && start < to)
        .map((span) => ({
          ...span,
          start: Math.max(span.start, from),
          end: Math.min(span.end, to),
        }));
    });
  }

  private groupCallsByAgent(from: number, to: number): Map<string, Call[]> {
    const callsByAgent = new Map<string, Call[]>();
    for (const entry of this.scenario.journal.all()) {
      if (entry.kind !== 'call' || !entry.answeredAt || !entry.endedAt) continue;
      const isInPeriod = entry.endedAt.getTime() >= startOfDay(from) && entry.at.getTime() <= to;
      if (!isInPeriod) continue;
      for (const { guid, wasConnected } of entry.agents) {
        if (!wasConnected) continue;
        const agentCalls = callsByAgent.get(guid);
        if (agentCalls) agentCalls.push(entry);
        else callsByAgent.set(guid, [entry]);
      }
    }
    return callsByAgent;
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
  private inventSpans(guid: string, calls: Call[], from: number, to: number): Span[] {
    const spans: Span[] = [];
    for (let day = startOfDay(from); day < to; day += DAY_IN_MS) {
      const callSpans = calls.flatMap((call) => this.toCallSpans(guid, call, day, to));
      const weekday = new Date(day).getUTCDay();
      const isWeekend = weekday === SATURDAY || weekday === SUNDAY;
      const isDayOff = isWeekend && callSpans.length === 0;
      if (isDayOff) continue;
      spans.push(...overlaySpans(this.planDay(guid, day, callSpans), callSpans));
    }
    return spans
      .filter(({ start }) => start < to)
      .map((span) => ({ ...span, end: Math.min(span.end, to) }));
  }

  private toCallSpans(guid: string, call: Call, day: number, to: number): Span[] {
    const agent = call.agents.find((candidate) => candidate.guid === guid);
    const presence = agent && presenceOf(call, agent);
    if (!presence) return [];
    const start = presence.start.getTime();
    const end = presence.end.getTime();
    const isOnThisDay = start >= day && start < day + DAY_IN_MS;
    if (!isOnThisDay || start >= to) return [];
    const talk = { statusId: statusIdOf('onCall'), start, end };
    const hasStayedToEnd = end === call.endedAt?.getTime();
    const wrapUpMs = hasStayedToEnd ? call.times.wrapUp * 1000 : 0;
    const wrapUp = { statusId: statusIdOf('wrapUp'), start: end, end: end + wrapUpMs };
    return wrapUpMs > 0 ? [talk, wrapUp] : [talk];
  }

  private planDay(guid: string, day: number, callSpans: Span[]): Span[] {
    const dice = new Dice(Number.parseInt(guid.slice(0, 8), 16) + day / DAY_IN_MS);
    const workingHours = planWorkingHours(day, callSpans, dice);
    return overlaySpans(workingHours, this.planBreaks(day, dice));
  }

  private planBreaks(day: number, dice: Dice): Span[] {
    const plan: [statusName: string, startMinute: number, minutes: number][] = [
      [dice.pick(['Coffee break', 'Do not disturb']), utcMinuteOfDay(15, 30), dice.whole(5, 15)],
      ['Lunch', dice.whole(utcMinuteOfDay(17, 30), utcMinuteOfDay(19)), dice.whole(30, 55)],
      [dice.pick(['Training', 'Team meeting', 'Showroom']), utcMinuteOfDay(21), dice.whole(15, 45)],
      ['Home office', utcMinuteOfDay(22, 30), dice.whole(20, 60)],
    ];
    const breaks: Span[] = [];
    for (const [statusName, startMinute, minutes] of plan) {
      const status = this.statusesAtStart.get(statusName);
      const existedOnThisDay = status !== undefined && day < status.deletedAt;
      if (!existedOnThisDay) continue;
      const start = day + startMinute * MINUTE_IN_MS;
      breaks.push({ statusId: status.id, start, end: start + minutes * MINUTE_IN_MS });
    }
    return breaks;
  }
}

/** Users work from 8 am to 6 pm in Texas, or longer if they had calls outside these hours. */
function planWorkingHours(day: number, callSpans: Span[], dice: Dice): Span[] {
  const statusId = statusIdOf('available');
  const start = day + dice.whole(utcMinuteOfDay(13, 30), utcMinuteOfDay(14)) * MINUTE_IN_MS;
  const end = day + dice.whole(utcMinuteOfDay(23, 40), utcMinuteOfDay(23, 59)) * MINUTE_IN_MS;
  const lastCallEnd = Math.max(...callSpans.map((span) => span.end));
  const workday = { statusId, start, end: Math.max(end, lastCallEnd + MARGIN_MS) };
  const callsBeforeWork = callSpans.filter((span) => span.start < start);
  if (callsBeforeWork.length === 0) return [workday];
  const hoursBeforeWork = {
    statusId,
    start: Math.min(...callsBeforeWork.map((span) => span.start)) - MARGIN_MS,
    end: Math.max(...callsBeforeWork.map((span) => span.end)) + MARGIN_MS,
  };
  return overlaySpans([workday], [hoursBeforeWork]);
}

function toSessions(userGuid: string, spans: Span[]): StatusSpan[] {
  let sessionId = '';
  return spans.map((span, index) => {
    const isSameSession = spans[index - 1]?.end === span.start;
    if (!isSameSession) sessionId = `${userGuid} ${span.start}`;
    return { ...span, userGuid, sessionId };
  });
}
