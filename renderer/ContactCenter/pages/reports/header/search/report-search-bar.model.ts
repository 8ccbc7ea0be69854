/*
 * Holds the rules of the report search bar as pure functions, apart from the component's timing
 * and state. Trace IDs follow their own format, while the other types are checked by length.
 * Client text is first tried as a phone number, and otherwise the matching clients' numbers become
 * the search target.
 */
import { SEARCH_TERM_LIMITS, validateSearchTerm } from '@core/limits/search-term-limits.model';
import { GUID_LENGTH } from '@core/utils/guid-utils.model';
import { isValidPhone, normalizePhone } from '@core/utils/phone-utils.model';
import type { Interaction } from '@data/interactions/interaction.model';
import {
  getTraceIdGuid,
  isTraceId,
  type ReportSearchType,
  searchLengthLimits,
  searchTypeColumnIds,
} from '@data/reports/report-search.model';

/** The search types, in menu order. */
export const searchLabels = {
  client: { label: 'Client', placeholder: 'Search by client name or number' },
  vtt: { label: 'Voicemail transcription', placeholder: 'Search by voicemail transcription' },
  message: { label: 'Message content', placeholder: 'Search by message content' },
  note: { label: 'Note', placeholder: 'Search by note content' },
  traceId: { label: 'Trace ID', placeholder: 'Search by full trace ID' },
} satisfies Record<ReportSearchType, { label: string; placeholder: string }>;

/** Returns whether the column for this type of search is visible. */
export const isSearchable = (type: ReportSearchType, shownColumnIds: readonly string[]): boolean =>
  shownColumnIds.includes(searchTypeColumnIds[type]);

/**
 * Both length limits are inclusive. The text is expected to be trimmed already, since spaces count
 * here.
 */
export function canSearch(text: string, type: ReportSearchType): boolean {
  if (type === 'traceId') return isTraceId(text);
  return text.length >= SEARCH_TERM_LIMITS.min && text.length <= SEARCH_TERM_LIMITS.max;
}

/**
 * Empty text gets no hint, so an unused field shows no message.
 */
export function getSearchHint(text: string, type: ReportSearchType): string | null {
  if (!text) return null;
  if (type !== 'traceId') return validateSearchTerm(text);
  if (isTraceId(text)) return null;
  // Compares the GUID part without a possible prefix. At the right length the format must be
  // wrong, so asking for more characters would mislead.
  return getTraceIdGuid(text).length === GUID_LENGTH
    ? 'Enter a valid Trace ID for searching'
    : `Enter ${GUID_LENGTH} characters to search by Trace ID`;
}

/**
 * For types other than trace IDs, only text that is too long counts as invalid. Text that is too
 * short is merely unfinished, and the hint covers it.
 */
export const isInvalidText = (text: string, type: ReportSearchType): boolean =>
  type === 'traceId'
    ? !!text && !isTraceId(text)
    : text.length > (searchLengthLimits[type] ?? SEARCH_TERM_LIMITS.max);

/** Returns the phone number without its formatting, or null if the user searches for a name. */
export const toSearchedNumber = (text: string): string | null =>
  !/[a-z]/i.test(text) && isValidPhone(text, { ignoreLength: true }) ? normalizePhone(text) : null;

/** Returns the clients' phone numbers, or the search text if the clients have none. */
export function toClientTarget(text: string, clients: readonly Interaction[]): string | string[] {
  // A client without channels yields undefined here, which the filter removes together with
  // channels that have no phone.
  const numbers = clients
    .flatMap(({ channels }) => channels?.map(({ phone }) => phone))
    .filter((phone) => phone !== undefined);
  // An empty list would not say what was searched for, so the typed text is used instead.
  return numbers.length ? numbers : text;
}
