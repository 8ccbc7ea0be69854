import { getDatePeriod } from '@core/utils/date-utils.model';
import { isVoicemailInteraction } from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { DateTime } from 'luxon';

/** What a row says of the last request. */
export function getRequestText(interaction: Interaction): string {
  if (interaction.draft) return interaction.draft.message;
  if (isVoicemailInteraction(interaction)) return 'Voicemail';
  if (interaction.lastRequestType === 'Call') return getCallText(interaction);
  if (interaction.lastMessageText) return interaction.lastMessageText;
  const isSingleFile = interaction.lastMessageAttachmentCount === 1;
  return (isSingleFile && interaction.lastMessageAttachmentName) || '';
}

function getCallText(interaction: Interaction): string {
  const { lastCallRealtimeStatus, lastCallState, lastRequestDirection } = interaction;
  const direction = lastRequestDirection === 'Outcamp' ? 'Outbound' : (lastRequestDirection ?? '');
  if (lastCallRealtimeStatus === 'Ringing') return 'Ringing';
  if (lastCallRealtimeStatus === 'Hold') return `${direction} call on hold`.trim();
  const state = lastCallRealtimeStatus ?? lastCallState;
  return state ? [state, direction.toLowerCase(), 'call'].filter(Boolean).join(' ') : '';
}

/** A message that the user may not read, or that says so itself. */
export function isHiddenMessage(interaction: Interaction): boolean {
  const { lastRequestType, lastMessageAttachmentCount, lastMessageText } = interaction;
  if (lastRequestType !== 'Message' || lastMessageAttachmentCount) return false;
  return !lastMessageText || /hidden message/i.test(lastMessageText);
}

const timeFormats = {
  today: 'hh:mm a',
  last7Days: 'EEE',
  thisYear: 'MMM d',
  moreThanAYearAgo: 'MMM d, yyyy',
};

/** Only as much of the time as tells it from others, in the user's zone. */
export function formatRequestTime(time: Date | undefined): string {
  const period = getDatePeriod(time);
  return time && period ? DateTime.fromJSDate(time).toFormat(timeFormats[period]) : '';
}
