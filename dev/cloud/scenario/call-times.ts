import { type Call } from './journal.ts';

const secondsBetween = (from: Date, to: Date): number =>
  Math.max(0, Math.round((to.getTime() - from.getTime()) / 1000));

/** The seconds of a call as the thread, the reports and the supervisors' figures count them. */
export function timesOf({ at, answeredAt, endedAt, origin, times }: Call) {
  const end = endedAt ?? new Date();
  const beforeAnswer = secondsBetween(at, answeredAt ?? end);
  const connected = answeredAt ? secondsBetween(answeredAt, end) : 0;
  const [hold, transfer] = [Math.round(times.hold), Math.round(times.transfer)];
  const talk = Math.max(0, connected - hold - transfer);
  return {
    ...times,
    hold,
    transfer,
    talk,
    /** From the first ring to the end. */
    total: secondsBetween(at, end),
    /** Until an agent was there for the client. */
    wait: Math.max(0, beforeAnswer - times.greeting - times.preview),
    /** Until the client was there for an agent who called. */
    dial: origin === 'outgoing' || origin === 'outcamp' ? beforeAnswer - times.preview : 0,
    handle: talk + hold + times.wrapUp,
  };
}
