/*
 * Checks how a role and a call status combine into an icon kind, a state and a tooltip.
 */
import type { ParticipantCallStatus, ParticipantRole } from '@data/reports/log-cells.model';
import { describeParticipant, type ParticipantMark } from './participant.model';

// After the role and the status, each row lists the expected kind, state and tooltip. The last row
// shows that a role without marks stays "unknown" even for a connected call.
it.each<[ParticipantRole, ParticipantCallStatus, ...string[]]>([
  ['OWNER', 'CONNECTED', 'connected', 'success', 'Connected'],
  ['OWNER', 'AGENT_DND', 'dnd', 'failed', 'Agent in Do Not Disturb mode'],
  ['OWNER', 'ACCESS_DENIED', 'unknown', 'uncertain', 'Conversation was denied'],
  ['CONSULTANT', 'AGENT_BUSY', 'consultation', 'failed', 'Missed consultation call'],
  ['TRANSFER_RECEIVER', 'CONNECTED', 'transfer', 'success', 'Accepted call transfer'],
  ['VOICE_MAIL_RECEIVER', 'OTHER', 'voicemail', 'failed', 'Received voicemail'],
  ['NOT_DIALED', 'CONNECTED', 'unknown', 'uncertain', 'Unrecognized call result'],
])('shows a participant with the role %s and the status %s', (role, callStatus, ...mark) => {
  const [kind, state, tooltip] = mark;
  // The key type demands every field of `ParticipantMark`, so a new field causes a type error
  // until it is added here.
  expect(describeParticipant({ role, callStatus })).toEqual<Record<keyof ParticipantMark, unknown>>(
    {
      kind,
      state,
      tooltip,
    },
  );
});
