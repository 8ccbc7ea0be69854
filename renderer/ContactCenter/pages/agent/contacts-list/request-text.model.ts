import { createDatePeriodFinder, type DatePeriod } from '@core/utils/date-utils.model';
import { isVoicemailInteraction } from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { AttachmentType } from '@data/interactions/request.model';
import { DateTime } from 'luxon';

/** Returns the line that describes the last request in the interaction's row. */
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
  if (lastCallRealtimeStatus === 'Ringing') return 'Ringing';
  const direction = lastRequestDirection === 'Outcamp' ? 'Outbound' : lastRequestDirection;
  if (lastCallRealtimeStatus === 'Hold') {
    return direction ? `${direction} call on hold` : 'call on hold';
  }
  const callState = lastCallRealtimeStatus ?? lastCallState;
  if (!callState) return '';
  return direction ? `${callState} ${direction.toLowerCase()} call` : `${callState} call`;
}

/** The backend hides a message by leaving out its text or by replacing it with "hidden message". */
export function isHiddenMessage(interaction: Interaction): boolean {
  const { lastRequestType, lastMessageAttachmentCount, lastMessageText } = interaction;
  if (lastRequestType !== 'Message' || lastMessageAttachmentCount) return false;
  return !lastMessageText || /hidden message/i.test(lastMessageText);
}

/** Returns text such as "3 Files" if the last message has several files, otherwise ''. */
export function getFilesText(interaction: Interaction): string {
  const { draft, lastMessageAttachmentCount = 0, lastMessageAttachmentType } = interaction;
  if (draft || lastMessageAttachmentCount <= 1) return '';
  return `${lastMessageAttachmentCount} ${lastMessageAttachmentType === AttachmentType.File ? 'Files' : 'Images'}`;
}

/**
 * Returns the time of the last request. Undefined during an incoming call, because the interaction
 * still has the time of the previous request.
 */
export function getRequestTime(interaction: Interaction | undefined): Date | undefined {
  const isLiveInbound =
    interaction?.lastRequestDirection === 'Inbound' && !!interaction.lastCallRealtimeStatus;
  return isLiveInbound ? undefined : interaction?.lastRequestTime;
}

/**
 * The Unanswered tab briefly highlights rows that have been answered, and rows with a request that
 * is newer than the tab's last refresh.
 */
export function isHighlightedOnUnansweredTab(
  { unanswered, lastRequestTime }: Interaction,
  lastRefreshTime: string | null | undefined,
): boolean {
  const wasAnsweredSinceRefresh = !unanswered;
  if (wasAnsweredSinceRefresh) return true;
  if (!lastRequestTime || !lastRefreshTime) return false;
  const isNewSinceRefresh = lastRequestTime.toISOString() > lastRefreshTime;
  return isNewSinceRefresh;
}

/**
 * Returns a function that formats a time as briefly as possible, for example without the date if
 * the time is today. The function can be reused until the day or the time zone changes.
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
    // Use normal spaces, because some browsers put a narrow space before "AM".
    return period ? formats[period].format(time).replace(/\s/g, ' ') : '';
  };
}
