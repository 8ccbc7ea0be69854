import type { ReportColumn } from '@data/reports/report-profile.model';
import type { ReportColumnType } from '@data/reports/report.model';

/**
 * The column widths in px, including padding. The widths are fixed, because only the visible rows
 * are rendered, so automatic widths would change during scrolling.
 */
const widths: Record<ReportColumnType, number> = {
  date: 140,
  time: 116,
  duration: 108,
  dateTime: 222,
  callDirection: 107,
  callResult: 176,
  client: 225,
  string: 360,
  employee: 225,
  'employee-session': 320,
  participants: 168,
  note: 320,
  message: 320,
  campaign: 250,
  campaignExt: 250,
  traceId: 336,
  recording: 213,
  queue: 200,
  businessNumber: 292,
  number: 128,
  percent: 124,
  quarter: 184,
  weekPeriod: 235,
  weekDay: 140,
  attachments: 170,
  disposition: 220,
};

/** The first column is wider for sessions, because it shows when they started and ended. */
const primaryWidth = 320;
const sessionWidth = 492;
const businessNumberWidthInWideRows = 160;

type Column = Pick<ReportColumn, 'type' | 'primary'>;
type Layout = { isWide: boolean; secondaryType?: ReportColumnType };

export function getColumnWidth(
  { type, primary }: Column,
  { isWide, secondaryType }: Layout,
): number {
  if (primary) {
    const showsSessions = type === 'employee-session' || secondaryType === 'employee-session';
    return showsSessions ? sessionWidth : primaryWidth;
  }
  return type === 'businessNumber' && isWide ? businessNumberWidthInWideRows : widths[type];
}

export type ColumnAlignment = 'start' | 'end';

/** Aligns numbers at the end, so that their last digits line up. */
export function getColumnAlignment(type: ReportColumnType | null | undefined): ColumnAlignment {
  if (!type) throw new Error('column type has not been provided');
  return ['duration', 'percent', 'number'].includes(type) ? 'end' : 'start';
}
