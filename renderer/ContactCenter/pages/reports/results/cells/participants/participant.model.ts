import type {
  ParticipantCallStatus,
  ParticipantRole,
  ReportParticipant,
} from '@data/reports/log-cells.model';
import type { User } from '@data/users/user.model';

/** A person who took part in a call. People outside the company have no `user`. */
export type Participant = ReportParticipant & { user?: User };

export type ParticipantIconKind =
  | 'consultation'
  | 'transfer'
  | 'merged'
  | 'voicemail'
  | 'connected'
  | 'no-response'
  | 'declined'
  | 'abandoned'
  | 'dnd'
  | 'busy'
  | 'unknown';

/** The icon of a participant, with its colour and tooltip. */
export type ParticipantMark = {
  kind: ParticipantIconKind;
  state: 'success' | 'failed' | 'uncertain';
  tooltip: string;
};

const unknown: ParticipantMark = {
  kind: 'unknown',
  state: 'uncertain',
  tooltip: 'Unrecognized call result',
};

/**
 * The icons for participants with the role "OWNER". The service gives this role to all agents whom
 * the system called directly, even if they didn't answer.
 */
const ownerMarks: Record<ParticipantCallStatus, ParticipantMark> = {
  CONNECTED: { kind: 'connected', state: 'success', tooltip: 'Connected' },
  AGENT_NO_RESPONSE: {
    kind: 'no-response',
    state: 'failed',
    tooltip: 'Agent didn’t respond to call before timeout',
  },
  AGENT_DECLINED: { kind: 'declined', state: 'failed', tooltip: 'Declined call' },
  AGENT_DND: { kind: 'dnd', state: 'failed', tooltip: 'Agent in Do Not Disturb mode' },
  AGENT_BUSY: {
    kind: 'busy',
    state: 'failed',
    tooltip: 'Agent didn’t answer as they were on another call',
  },
  CONTACT_ABANDONED: {
    kind: 'abandoned',
    state: 'failed',
    tooltip: 'Contact hung up before call connected',
  },
  ACCESS_DENIED: { ...unknown, tooltip: 'Conversation was denied' },
  CONVERSATION_TIMED_OUT: {
    ...unknown,
    tooltip: 'Conversation ended due to the 90-minute time limit',
  },
  SERVER_ERROR: { ...unknown, tooltip: 'Conversation ended due to server error' },
  INSUFFICIENT_FUNDS: { ...unknown, tooltip: 'Minutes limit was run out' },
  AGENT_NONEXISTENT: {
    ...unknown,
    tooltip: 'Conversation was denied due to agent non-existence',
  },
  OTHER: unknown,
};

/**
 * The icons for participants with a special role, such as the receiver of a transfer. Each icon has
 * one tooltip for accepted calls, and one for missed calls.
 */
const roleMarks: Partial<
  Record<ParticipantRole, { kind: ParticipantIconKind; accepted: string; missed: string }>
> = {
  CONSULTANT: {
    kind: 'consultation',
    accepted: 'Accepted consultation call',
    missed: 'Missed consultation call',
  },
  MERGED: { kind: 'merged', accepted: 'Merged to call', missed: 'Didn’t merge to call' },
  TRANSFER_RECEIVER: {
    kind: 'transfer',
    accepted: 'Accepted call transfer',
    missed: 'Missed call transfer',
  },
  VOICE_MAIL_RECEIVER: {
    kind: 'voicemail',
    accepted: 'Received voicemail',
    missed: 'Received voicemail',
  },
};

export function describeParticipant({
  role,
  callStatus,
}: Pick<Participant, 'role' | 'callStatus'>): ParticipantMark {
  if (role === 'OWNER') return ownerMarks[callStatus];
  const mark = roleMarks[role];
  if (!mark) return unknown;
  const { kind, accepted, missed } = mark;
  return callStatus === 'CONNECTED'
    ? { kind, state: 'success', tooltip: accepted }
    : { kind, state: 'failed', tooltip: missed };
}
