/*
 * Generates the past communication between a client and an agent as journal messages and calls.
 * For each topic, `createHistory` picks a moment and builds either a text dialogue or a call,
 * which may be followed by a callback. `createInternalCall` reuses the same call builder for two
 * colleagues. The functions keep no state between calls, but they draw from the `Dice` that the
 * caller passes in, so adding, removing or reordering a roll changes what is generated after it
 * for the same seed.
 */
import { createCall as createBlankCall, toFormerAgent } from '../calls.ts';
import {
  type Attachment,
  type Call,
  type CallOrigin,
  type CallOutcome,
  type Communication,
  type Message,
} from '../journal.ts';
import { type User } from '../users.ts';
import { type Dice } from './dice.ts';
import { callNotes, dialogues, type Line, voicemails } from './phrases.ts';

const MINUTE_IN_MS = 60_000;
const DAY_IN_MS = 24 * 60 * MINUTE_IN_MS;

const DAYS_OF_HISTORY = 150;
/** With a higher number, more calls are recent. 1 would spread the calls evenly over all days. */
const PREFERENCE_FOR_RECENT_DAYS = 2.2;
/** Calls start between 8 am and 6 pm in Texas, which is 14:00 to 24:00 in UTC. */
const FIRST_WORKING_HOUR = 14;
const LAST_WORKING_HOUR = 23;

/** A client, the agent who talks with the client, and the business number that they use. */
export type Relation = {
  client: { name: string; number: string };
  agent: User;
  businessNumber: string;
};

export const applications = [
  'Main call flow',
  'Emergency line',
  'Maintenance plans',
  'After hours',
];

/**
 * The content is a path, not the bytes of the picture, and the size is a fixed figure that isn't
 * measured.
 */
const attach = (picture: string): Attachment => ({
  name: picture,
  content: `pictures/${picture}`,
  size: 48_000,
});

/** Picks a random time during working hours. Recent times are more likely. */
export function pickMoment(dice: Dice, now: Date): Date {
  // The exponent pulls the share towards 0. A roll of 0.5 gives about 0.218 and thus 32 days ago,
  // while an even spread would give 75.
  const shareOfHistory = dice.roll() ** PREFERENCE_FOR_RECENT_DAYS;
  const daysAgo = Math.floor(shareOfHistory * DAYS_OF_HISTORY);
  const moment = new Date(now.getTime() - daysAgo * DAY_IN_MS);
  const hour = dice.whole(FIRST_WORKING_HOUR, LAST_WORKING_HOUR);
  moment.setUTCHours(hour, dice.whole(0, 59), dice.whole(0, 59), 0);
  // The hour is picked without regard to the current time, so a moment of today can lie ahead of
  // `now`. Going back one day keeps the time of day and makes sure that the moment is in the past.
  return moment < now ? moment : new Date(moment.getTime() - DAY_IN_MS);
}

export function createDialogue(
  relation: Relation,
  lines: Line[],
  dice: Dice,
  start: Date,
  now: Date,
): Message[] {
  const { client, agent, businessNumber } = relation;
  // Each message moves this time on by 1 to 14 minutes, so the lines stay in order and even the
  // first one comes after `start`.
  let at = start;
  const createMessage = ({ by, text, picture }: Line): Message => {
    at = new Date(at.getTime() + dice.whole(1, 14) * MINUTE_IN_MS);
    const isFromClient = by === 'c';
    return {
      kind: 'message',
      guid: dice.guid(),
      origin: isFromClient ? 'inbound' : 'outbound',
      at,
      clientNumber: client.number,
      businessNumber,
      userGuid: isFromClient ? null : agent.guid,
      text: text.replace('{client}', client.name).replace('{agent}', agent.firstName),
      attachments: picture ? [attach(picture)] : [],
      isRead: true,
      comment: null,
    };
  };
  // Messages that would be sent at `now` or later are dropped, so a dialogue that began recently
  // can stop midway or be empty.
  return lines.map(createMessage).filter((message) => message.at < now);
}

/**
 * A single roll decides. 72% of calls are connected. The rest of the incoming calls splits into
 * 14% missed and 14% voicemail, and for other origins into 21% not answered and 7% dropped.
 */
const pickOutcome = (dice: Dice, origin: CallOrigin): CallOutcome => {
  const roll = dice.roll();
  if (roll < 0.72) return 'connected';
  if (origin !== 'incoming') return roll < 0.93 ? 'noAnswer' : 'dropped';
  return roll < 0.86 ? 'missed' : 'voiceMail';
};

/**
 * The default origin is rolled only if the caller passes none or `undefined`. A fixed origin uses
 * one roll less.
 */
export function createCall(
  { client, agent, businessNumber }: Relation,
  dice: Dice,
  at: Date,
  origin: CallOrigin = dice.chance(0.6) ? 'incoming' : 'outgoing',
): Call {
  const outcome = pickOutcome(dice, origin);
  const isConnected = outcome === 'connected';
  // Squaring the roll favours short calls between 30 and 510 seconds: 0.5 gives 150 seconds.
  // Without a connection the duration is 0, so the call ends when the ringing does.
  const durationInSec = isConnected ? Math.round(30 + dice.roll() ** 2 * 480) : 0;
  const rungUntil = new Date(at.getTime() + dice.whole(3, 24) * 1000);
  const message = outcome === 'voiceMail' ? dice.pick(voicemails) : null;
  // This matters only for incoming calls that weren't connected. About one in five of them stays
  // unread.
  const hasBeenNoticed = dice.chance(0.8);
  return createBlankCall({
    guid: dice.guid(),
    origin,
    state: 'completed',
    outcome,
    at,
    answeredAt: isConnected ? rungUntil : null,
    endedAt: new Date(rungUntil.getTime() + durationInSec * 1000),
    clientNumber: client.number,
    businessNumber,
    agents: [toFormerAgent(agent.guid, isConnected)],
    application: origin === 'incoming' ? dice.pick(applications) : null,
    recording: isConnected ? { file: 'service-call.wav', durationInSec } : null,
    voicemail: message && { ...message, removed: null },
    isRead: isConnected || origin !== 'incoming' || hasBeenNoticed,
    comment: isConnected && dice.chance(0.1) ? dice.pick(callNotes) : null,
  });
}

/** Creates a call between colleagues, which uses no business number. */
export function createInternalCall(from: User, to: User, dice: Dice, at: Date): Call {
  const noClient = { name: '', number: '' };
  const relation: Relation = { client: noClient, agent: from, businessNumber: '' };
  // With this origin, the call gets no voicemail and no application, and counts as read. Only the
  // agents and the recording must be replaced below.
  const call = createCall(relation, dice, at, 'internal');
  const caller = toFormerAgent(from.guid);
  const calledColleague = toFormerAgent(to.guid, call.outcome === 'connected');
  return { ...call, agents: [caller, calledColleague], recording: null };
}

/** Creates a call. If the agent missed it, the agent usually calls the client back later. */
function createCallWithCallback(relation: Relation, dice: Dice, at: Date, now: Date): Call[] {
  const isRequestedCallback = dice.chance(0.01);
  // `undefined` makes `createCall` roll for incoming or outgoing itself.
  const call = createCall(relation, dice, at, isRequestedCallback ? 'callback' : undefined);
  const isMissed = call.origin === 'incoming' && call.outcome !== 'connected';
  const callbackAt = new Date(at.getTime() + dice.whole(4, 120) * MINUTE_IN_MS);
  // A callback later than `now` can't have happened yet, so the missed call then stands alone.
  if (!isMissed || callbackAt > now) return [call];
  const isForgotten = dice.chance(0.25);
  if (isForgotten) return [call];
  // The callback rolls its own outcome, so the client may not answer it either.
  return [call, createCall(relation, dice, callbackAt, 'outgoing')];
}

export function createHistory(
  relation: Relation,
  topicCount: number,
  dice: Dice,
  now: Date,
): Communication[] {
  // Topics take consecutive dialogues from a random start, so a client gets no dialogue twice
  // unless there are more topics than dialogues.
  const firstTopicIndex = dice.whole(0, dialogues.length - 1);
  return Array.from({ length: topicCount }, (_, index) => {
    const at = pickMoment(dice, now);
    const lines = dialogues[(firstTopicIndex + index) % dialogues.length];
    return lines && dice.chance(0.4)
      ? createDialogue(relation, lines, dice, at, now)
      : createCallWithCallback(relation, dice, at, now);
  }).flat();
}
