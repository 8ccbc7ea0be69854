import { isGuid } from '@core/utils/guid-utils.model';

/** What users can search for in a log. "vtt" is the transcription of a voicemail or recording. */
export const reportSearchTypes = ['client', 'note', 'vtt', 'message', 'traceId'] as const;
export type ReportSearchType = (typeof reportSearchTypes)[number];

export type ReportSearch = {
  type: ReportSearchType | null;
  /**
   * The search text, or the phone numbers of clients with a matching name. Empty if there is no
   * search.
   */
  target: string | string[];
  /** The text that the user typed. */
  input?: string;
};

/**
 * The column that each type of search looks in. If this column is hidden, the search isn't
 * available.
 */
export const searchTypeColumnIds: Record<ReportSearchType, string> = {
  client: 'contact',
  note: 'note',
  vtt: 'callRecord',
  message: 'message',
  traceId: 'requestGuid',
};

/** The maximum length of the search text. Types without an entry have the default limit. */
export const searchLengthLimits: Partial<Record<ReportSearchType, number>> = {
  client: 20,
  note: 20,
  vtt: 20,
};

const TRACE_ID_SEPARATOR = ':';

/** A trace id consists of the telephony platform's id, if there is one, and the request's guid. */
export const formatTraceId = (requestGuid: string, telephonyId?: string | null): string =>
  telephonyId ? `${telephonyId}${TRACE_ID_SEPARATOR}${requestGuid}` : requestGuid;

export const getTraceIdGuid = (text: string): string =>
  text.slice(text.lastIndexOf(TRACE_ID_SEPARATOR) + 1);

export const isTraceId = (text: string): boolean => isGuid(getTraceIdGuid(text));
