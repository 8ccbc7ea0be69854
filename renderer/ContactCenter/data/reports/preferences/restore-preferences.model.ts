/*
 * Turns an unknown value from the browser's storage into report settings, or null. The report id,
 * density, period and search decide whether the record is kept at all. Filters, sorting, columns
 * and breakdowns are restored separately, so an unusable one falls back without costing the user
 * the remaining settings. The result is a new object, and nothing is written back to the storage
 * here.
 */
import { arraysEqual, includes, unique } from '@core/utils/array-utils.model';
import { GUID_LENGTH, isGuid } from '@core/utils/guid-utils.model';
import { isPlainObject } from '@core/utils/object-utils.model';
import { DateTime } from 'luxon';
import { isSystemDispositionId } from '../../dispositions/disposition.model';
import type { BreakdownPair } from '../report.model';
import {
  getDefaultBreakdowns,
  getDefaultColumnIds,
  type ReportProfile,
} from '../report-profile.model';
import { reportSearchTypes } from '../report-search.model';
import type { ReportSorting } from '../report-sorting.model';
import type { ReportFilters, ReportPreferences } from './report-preferences.model';

type Check = (value: unknown) => boolean;

const isText = (value: unknown): value is string => typeof value === 'string';
const isNumber: Check = (value) => typeof value === 'number';
/**
 * An empty list passes, because `every` is true when there are no items.
 */
const isListOf =
  (isItem: Check): Check =>
  (value) =>
    Array.isArray(value) && value.every(isItem);

function isValidSearch(search: unknown): boolean {
  if (!isPlainObject(search)) return false;
  const { target, type } = search;
  // A list of targets is valid for the client search alone; the other types need a single text.
  if (Array.isArray(target)) return type === 'client' && target.every(isText);
  if (!isText(target)) return false;
  // An empty target without a type is the unused state of an analysis. A type with an empty target
  // is valid too, as saved by the logs, but a text without a type is not.
  const isSearchUnused = !target && !type;
  return isSearchUnused || includes(reportSearchTypes, type);
}

function isValidColumnSorting(value: unknown): boolean {
  if (!isPlainObject(value)) return false;
  const { id, order } = value;
  return isText(id) && id !== '' && includes(['asc', 'desc'], order);
}

/**
 * Drops invalid entries one by one, so the valid ones keep their sorting.
 */
function restoreSorting(value: unknown): ReportSorting {
  if (!isPlainObject(value)) return {};
  const validEntries = Object.entries(value).filter(([, columnSorting]) =>
    isValidColumnSorting(columnSorting),
  );
  return Object.fromEntries(validEntries) as ReportSorting;
}

const formerColumnIds: readonly unknown[] = ['callID', 'requestId'];
const formerStatusPrefixes = ['call-ready-status-', 'active-call-', 'non-call-activities-'];

/** Older versions added a prefix to the ids of status columns. */
function restoreColumnId(id: string): string {
  // Both checks are needed. `active-call-` followed by a guid becomes the guid, but an id that has
  // the prefix and no guid at its end stays as it is.
  const statusId = id.slice(-GUID_LENGTH);
  const isFormerStatus = formerStatusPrefixes.some((prefix) => id.startsWith(prefix));
  return isFormerStatus && isGuid(statusId) ? statusId : id;
}

/** Returns the stored ids of the visible columns, or undefined if these are the default columns. */
function restoreShownColumns(value: unknown, defaultIds?: readonly string[]): string[] | undefined {
  // Older versions stored the ids in the field `table` of an object.
  const isFormerFormat = isPlainObject(value);
  if (isFormerFormat) return Array.isArray(value.table) ? unique(value.table) : undefined;
  if (!Array.isArray(value)) return undefined;
  const existingIds = value.filter(isText).filter((id) => !formerColumnIds.includes(id));
  // Duplicates are removed after the conversion, because a prefixed id and the plain guid can turn
  // out to be the same column.
  const shownIds = unique(existingIds.map(restoreColumnId));
  // Without a profile the defaults are unknown, so the list is returned even if it equals them.
  // The comparison depends on the order.
  const areDefaultColumns = defaultIds !== undefined && arraysEqual(shownIds, defaultIds);
  return areDefaultColumns ? undefined : shownIds;
}

/**
 * Without a stored value, the profile's defaults apply, or no breakdowns if the profile is
 * unknown. From a stored object, just the two known fields are taken over.
 */
function restoreBreakdowns(value: unknown, profile?: ReportProfile): BreakdownPair {
  if (typeof value !== 'object' || value === null) {
    return profile ? getDefaultBreakdowns(profile) : {};
  }
  const { primary, secondary } = value as BreakdownPair;
  return { primary, secondary };
}

/**
 * Maps each former filter key to its current one, with the check that a stored value must pass to
 * be moved.
 */
const formerFilterKeys: Record<string, { key: keyof ReportFilters; isValid: Check }> = {
  effectiveDuration: { key: 'effective-duration', isValid: isNumber },
  serviceLevel: { key: 'service-level', isValid: isNumber },
  agents: { key: 'employee', isValid: isPlainObject },
  businessNumbers: { key: 'business-number', isValid: isListOf(isText) },
  agentDispositions: { key: 'agent-dispositions', isValid: isListOf(isText) },
  systemDispositions: {
    key: 'system-dispositions',
    isValid: isListOf((id) => isText(id) && isSystemDispositionId(id)),
  },
  messageType: {
    key: 'message-type',
    isValid: isListOf((type) => includes(['MMS', 'SMS'], type)),
  },
};

function restoreFilters(value: unknown): ReportFilters {
  if (!isPlainObject(value)) return {};
  // The copy keeps the `delete` below from changing the stored record that was passed in.
  const filters = { ...value };
  for (const [formerKey, { key, isValid }] of Object.entries(formerFilterKeys)) {
    if (!Object.hasOwn(filters, formerKey)) continue;
    if (isValid(filters[formerKey])) filters[key] = filters[formerKey];
    // Runs for invalid values too, so they disappear. `effectiveDuration: 45` becomes
    // `'effective-duration': 45`, whereas `messageType: ['FAX']` is removed without a replacement.
    delete filters[formerKey];
  }
  return filters;
}

/**
 * Converts stored settings, which can be from an older version. Returns null if they are invalid.
 */
export function restoreReportPreferences(
  record: unknown,
  profiles?: readonly ReportProfile[],
): ReportPreferences | null {
  if (!isPlainObject(record)) return null;
  const { reportProfileId: id, isCompact, period, search } = record;
  if (!isText(id) || !id.trim()) return null;
  const profile = profiles?.find((profile) => profile.id === id);
  // An unknown report is rejected only if the profiles were passed. Without them, each non-blank
  // id is accepted, which lets `save` keep the settings of other reports without knowing their
  // profiles.
  if (profiles && !profile) return null;
  if (typeof isCompact !== 'boolean' || !isPlainObject(period) || !isValidSearch(search))
    return null;
  // The record comes first, so that the restored fields replace the stored ones while others, such
  // as `mode`, are kept. Within the period the order is the reverse: a stored time zone replaces
  // the computer's.
  return {
    ...record,
    // A stored period without a time zone uses the computer's time zone.
    period: { timezoneId: DateTime.now().zoneName, ...period },
    filters: restoreFilters(record.filters),
    sorting: restoreSorting(record.sorting),
    shownColumns: restoreShownColumns(record.shownColumns, profile && getDefaultColumnIds(profile)),
    breakdowns: restoreBreakdowns(record.breakdowns, profile),
  } as ReportPreferences;
}
