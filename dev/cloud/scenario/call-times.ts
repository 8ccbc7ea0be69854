import { type Call, type CallAgent } from './journal.ts';

const secondsBetween = (from: Date, to: Date): number =>
  Math.max(0, Math.round((to.getTime() - from.getTime()) / 1000));

/** The seconds of a call as the thread, the reports and the supervisors' figures count them. */
export function timesOf({ at, answeredAt, endedAt, origin, times }: Call) {
  const end = endedAt ?? new Date();
  const beforeAnswer = secondsBetween(at, answeredAt ?? end);
  const connected = answeredAt ? secondsBetween(answeredAt, end) : 0;
  const [hold, transfer] = [Math.round(times.hold), Math.round(times.transfer)];
  const talk = Math.max(0, connected - hold - transfer);
  const greeting = Math.min(times.greeting, beforeAnswer);
  return {
    ...times,
    greeting,
    hold,
    transfer,
    talk,
    /** From the first ring to the end. */
    total: secondsBetween(at, end),
    /** Until an agent was there for the client. */
    wait: Math.max(0, beforeAnswer - greeting - times.preview),
    /** Until the client was there for an agent who called. */
    dial: origin === 'outgoing' || origin === 'outcamp' ? beforeAnswer - times.preview : 0,
    handle: talk + hold + times.wrapUp,
  };
}

/** Tells whether an agent and somebody else are connected at this moment. */
export const isTalking = (
  { state, answeredAt }: Call,
  { wasConnected, hasLeft }: CallAgent,
): boolean => state !== 'completed' && answeredAt !== null && wasConnected && !hasLeft;

/** From when to when an agent was on the call, times away included; null for those who never were. */
export function presenceOf(
  { answeredAt, endedAt }: Call,
  { wasConnected, joinedAt, leftAt }: CallAgent,
): { start: Date; end: Date } | null {
  if (!wasConnected || !answeredAt) return null;
  return { start: joinedAt ?? answeredAt, end: leftAt ?? endedAt ?? new Date() };
}

/** The seconds that an agent talked. Only the owner is there while the client hears music. */
export function talkTimeOf(call: Call, agent: CallAgent): number {
  const presence = presenceOf(call, agent);
  if (!presence) return 0;
  const { hold, transfer } = call.times;
  const pauses = agent.role === 'owner' ? Math.round(hold) + Math.round(transfer) : 0;
  const away = Math.round(agent.awayMs / 1000);
  return Math.max(0, secondsBetween(presence.start, presence.end) - away - pauses);
}
