import { type Call, type CallAgent } from './journal.ts';

const secondsBetween = (from: Date, to: Date): number =>
  Math.max(0, Math.round((to.getTime() - from.getTime()) / 1000));

/** Returns the duration of each part of a call in seconds, for histories and reports. */
export function timesOf({ at, answeredAt, endedAt, origin, times }: Call) {
  const end = endedAt ?? new Date();
  const timeToAnswer = secondsBetween(at, answeredAt ?? end);
  const timeAfterAnswer = answeredAt ? secondsBetween(answeredAt, end) : 0;
  const hold = Math.round(times.hold);
  const transfer = Math.round(times.transfer);
  const talk = Math.max(0, timeAfterAnswer - hold - transfer);
  const greeting = Math.min(times.greeting, timeToAnswer);
  const wasDialedByAgent = origin === 'outgoing' || origin === 'outcamp';
  return {
    ...times,
    greeting,
    hold,
    transfer,
    talk,
    /** From the start of the call to its end. */
    total: secondsBetween(at, end),
    /** How long the client waited for an agent. */
    wait: Math.max(0, timeToAnswer - greeting - times.preview),
    /** How long the agent waited for the client to answer. */
    dial: wasDialedByAgent ? timeToAnswer - times.preview : 0,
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
  const pausedSecs = agent.role === 'owner' ? Math.round(hold) + Math.round(transfer) : 0;
  const awaySecs = Math.round(agent.awayMs / 1000);
  const presentSecs = secondsBetween(presence.start, presence.end);
  return Math.max(0, presentSecs - awaySecs - pausedSecs);
}
