import { isGuid } from '@core/utils/guid-utils.model';

/** What a log can be searched by: "vtt" is the transcription of a voicemail or recording. */
export const reportSearchTypes = ['client', 'note', 'vtt', 'message', 'traceId'] as const;
export type ReportSearchType = (typeof reportSearchTypes)[number];

export type ReportSearch = {
  type: ReportSearchType | null;
  /** The searched text, or the phone numbers of a client found by name. Empty without a search. */
  target: string | string[];
  /** The text as it was typed. */
  input?: string;
};

/** The column that shows what was found. */
export const searchTypeColumnIds: Record<ReportSearchType, string> = {
  client: 'contact',
  note: 'note',
  vtt: 'callRecord',
  message: 'message',
  traceId: 'requestGuid',
};

/** The longest text that can be typed. Others have the limit of every search. */
export const searchLengthLimits: Partial<Record<ReportSearchType, number>> = {
  client: 20,
  note: 20,
  vtt: 20,
};

const TRACE_ID_SEPARATOR = ':';

/** A trace id is the id of the telephony platform, if there is one, and the guid of the request. */
export const formatTraceId = (requestGuid: string, telephonyId?: string | null): string =>
  telephonyId ? `${telephonyId}${TRACE_ID_SEPARATOR}${requestGuid}` : requestGuid;

export const getTraceIdGuid = (text: string): string =>
  text.slice(text.lastIndexOf(TRACE_ID_SEPARATOR) + 1);

export const isTraceId = (text: string): boolean => isGuid(getTraceIdGuid(text));
