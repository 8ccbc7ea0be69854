import { createDatePeriodFinder, type DatePeriod } from '@core/utils/date-utils.model';
import { isVoicemailInteraction } from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { AttachmentType } from '@data/interactions/request.model';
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

/** Returns how many files came with a message. A single one is told by its name. */
export function getFilesText(interaction: Interaction): string {
  const { draft, lastMessageAttachmentCount = 0, lastMessageAttachmentType } = interaction;
  if (draft || lastMessageAttachmentCount <= 1) return '';
  return `${lastMessageAttachmentCount} ${lastMessageAttachmentType === AttachmentType.File ? 'Files' : 'Images'}`;
}

/**
 * Returns the time of the last request. An incoming call that goes on has none to show: until it
 * ends, the interaction keeps the time of the request before it, so that the row doesn't move.
 */
export function getRequestTime(interaction: Interaction | undefined): Date | undefined {
  const isLiveInbound =
    interaction?.lastRequestDirection === 'Inbound' && !!interaction.lastCallRealtimeStatus;
  return isLiveInbound ? undefined : interaction?.lastRequestTime;
}

/** Whether a row of the Unanswered tab was answered, or has come since the tab was last updated. */
export function isLeavingUnanswered(
  { unanswered, lastRequestTime }: Interaction,
  lastUpdate: string | null | undefined,
): boolean {
  if (!unanswered) return true;
  return !!lastRequestTime && !!lastUpdate && lastRequestTime.toISOString() > lastUpdate;
}

/**
 * Returns a function that tells only as much of a time as tells it from others, in the user's zone.
 * It serves many rows until the day or the zone changes.
 */
export function createRequestTimeFormat(): (time: Date | undefined) => string {
  const findPeriod = createDatePeriodFinder();
  const timeZone = DateTime.now().zoneName;
  const createFormat = (options: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat('en-US', { ...options, timeZone });
  const formats: Record<DatePeriod, Intl.DateTimeFormat> = {
    today: createFormat({ hour: '2-digit', minute: '2-digit' }),
    last7Days: createFormat({ weekday: 'short' }),
    thisYear: createFormat({ month: 'short', day: 'numeric' }),
    moreThanAYearAgo: createFormat({ month: 'short', day: 'numeric', year: 'numeric' }),
  };
  return (time) => {
    const period = findPeriod(time);
    // The platform puts a narrow blank before "AM".
    return period ? formats[period].format(time).replace(/\s/g, ' ') : '';
  };
}
