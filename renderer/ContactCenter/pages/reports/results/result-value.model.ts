import type { LogCellValues, WorkgroupValue } from '@data/reports/log-cells.model';
import {
  isCallLogReportProfileId,
  isLogReportProfileId,
  type ReportNode,
} from '@data/reports/report.model';
import { isTimeColumn, type ReportColumn } from '@data/reports/report-profile.model';
import { formatTraceId } from '@data/reports/report-search.model';
import type { NumberValue } from './cells/number-value.model';

/** A row and the report that it belongs to. */
export type ReportItem = { profileId: string; report: ReportNode };

/** Returns the row's value in the column. For an array with a single value, returns this value. */
export function readValue({ report }: ReportItem, { id }: Pick<ReportColumn, 'id'>): unknown {
  const value: unknown = report[id];
  return Array.isArray(value) && value.length < 2 ? value[0] : value;
}

/**
 * Returns a cell's value in a call or message log. `type` is the column's type, which determines
 * the type of the value. Throws for other reports.
 */
export function readLogCell<Type extends keyof LogCellValues>(
  { profileId, report }: ReportItem,
  { id }: Pick<ReportColumn, 'id'>,
  type: Type,
): LogCellValues[Type] {
  if (!isLogReportProfileId(profileId)) {
    throw new Error(`[readLogCell]: The report "${profileId}" has no cells of the type "${type}"`);
  }
  return report[id] as LogCellValues[Type];
}

function toText(value: unknown): string {
  if (value == null) return '';
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

/** Accepts strings as well as numbers, because the backend sends large numbers as strings. */
function toNumber(value: unknown): number | null {
  const number = typeof value === 'number' ? value : Number.parseFloat(toText(value));
  return Number.isNaN(number) ? null : number;
}

/**
 * Returns a cell's value as text. Some columns have two values, such as a campaign's id and name.
 */
export function readTexts(value: unknown): { main: string; additional?: string } {
  if (!Array.isArray(value)) return { main: toText(value) };
  const [main, additional] = value.map(toText);
  return { main: main ?? '', additional };
}

/**
 * `name` is the campaign's name in the report, which is needed if the campaign no longer exists.
 * The call log doesn't contain names.
 */
export type CampaignReference = { id: string; name?: string };

export function readCampaign(value: unknown): CampaignReference {
  const { main, additional } = readTexts(value);
  return { id: main, name: additional };
}

/**
 * In the call log, a workgroup is an object. In other reports, a workgroup is an array with the
 * guid and the name.
 */
export function readWorkgroup(value: unknown): WorkgroupValue {
  if (!Array.isArray(value)) return value as WorkgroupValue;
  const { main, additional } = readTexts(value);
  return { guid: main, name: additional ?? '' };
}

/**
 * Returns the id of the call's outcome, or null if the call has none. An outcome that was selected
 * by an agent is an object that also contains the campaign.
 */
export const readDispositionId = (value: LogCellValues['disposition']): string | null =>
  typeof value === 'object' ? value.self : (value ?? null);

export const readTraceId = (value: LogCellValues['traceId']): string =>
  typeof value === 'string' ? value : formatTraceId(value.self, value.context.telephonyId);

export const readMainNumber = (value: unknown): number | null =>
  toNumber(Array.isArray(value) ? value[0] : value);

/**
 * Returns the percentage that is shown below a number, and whether the number has risen or fallen.
 */
export function readTrend(
  value: unknown,
  { trend }: Pick<ReportColumn, 'trend'>,
): NumberValue | null {
  if (!Array.isArray(value)) return null;
  const [change, percent] = value.map(toNumber);
  if (percent == null) return null;
  const direction = getDirection(change);
  const meaning = direction ? trend?.[direction] : null;
  return {
    value: Math.abs(percent),
    type: 'percent',
    showTrend: direction !== null && meaning !== 'neutral',
    trendPositive: meaning === 'positive',
    trendUp: direction === 'up',
  };
}

function getDirection(change: number | null | undefined): 'up' | 'down' | null {
  if (!change) return null;
  return change > 0 ? 'up' : 'down';
}

export type SessionValue = {
  start: string;
  end: string;
  durationSec: number | null;
  /**
   * Whether part of the session is outside the report's period: "Head" if the session started
   * before the period, "Tail" if it ended after the period, otherwise "Not".
   */
  truncated: string;
};

export function readSession(value: unknown): SessionValue {
  const [start, end, duration, truncated] = Array.isArray(value) ? value : [];
  return {
    start: toText(start),
    end: toText(end),
    durationSec: toNumber(duration),
    truncated: toText(truncated),
  };
}

/** Old calls have no values in these columns of the call log. */
const columnsTrackedLater: readonly string[] = [
  'handleTimeInSec',
  'holdTimeInSec',
  'previewTimeInSec',
  'greetingsTimeInSec',
  'talkTimeInSec',
  'waitTimeInSec',
  'transferTimeInSec',
];

/** Returns the reason why the row can't have a value in this column, or null if it can. */
export function explainMissingValue(
  { profileId, report }: ReportItem,
  column: Pick<ReportColumn, 'id' | 'breakdownType'>,
  { isTimeRow, trackingStart }: { isTimeRow: boolean; trackingStart?: string },
): string | null {
  if (isTimeColumn(column) && !isTimeRow) {
    return 'Time metric is available for time breakdowns only';
  }
  if (!isCallLogReportProfileId(profileId) || !columnsTrackedLater.includes(column.id)) {
    return null;
  }
  const callStart = report['callStart'] as LogCellValues['dateTime'] | undefined;
  const trackingStartMs = Date.parse(trackingStart ?? '');
  const isTracked = callStart && Number(callStart) > trackingStartMs;
  return isTracked
    ? null
    : 'The data for this call is unavailable as it predates tracking of this specific metric';
}
