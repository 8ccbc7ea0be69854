import { isGuid } from '@core/utils/guid-utils.model';

/** What a log can be searched by. "vtt" is the transcription of a voicemail or recording. */
export const reportSearchTypes = ['client', 'note', 'vtt', 'message', 'traceId'] as const;
export type ReportSearchType = (typeof reportSearchTypes)[number];

export type ReportSearch = {
  type: ReportSearchType | null;
  /**
   * The text to search for, or the phone numbers of clients with a matching name. Empty if there
   * is no search.
   */
  target: string | string[];
  /** The text that the user typed. */
  input?: string;
};

/** The columns in which the search results are visible. */
export const searchTypeColumnIds: Record<ReportSearchType, string> = {
  client: 'contact',
  note: 'note',
  vtt: 'callRecord',
  message: 'message',
  traceId: 'requestGuid',
};

/** The maximum length of the search text. All other types have the usual limit of search fields. */
export const searchLengthLimits: Partial<Record<ReportSearchType, number>> = {
  client: 20,
  note: 20,
  vtt: 20,
};

const TRACE_ID_SEPARATOR = ':';

/** A trace id consists of the id of the telephony platform, if there is one, and the guid of the request. */
export const formatTraceId = (requestGuid: string, telephonyId?: string | null): string =>
  telephonyId ? `${telephonyId}${TRACE_ID_SEPARATOR}${requestGuid}` : requestGuid;

export const getTraceIdGuid = (text: string): string =>
  text.slice(text.lastIndexOf(TRACE_ID_SEPARATOR) + 1);

export const isTraceId = (text: string): boolean => isGuid(getTraceIdGuid(text));
