/*
 * Derives two small signs for an interaction's row from its last request: a badge with icon and
 * look, and a mark for activity. Both are pure functions of the interaction, and the order of
 * their checks decides which fact wins when several apply. Drafts, for example, hide the call or
 * message before them in the badge.
 */
import type { Interaction } from '@data/interactions/interaction.model';
import { AttachmentType } from '@data/interactions/request.model';
import { isHiddenMessage } from './request-text.model';

export type RequestBadge = {
  icon: 'text' | 'image' | 'file' | 'hidden' | 'voicemail' | 'inbound' | 'outbound';
  look: 'message' | 'live' | 'hold' | 'muted' | 'missed';
};

/** Returns the badge for the type and outcome of the last request. */
export function getRequestBadge(interaction: Interaction): RequestBadge | null {
  const { draft, lastRequestType, isVoicemail, lastCallRealtimeStatus } = interaction;
  if (draft) return { icon: 'text', look: 'message' };
  if (lastRequestType === 'Message') return { icon: getMessageIcon(interaction), look: 'message' };
  // A voicemail or a running call gets a call badge even if the request type says otherwise;
  // without any of these there is nothing to show.
  if (lastRequestType !== 'Call' && !isVoicemail && !lastCallRealtimeStatus) return null;
  return { icon: getCallIcon(interaction), look: getCallLook(interaction) };
}

function getMessageIcon(interaction: Interaction): RequestBadge['icon'] {
  // Has to come first, because a hidden message would otherwise get the text icon.
  if (isHiddenMessage(interaction)) return 'hidden';
  if (interaction.lastMessageAttachmentType === AttachmentType.Image) return 'image';
  return interaction.lastMessageAttachmentType === AttachmentType.File ? 'file' : 'text';
}

/**
 * The direction matters: a voicemail that isn't inbound gets the outbound icon and isn't marked as
 * missed for this reason.
 */
const isVoicemailToUser = ({ isVoicemail, lastRequestDirection }: Interaction): boolean =>
  !!isVoicemail && lastRequestDirection === 'Inbound';

function getCallIcon(interaction: Interaction): RequestBadge['icon'] {
  if (isVoicemailToUser(interaction)) return 'voicemail';
  return interaction.lastRequestDirection === 'Inbound' ? 'inbound' : 'outbound';
}

/** A missed call stays marked as missed, even while the client is calling again. */
function getCallLook(interaction: Interaction): RequestBadge['look'] {
  const { lastCallState: state, lastCallRealtimeStatus: status } = interaction;
  if (state === 'Missed' || isVoicemailToUser(interaction)) return 'missed';
  if (state === 'Unanswered' || state === 'Dropped' || state === 'Abandoned') return 'muted';
  // "live" is also the fallback for calls with no running status, such as those whose state
  // matches none of the above.
  return status === 'Hold' ? 'hold' : 'live';
}

export type ActivityMark = 'sent' | 'Ringing' | 'Ongoing' | 'Hold';

/** Returns the state of an ongoing call, or "sent" for a draft or an outgoing message. */
export function getActivityMark(interaction: Interaction): ActivityMark | null {
  const { draft, lastRequestType, lastRequestDirection, lastCallRealtimeStatus } = interaction;
  // Checked before the draft, so a hidden last message gives no mark in either case.
  if (isHiddenMessage(interaction)) return null;
  if (draft) return 'sent';
  if (lastRequestType === 'Message') return lastRequestDirection === 'Outbound' ? 'sent' : null;
  // Without a running status, or for another request type, the result becomes null rather than
  // undefined or false.
  return (lastRequestType === 'Call' && lastCallRealtimeStatus) || null;
}
