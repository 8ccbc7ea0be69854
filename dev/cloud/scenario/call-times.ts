import { type Call, type CallAgent } from './journal.ts';

const secondsBetween = (from: Date, to: Date): number =>
  Math.max(0, Math.round((to.getTime() - from.getTime()) / 1000));

/** Returns the duration of each part of a call in seconds, for histories and reports. */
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
    /** How long the client waited for an agent. */
    wait: Math.max(0, beforeAnswer - greeting - times.preview),
    /** How long the agent waited for the client to answer. */
    dial: origin === 'outgoing' || origin === 'outcamp' ? beforeAnswer - times.preview : 0,
    handle: talk + hold + times.wrapUp,
  };
}

/** Whether the agent is talking on this call right now. */
export const isTalking = (
  { state, answeredAt }: Call,
  { wasConnected, hasLeft }: CallAgent,
): boolean => state !== 'completed' && answeredAt !== null && wasConnected && !hasLeft;

/** Returns when an agent joined and left the call, or null if the agent never answered it. */
export function presenceOf(
  { answeredAt, endedAt }: Call,
  { wasConnected, joinedAt, leftAt }: CallAgent,
): { start: Date; end: Date } | null {
  if (!wasConnected || !answeredAt) return null;
  return { start: joinedAt ?? answeredAt, end: leftAt ?? endedAt ?? new Date() };
}

/**
 * Returns an agent's talk time in seconds. Holds and transfers don't count as talk time for the
 * call's owner, but they do for all other agents.
 */
export function talkTimeOf(call: Call, agent: CallAgent): number {
  const presence = presenceOf(call, agent);
  if (!presence) return 0;
  const { hold, transfer } = call.times;
  const pauses = agent.role === 'owner' ? Math.round(hold) + Math.round(transfer) : 0;
  const away = Math.round(agent.awayMs / 1000);
  return Math.max(0, secondsBetween(presence.start, presence.end) - away - pauses);
}
